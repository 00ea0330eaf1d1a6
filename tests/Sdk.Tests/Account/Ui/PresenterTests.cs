using System;
using System.Collections.Generic;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account.Ui;

/// <summary>What a player reads when a login fails, and what the game hears once he has.</summary>
public sealed class PresenterTests : IDisposable
{
    private readonly AccountPanelStage stage = new();
    private readonly List<string> told = [];
    private readonly Panel panel;

    public PresenterTests() => panel = new Panel(told);

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("115514", "Please sign in to Game Center")]
    [InlineData("114203", "")]
    [InlineData("115510", "The login didn’t work.\n(115510); failed 115510")]
    [InlineData("110103", "Player 7 has been banned.\n(110103); failed 110103")]
    public void OfASwitchThatFails(string code, string expected)
    {
        var model = new AccountSwitchingUIModel(AccountStage.Module.Guideline, null, null, error => told.Add("failed " + error.GetCode()));
        new AccountSwitchingUIPresenter(panel, model).LoginResult(ORNError.Error(code), null, "7");
        Assert.StartsWith(expected, string.Join("; ", told));
        Assert.Equal(expected.Length == 0, told.Count == 0);
    }

    [Theory]
    [InlineData("115518", "Please sign in to Game Center")]
    [InlineData("114103", "")]
    [InlineData("115511", "failed 115511")]
    [InlineData("110103", "failed 110103; The login didn’t work.\n(110103)")]
    public void OfALoginAfterTheSessionThatFails(string code, string expected)
    {
        var model = new AccountExpiredUIModel(AccountStage.Module.Guideline, null, null, null, error =>
        {
            told.Add("failed " + error.GetCode());
            throw new InvalidOperationException("The game fails");
        });
        new AccountExpiredUIPresenter(panel, model).HandleLoginResult(ORNError.Error(code), null, "7");
        Assert.StartsWith(expected, string.Join("; ", told));
        Assert.Equal(expected.Length == 0, told.Count == 0);
    }

    /// <summary>The platform answers without saying who the player is, and that ends the login like any other failure.</summary>
    [Theory]
    [InlineData(ORNThirdPartyAccountProfileResult.Canceled, "115510")]
    [InlineData(ORNThirdPartyAccountProfileResult.Error, "115509")]
    [InlineData(ORNThirdPartyAccountProfileResult.Success, "115509")]
    public void ASignInWithoutAProfileEndsTheLogin(ORNThirdPartyAccountProfileResult answer, string code)
    {
        List<string> ends = [];
        var scene = new ORNPreparingLoginScene(stage.Game.Kernel.Kungfu.Configuration, (error, _, _) => ends.Add(error.GetCode()));
        var model = new AccountLoginUIModel(scene, null, new() { [ORNLoginType.Facebook] = new Silent(answer) }, null);
        var presenter = new AccountLoginUIPresenter(panel, model);
        presenter.LoginButtonClicked(ORNLoginType.Facebook);
        presenter.LoginButtonClicked(ORNLoginType.Facebook);
        Assert.Equal([code, code], ends);
        Assert.Equal(code == "115510" ? 0 : 2, told.Count);
    }

    private sealed class Silent(ORNThirdPartyAccountProfileResult answer) : ORNThirdAccountProfileDelegate
    {
        public void Get(ORNThirdAccountProfileResultDelegate? resultDelegate) => resultDelegate!(answer, null);
    }

    /// <summary>Whoever reads a message also touches its button.</summary>
    private sealed class Panel(List<string> told) : IAccountSwitchingView, IAccountExpiredView, IAccountLoginView
    {
        void IORNErrorView.ShowErrorMessage(string? title, string? content, string? errorCode, bool showClose) => told.Add(content!);

        void IORNErrorView.ShowErrorMessage(ORNSimpleErrorDialogProvider provider)
        {
            told.Add(provider.Message!);
            provider.OKButtonAction?.Invoke();
        }

        void IORNLoadingView.UpdateLoadingState(bool isLoading)
        {
        }

        void IAccountSwitchingView.SetPresenter(AccountSwitchingUIPresenter presenter)
        {
        }

        void IAccountExpiredView.SetPresenter(AccountExpiredUIPresenter presenter)
        {
        }

        void IAccountLoginView.SetPresenter(AccountLoginUIPresenter presenter)
        {
        }

        public void ShowUIPanel()
        {
        }

        public void CloseUIPanel()
        {
        }

        public void UpdateAccountInfo(AccountInfo accountInfo)
        {
        }

        public void UpdateAccountInfo(List<ORNLoginType>? supportedLoginTypes, ORNLoginType lastLoginType)
        {
        }
    }
}
