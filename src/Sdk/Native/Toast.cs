using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>Shows the platform's short messages on the window.</summary>
[JavaName("com.orn.wrapper.util.ToastHelper")]
public static class NativeToast
{
    private static ToastView? shown;

    /// <summary>From any thread. A message takes the place of the one before.</summary>
    public static void showToast(string message) => MainThread.Post(() =>
    {
        if (!shown)
        {
            if (BuiltIn.Load<GameObject>("ORNSDK/Prefabs/Tools/Toast") is not { } template)
            {
                EngineLog.Write("A message that nobody sees: " + message);
                return;
            }
            var made = EngineObject.Copy(template);
            SceneManager.KeepAcrossScenes(made);
            shown = made.AddComponent<ToastView>();
        }
        shown.Show(message);
    });
}

/// <summary>Fades a message in, and out again when it can have been read. It goes by real time, since the game's may stand still.</summary>
public sealed class ToastView : Behaviour
{
    private const float FadeIn = 0.18f, ShortestStay = 2, LettersPerSecond = 15, FadeOut = 0.25f;

    /// <summary>From here on a letter is a whole syllable or word.</summary>
    private const char Ideographs = '\u2E80';

    private double since;
    private float stay;

    /// <summary>On a wide screen the words would be as small as its height is.</summary>
    protected override void Awake()
    {
        var scaler = GetComponent<CanvasScaler>()!;
        if (Screen.Width > Screen.Height)
            scaler.ReferenceSize = new Vector2(scaler.ReferenceSize.y, scaler.ReferenceSize.x);
    }

    public void Show(string message)
    {
        GetComponentInChildren<Text>()!.text = message;
        stay = System.Math.Max(ShortestStay, message.Sum(letter => letter < Ideographs ? 1 : 3) / LettersPerSecond);
        since = Time.UnscaledTime;
        Update();
    }

    protected override void Update()
    {
        var age = (float)(Time.UnscaledTime - since);
        GetComponentInChildren<CanvasGroup>()!.Alpha = Maths.Clamp01(System.Math.Min(age / FadeIn, (stay - age) / FadeOut));
        if (age >= stay)
            Destroy(GameObject);
    }
}
