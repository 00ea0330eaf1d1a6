using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using Xunit;

namespace Brimhold.Sdk.Tests.Account.Ui;

/// <summary>The panels as players touch them, against the services.</summary>
public class AccountPanelTests
{
    private const string Yes = "ErrorTipDialog.OK", No = "ErrorTipDialog.Close", Question = "ErrorTipDialog.Message";
    private const string Switching = "ORNAccountUI.AccountSwitching.Title", Login = "AccountLoginPanel.Root", Profile = "ORNAccountUI.ProfileManagement.Title";

    private static bool IsOpen(string name) => GameObject.Find(name) != null;

    /// <summary>"No" leaves everything as it was, and the second "yes" counts like a first one.</summary>
    [Fact]
    public void WhoSwitchesIsAskedAndComesBack()
    {
        using var stage = new AccountPanelStage();
        AccountPanelStage.Ui.ShowAccountSwitchPanel();
        stage.Name = null;
        stage.Choose("Google");
        Assert.False(IsOpen(Question));
        stage.Name = "anna";
        stage.Choose("Google");
        stage.Touch(No);
        Assert.Equal(stage.Guest, AccountPanelStage.Player);
        stage.Choose("Google");
        stage.Touch(Yes);
        stage.Game.Kernel.Stage.Until(() => !IsOpen(Switching));
        var anna = AccountPanelStage.Player;
        Assert.NotEqual(stage.Guest, anna);
        Assert.Equal("Switching to " + anna, stage.Heard());

        AccountPanelStage.Ui.ShowAccountSwitchPanel();
        stage.Choose("Google");
        stage.Await(Question);
        Assert.Equal("You are already logged in with this account.", AccountPanelStage.Text(Question));
        stage.Touch(Yes);
        stage.Choose("Guest");
        stage.Await(Question);
        Assert.Equal($"Do you want to go on as player {stage.Guest}?", AccountPanelStage.Text(Question));
        stage.Touch(Yes);
        stage.Game.Kernel.Stage.Until(() => !IsOpen(Switching));
        Assert.Equal("Switching to " + stage.Guest, stage.Heard());
    }

    [Fact]
    public void WhoseSessionHasEndedLogsInAgainOnOnePanel()
    {
        using var stage = new AccountPanelStage();
        for (var time = 0; time < 2; time++)
        {
            AccountPanelStage.Ui.ShowReLoginPanel(ReloginType.Kick);
            AccountPanelStage.Ui.ShowReLoginPanel(ReloginType.Expire);
            stage.Await(Question);
            Assert.StartsWith("You have logged in on another device.", AccountPanelStage.Text(Question));
            Assert.False(IsOpen(No));
            stage.Touch(Yes);
            Assert.False(IsOpen(Question));
            stage.Await(Login);
        }
        // Nothing but a login leads on, and the back key doesn't reach what lies behind.
        Assert.True(UIStackManager.Instance.OnBackKeyPressed());
        Assert.True(IsOpen(Login));
        stage.Choose("Google");
        stage.Touch(No);
        Assert.True(IsOpen(Login));
        stage.Choose("Google");
        stage.Touch(Yes);
        stage.Game.Kernel.Stage.Until(() => !IsOpen(Login));
        Assert.NotEqual(stage.Guest, AccountPanelStage.Player);
        Assert.Equal("ReLogin to " + AccountPanelStage.Player, stage.Heard());
    }

    /// <summary>The game server has sent him back. Then the support's page asks for a token, and his key is refused there, too.</summary>
    [Fact]
    public void WhoIsLoggingInAgainIsNotSentToLogInAgain()
    {
        using var stage = new AccountPanelStage();
        var heard = stage.Game.Heard;
        AccountPanelStage.Ui.ShowReLoginPanel(ReloginType.Expire);
        stage.Touch(Yes);
        stage.Await(Login);
        AskForAToken();
        Assert.Empty(heard);
        stage.Choose("Google");
        stage.Touch(Yes);
        stage.Game.Kernel.Stage.Until(() => !IsOpen(Login));
        heard.Clear();
        AskForAToken();
        Assert.Equal([$"ended:110102:{AccountPanelStage.Player}"], heard);

        void AskForAToken()
        {
            stage.Game.Services.SetNext(AccountStage.SsoToken, ServiceAnswer.Refusal(910, "No"));
            AccountStage.Session.SetSSOTokenExpirationTime(0);
            var hasEnded = false;
            AccountStage.Session.RequestSSOTokenForWeb("test", (_, _) => hasEnded = true);
            stage.Game.Kernel.Stage.Until(() => hasEnded);
        }
    }

    [Fact]
    public void WhoIsBannedIsLoggedOutAndMayLeaveOrGoOnAsSomebodyElse()
    {
        using var stage = new AccountPanelStage();
        AccountPanelStage.Ui.ShowAccountBannedPanel(() => stage.Game.Heard.Add("left"));
        Assert.True(AccountStage.Session.IsSessionExpired());
        stage.Touch("ErrorTipDialog.Right");
        Assert.Equal("left", stage.Heard());
        AccountPanelStage.Ui.ShowAccountBannedPanel(null);
        stage.Touch("ErrorTipDialog.Left");
        stage.Choose("Guest");
        stage.Game.Kernel.Stage.Until(() => !IsOpen(Login));
        Assert.Equal("ReLogin to " + stage.Guest, stage.Heard());
    }

