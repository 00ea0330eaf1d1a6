/*
 * Runs quick logins and records what the game would be told. The class itself plays the game: it
 * is the listener for logins, for the login selection and for error dialogs, and LogIn hands it to
 * a new QuickLoginFlowImpl for the guest login model under test. Reports of these flows go to its
 * own list, while those of stage.Start go to the stage. The results depend on the order of the
 * calls, because the session and the device's account stay from one login to the next.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>What a player meets who can't be logged in at once.</summary>
public sealed class LoginModeTests : IDisposable, QuickLoginListener, EnterLoginSelectFlowListener, IErrorDialogUtils
{
    private readonly AccountStage stage = new();
    private readonly List<string> heard = [];
    private ORNSimpleErrorDialogProvider? dialog;

    public void Dispose() => stage.Dispose();

    void QuickLoginListener.OnLoggedIn(ORNSession session)
    {
        // The id is noted before the exception, so AGameThatFailsHearsOfIt can see both the login
        // and the error that follows it. Only the second member, 70002, sets it off.
        heard.Add(session.GetUserId());
        if (session.GetUserId() == "70002")
            throw new InvalidOperationException("The game fails");
    }

    void QuickLoginListener.OnError(ORNError error) => heard.Add(error.GetReadableUniqueCode());
    void QuickLoginListener.OnBanned(ORNError error, ORNSession? previousSession, string? bannedUserId) => heard.Add("banned " + bannedUserId);
    void QuickLoginListener.OnRenewSessionError(ORNError error) => heard.Add("renewal " + error.GetReadableUniqueCode());
    void EnterLoginSelectFlowListener.OnPreparing(ORNPreparingLoginScene preparingLoginScene, bool supportGuestLogin) => heard.Add($"choose {supportGuestLogin}");
    void IErrorDialogUtils.ShowErrorDialog(ORNSimpleErrorDialogProvider provider) => dialog = provider;
    void IErrorDialogUtils.ShowErrorDialog(string? title, string? message, string? errorCode, bool hideCloseButton) => throw new NotSupportedException();
    void IErrorDialogUtils.RemoveAllErrorDialog() => dialog = null;

    private string LogIn(int model, ORNSession session)
    {
        heard.Clear();
        var flow = new QuickLoginFlowImpl(new ORNConfiguration { GuestLoginModel = (ORNGuestLoginModel)model, EnableQuickLoginWithGooglePGS = true, GooglePGSWebClientId = "client" }, session)
        {
            QuickLoginListener = this,
            EnterLoginSelectFlowListener = this,
        };
        flow.Start();
        // The ten frames after the first report give a second one time to come; it would show up
        // in the joined text.
        stage.Kernel.Stage.Until(() => heard.Count > 0);
        stage.Kernel.Stage.Frame(10);
        return string.Join(", ", heard);
    }

    [Fact]
    public void EachModeLogsInInItsOwnWay()
    {
        stage.Kernel.Initialize();
        Assert.Equal("choose False", LogIn(1, AccountStage.Session));
        // The check fails here and succeeds in the next login, but the device has no account in
        // either case, so no guest login is offered.
        stage.Services.SetNext(AccountStage.CheckDevice, ServiceAnswer.Refusal(7, "No"));
        Assert.Equal("choose False", LogIn(2, AccountStage.Session));
        Assert.Equal("choose False", LogIn(2, AccountStage.Session));
        // Play Games has nobody signed in, and the device logs in.
        Assert.Equal("70001", LogIn(0, AccountStage.Session));
        AccountStage.ForgetSession();
        // The stored session has been erased, so restoring it leaves nobody logged in; with the
        // former session model 2 would log in at once, as it does at the end.
        AccountStage.Module.SessionManager.RestoreAsCurrent();
        // By now the device has an account, which the player must be able to reach.
        Assert.Equal("choose True", LogIn(2, AccountStage.Session));
        // Model 3 logs the device in without asking, and the session that this leaves lets model 2
        // skip the choice.
        Assert.Equal("70001", LogIn(3, AccountStage.Session));
        Assert.Equal("70001", LogIn(2, AccountStage.Session));
    }

    [Fact]
    public void AGameThatFailsHearsOfIt()
    {
        stage.Start();
        stage.Switch("anna");
        // The code comes without the prefix of a renewal or a ban, so the game's own exception
        // reaches it through OnError.
        Assert.Equal("70002, 110104", LogIn(0, AccountStage.Session));
    }

    [Fact]
    public void AFirstStartWithoutAServerOffersToTryAgain()
    {
        KernelStage.Kill("*");
        Assert.StartsWith("110602", stage.Start());
        ORNUIFramework.Instance.ErrorDialogUtils = this;
        foreach (var known in (string[])[AccountErrors.SessionExpired, AccountErrors.SessionInvalidated, AccountErrors.Banned])
            stage.Alert!(ORNError.Error(known), null, null);
        // The three errors above must open no dialog; only the failed connection below does.
        Assert.Null(dialog);
        stage.Alert!(ORNError.Error("110602"), null, null);
        Assert.EndsWith("(110602)", dialog!.Message);
        dialog.RightButtonAction!();
        Assert.StartsWith("110602", stage.Result());
        WebHosts.Map("*", "127.0.0.1", stage.Kernel.Realm.Port);
        // The same dialog's button is pressed a second time: each press begins a new login, and
        // this one finds the realm again.
        dialog.RightButtonAction();
        Assert.Equal("70001", stage.Result());
    }
}
