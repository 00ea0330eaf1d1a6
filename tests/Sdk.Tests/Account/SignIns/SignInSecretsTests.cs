using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>Pages hand tokens over in addresses, which are written down in many places.</summary>
public sealed class SignInSecretsTests : IDisposable, IEventCollectionCompatProxy
{
    private readonly LogLines console = new();
    private readonly SignInStage stage = new();
    private readonly List<string> written = [];

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        stage.Dispose();
        console.Dispose();
    }

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        written.Add($"{eventName} {eventValue}");
        return true;
    }

    [Fact]
    public void NoTokenOfASignInIsWrittenDown()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
        List<string> secrets = [SampleGame.GoogleSecret, "4/ysolde", "4%2Fysolde", "4%2fysolde"];
        const string back = "https://back.brimhold.example/blank.html";
        void Tell(ORNError error, string? token)
        {
            secrets.Add(token!);
            stage.Heard.Add(error.GetCode());
        }
        foreach (var begin in (Action[])[
            () => new ORNFacebookAuth("app", "https://facebook.example/v3.2/dialog/oauth", back).GetAuthToken(Tell),
            () => new ORNVKAuth("app", "https://vk.example/authorize", back).GetAuthToken(Tell),
            () => new ORNGoogleAuth(SampleGame.GoogleId, SampleGame.GoogleSecret, "https://google.example/o/oauth2/v2/auth", "https://google.example/oauth2/v4/token").GetAuthToken(Tell),
            () => new OrnAccountAuthorizationAction(ORNAccountScenario.Login).GetProfile((error, profile) => Tell(error, profile!.GetToken())),
            () => new PassportRoleLoginFlow(ScenarioOnLogin.Switching, (_, _, roles, _) => Tell(ORNError.NoneError(), roles!.Profile!.GetToken())).Start()])
        {
            begin();
            stage.Choose("Ysolde");
            Assert.Equal("0", stage.Game.Result());
        }
        written.AddRange(Directory.GetFiles(stage.Game.Kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        written.AddRange(console.Lines);
        Assert.Contains(written, text => text.Contains("access_token=******"));
        Assert.Equal(9, secrets.Distinct().Count());
        foreach (var secret in secrets)
            Assert.DoesNotContain(written.SelectMany(text => text.Split('\n')), line => line.Contains(secret));
    }
}
