using System;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

/// <summary>Where the panels' templates and pictures are found.</summary>
public sealed class ThemeTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        ORNUIModuleManager.Instance.SetThemeProvider(new ORNDefaultThemeProviderFromResource(ORNThemeStyle.YellowG, false));
        stage.Dispose();
    }

    [Fact]
    public void TemplatesGoByThemeAndFormOfTheScreen()
    {
        var yellow = new ORNDefaultThemeProviderFromResource(ORNThemeStyle.YellowG, true);
        Assert.Equal("ORNSDK/Prefabs/Account/AccountUIAccountLoginPanelPortraitYellowG", yellow.AccountThemeProvider().AccountExpiredLoginPanelPath);
        Assert.Equal("ORNSDK/Prefabs/Tools/LoadingDialogYellowG", yellow.CommonDialogThemeProvider().LoadingDialogPath);
        var grey = new ORNDefaultThemeProviderInScene(ORNThemeStyle.SlateGrey, false);
        Assert.Equal("AppRatingStandardPraiseDialogSlateGrey", grey.AppRatingThemeProvider().AppRatingStandardPraiseRatingPanelPath);
        Assert.Equal("", new ORNDefaultThemeProviderInScene(ORNThemeStyle.None, true).PlatformToolsThemeProvider().ShowSystemPermissionDialogPanelPath);
    }

    [Fact]
    public void PicturesFollowAThemeThatChanges()
    {
        IORNDynamicAssetsProvider pictures = new DefaultDynamicAssetsFromResourceProvider();
        string Pictures() => string.Join(' ',
            pictures.AccountButtonDisabledBackGroundPath(ORNLoginType.Guest),
            pictures.AccountButtonEnabledBackGroundPath(ORNLoginType.Steam),
            pictures.AccountButtonEnabledBackGroundPath(ORNLoginType.Twitter),
            pictures.BindingTypeIcons.GooglePGS(),
            pictures.LoginTypeButtons.Device().IconDisabledPath,
            pictures.LoginTypeButtons.OrnAccount().IconPath).Replace("ORNSDK/Images/", "", StringComparison.Ordinal);
        ORNUIModuleManager.Instance.SetThemeProvider(new ORNDefaultThemeProviderFromResource(ORNThemeStyle.SlateGrey, true));
        Assert.Equal(
            "Account/UIAccountLogin/bg_device_disable_slategrey Account/UIAccountLogin/bg_steam_slategrey Account/UIAccountLogin/bg_device_slategrey "
            + "Account/UIProfileManagement/account_manager_google_pgs_icon_slategrey "
            + "Account/UIAccountSwitching/account_switching_icon_device_disable_slate_grey Account/UIAccountSwitching/account_switching_icon_orn_slate_grey",
            Pictures());
        ORNUIModuleManager.Instance.SetThemeProvider(new ORNDefaultThemeProviderFromResource(ORNThemeStyle.YellowG, true));
        Assert.DoesNotContain("grey", Pictures());
        Assert.Null(pictures.LoginTypeButtons.HuaWei().IconDisabledPath);
    }

    [Theory]
    [InlineData("AccountUIAccountSwitchingPanelPortraitSlateGrey(Clone)", "AccountUIAccountSwitchingPanel")]
    [InlineData("ComplianceDialogYellowG(Clone)", "ComplianceDialog")]
    [InlineData("AgreementSignListDialogRoot", "")]
    [InlineData("HomeScreen", "")]
    public void PanelsAreKnownByTheirTemplates(string name, string panels) => Assert.Equal(panels, string.Join(' ', UIPrefabLogger.PanelsIn(name)));
}
