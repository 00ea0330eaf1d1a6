/*
 * Builds the paths of pictures that panels swap at run time, from a folder, a file name and, where
 * there are variants, a suffix for the theme. Panels ask through IORNDynamicAssetsProvider, and
 * DefaultDynamicAssetsFromResourceProvider answers with paths below ORNSDK/Images/. Style looks up
 * the theme, SuffixOf turns it into the end of a file name, and Key does the same for the way to
 * log in. Whether a picture exists at a path isn't checked here.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;

namespace Brimhold.Sdk.Panels;

/// <summary>The pictures that panels change at run time, as paths for the framework's asset loader. They go by the theme of the moment.</summary>
public interface IORNDynamicAssetsProvider
{
    /// <summary>A way to log in without a picture of its own looks like the device's.</summary>
    string AccountButtonEnabledBackGroundPath(ORNLoginType? loginType);

    /// <inheritdoc cref="AccountButtonEnabledBackGroundPath"/>
    string AccountButtonDisabledBackGroundPath(ORNLoginType? loginType);
    string AccountRealNameAuthorizedIconPath();
    string AccountRealNameUnauthorizedIconPath();
    string AppRatingStarNormalIconPath();
    string AppRatingStarHighLightIconPath();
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
    string AgreementToggleBgImagePath(bool selected);
    ORNButtonStyle AgreementButtonAgree();
    ILoginTypeButtonStyleProvider LoginTypeButtons { get; }
    IBindingTypeIconProvider BindingTypeIcons { get; }
}

/// <summary>The pictures that come with the program.</summary>
public class DefaultDynamicAssetsFromResourceProvider : IORNDynamicAssetsProvider
{
    /// <summary>
    /// Ends with a slash, as do the folders built on it, so that a file name can follow directly.
    /// </summary>
    internal const string Images = "ORNSDK/Images/";

    private const string Browser = Images + "Browser/", Signing = Images + "AgreementSigning/", Rating = Images + "AppRating/";
    private const string Login = Images + "Account/UIAccountLogin/", Profile = Images + "Account/UIProfileManagement/";

    /// <summary>
    /// This and the next are made once with the provider, so its callers share them.
    /// </summary>
    public ILoginTypeButtonStyleProvider LoginTypeButtons { get; } = new DefaultLoginTypeButtonsStyleFromResource();
    public IBindingTypeIconProvider BindingTypeIcons { get; } = new DefaultBindingTypeIconsFromResource();

    /// <summary>Before the game has chosen a theme it is none.</summary>
    internal static ORNThemeStyle Style => ORNUIModuleManager.Instance.GetThemeProvider()?.GetThemeStyle() ?? ORNThemeStyle.None;

    /// <summary>
    /// Worked out at each use, so a theme chosen later counts from the next call on; a path fetched
    /// earlier keeps the old one.
    /// </summary>
    private static string Suffix => SuffixOf(Style);

    /// <summary>
    /// Slate grey alone has its own suffix; None and the others share yellow_g.
    /// </summary>
    internal static string SuffixOf(ORNThemeStyle style) => style == ORNThemeStyle.SlateGrey ? "slategrey" : "yellow_g";

    /// <summary>
    /// Apple in slate grey gives bg_apple_slategrey; null, or a type for which Key has no name,
    /// gives bg_device_slategrey.
    /// </summary>
    public string AccountButtonEnabledBackGroundPath(ORNLoginType? loginType) => $"{Login}bg_{Key(loginType) ?? "device"}_{Suffix}";
    /// <summary>
    /// A type with a name of its own gets the same path as when enabled; the fallback differs, as
    /// in bg_device_disable_yellow_g.
    /// </summary>
    public string AccountButtonDisabledBackGroundPath(ORNLoginType? loginType) => $"{Login}bg_{Key(loginType) ?? "device_disable"}_{Suffix}";

    public string AccountRealNameAuthorizedIconPath() => $"{Profile}account_manager_realname_icon_{Suffix}";
    public string AccountRealNameUnauthorizedIconPath() => $"{Profile}account_manager_unrealname_icon_{Suffix}";
    /// <summary>
    /// None has to be asked for before the suffix is used, which would make it yellow: without a
    /// theme the stars are plain empty_rate and rate.
    /// </summary>
    public string AppRatingStarNormalIconPath() => Rating + (Style == ORNThemeStyle.None ? "empty_rate" : "apprating_star_nomal_" + Suffix);
    /// <summary>
    /// The spellings "nomal" and "hightlight" are part of the paths, and
    /// ORNStandardNegativeSubmitRatingBehaviour writes them too; they can change only together with
    /// the pictures' names.
    /// </summary>
    public string AppRatingStarHighLightIconPath() => Rating + (Style == ORNThemeStyle.None ? "rate" : "apprating_star_hightlight_" + Suffix);
    /// <summary>
    /// The browser's pictures carry no suffix and look the same in each theme. "brower" belongs to
    /// their paths and can't be respelled here alone.
    /// </summary>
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
    /// <summary>
    /// Selected in slate grey this ends in agreement_sign_select_bg_slategrey.
    /// </summary>
    public string AgreementToggleBgImagePath(bool selected) => $"{Signing}agreement_sign_{(selected ? "select" : "unselect")}_bg_{Suffix}";

    /// <summary>
    /// Made anew at each call, so colours and pictures fit the theme of that moment. Without a
    /// theme the text is black on the yellow_g pictures, as SuffixOf treats None like yellow.
    /// </summary>
    public ORNButtonStyle AgreementButtonAgree() => new()
    {
        TextColor = Style == ORNThemeStyle.SlateGrey ? Color.White : Color.Black,
        TextDisabledColor = Color.White,
        BackgroundPath = $"{Signing}agreement_sign_agree_pure_enable_{Suffix}",
        BackgroundDisabledPath = $"{Signing}agreement_sign_agree_pure_unable_{Suffix}",
    };

    /// <returns>null for the device's own account and for those without a picture</returns>
    private static string? Key(ORNLoginType? type) =>
        type == ORNLoginType.Apple ? "apple"
        : type == ORNLoginType.ORNAccount ? "account"
        : type == ORNLoginType.Facebook ? "facebook"
        : type == ORNLoginType.GooglePlus ? "google"
        : type == ORNLoginType.GameCenter ? "gamecenter"
        : type == ORNLoginType.GooglePGS ? "google_pgs"
        : type == ORNLoginType.Huawei ? "huawei"
        : type == ORNLoginType.Steam ? "steam"
        : type == ORNLoginType.VK ? "vk"
        : type == ORNLoginType.Wechat ? "wechat"
        : null;
}
