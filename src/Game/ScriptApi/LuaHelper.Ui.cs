using System;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;
using Quarn.Runtime;

namespace Brimhold.Game.ScriptApi;

// Cameras, and building and changing what is on the screen.
public static partial class LuaHelper
{
    public static Camera? GetUICamera() => CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);

    public static Camera? GetMainCamera() => CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);

    public static Camera? GetUI3DCamera() => CameraMgr.Instance.GetCameraByType(E_Camera_Def.UI3DCamera);

    /// <summary>The scene's camera, which is switched on if it is allowed.</summary>
    public static Camera? GetEnableMainCamera() => CameraMgr.Instance.GetEnableMainCamera();

    public static GameObject? GetMainCameraRoot() => GameConfig.Instance.mainCameraRoot;

    public static GameObject CreateUILayerRoot(string name, int sortLayerValue) => GameHelper.CreateUILayerRoot(name, sortLayerValue);

    /// <summary>The object of that name right below the root of all that stands on the map; it is made when there is none.</summary>
    public static GameObject CreateLayerRoot(string name) => GameHelper.CreateLayerRoot(name);

    /// <summary>The object of that name right below the parent; it is made at the parent's place when there is none.</summary>
    public static GameObject CreateLayerRoot(string name, GameObject? parent)
    {
        if (parent && WorldLayers.Find(parent.Transform, name) is { } present)
            return present;
        var layer = new GameObject(name);
        if (parent)
            layer.Transform.SetParent(parent.Transform, false);
        return layer;
    }

    /// <summary>Sorts the canvases below the object anew.</summary>
    public static void ReCalcCanvasOrder(GameObject? go)
    {
        foreach (var order in go ? go.GetComponentsInChildren<CanvasOrder>(true) : [])
            order.ReCalc();
    }

    public static void UpdateBackgroundSize(RawImage? backgroundImage) => UIRoot.UpdateBackgroundSize(backgroundImage);

    /// <summary>Places an element beside another one, within the screen.</summary>
    /// <param name="alignment">A <see cref="UIAnchorHelper.Alignment"/>.</param>
    public static void UIAnchorTo(RectTransform target, RectTransform anchor, int alignment, Vector2 offset) => UIAnchorHelper.AnchorToCorrect(
        target, anchor, UIRoot.Instance.Transform, (UIAnchorHelper.Alignment)alignment, UIAnchorHelper.AlignmentMirror.None, offset, false);

    public static CanvasGroup? GetOrAddCanvasGroup(GameObject? gameObject) => gameObject.GetOrAdd<CanvasGroup>();

    public static CanvasGroup? GetOrAddCanvasGroupEx(Transform? transform) => transform ? transform.GameObject.GetOrAdd<CanvasGroup>() : null;

    /// <param name="isBlocksRaycastsByAlpha">Whether an invisible group lets clicks through, and a visible one doesn't.</param>
    public static void SetCanvasGroupAlpha(CanvasGroup? canvasGroup, float alpha, bool isBlocksRaycastsByAlpha)
    {
        if (!canvasGroup)
            return;
        canvasGroup.Alpha = alpha;
        if (isBlocksRaycastsByAlpha)
            canvasGroup.BlocksRaycasts = alpha != 0;
    }

    /// <summary>The object ends with the present scene from now on.</summary>
    public static void CancelDontDestroyOnLoad(GameObject? go)
    {
        if (go)
            SceneManager.MoveToActive(go);
    }

    public static ClipPlayer? AddAnimationComponent(GameObject? go) => go ? go.AddComponent<ClipPlayer>() : null;

    /// <param name="speed">A negative one plays backwards, from the end if the clip stands at its start.</param>
    public static void SetAnimationSpeed(ClipPlayer? animation, string? animationClipName, float speed)
    {
        if (!animation)
            Log.Error("animation is null");
        else if (string.IsNullOrEmpty(animationClipName))
            Log.Error("animationClipName is null");
        else if (animation[animationClipName] is not { } state)
            Log.Error("animationState is null");
        else
        {
            if (speed < 0 && state.Time == 0)
                state.Time = state.Length;
            state.Speed = speed;
        }
    }

    /// <param name="com">A component or an object.</param>
    public static UIWrapper? GetAddUIWrapperComponent(EngineObject? com)
    {
        var target = com ? com as GameObject ?? (com as Component)?.GameObject : null;
        if (target is null)
            return null;
        if (target.GetComponent<UIWrapper>() is { } present)
            return present;
        var wrapper = target.AddComponent<UIWrapper>();
        wrapper.SystemUnlockFlag = wrapper.GuideUnlockFlag = true;
        wrapper.ComUnlockFlag = target.ActiveSelf;
        return wrapper;
    }

    /// <inheritdoc cref="Instantiate(GameObject, Component)"/>
    public static GameObject Instantiate(UIWrapper template, Component? parent) => Instantiate(template.GameObject, parent);

    /// <summary>An active copy with the same name, at the same place under its own parent.</summary>
    public static GameObject Instantiate(GameObject template, Component? parent) =>
        template.InstantiateEx(parent ? parent.GameObject : null) ?? throw new ArgumentException("The template has been destroyed", nameof(template));

    public static LocalNavMeshBuilder? GetNavMeshSurfaceComponent(GameObject? gameObject) => gameObject.GetOrAdd<LocalNavMeshBuilder>();

    /// <summary>The component of that class, which is added when there is none.</summary>
    public static Component AttachComponent(GameObject go, Type type) => go.GetComponent(type) ?? go.AddComponent(type);

    /// <inheritdoc cref="AttachComponent(GameObject, Type)"/>
    public static T? AttachComponent<T>(GameObject go) where T : Component => AttachComponent(go, typeof(T)) as T;

    /// <summary>Makes the table stand for the object in the scripts.</summary>
    public static void BindLuaTable(GameObject go, LuaTable? table) => AttachComponent<MonoLua>(go)!.lua = table;

    /// <param name="hexColor1">As in <c>#RRGGBB</c>, <c>#RRGGBBAA</c> or a name; anything else is transparent.</param>
    public static void SetUIGradient(UIGradient? uiGradient, string hexColor1, string hexColor2)
    {
        if (!uiGradient)
            return;
        var first = Color.TryParse(hexColor1, out var parsed) ? parsed : default;
        var second = Color.TryParse(hexColor2, out parsed) ? parsed : default;
        uiGradient.gradient = new Gradient([new(first, 0), new(second, 1)], [new(first.a, 0), new(second.a, 1)]);
        uiGradient.GetComponent<Image>()?.MarkVerticesDirty();
    }

    /// <summary>Moving things begin their trails anew from where they are.</summary>
    public static void ClearTrailRenderPoint(GameObject? go)
    {
        foreach (var trail in go ? go.GetComponentsInChildren<TrailRenderer>() : [])
            trail.Clear();
    }

    /// <summary>Stretches an element over its parent.</summary>
    internal static void InitUITypeRootPos(RectTransform? rt)
    {
        if (!rt)
        {
            Log.Debug("InitUITypeRootPos, target is null!");
            return;
        }
        rt.NormalizeMax();
    }

    private static T? GetOrAdd<T>(this GameObject? go) where T : Component => go ? go.GetComponentEx<T>() : null;
}
