using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>The templates of the SDK's panels in one theme and for one form of screen, as names for the panels' loader.</summary>
public interface IORNThemeProviders
{
    ORNThemeStyle GetThemeStyle();
    IORNAccountThemeProvider AccountThemeProvider();
    IORNAppRatingThemeProvider AppRatingThemeProvider();
    IORNCommonDialogThemeProvider CommonDialogThemeProvider();
    IORNPlatformToolsThemeProvider PlatformToolsThemeProvider();
}

public interface IORNAccountThemeProvider
{
    string AccountSwitchingPanelPath { get; }
    string AccountExpiredLoginPanelPath { get; }
    string AccountManagermentPanelPath { get; }
}

public interface IORNAppRatingThemeProvider
{
    string AppRatingMinimizedRatingPanelPath { get; }
    string AppRatingStandardRatingPanelPath { get; }
    string AppRatingStandardPraiseRatingPanelPath { get; }
    string AppRatingStandardNegativeRatingPanelPath { get; }
    string AppRatingStandardNegativeSubmitRatingPanelPath { get; }
    string AppRatingStandardNegativeSubmitSuccessRatingPanelPath { get; }
}

public interface IORNCommonDialogThemeProvider
{
    string ErrorTipDialogPath { get; }
    string LoadingDialogPath { get; }
}

public interface IORNPlatformToolsThemeProvider
{
    string GotoSystemPermissionSettingPanelPath { get; }
    string ShowSystemPermissionDialogPanelPath { get; }
}

/// <summary>Templates that come with the program.</summary>
public class ORNDefaultThemeProviderFromResource(ORNThemeStyle style, bool portrait) : DefaultThemeProvider(style, portrait, "ORNSDK/Prefabs/");

/// <summary>Templates that are objects of the scene.</summary>
public class ORNDefaultThemeProviderInScene(ORNThemeStyle style, bool portrait) : DefaultThemeProvider(style, portrait, null);

/// <param name="folder">null for templates that are found by their bare names.</param>
public abstract class DefaultThemeProvider(ORNThemeStyle style, bool portrait, string? folder)
    : IORNThemeProviders, IORNAccountThemeProvider, IORNAppRatingThemeProvider, IORNCommonDialogThemeProvider, IORNPlatformToolsThemeProvider
{
    public string AccountSwitchingPanelPath => Path("Account", "AccountUIAccountSwitchingPanel");
    public string AccountExpiredLoginPanelPath => Path("Account", "AccountUIAccountLoginPanel");
    public string AccountManagermentPanelPath => Path("Account", "AccountUIProfileManagementPanel");
    public string AppRatingMinimizedRatingPanelPath => Path("AppRating", "AppRatingMinimizedDialog");
    public string AppRatingStandardRatingPanelPath => Path("AppRating", "AppRatingStandardDialog");
    public string AppRatingStandardPraiseRatingPanelPath => Path("AppRating", "AppRatingStandardPraiseDialog");
    public string AppRatingStandardNegativeRatingPanelPath => Path("AppRating", "AppRatingStandardNegativeDialog");
    public string AppRatingStandardNegativeSubmitRatingPanelPath => Path("AppRating", "AppRatingStandardNegativeSubmitDialog");
    public string AppRatingStandardNegativeSubmitSuccessRatingPanelPath => Path("AppRating", "AppRatingStandardNegativeSubmitSuccessDialog");
    public string ErrorTipDialogPath => Path("Tools", "ErrorTipDialog");
    public string GotoSystemPermissionSettingPanelPath => Path("AndroidPermission", "RationaleForGoSystemPermissionSettingsDialog");
    public string ShowSystemPermissionDialogPanelPath => Path("AndroidPermission", "RationaleForShowSystemPermissionDialog");

    /// <summary>One for both forms of screen.</summary>
    public string LoadingDialogPath => Path("Tools", "LoadingDialog", false);

    public ORNThemeStyle GetThemeStyle() => style;
    public IORNAccountThemeProvider AccountThemeProvider() => this;
    public IORNAppRatingThemeProvider AppRatingThemeProvider() => this;
    public IORNCommonDialogThemeProvider CommonDialogThemeProvider() => this;
    public IORNPlatformToolsThemeProvider PlatformToolsThemeProvider() => this;

    private string Path(string feature, string panel) => Path(feature, panel, portrait);

    /// <summary>Without a theme there is no template: the loader finds nothing under a folder's name.</summary>
    private string Path(string feature, string panel, bool upright) =>
        (folder == null ? "" : $"{folder}{feature}/") + (style == ORNThemeStyle.None ? "" : $"{panel}{(upright ? "Portrait" : "")}{style}");
}
