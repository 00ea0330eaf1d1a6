using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>Where the game prepares the SDK's panels: their root, their templates and their theme.</summary>
public class ORNUIModuleManager
{
    private IORNThemeProviders? themeProviders;
    private IORNDynamicAssetsProvider? dynamicAssetsProvider;

    public static ORNUIModuleManager Instance { get; } = new();

    public bool CanHandleBackKey { set => UIStackManager.Instance.CanHandleBackKey = value; }

    public bool IsUIStackEmpty => UIStackManager.Instance.IsEmpty;

    public ORNUIModuleManager SetThemeProvider(IORNThemeProviders themeProviders)
    {
        this.themeProviders = themeProviders;
        UIFrameworkHelper.InitMarloUI(themeProviders);
        return this;
    }

    public IORNThemeProviders? GetThemeProvider() => themeProviders;

    /// <param name="parentNode">Gets the panels.</param>
    public ORNUIModuleManager SetCloneLoadMode(GameObject parentNodeOfPrefabs, GameObject parentNode, string resourcesPath)
    {
        UIFrameworkHelper.SetCloneLoadMode(parentNodeOfPrefabs, resourcesPath);
        UIFrameworkHelper.SetRootNodeForUIModule(parentNode, ORNLoadPrefabType.CloneInScene);
        return this;
    }

    public ORNUIModuleManager SetResourceLoadMode(GameObject rootNode, string parentPathOfResources)
    {
        UIFrameworkHelper.SetResourceLoadMode(rootNode, parentPathOfResources);
        dynamicAssetsProvider = new DefaultDynamicAssetsFromResourceProvider();
        return this;
    }

    public IORNDynamicAssetsProvider? GetDynamicAssetsProvider() => dynamicAssetsProvider;

    public void CloseAll() => UIStackManager.Instance.CloseAll();
}
