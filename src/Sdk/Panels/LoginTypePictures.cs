/*
 * Builds picture paths and button styles for each way to log in, from a fixed path prefix, a short
 * name and a suffix that depends on the theme. One class answers with the icon paths of bound
 * accounts, the other with whole ORNButtonStyle objects for the login buttons. Both take an
 * optional theme; with null they read DefaultDynamicAssetsFromResourceProvider.Style at each call.
 * What they return is therefore a snapshot: after a change of theme a caller has to ask again.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>The sign of each kind of account among those that a player has bound.</summary>
public interface IBindingTypeIconProvider
{
    string Apple();
    string OrnAccount();
    string Facebook();
    string Device();
    string Google();
    string GameCenter();
    string HuaWei();
    string Steam();
    string VK();
    string WeChat();
    string GooglePGS();
}

/// <summary>How the button of each way to log in looks.</summary>
public interface ILoginTypeButtonStyleProvider
{
    ORNButtonStyle Apple();
    ORNButtonStyle OrnAccount();
    ORNButtonStyle Facebook();
    ORNButtonStyle Device();
    ORNButtonStyle Google();
    ORNButtonStyle GameCenter();
    ORNButtonStyle HuaWei();
    ORNButtonStyle Steam();
    ORNButtonStyle VK();
    ORNButtonStyle WeChat();
    ORNButtonStyle GooglePGS();
}

/// <param name="style">null is the theme of the moment.</param>
public class DefaultBindingTypeIconsFromResource(ORNThemeStyle? style = null) : IBindingTypeIconProvider
{
    public string Apple() => Icon("apple");
    public string OrnAccount() => Icon("account");
    public string Facebook() => Icon("facebook");
    public string Device() => Icon("device");
    public string Google() => Icon("google");
    public string GameCenter() => Icon("gamecenter");
    public string HuaWei() => Icon("huawei");
    public string Steam() => Icon("steam");
    public string VK() => Icon("vk");
    public string WeChat() => Icon("wechat");
    public string GooglePGS() => Icon("google_pgs");

    /// <summary>
    /// For "google_pgs" this gives Images, then
    /// "Account/UIProfileManagement/account_manager_google_pgs_icon_", then the theme's suffix. The
    /// name must match the picture's name in the resources, since nothing here checks that it
    /// exists.
    /// </summary>
    private string Icon(string name) => $"{DefaultDynamicAssetsFromResourceProvider.Images}Account/UIProfileManagement/account_manager_{name}_icon_"
        + DefaultDynamicAssetsFromResourceProvider.SuffixOf(style ?? DefaultDynamicAssetsFromResourceProvider.Style);
}

/// <param name="style">null is the theme of the moment.</param>
public class DefaultLoginTypeButtonsStyleFromResource(ORNThemeStyle? style = null) : ILoginTypeButtonStyleProvider
{
    private const string Backgrounds = DefaultDynamicAssetsFromResourceProvider.Images + "Account/UIAccountLogin/bg_";
    private const string Icons = DefaultDynamicAssetsFromResourceProvider.Images + "Account/UIAccountSwitching/account_switching_icon_";

    private ORNThemeStyle Style => style ?? DefaultDynamicAssetsFromResourceProvider.Style;

    private bool IsGrey => Style == ORNThemeStyle.SlateGrey;

    public ORNButtonStyle Apple() => Make("apple", Color.White);
    /// <summary>
    /// The background goes by "account" but the icon by "orn", hence the third argument. The text
    /// is white on SlateGrey and black on other themes.
    /// </summary>
    public ORNButtonStyle OrnAccount() => Make("account", IsGrey ? Color.White : Color.Black, "orn");
    public ORNButtonStyle Facebook() => Make("facebook", Color.White);
    public ORNButtonStyle Google() => Make("google", Color.Black);
    public ORNButtonStyle GameCenter() => Make("gamecenter", Color.Black);
    public ORNButtonStyle HuaWei() => MakeWithoutDisabledIcon("huawei");
    public ORNButtonStyle Steam() => MakeWithoutDisabledIcon("steam");
    public ORNButtonStyle VK() => MakeWithoutDisabledIcon("vk");
    public ORNButtonStyle WeChat() => MakeWithoutDisabledIcon("wechat");
    public ORNButtonStyle GooglePGS() => MakeWithoutDisabledIcon("google_pgs");

    /// <summary>
    /// Make gives the disabled state the same look as the enabled one, so the three disabled values
    /// are replaced afterwards: white text at 0.6 opacity, and the "device_disable" background and
    /// icon. The enabled icon is "device_light", while the enabled background stays "device".
    /// </summary>
    public ORNButtonStyle Device()
    {
        var device = Make("device", Color.White, "device_light");
        device.TextDisabledColor = new Color(1, 1, 1, 0.6f);
        device.BackgroundDisabledPath = Background("device_disable");
        device.IconDisabledPath = Icon("device_disable");
        return device;
    }

    /// <param name="icon">null when it is called like the background.</param>
    private ORNButtonStyle Make(string name, Color text, string? icon = null) => new()
    {
        TextColor = text,
        TextDisabledColor = text,
        BackgroundPath = Background(name),
        BackgroundDisabledPath = Background(name),
        IconPath = Icon(icon ?? name),
        IconDisabledPath = Icon(icon ?? name),
    };

    /// <summary>
    /// Make would repeat the enabled icon for the disabled state; here that path becomes null,
    /// while the disabled text and background still equal the enabled ones.
    /// </summary>
    private ORNButtonStyle MakeWithoutDisabledIcon(string name)
    {
        var made = Make(name, Color.White);
        made.IconDisabledPath = null;
        return made;
    }

    private string Background(string name) => $"{Backgrounds}{name}_{DefaultDynamicAssetsFromResourceProvider.SuffixOf(Style)}";

    /// <summary>
    /// Icons have just two suffixes, unlike backgrounds, which use SuffixOf. Icon("orn") ends in
    /// "orn_slate_grey" on SlateGrey and in "orn_yellow_g" on any other theme, so a theme added
    /// later would get the second set.
    /// </summary>
    private string Icon(string name) => $"{Icons}{name}_{(IsGrey ? "slate_grey" : "yellow_g")}";
}
