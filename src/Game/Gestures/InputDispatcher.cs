using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime;

namespace Brimhold.Game.Gestures;

/// <summary>
/// Receives every finger and asks the interface first whether it is meant; all others go to the scene.
/// The finger that came down last decides for all until the next one comes down.
/// </summary>
[Needs(typeof(UIGestureManager)), Needs(typeof(SceneGestureManager))]
public class InputDispatcher : MonoSingleton<InputDispatcher>
{
    public UIGestureManager UIGesture { get; private set; } = null!;

    public SceneGestureManager SceneGesture { get; private set; } = null!;

    /// <summary>Whether the interface is asked at all.</summary>
    public bool EnableUI { get; set; }

    /// <summary>Whether the scene gets what the interface doesn't take.</summary>
    public bool EnableScene { get; set; }

    private bool IsMeantForUi => EnableUI && UIGesture.isUIClickDown;

    /// <summary>While off, no finger is heard at all.</summary>
    public void EnableGesture(bool enable) => GameObject.CustomSetActive(enable);

    /// <param name="direction">Of the keys that move the view.</param>
    public void RunKeyInputStep(Vector3 direction) => SceneGesture.RunKeyInputStep(direction);

    public void Clear()
    {
        UIGesture.Clear();
        SceneGesture.Clear();
    }

    protected override void OnInit()
    {
        base.OnInit();
        GameObject.AddComponent<FingerDown>().Recognised.Add(OnFingerDown);
        GameObject.AddComponent<FingerUp>().Recognised.Add(OnFingerUp);
        GameObject.AddComponent<DragRecogniser>().Recognised.Add(OnFingerDrag);
        GameObject.AddComponent<PinchRecogniser>().Recognised.Add(OnFingerPinch);
        UIGesture = GetComponent<UIGestureManager>()!;
        SceneGesture = GetComponent<SceneGestureManager>()!;
        EnableUI = EnableScene = true;
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        Clear();
    }

    private void OnFingerDown(FingerEvent e)
    {
        if (EnableUI && UIGesture.OnFingerDown(e))
            return;
        if (EnableScene)
            SceneGesture.OnFingerDown(e);
    }

    private void OnFingerUp(FingerEvent e)
    {
        if (IsMeantForUi || !EnableScene || e.IsCancelled)
            SceneGesture.OnFingerUpElsewhere(e);
        else
            SceneGesture.OnFingerUp(e);
    }

    // A drag or pinch that the scene has begun also ends there, even if a further finger has come down on the interface
    // or the scene has been switched off meanwhile: otherwise it would wait for the end for good.
    private void OnFingerDrag(DragGesture g)
    {
        if ((EnableScene && !IsMeantForUi) || (g.Phase == GesturePhase.Ended && SceneGesture.IsDragging))
            SceneGesture.OnFingerDrag(g);
    }

    private void OnFingerPinch(PinchGesture g)
    {
        var isForUi = EnableUI && UIGesture.OnFingerPinch(g);
        if ((EnableScene && !isForUi) || (g.Phase == GesturePhase.Ended && SceneGesture.IsPinching))
            SceneGesture.OnFingerPinch(g);
    }
}
