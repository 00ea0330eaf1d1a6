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

public class DefaultBindingTypeIconsFromResource : IBindingTypeIconProvider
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

    private static string Icon(string name) =>
        $"{DefaultDynamicAssetsFromResourceProvider.Images}Account/UIProfileManagement/account_manager_{name}_icon_{DefaultDynamicAssetsFromResourceProvider.Suffix}";
}

public class DefaultLoginTypeButtonsStyleFromResource : ILoginTypeButtonStyleProvider
{
    private const string Backgrounds = DefaultDynamicAssetsFromResourceProvider.Images + "Account/UIAccountLogin/bg_";
    private const string Icons = DefaultDynamicAssetsFromResourceProvider.Images + "Account/UIAccountSwitching/account_switching_icon_";

    private static bool IsGrey => DefaultDynamicAssetsFromResourceProvider.Style == ORNThemeStyle.SlateGrey;

    public ORNButtonStyle Apple() => Make("apple", Color.White);
    public ORNButtonStyle OrnAccount() => Make("account", IsGrey ? Color.White : Color.Black, "orn");
    public ORNButtonStyle Facebook() => Make("facebook", Color.White);
    public ORNButtonStyle Google() => Make("google", Color.Black);
    public ORNButtonStyle GameCenter() => Make("gamecenter", Color.Black);
    public ORNButtonStyle HuaWei() => MakeWithoutDisabledIcon("huawei");
    public ORNButtonStyle Steam() => MakeWithoutDisabledIcon("steam");
    public ORNButtonStyle VK() => MakeWithoutDisabledIcon("vk");
    public ORNButtonStyle WeChat() => MakeWithoutDisabledIcon("wechat");
    public ORNButtonStyle GooglePGS() => MakeWithoutDisabledIcon("google_pgs");

    public ORNButtonStyle Device()
    {
        var style = Make("device", Color.White, "device_light");
        style.TextDisabledColor = new Color(1, 1, 1, 0.6f);
        style.BackgroundDisabledPath = Background("device_disable");
        style.IconDisabledPath = Icon("device_disable");
        return style;
    }

    /// <param name="icon">null when it is called like the background.</param>
    private static ORNButtonStyle Make(string name, Color text, string? icon = null) => new()
    {
        TextColor = text,
        TextDisabledColor = text,
        BackgroundPath = Background(name),
        BackgroundDisabledPath = Background(name),
        IconPath = Icon(icon ?? name),
        IconDisabledPath = Icon(icon ?? name),
    };

    private static ORNButtonStyle MakeWithoutDisabledIcon(string name)
    {
        var style = Make(name, Color.White);
        style.IconDisabledPath = null;
        return style;
    }

    private static string Background(string name) => $"{Backgrounds}{name}_{DefaultDynamicAssetsFromResourceProvider.Suffix}";

    private static string Icon(string name) => $"{Icons}{name}_{(IsGrey ? "slate_grey" : "yellow_g")}";
}
