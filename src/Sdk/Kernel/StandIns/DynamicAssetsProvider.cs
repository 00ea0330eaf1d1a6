namespace Brimhold.Sdk.Panels;

/// <summary>The pictures that panels change at run time, as paths for the framework's asset loader.</summary>
public interface IORNDynamicAssetsProvider
{
    string BrowserProgressBarBackgroundPath();
    string BrowserErrorIconPath();
    string BrowserReloadBackgroundPath();
    string BrowserDefaultCloseButtonPath();
    string BrowserNavBarChangedCloseButtonPath();
    string BrowserDefaultBackButtonPath();
    string BrowserNavBarChangedBackButtonPath();
    string BrowserDefaultHomeButtonPath();
    string BrowserNavBarChangedHomeButtonPath();
    string BrowserLoadingIconPath();
}

public class DefaultDynamicAssetsFromResourceProvider : IORNDynamicAssetsProvider
{
    private const string Browser = "ORNSDK/Images/Browser/";

    public string BrowserProgressBarBackgroundPath() => Browser + "brower_processbar_bg";
    public string BrowserErrorIconPath() => Browser + "brower_error_icon";
    public string BrowserReloadBackgroundPath() => Browser + "brower_reload_bg";
    public string BrowserDefaultCloseButtonPath() => Browser + "brower_close_black";
    public string BrowserNavBarChangedCloseButtonPath() => Browser + "brower_close_white";
    public string BrowserDefaultBackButtonPath() => Browser + "brower_back_black";
    public string BrowserNavBarChangedBackButtonPath() => Browser + "brower_back_white";
    public string BrowserDefaultHomeButtonPath() => Browser + "brower_home_black";
    public string BrowserNavBarChangedHomeButtonPath() => Browser + "brower_home_white";
    public string BrowserLoadingIconPath() => Browser + "brower_loading";
}
