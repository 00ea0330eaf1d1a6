using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>A guest who gets an account of another platform, with which he can come back from any device.</summary>
public sealed class BindingTests : IDisposable, ThirdPartyAuthorizationAction
{
    private const string BindPath = "/ums/member/binding/with_platform";

    private readonly AccountStage stage = new();
    private readonly List<string> answers = [];
    private OnGetThirdPartyAuthorizationDelegate? signedIn;

    public BindingTests() => stage.Start();

    public void Dispose() => stage.Dispose();

    void ThirdPartyAuthorizationAction.GetProfile(OnGetThirdPartyAuthorizationDelegate? getThirdPartyAuthorizationDelegate) => signedIn = getThirdPartyAuthorizationDelegate;

    private void Begin() => new ThirdPartyBindingTask(this).Bind(bound => answers.Add("bound " + bound?.GetKey()),
        (error, user) => answers.Add($"{error.GetReadableUniqueCode()} belongs to {user}"), error => answers.Add(error.GetReadableUniqueCode()));

    private string SignIn(string name)
    {
        var profile = new ORNGoogleAccountAuthenticationProfile();
        profile.SetToken(name + ".1");
        signedIn!(ORNError.NoneError(), profile);
        stage.Kernel.Stage.Until(() => answers.Count > 0);
        stage.Kernel.Stage.Frame(10);
        var all = string.Join(", ", answers);
        answers.Clear();
        return all;
    }

    [Fact]
    public void ABoundAccountLeadsToItsPlayer()
    {
        var guest = AccountStage.Session;
        Begin();
        Assert.Equal("bound anna", SignIn("anna"));
        Assert.Equal(["anna"], AccountStage.Module.DataCenter.BindingProfiles.Select(profile => profile.GetKey()));
        Assert.Equal(guest.GetUserId(), stage.Switch("anna").GetUserId());

        var ben = stage.Switch("ben");
        Begin();
        Assert.Equal($"111411-12204 belongs to {guest.GetUserId()}", SignIn("anna"));
        Assert.Equal(ben, AccountStage.Session);
    }

    [Fact]
    public void ASwitchDuringTheSignInDoesntGiveTheAccountToTheOtherPlayer()
    {
        var guest = AccountStage.Session.GetUserId();
        Begin();
        stage.Switch("ben");
        Assert.Equal("bound anna", SignIn("anna"));
        Assert.Empty(AccountStage.Module.DataCenter.BindingProfiles);
        Assert.Equal(guest, stage.Switch("anna").GetUserId());
    }

    [Fact]
    public void EachFailureReachesThePlayer()
    {
        Begin();
        signedIn!(ORNError.NoneError(), null);
        signedIn(ORNError.Error("117002"), null);
        Assert.Equal(["110104", "117002"], answers);
        answers.Clear();
        stage.Services.SetNext(BindPath, ServiceAnswer.Refusal(7, "No"), ServiceAnswer.Refusal(910, "No"));
        Assert.Equal("111409-7", SignIn("anna"));
        Assert.Equal("110101-910", SignIn("anna"));
        Assert.Equal("ended:110102:70001", stage.Result());
        Assert.True(AccountStage.Session.IsSessionExpired());
    }

    [Fact]
    public void WithoutAScreenTheSignInFailsAtOnce()
    {
        new ORNAccountBindingScene().Bind((error, _) => answers.Add(error.GetReadableUniqueCode()));
        stage.Kernel.Stage.Until(() => answers.Count > 0);
        Assert.Equal(["114101-114101"], answers);
    }

    [Fact]
    public void ThePageOfOtherDevicesGetsItsValuesWhole()
    {
        var page = new Uri(ORNAccountRefactor.DevicesPage("a&b=c+d é"));
        Assert.Equal(("https", "/game/device/entry"), (page.Scheme, page.AbsolutePath));
        var values = page.Query[1..].Split('&').Select(pair => pair.Split('=')).ToDictionary(pair => pair[0], pair => Uri.UnescapeDataString(pair[1]));
        Assert.Equal(("a&b=c+d é", AccountStage.GuestId), (values["sso_token"], values["orn_guest_id"]));
    }
}
