using System;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Foundation.Web;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>The publisher's own account, from the button to the player's return.</summary>
public sealed class PassportTests : IDisposable
{
    private readonly SignInStage stage = new();

    public void Dispose() => stage.Dispose();

    private void Bind() => SignInStage.Guideline.GetAccountBindScene().GetORNAccountBindingSceneV2().Bind((error, user) =>
        stage.Heard.Add($"{error.GetReadableUniqueCode()} {user}".Trim()));

    /// <summary>Logs in to whoever the account belongs to, or makes him.</summary>
    private void LogIn() => SignInStage.Guideline.GetAccountLoginScene().GetORNAccountLoginSceneV2().CheckCandidate((error, result, context) =>
    {
        void Tell(ORN.Core.Error.ORNError failure, ORN.Core.Components.Session.ORNSession? session, string? banned) =>
            stage.Heard.Add($"{failure.GetReadableUniqueCode()} {session?.GetUserId()}{banned}".Trim());
        if (result == null)
            Tell(error, null, null);
        else if (result.HasBound)
            context!.Login(Tell);
        else
            context!.CreateAndLogin(Tell);
    });

    [Fact]
    public void AnAccountThatAGuestHasBoundBringsHimBack()
    {
        Bind();
        stage.Choose("Ysolde");
        Assert.Equal("0", stage.Game.Result());
        LogIn();
        stage.Choose("Somebody new");
        var other = stage.Game.Result();
        Assert.NotEqual("0 " + stage.Guest, other);
        Assert.True(AccountStage.Session.IsAccountNewlyCreated());
        Bind();
        stage.Choose("Ysolde");
        Assert.Equal("111411-12204 " + stage.Guest, stage.Game.Result());
        LogIn();
        stage.Choose("Ysolde");
        Assert.Equal("0 " + stage.Guest, stage.Game.Result());
        // Also after the program's next start.
        Assert.Equal(stage.Guest, stage.Game.Start());
        Assert.Null(SignInStage.Page);
    }

    [Fact]
    public void OnlyThePublishersOwnPageSaysWhoThePlayerIs()
    {
        Bind();
        stage.Choose("Ysolde", false);
        var web = new Uri(SignInStage.Address);
        stage.Lead("https://elsewhere.example/embed/result?code=0&token=maren.1");
        stage.Game.Kernel.Stage.Frame(10);
        Assert.Empty(stage.Heard);
        stage.Lead($"https://{web.Host}/embed/result?code=950&token=maren.1");
        Assert.Equal("114102-950", stage.Game.Result());
    }

    [Fact]
    public void EachWayToSayNoIsToldOnce()
    {
        foreach (var refuse in (Action[])[() => stage.Choose("Not now"), SignInStage.Close, () => SignInStage.Page!.GetComponent<PageView>()!.FunctionCalled!("closeView", "[]")])
        {
            LogIn();
            stage.Choose("Ysolde", false);
            refuse();
            Assert.StartsWith("114103", stage.Game.Result());
            Assert.Equal(stage.Guest, AccountStage.Session.GetUserId());
        }
    }

    [Fact]
    public void WhoBeginsAnotherSignInHasLeftTheFirst()
    {
        Bind();
        stage.Choose("Ysolde", false);
        LogIn();
        Assert.Equal("114103-0", stage.Game.Result());
        stage.Choose("Corwin");
        var other = stage.Game.Result();
        Assert.StartsWith("0 ", other);
        Assert.NotEqual("0 " + stage.Guest, other);
        Assert.Null(SignInStage.Page);
    }

    /// <summary>The phone tells all activities' results to everybody.</summary>
    [Fact]
    public void ResultsOfOtherActivitiesDontEndTheSignIn()
    {
        foreach ((var result, var error) in (ReadOnlySpan<(int, string)>)[(16899, "114103-0"), (-1, "114101-114101")])
        {
            Bind();
            GameActivity.currentActivity.SendResult(7, 0, null);
            GameActivity.currentActivity.SendResult(16641, 16899, null);
            stage.Choose("Ysolde", false);
            Assert.Empty(stage.Heard);
            GameActivity.currentActivity.SendResult(16642, result, null);
            Assert.Equal(error, stage.Game.Result());
        }
    }

    [Fact]
    public void CharactersOfAnAccountAreListedAndAnExpiredOneIsTold()
    {
        Bind();
        stage.Choose("Ysolde");
        stage.Game.Result();
        void Ask() => new PassportRoleLoginFlow(ScenarioOnLogin.Switching, (_, type, roles, _) => stage.Heard.Add($"{type.Name} {string.Join(',', roles!.UserIds)} of {roles.Limit}"))
        {
            LoginCompleted = (error, _, _) => stage.Heard.Add(error.GetReadableUniqueCode()),
        }.Start();
        Ask();
        stage.Choose("Ysolde");
        Assert.Equal($"ornaccount {stage.Guest} of 3", stage.Game.Result());
        Ask();
        stage.Choose("Not now");
        Assert.Equal("114103-0", stage.Game.Result());
        stage.Game.Services.SetNext("/ums/account/client/userid_list", ServiceAnswer.Refusal(910, "No"));
        Ask();
        stage.Choose("Ysolde");
        Assert.Equal("114105-114104", stage.Game.Result());
    }
}
