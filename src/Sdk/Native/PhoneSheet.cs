using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Native;

/// <summary>
/// A question from below, in place of a phone's own. It moves by real time, since the game's may stand still. The back key and a touch
/// beside the sheet refuse it, as does the end of the game.
/// </summary>
public abstract class PhoneSheet : Behaviour, ORNUIStackManagementHandler
{
    private const float ComeIn = 0.22f, GoAway = 0.16f;

    /// <summary>Seconds in which the second touch of a quick finger comes, which was meant for what was there before; beside the sheet it would refuse.</summary>
    private const float Rest = 0.4f, RestBeside = 1;

    private double since;
    private CanvasGroup? touches;
    private bool isLeaving;

    /// <summary>By name. A button's label is "Button.Label".</summary>
    private protected Dictionary<string, RectTransform> Parts { get; } = [];

    Transform? ORNUIStackManagementHandler.GetUITransform() => IsDestroyed ? null : Transform;

    void ORNUIStackManagementHandler.CloseUI() => Refuse();

    ORNUIPriority ORNUIStackManagementHandler.GetUIPriority() => ORNUIPriority.Invalid;

    ORNBackKeyHandler ORNUIStackManagementHandler.GetUIBackKeyHandler() => Refuse;

    /// <returns>null without its template</returns>
    private protected static T? Open<T>(string template) where T : PhoneSheet, new()
    {
        if (BuiltIn.Load<GameObject>(template) is not { } packaged)
        {
            EngineLog.Error($"The player can't be asked: {template} is missing");
            return null;
        }
        var made = EngineObject.Copy(packaged);
        SceneManager.KeepAcrossScenes(made);
        return made.AddComponent<T>();
    }

    protected override void Awake()
    {
        // On a wide screen the words would be as small as its height is.
        var scaler = GetComponent<CanvasScaler>()!;
        if (Screen.Width > Screen.Height)
            scaler.ReferenceSize = new Vector2(scaler.ReferenceSize.y, scaler.ReferenceSize.x);
        foreach (var part in GetComponentsInChildren<RectTransform>(true))
            Parts[part.Name == "Label" ? part.Parent!.Name + ".Label" : part.Name] = part;
        Parts["Shade"].GetComponent<Button>()!.Clicked.Add(() =>
        {
            if (Time.UnscaledTime - since >= RestBeside)
                Refuse();
        });
        touches = Parts["Sheet"].GameObject.AddComponent<CanvasGroup>();
        UIStackManager.Instance.OnUIShown(this);
        since = Time.UnscaledTime;
        Place(0);
    }

    protected override void Update()
    {
        var age = (float)(Time.UnscaledTime - since);
        touches!.BlocksRaycasts = isLeaving || age >= Rest;
        Place(isLeaving ? 1 - Maths.Clamp01(age / GoAway) : Maths.Clamp01(age / ComeIn));
        if (isLeaving && age >= GoAway)
            Destroy(GameObject);
    }

    protected override void OnDestroy() => Refuse();

    /// <summary>May come after the player's answer, and more than once.</summary>
    private protected abstract void Refuse();

    /// <summary>The player has answered.</summary>
    private protected void Leave()
    {
        UIStackManager.Instance.OnUIClosed(this);
        (isLeaving, since) = (true, Time.UnscaledTime);
    }

    private void Place(float share)
    {
        var shown = 1 - (1 - share) * (1 - share) * (1 - share);
        var sheet = Parts["Sheet"];
        sheet.AnchoredPosition = new Vector2(0, Maths.Lerp(-sheet.Rect.height - 40, 36, shown));
        Parts["Shade"].GetComponent<CanvasGroup>()!.Alpha = shown;
    }
}
