using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>Sign-ins on the pages of other platforms.</summary>
public sealed class PlatformSignInTests : IDisposable
{
    private const string Back = "https://back.brimhold.example/blank.html";

    private readonly SignInStage stage = new();

    public void Dispose() => stage.Dispose();

    private void Begin(string platform)
    {
        void Tell(ORNError error, string token) => stage.Heard.Add($"{error.GetReadableUniqueCode()} {token.Split('.')[0]}".Trim());
        switch (platform)
        {
            case "facebook": new ORNFacebookAuth("app", "https://facebook.example/v3.2/dialog/oauth", Back).GetAuthToken(Tell); break;
            case "vk": new ORNVKAuth("app", "https://vk.example/authorize", Back).GetAuthToken(Tell); break;
            default: new ORNGoogleAuth(SampleGame.GoogleId, SampleGame.GoogleSecret, "https://google.example/o/oauth2/v2/auth", "https://google.example/oauth2/v4/token").GetAuthToken(Tell); break;
        }
        stage.Choose("Ysolde", false);
    }

    [Theory]
    [InlineData("facebook", "114403", "114402")]
    [InlineData("vk", "114603", "114602")]
    [InlineData("google", "114303", null)]
    public void EachEndOfASignInIsToldOnce(string platform, string cancelled, string? noToken)
    {
        Begin(platform);
        stage.Choose("Ysolde");
        Assert.Equal("0 ysolde", stage.Game.Result());
        foreach (var refuse in (Action[])[() => stage.Choose("Not now"), SignInStage.Close])
        {
            Begin(platform);
            refuse();
            Assert.Equal($"{cancelled}-{cancelled}", stage.Game.Result());
        }
        // Somebody else leads the player to an account that isn't his.
        Begin(platform);
        stage.Lead(noToken == null ? "https://127.0.0.1:9/?code=4%2Fmaren.1&state=guessed" : Back + "#access_token=maren.1&state=guessed");
        if (noToken != null)
        {
            Assert.Equal($"{noToken}-{noToken}", stage.Game.Result());
            return;
        }
        stage.Game.Kernel.Stage.Frame(30);
        Assert.Empty(stage.Heard);
        SignInStage.Close();
        Assert.Equal($"{cancelled}-{cancelled}", stage.Game.Result());
    }

    [Fact]
    public void ACodeThatBringsNoTokenIsAFailure()
    {
        foreach ((var answer, var error) in (ReadOnlySpan<(ServiceAnswer, string)>)[(new(200, "{}"), "114306-114306"), (ServiceAnswer.Html, "114305-114305"), (ServiceAnswer.OfStatus(500), "114304-114304")])
        {
            stage.Game.Services.SetNext("/oauth2/v4/token", answer);
            Begin("google");
            stage.Choose("Ysolde");
            Assert.Equal(error, stage.Game.Result());
        }
    }

    [Theory]
    [InlineData("a=b%3Dc%2B+d==&a", "b=c++d==")]
    [InlineData("a=1&a=2&=&x", "2")]
    public void ValuesInAddressesArriveWhole(string text, string value) => Assert.Equal(value, AddressValues.Read(text)["a"]);

    /// <summary>Players who know how to log in with the store's account meet its page on a desktop.</summary>
    [Fact]
    public void TheGamesOwnButtonBindsTheStoresAccount()
    {
        var scene = SignInStage.Guideline.GetAccountBindScene().GetThirdPartyAccountBindingSceneV2(new StoreAccount());
        scene.Bind((error, user) => stage.Heard.Add($"{error.GetReadableUniqueCode()} {user}".Trim()));
        stage.Choose("Maren");
        Assert.Equal("0", stage.Game.Result());
        Assert.Equal(["maren"], AccountStage.Module.DataCenter.BindingProfiles.Select(profile => profile.GetKey()));
        scene.Bind((error, _) => stage.Heard.Add(error.GetReadableUniqueCode()));
        stage.Choose("Not now");
        Assert.Equal("115613-115613", stage.Game.Result());
        SignInStage.Guideline.GetAccountBindScene().GetThirdPartyAccountBindingSceneV2(null).Bind((error, _) => stage.Heard.Add(error.GetReadableUniqueCode()));
        Assert.Equal("115614-115614", stage.Game.Result());
    }

    /// <summary>As the game asks the phone.</summary>
    private sealed class StoreAccount() : JavaProxy("com.orn.sdk.unity.ORNGooglePlayLoginUtils$GoogleAccountTokenListener"), ORNThirdAccountProfileDelegate
    {
        private ORNThirdAccountProfileResultDelegate? answer;

        public void Get(ORNThirdAccountProfileResultDelegate? resultDelegate)
        {
            answer = resultDelegate;
            new JavaClass("com.orn.sdk.unity.ORNGooglePlayLoginUtils").CallStatic("fetchGoogleToken", this);
        }

        public void onComplete(int activityResultCode, string? token) => MainThread.Post(() =>
        {
            var profile = new ORNGoogleAccountAuthenticationProfile();
            profile.SetToken(token);
            answer!(activityResultCode == 0 ? ORNThirdPartyAccountProfileResult.Canceled : ORNThirdPartyAccountProfileResult.Success, profile);
        });
    }
}