    [Fact]
    public void ABoundAccountIsShownAndMakesThePlayerSafe()
    {
        using var stage = new AccountPanelStage();
        var other = stage.Game.Switch("ben").GetUserId();
        // What isn't known isn't shown as missing.
        stage.Game.Services.SetNext(AccountStage.Bindings, ServiceAnswer.Refusal(7, "No"));
        AccountPanelStage.Ui.ShowProfileManagementPanel();
        stage.Touch(Yes);
        Assert.False(IsOpen(Profile));
        AccountPanelStage.Ui.ShowProfileManagementPanel();
        stage.Await(Profile);
        Assert.Equal(["ben", "Guest: Not linked"], [Row("Google"), "Guest: " + Row("Guest")]);
        stage.Game.Switch("cleo");
        stage.Seconds(0.5f);
        // Whoever comes next sees his own.
        Assert.False(IsOpen(Profile));

        AccountPanelStage.Ui.ShowAccountSwitchPanel();
        stage.Choose("Guest");
        stage.Touch(Yes);
        stage.Game.Kernel.Stage.Until(() => !IsOpen(Switching));
        stage.Heard();
        AccountPanelStage.Ui.ShowProfileManagementPanel();
        stage.Await(Profile);
        Assert.True(IsOpen("ORNAccountUI.ProfileManagement.Security"));
        stage.Name = null;
        stage.Choose("Link");
        Assert.False(IsOpen(Question));
        stage.Name = "ben";
        stage.Choose("Link");
        stage.Await(Question);
        Assert.Equal($"This account already belongs to player {other}.", AccountPanelStage.Text(Question));
        stage.Touch(Yes);
        stage.Name = "dora";
        stage.Choose("Link");
        stage.Game.Kernel.Stage.Until(() => Row("Google") == "dora");
        Assert.Equal("not bound, bound", stage.Heard());
        Assert.False(IsOpen("ORNAccountUI.ProfileManagement.Security"));
        Assert.Equal("This device", Row("Guest"));
        Assert.Single(GameObject.FindAll<LoginedDeviceItemBehaviour>());
        stage.Touch("ORNAccountUI.ProfileManagement.Panel.Close");
        Assert.True(UIStackManager.Instance.IsEmpty);

        static string? Row(string way) => GameObject.FindAll<BindItemBehaviour>()
            .Single(row => row.GetComponentsInChildren<Text>().Any(text => text.text == way))
            .GetComponentsInChildren<Text>().FirstOrDefault(text => text.Name == "AccountManager.Bind.Item.BindView")?.text;
    }

    [Fact]
    public void WithoutDialogsOrPanelsNothingIsLeftBehind()
    {
        using var stage = new AccountPanelStage();
        var panels = AccountPanelStage.Ui;
        var dialogs = ORNUIFramework.Instance.ErrorDialogUtils;
        ORNUIFramework.Instance.ErrorDialogUtils = null;
        panels.ShowReLoginPanel(ReloginType.Expire);
        ORNUIFramework.Instance.ErrorDialogUtils = dialogs;
        panels.ShowReLoginPanel(ReloginType.Expire);
        stage.Touch(Yes);
        Assert.True(IsOpen(Login));

        panels.SetThirdAccountProfileDelegates(null);
        Assert.Contains("thirdAccountProfileDelegates", Assert.Throws<ArgumentException>(panels.ShowProfileManagementPanel).Message);
        panels.SetThirdAccountProfileDelegates(new() { [ORNLoginType.GooglePlus] = stage });
        panels.Destroy();
        panels.ShowAccountSwitchPanel();
        stage.Seconds(0.5f);
        Assert.False(IsOpen(Switching));
    }

    /// <summary>Set BRIMHOLD_SHOTS to look at them.</summary>
    [Theory]
    [InlineData("en", 720, 1280)]
    [InlineData("ar", 720, 1280)]
    [InlineData("ar", 1280, 720)]
    [InlineData("th", 1000, 1000)]
    public void EveryPanelReadsTheWayThatItsLanguageRuns(string language, int width, int height)
    {
        using var stage = new AccountPanelStage(language, width, height);
        AccountPanelStage.Ui.ShowProfileManagementPanel();
        stage.Await(Profile);
        stage.Picture($"profile-{language}-{width}");
        Check("ORNAccountUI.ProfileManagement.UserId.Label", "ORNAccountUI.ProfileManagement.UserId.Value");
        Check("AccountManager.Bind.Item.AccountType", "AccountManager.Bind.Item.BindAction");
        stage.Touch("ORNAccountUI.ProfileManagement.Switch");
        stage.Await(Switching);
        stage.Picture($"switching-{language}-{width}");
        Check("ORNAccountUI.AccountSwitching.LoginType.Desc", "ORNAccountUI.AccountSwitching.LoginType.Current");
        Check("Contents/Image", "Contents/Text");
        AccountPanelStage.Ui.ShowReLoginPanel(ReloginType.Expire);
        stage.Touch(Yes);
        stage.Await(Login);
        stage.Picture($"login-{language}-{width}");

        void Check(string first, string second) =>
            Assert.Equal(language == "ar", GameObject.Find(first)!.Transform.Position.x > GameObject.Find(second)!.Transform.Position.x);
    }
}
