using System;
using System.Collections.Generic;
using System.IO;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Foundation.Web;
using Brimhold.Sdk.Native;
using Brimhold.Seal;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Core.VO;
using ORN.Framework;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

public sealed class StartTests : IDisposable
{
    private readonly KernelStage kernel = new();

    public void Dispose() => kernel.Dispose();

    [Fact]
    public void TheSdkStartsWithWhatIsPackagedAndStartsAnew()
    {
        Assert.Equal("0", kernel.Initialize().GetCode());
        var configuration = kernel.Kungfu.Configuration;
        Assert.Equal((SampleGame.Id, SampleGame.Key), (configuration.GameId, configuration.SecretKey));
        Assert.Equal(("brimhold", "sample-only"), (configuration.Family!.Entity!.Alias, configuration.Family.Module.EventCollection.SecretKey));
        Assert.NotEmpty(kernel.Kungfu.UDID);
        var life = ComponentManager.SharedInstance.LifeCycleId;
        object? account = ModulesManager.ShareInstance().GetORNAccountModule();

        Assert.Equal("0", kernel.Initialize().GetCode());
        Assert.NotEqual(life, ComponentManager.SharedInstance.LifeCycleId);
        Assert.NotSame(account, ModulesManager.ShareInstance().GetORNAccountModule());
        Assert.Equal(1, GameObject.Find("ORN_GLOBAL_GAME_OBJECT")!.Transform.ChildCount);

        // A game that begins again, with a facade of its own.
        new Kungfu(new ORNConfigurationProvider("2041079902", null)).Initialize(null);
        Assert.Equal("2041079902", ComponentManager.DataCenterCmpt().Configuration.GameId);
    }

    /// <summary>Whoever knows a guest's id can log in as him.</summary>
    [Theory]
    [InlineData("https://pages.brimhold.example/welcome", true)]
    [InlineData("https://Passport.Pages.Brimhold.example/?a=http://b", true)]
    [InlineData("http://pages.brimhold.example/welcome", false)]
    [InlineData("https://another.example/?to=pages.brimhold.example", false)]
    [InlineData("https://pages.brimhold.example@another.example/", false)]
    [InlineData("https://notbrimhold.example/", false)]
    public void OnlyTheFamilysPagesHearWhoLooksAtThem(string address, bool hears)
    {
        kernel.Initialize();
        kernel.Stage.Frame(2);
        using var server = new TinyServer((_, stream) => TinyServer.Write(stream, "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"),
            address.StartsWith("https:") ? kernel.Realm.Certificate : null);
        WebHosts.Map(new Uri(address).Host, "127.0.0.1", server.Port);
        new GameObject("Page", typeof(RectTransform)).AddComponent<ORNBrowserView>()!.SetUrl(address);
        kernel.Stage.Until(() => !server.Requests.IsEmpty);
        Assert.Equal(hears, Assert.Single(server.Requests).Head.Contains("x-orn-guest-id: " + ComponentManager.DataCenterCmpt().GetGuestID()));
    }

