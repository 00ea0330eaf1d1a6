using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;

namespace Brimhold.Sdk.Account;

/// <summary>
/// How the button of each way to log in looks: as the game wants it, else as the theme has it. A way without any look gets white text and
/// no pictures.
/// </summary>
public abstract class LoginButtonStyleSelector
{
    public const string TAG = "LoginButtonStyleSelector";

    private readonly Dictionary<ORNLoginType, ORNButtonStyle>? customLoginButtonStyles;
    private readonly Dictionary<ORNLoginType, ORNButtonStyle> loginButtonStyles = [];

    /// <param name="customLoginButtonStyles">The game's own.</param>
    /// <param name="styles">The theme's, if there is one.</param>
    protected LoginButtonStyleSelector(Dictionary<ORNLoginType, ORNButtonStyle>? customLoginButtonStyles, ILoginTypeButtonStyleProvider? styles)
    {
        this.customLoginButtonStyles = customLoginButtonStyles;
        if (styles == null)
            return;
        loginButtonStyles[ORNLoginType.Apple] = styles.Apple();
        loginButtonStyles[ORNLoginType.ORNAccount] = styles.OrnAccount();
        loginButtonStyles[ORNLoginType.Facebook] = styles.Facebook();
        loginButtonStyles[ORNLoginType.Guest] = styles.Device();
        loginButtonStyles[ORNLoginType.GooglePlus] = styles.Google();
        loginButtonStyles[ORNLoginType.GameCenter] = styles.GameCenter();
        loginButtonStyles[ORNLoginType.Huawei] = styles.HuaWei();
        loginButtonStyles[ORNLoginType.Steam] = styles.Steam();
        loginButtonStyles[ORNLoginType.VK] = styles.VK();
        loginButtonStyles[ORNLoginType.Wechat] = styles.WeChat();
        loginButtonStyles[ORNLoginType.GooglePGS] = styles.GooglePGS();
    }

    public Sprite? BackGroundEnable(ORNLoginType type) => Load(Find(type)?.BackgroundPath);
    public Sprite? BackGroundUnenable(ORNLoginType type) => Load(Find(type)?.BackgroundDisabledPath);
    public Sprite? TypeIcon(ORNLoginType type) => Load(Find(type)?.IconPath);
    public Sprite? TypeIconDisable(ORNLoginType type) => Load(Find(type)?.IconDisabledPath);
    public Color TextColor(ORNLoginType type) => Find(type)?.TextColor ?? Color.White;
    public Color TextColorDisable(ORNLoginType type) => Find(type)?.TextDisabledColor ?? Color.White;

    protected abstract Sprite? LoadSprite(string path);

    private ORNButtonStyle? Find(ORNLoginType type) =>
        customLoginButtonStyles != null && customLoginButtonStyles.TryGetValue(type, out var own) ? own : loginButtonStyles.GetValueOrDefault(type);

    private Sprite? Load(string? path) => string.IsNullOrEmpty(path) ? null : LoadSprite(path);
}

/// <summary>The looks of the theme that the panels' manager has, through the panels' loader.</summary>
public class MarloLoginButtonStyleSelector(Dictionary<ORNLoginType, ORNButtonStyle>? customStyles)
    : LoginButtonStyleSelector(customStyles, ORNUIModuleManager.Instance.GetDynamicAssetsProvider()?.LoginTypeButtons)
{
    protected override Sprite? LoadSprite(string path) => ORNUIFramework.Instance.AssetLoader?.LoadAsset<Sprite>(path);
}
