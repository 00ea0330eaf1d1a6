using Brimhold.Engine;
using ORN.Base.Foundation.UIHelper;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Makes panels from their templates. They stay inactive until they are shown.</summary>
public static class ORNUILoader
{
    private const string TAG = "UILoader";

    /// <returns>null, with a line in the log, when there is no template or nothing to draw panels under</returns>
    public static T? InstantiateUIPrefab<T>(GameObject? prefab) where T : Component
    {
        FoundationLog.Debug(TAG, "InstantiateUIPrefab prefab");
        if (prefab == null)
        {
            FoundationLog.Error(TAG, "gameObject is null ");
            return null;
        }
        return FindRoot() is { } root ? Prepare<T>(EngineObject.Copy(prefab, root.Transform)) : null;
    }

    /// <param name="themePanelName">For the framework's template loader.</param>
    /// <inheritdoc cref="InstantiateUIPrefab{T}(GameObject?)"/>
    public static T? InstantiateUIPrefab<T>(string? themePanelName) where T : Component
    {
        FoundationLog.Debug(TAG, "InstantiateUIPrefab");
        if (FindRoot() is not { } root)
            return null;
        if (!string.IsNullOrEmpty(themePanelName) && ORNUIFramework.Instance.PrefabLoader?.LoadPrefab(root, themePanelName) is { } made)
            return Prepare<T>(made);
        FoundationLog.Error(TAG, "Can not load Prefab " + themePanelName);
        return null;
    }

    private static GameObject? FindRoot()
    {
        var root = ORNUIFramework.Instance.RootNodeForParent;
        if (root == null)
        {
            FoundationLog.Error(TAG, "Please set ROOT NODE for UI to show.");
            return null;
        }
        UIStackManager.Instance.Init(root);
        return root;
    }

    private static T Prepare<T>(GameObject made) where T : Component
    {
        made.SetActive(false);
        return GameObjectComponentHelper.AddComponent<T>(made)!;
    }
}