    [Fact]
    public void AnAnswerOnAnotherThreadAfterTheEndLeavesNoObjectToTheNextGame()
    {
        kernel.Initialize();
        kernel.Kungfu.Uninitialize();
        EngineObject.DestroyNow(GameObject.Find("ORN_GLOBAL_GAME_OBJECT"));
        var late = new Thread(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => { }));
        late.Start();
        late.Join();
        Assert.Null(GameObject.Find("ORN_GLOBAL_GAME_OBJECT"));
    }

    [Fact]
    public void AChangedConfigurationLeavesAnEmptyProfile()
    {
        var packed = BuiltIn.Load<TextAsset>("ORNSDK/conf.toml")!.Text.Trim();
        var loader = new ORNConfigurationLoader();
        Assert.Equal("1", loader.CreateFromCypher(packed).Meta.Version);
        Assert.Equal("1", loader.CreateFromCypher($"<?xml version=\"1.0\"?><config><data> {packed} </data></config>").Meta.Version);
        // Sealed well, but by somebody else; damaged in the middle, at the end, and all of it.
        string[] bad = [SealingKeys.Make().Seal("""{"_":{"version":"1"}}"""), packed[..400] + "AAAA" + packed[404..], packed[..^8], "", "no base 64", "<?xml nonsense"];
        foreach (var text in bad)
        {
            var profile = loader.CreateFromCypher(text);
            Assert.Null(profile.Meta.Version);
            Assert.Equal("", profile.System.APIGateway.GetSecretKey());
        }
        // Not for testers either.
        Directory.CreateDirectory(ORNSDKContext.DataPath + "/ORNSDK");
        File.WriteAllText(ORNSDKContext.DataPath + "/ORNSDK/ornsdk.external.settings.txt", packed);
        Assert.Equal("0", kernel.Initialize().GetCode());
        Assert.Empty(kernel.Kungfu.Configuration.PreDebugProfile!.HttpRules);
    }

    [Fact]
    public void WhileATimeServerIsAskedTheSdkMayStartAnewOrEndAndEachCallerHearsOnceHowItStands()
    {
        using var answer = new ManualResetEventSlim();
        var isEnding = false;
        var heard = new List<string>();
        ComponentManager.ServerTimeCmpt().AskServer = (_, _) =>
        {
            answer.Wait();
            throw new IOException("on purpose");
        };
        void Tell(ORNError error) => heard.Add(isEnding ? "in the middle" : error.GetCode());
        kernel.Kungfu.Initialize(Tell);
        kernel.Kungfu.Initialize(Tell);
        kernel.Stage.Frame(3);
        Assert.Empty(heard);
        answer.Set();
        kernel.Stage.Until(() => heard.Count == 2);
        answer.Reset();
        kernel.Kungfu.Initialize(Tell);
        isEnding = true;
        kernel.Kungfu.Uninitialize();
        isEnding = false;
        kernel.Stage.Until(() => heard.Count == 3);
        Assert.Equal(["0", "0", "900101"], heard);
        answer.Set();
    }

    private sealed class Failing : AbstractModuleBase
    {
        public override void OnGameIdChanged(string oldOne, string newOne) => throw new InvalidOperationException("on purpose");
        public override void Destroy() => throw new InvalidOperationException("on purpose");
    }

    private sealed class Listening(List<string> heard) : AbstractModuleBase
    {
        public override void OnGameIdChanged(string oldOne, string newOne) => heard.Add($"{oldOne} {newOne} {Configuration.GameId}");
        public override void Destroy() => heard.Add("end");
    }

    [Fact]
    public void AModuleThatFailsKeepsTheOthersFromNothing()
    {
        kernel.Initialize();
        var heard = new List<string>();
        ModulesManager.ShareInstance().AddModule(new Failing());
        ModulesManager.ShareInstance().AddModule(new Listening(heard));
        kernel.Kungfu.SwitchGameId(SampleGame.Id);
        kernel.Kungfu.SwitchGameId("2041079902");
        kernel.Kungfu.Uninitialize();
        Assert.Equal([$"{SampleGame.Id} 2041079902 2041079902", "end"], heard);
    }

    private sealed class Advertiser(List<string> heard) : ORNAdvertisingListener
    {
        public void ShouldInitialize() => heard.Add("ready");
        public void OnLaunch(ORNInternalStateContext context) => throw new InvalidOperationException("on purpose");

        public bool OnInstall()
        {
            heard.Add("installed?");
            return false;
        }

        public bool OnSignUp(ORNInternalStateContext context) => true;
        public bool OnDayTwoRetension(ORNInternalStateContext context) => true;
    }

    private sealed class Listener(List<string> heard) : ORNEventListener
    {
        public void OnLaunch(ORNInternalStateContext context) => heard.Add("launched " + context.UserId);
        public void OnInstall() => heard.Add("installed");
        public void OnInitialLogin(ORNInternalStateContext context, bool isOfInstallation) => heard.Add("first login");
        public void OnStartingUp(ORNInternalStateContext context) => heard.Add("started up");
    }

    [Fact]
    public void TheGameHearsOfItsLifeEachThingAsOftenAsItCounts()
    {
        var heard = new List<string>();
        kernel.Kungfu.SetAdvertisingListener(new Advertiser(heard));
        kernel.Kungfu.eventListener = new Listener(heard);
        for (var i = 0; i < 4; i++)
            kernel.Initialize();
        Assert.Equal(["ready", "installed", "installed?", "ready", "installed?", "ready", "installed?", "ready"], heard);
        heard.Clear();
        var session = new ORN.Core.Components.Session.ORNSession();
        session.SetUserId("7");
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoggedIn, session);
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoggedIn, session);
        Assert.Equal(["launched 7", "first login"], heard);
    }

    private sealed class Loading(List<string> heard, string name) : ORNAppConfListener
    {
        public void OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime) => heard.Add(name);
        public void OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime) => heard.Add(name + " failed");
    }

    [Fact]
    public void AConfigurationThatTheFormerSdkHasAskedForIsNobodysAnyMore()
    {
        var heard = new List<string>();
        kernel.Kungfu.LoadAppConf("server_config", new Loading(heard, "too early"));
        kernel.Initialize();
        kernel.Kungfu.LoadAppConf("server_config", new Loading(heard, "former"));
        kernel.Initialize();
        kernel.Kungfu.LoadAppConf("server_config", new Loading(heard, "present"));
        kernel.Stage.Until(() => heard.Contains("present"));
        var later = DateTime.UtcNow.AddSeconds(0.3);
        kernel.Stage.Until(() => DateTime.UtcNow > later);
        Assert.Equal(["too early failed", "present"], heard);
    }

    [Fact]
    public void TheShopStartsOnceAndEachCallHearsHowThatWent()
    {
        kernel.Initialize();
        var results = new List<string>();
        void Tell(ORNError error) => results.Add(error.GetCode());
        SampleStore.SetNextAnswer("init", SampleStoreAnswer.Refused);
        kernel.Kungfu.PrepareInAppPurchase(null, Tell, null);
        kernel.Kungfu.PrepareInAppPurchase(null, Tell, null);
        kernel.Stage.Until(() => results.Count == 2);
        kernel.Kungfu.PrepareInAppPurchase(null, Tell, null);
        Assert.Equal(["120399", "120399", "120399"], results);
    }
}
