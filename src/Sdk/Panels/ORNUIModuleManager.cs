using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>
/// Where the game prepares the SDK's panels: their root, their templates, their theme and font. The theme comes first: the pictures that
/// panels change at run time go by it. Main thread only.
/// </summary>
public class ORNUIModuleManager
{
    private const string TAG = "ORNUIModuleManager";

    private IORNDynamicAssetsProvider? dynamicAssetsProvider;
    private IORNThemeProviders? themeProviders;

    public static ORNUIModuleManager Instance { get; } = new();

    /// <summary>Until it is set, the key is the game's alone.</summary>
    public bool CanHandleBackKey { set => UIStackManager.Instance.CanHandleBackKey = value; }

    public bool IsUIStackEmpty
    {
        get
        {
            var isEmpty = UIStackManager.Instance.IsEmpty;
            UniformLogger.Debug(TAG, $"IsUIStackEmpty: {isEmpty}");
            return isEmpty;
        }
    }

    public void AddLifecycleListener(ORNSDKBehaviourLifecycleListener? listener) => UIFrameworkHelper.ModuleLifecycleManager.AddLifecycleListener(listener);

    public void RemoveLifecycleListener(ORNSDKBehaviourLifecycleListener? listener) =>
        UIFrameworkHelper.ModuleLifecycleManager.RemoveLifecycleListener(listener);

    public ORNUIModuleManager SetThemeProvider(IORNThemeProviders themeProviders)
    {
        this.themeProviders = themeProviders;
        UIFrameworkHelper.InitMarloUI(themeProviders);
        return this;
    }

    /// <returns>null until the panels are prepared</returns>
    public IORNThemeProviders? GetThemeProvider()
    {
        if (themeProviders == null)
            UniformLogger.Debug(TAG, "GetPrefabTheme is null");
        return themeProviders;
    }

    /// <summary>Templates are objects of the scene. Open panels close, unless the SDK's configuration keeps them.</summary>
    /// <param name="rootNode">Holds the templates, and gets the panels.</param>
    /// <param name="parentPathOfResources">Where pictures and fonts are.</param>
    public ORNUIModuleManager SetCloneLoadMode(GameObject rootNode, string parentPathOfResources)
    {
        UniformLogger.Debug(TAG, "SetCloneLoadMode");
        UIFrameworkHelper.SetCloneLoadMode(rootNode, parentPathOfResources);
        dynamicAssetsProvider = new DefaultDynamicAssetsFromResourceProvider();
        return this;
    }

    /// <summary>Templates come with the program. Open panels close, unless the SDK's configuration keeps them.</summary>
    /// <param name="rootNode">Gets the panels.</param>
    public ORNUIModuleManager SetResourceLoadMode(GameObject rootNode, string parentPathOfResources)
    {
        UniformLogger.Debug(TAG, "SetResourceLoadMode");
        UIFrameworkHelper.SetResourceLoadMode(rootNode, parentPathOfResources);
        dynamicAssetsProvider = new DefaultDynamicAssetsFromResourceProvider();
        return this;
    }

    /// <param name="provider">null leaves all texts the fonts of their templates.</param>
    public void SetFontInfoProvider(IORNFontInfoProvider? provider) => UIFrameworkHelper.SetFontInfoProvider(provider);

    /// <inheritdoc cref="GetThemeProvider"/>
    public IORNDynamicAssetsProvider? GetDynamicAssetsProvider()
    {
        if (dynamicAssetsProvider == null)
            UniformLogger.Debug(TAG, "GetDynamicAssetsProvider is null");
        return dynamicAssetsProvider;
    }

    public void CloseAll() => UIStackManager.Instance.CloseAll();
}
