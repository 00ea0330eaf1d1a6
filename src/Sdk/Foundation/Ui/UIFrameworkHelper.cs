/*
 * Sets up the shared ORNUIFramework instance in stages, each filling in its own part of the
 * services: logging, dialogs, toasts and fonts first, then translation and the web view, then
 * theme paths. The two load modes each install a matching pair of loaders and end in
 * SetRootNodeForUIModule, which hands over the root and may close open panels. No state is kept
 * here besides the reference to the framework, so the properties show whatever it holds at the
 * time.
 */
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Bridge;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Fills the panels' framework with the SDK's services, and lets the rest of the SDK read them.</summary>
public static class UIFrameworkHelper
{
    private static readonly ORNUIFramework framework = ORNUIFramework.Instance;

    public static UIStackManager UIStackManager => framework.UIStackManager;
    public static UIModuleLifecycleManager ModuleLifecycleManager => framework.ModuleLifecycleManager;
    public static string? CommonErrorPrefabPath => framework.CommonErrorPrefabPath;
    public static string? CommonLoadingPrefabPath => framework.CommonLoadingPrefabPath;
    public static IORNAssetLoader? AssetLoader => framework.AssetLoader;

    /// <summary>Once, when the SDK starts.</summary>
    public static void InitPre()
    {
        ORNFoundation.LogDelegate = ModuleLogBridge.PrintLogImp;
        ORNFoundation.IsEnablePrefabFlagDelegate = UniformLogger.IsPrefabFlagEnable;
        framework.ErrorDialogUtils = ORNErrorDialogUtils.SharedInstance();
        framework.LoadingDialogUtils = new ORNLoadingDialogUtils();
        framework.ShowToastDelegate = ORNPlatformUtils.ShowToast;
        framework.NativeTextConverter = new NativeTextHelper();
        // The Thai font goes with a filter that is true only for the language "th" when
        // IsIOSOSVersionAbove also says so. A later SetFontInfoProvider replaces this provider
        // with its rules.
        framework.FontInfoProvider = new DefaultFontInfoProvider()
            .SetOverridingFont("th", ORNCustomizedText.ThaiFont)
            .AddOverridingFilter((lang, _) => lang == "th" && DeviceInfoHelper.IsIOSOSVersionAbove());
    }

    /// <summary>When the components are set up.</summary>
    public static void InitComponent(ComponentInitializationParameters parameters)
    {
        framework.I18NCompatProxy = parameters.II18NCompatProxy;
        // The web view is looked up when somebody asks for it, not here, so the modules needn't be
        // ready at this point.
        framework.GetWindowsWebViewUIDelegate = () => ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView();
    }

    /// <summary>
    /// Style and paths are read once. If the providers later give other values, this has to be
    /// called again for the framework to see them.
    /// </summary>
    public static void InitMarloUI(IORNThemeProviders themeProviders)
    {
        framework.ThemeStyle = themeProviders.GetThemeStyle();
        framework.CommonErrorPrefabPath = themeProviders.CommonDialogThemeProvider().ErrorTipDialogPath;
        framework.CommonLoadingPrefabPath = themeProviders.CommonDialogThemeProvider().LoadingDialogPath;
    }

    /// <summary>Templates are objects below the root.</summary>
    public static void SetCloneLoadMode(GameObject rootNodeForUIModule, string parentPathOfResources)
    {
        framework.AssetLoader = new ResourceAssetLoader(parentPathOfResources);
        // This loader needs the root as well as the path, as it takes its templates from the
        // scene. Both loaders are in place before the root is handed over.
        framework.PrefabLoader = new ScenePrefabLoader(rootNodeForUIModule, parentPathOfResources);
        SetRootNodeForUIModule(rootNodeForUIModule, ORNLoadPrefabType.CloneInScene);
    }

    /// <summary>Templates come with the program.</summary>
    public static void SetResourceLoadMode(GameObject rootNodeForUIModule, string parentPathOfResource)
    {
        framework.AssetLoader = new ResourceAssetLoader(parentPathOfResource);
        // Unlike the scene loader, this one gets by with the path alone.
        framework.PrefabLoader = new ResourcePrefabLoader(parentPathOfResource);
        SetRootNodeForUIModule(rootNodeForUIModule, ORNLoadPrefabType.Resources);
    }

    /// <summary>Closes the panels that are open, unless the configuration keeps them.</summary>
    public static void SetRootNodeForUIModule(GameObject rootNodeForPresent, ORNLoadPrefabType loadPrefabType)
    {
        framework.SetRootNodeForUIModule(rootNodeForPresent);
        framework.SetLoadPrefabType(loadPrefabType);
        // Reads the configuration from the data centre component, so that has to be available by
        // now. When DisableCleanSDKPanel is true the panels stay open; otherwise they are closed
        // after the new root and load type are set.
        if (!ComponentManager.DataCenterCmpt().Configuration.DisableCleanSDKPanel)
            ORNUIModuleManager.Instance.CloseAll();
    }

    public static void SetFontInfoProvider(IORNFontInfoProvider? provider) => framework.FontInfoProvider = provider;
}
