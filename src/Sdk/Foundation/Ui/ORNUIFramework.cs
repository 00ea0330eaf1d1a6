using System;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Where panel templates come from.</summary>
public enum ORNLoadPrefabType
{
    None = 0,
    Resources = 1,
    AssetBundle = 2,
    CloneInScene = 3,
}

public enum ORNThemeStyle
{
    None = 0,
    YellowG = 1,
    SlateGrey = 2,
}

/// <summary>
/// What all panels of the SDK share: the root that they are drawn under, their stack, and the services that the SDK plugs in
/// when it starts. A service that is missing leaves out what it would do.
/// </summary>
public sealed class ORNUIFramework
{
    private ORNUIFramework()
    {
    }

    public static ORNUIFramework Instance { get; } = new();

    public UIStackManager UIStackManager => UIStackManager.Instance;
    public UIModuleLifecycleManager ModuleLifecycleManager => UIModuleLifecycleManager.Instance;
    public ORNLoadPrefabType LoadPrefabType { get; private set; }
    public ORNThemeStyle ThemeStyle { get; set; }

    /// <summary>Names for <see cref="PrefabLoader"/>.</summary>
    public string? CommonErrorPrefabPath { get; set; }
    public string? CommonLoadingPrefabPath { get; set; }

    public IErrorDialogUtils? ErrorDialogUtils { get; set; }
    public ILoadingDialogUtils? LoadingDialogUtils { get; set; }
    public II18NCompatProxy? I18NCompatProxy { get; set; }
    public IORNAssetLoader? AssetLoader { get; set; }
    public IPrefabLoader? PrefabLoader { get; set; }
    public IORNFontInfoProvider? FontInfoProvider { get; set; }
    public IORNNativeTextConverter? NativeTextConverter { get; set; }
    public Action<string>? ShowToastDelegate { get; set; }
    public Func<ORNIWindowsWebViewUI?>? GetWindowsWebViewUIDelegate { get; set; }

    /// <summary>Panels are drawn in its three layers.</summary>
    public GameObject? RootNodeForParent { get; private set; }

    public void SetLoadPrefabType(ORNLoadPrefabType loadPrefabType) => LoadPrefabType = loadPrefabType;

    /// <summary>Makes the panels' root below an element of the game's interface, or finds the one made there before.</summary>
    /// <exception cref="ArgumentException">The object is no element of a user interface.</exception>
    public void SetRootNodeForUIModule(GameObject rootNodeForPresent)
    {
        // A root canvas fills its screen by itself.
        if (rootNodeForPresent.Transform is RectTransform rect)
        {
            if (rootNodeForPresent.GetComponent<Canvas>() is not { IsRoot: true })
                UILayers.Stretch(rect);
        }
        else if (rootNodeForPresent.GetComponent<Canvas>() == null)
        {
            throw new ArgumentException("Root object for UI modules presentation MUST BE an UI element");
        }
        var root = UILayers.FindOrCreate(rootNodeForPresent, "orn_node_ui_root");
        // Later layers cover earlier ones.
        foreach (var layer in (string[])[UILayers.Normal, UILayers.Priority, UILayers.Critical])
            UILayers.FindOrCreate(root, layer);
        UIStackManager.Init(root);
        RootNodeForParent = root;
    }

    public string? GetI18NString(string key) => I18NCompatProxy?.GetString(key);

    /// <returns>a code such as <c>en</c> or <c>ar</c></returns>
    public string? GetCurrentLanguage() => I18NCompatProxy?.CurrentLanguage();

    /// <summary>Turns the texts below an object the way that the language runs.</summary>
    public void ConvertTexts(GameObject root)
    {
        if (GetCurrentLanguage() == "ar")
            NativeTextConverter?.ConvertChildrenToRtL(root);
        else
            NativeTextConverter?.ConvertChildrenToLtR(root);
    }

    public void ShowToast(string message) => ShowToastDelegate?.Invoke(message);

    public ORNIWindowsWebViewUI? GetWindowsWebViewUI() => GetWindowsWebViewUIDelegate?.Invoke();
}

internal static class UILayers
{
    public const string Normal = "orn_node_normal", Priority = "orn_node_priority", Critical = "orn_node_critical";

    public static GameObject FindOrCreate(GameObject parent, string name)
    {
        if (parent.Transform.Find(name) is { } found)
            return found.GameObject;
        var made = new GameObject(name, typeof(RectTransform)) { Layer = parent.Layer };
        made.Transform.SetParent(parent.Transform, false);
        made.Transform.LocalScale = Vector3.One;
        Stretch((RectTransform)made.Transform);
        return made;
    }

    public static void Stretch(RectTransform rect)
    {
        rect.AnchorMin = default;
        rect.AnchorMax = Vector2.One;
        rect.OffsetMin = rect.OffsetMax = default;
    }
}
