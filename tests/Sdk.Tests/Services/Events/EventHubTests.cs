/*
 * Follows events from the SDK and the game to the data streams that the realm plays, including
 * what is stored while they cannot be sent. Start prepares the diagnosis, initialises the kernel,
 * begins the launch and loads the configuration, and a test calls it again to play a restart on
 * the same stage. Sending goes on in the background, so tests run frames until Of finds the
 * expected number of events from this device. They steer the sending through the host mapping, the
 * realm's configuration and the SDK's clock.
 */
using System;
using System.IO;
using System.Linq;
using System.Text.Json.Nodes;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Core;
using ORN.Core.Components;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using ORN.Modules.ClientPerformanceDiagnosis;
using ORN.Modules.EventCollection.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Events;

/// <summary>Events from where they happen to the publisher's data streams.</summary>
public sealed class EventHubTests : IDisposable, ORNAppConfListener
{
    /// <summary>
    /// The streams' host name, which a test can cut off or map to the realm's port.
    /// </summary>
    private const string Cloud = "kinesis.eu-central-1.amazonaws.com";

    private readonly KernelStage kernel = new();
    /// <summary>
    /// Set by a fresh configuration and by a fallback alike, so Load ends in both cases and does
    /// not tell them apart.
    /// </summary>
    private bool isConfigured;

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        kernel.Dispose();
    }

    void ORNAppConfListener.OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime) => isConfigured = true;
    void ORNAppConfListener.OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime) => isConfigured = true;

    private void Start()
    {
        // The order counts: the diagnosis is prepared during Initialize, and the launch must have
        // begun before Load for the arrival of the configuration to belong to it.
        kernel.Kungfu.InitializeSubModuleDelegate(() => ORNClientPerformanceDiagnosisKit.PrepareClientPerformanceDiagnosis(null));
        kernel.Initialize();
        Diagnosis.GameLaunchDiagnosis()!.Start();
        Load();
    }

    private void Load()
    {
        // Cleared first, because otherwise a second Load would return at once on the answer to the
        // former one.
        isConfigured = false;
        kernel.Kungfu.LoadAppConf("server_config", this);
        kernel.Stage.Until(() => isConfigured);
    }

    private static ORNClientPerformanceDiagnosis Diagnosis => ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()!;

    /// <summary>What this test's device has sent. A former test's may still be trying, and finds this realm now under the same name.</summary>
    private StreamEvent[] Of(string name) => [.. kernel.Realm.Services.Events.Events.Where(one => one.Name == name
        && (string?)JsonNode.Parse(one.Text)!["context"]?["udid"] is var device && (device == null || device == kernel.Kungfu.UDID))];

    /// <summary>
    /// An event's own data lies under event and value. Its name, level and context stand outside of
    /// that.
    /// </summary>
    private static JsonObject Value(StreamEvent one) => JsonNode.Parse(one.Text)!["event"]!["value"]!.AsObject();

    [Fact]
    public void TheRealmHearsOfTheLaunchTheDeviceAndTheNetwork()
    {
        Start();
        Diagnosis.GameLaunchDiagnosis()!.End();
        // All four kinds are awaited before anything is compared, because they arrive
        // independently of one another.
        kernel.Stage.Until(() => Of("sdk.cpd.report.system").Length > 0 && Of("sdk.cpd.report.login_flow").Length >= 3 && Of("sdk.device").Length > 0
            && Of("sdk.init.install").Length > 0);
        // They come by two ways, of which only each keeps its order.
        Assert.Equal(["appconf", "end", "start"], Of("sdk.cpd.report.login_flow").Select(one => (string)Value(one)["scene"]!).Order());
        // The value is JSON within a JSON string, so it is parsed twice to get at the first host.
        Assert.Equal("127.0.0.1", (string)JsonNode.Parse((string)Value(Of("sdk.cpd.report.system")[0])["report_value"]!)![0]!["host"]!);
        // Before the server has named its own streams, the packaged one takes all.
        Assert.Equal(("brimhold", "sdk"), (Of("sdk.init.install")[0].Stream, Of("sdk.cpd.report.system")[0].Stream));
        var device = JsonNode.Parse(Of("sdk.device")[0].Text)!;
        Assert.Equal((SampleGame.Id, 9, "v4"), ((string)device["context"]!["game_id"]!, (int)device["event"]!["level"]!, (string)device["version"]!));
        Assert.Equal(Application.Id, (string)device["event"]!["value"]!["app_id"]!);
    }

    [Fact]
    public void TheGamesEventsPassUnderItsOwnNameAndOnlyThoseThatWereNamedOrUnlocked()
    {
        kernel.Initialize();
        // Taken before Start initialises the kernel again. Its event has no declared name, and the
        // end of the test checks that it did not arrive.
        var early = kernel.Kungfu.GetPreparedEventCollection()!;
        early.UnmanagedEventCollector().Push("early", new(), ORNEventImportance.Basic, ORNEventEscalation.None);
        Start();
        var value = new ORNEventValue();
        // Ampersand and quotes would come out changed if the text were escaped wrongly on its way.
        value.Put("house", "tall & \"old\"");
        var events = kernel.Kungfu.GetPreparedEventCollection()!;
        // Pushed before the name is declared, so it must not count: the ten awaited below are
        // those of the loop.
        events.EventCollector().Push("built", value, ORNEventEscalation.None);
        events.EventCollector().Initialize([new ORNPredefinedEvent { Name = "built", EventImportance = ORNEventImportance.Important }]);
        for (var i = 0; i < 10; i++)
        {
            events.EventCollector().Push("unknown", value, ORNEventEscalation.None);
            events.EventCollector().Push("built", value, ORNEventEscalation.Level1);
        }
        kernel.Stage.Until(() => Of("game.built").Length == 10);
        // Level 5 is what an Important event becomes when it is pushed with Level1.
        Assert.Equal(("tall & \"old\"", 5), ((string)Value(Of("game.built")[0])["house"]!, (int)JsonNode.Parse(Of("game.built")[0].Text)!["event"]!["level"]!));
        Assert.Empty(Of("game.unknown"));
        Assert.Empty(Of("game.early"));

        var trials = kernel.Kungfu.GetPreparedExperimentalEventCollection()!;
        // A wrong number leaves the collection locked, so asking for the log collector throws. The
        // right one opens it.
        trials.Unlock(5);
        Assert.Throws<InvalidOperationException>(trials.GetLogCollector);
        trials.Unlock(984923);
        trials.GetLogCollector().Warn("a line");
    }

    [Fact]
    public void WhatHappensWithoutANetworkArrivesWhenItIsBackAfterARestart()
    {
        // Cut off before Start, so that none of the events can slip out first.
        KernelStage.Kill(Cloud);
        Start();
        for (var i = 0; i < 25; i++)
            ComponentManager.EventCmpt().LogEvent("offline", $$"""{"number":"{{i}}"}""", 7);
        kernel.Stage.Frame(5);
        // Ends the first run with everything still unsent. The second Start can find the events
        // only in what was stored on the stage.
        kernel.Kungfu.Uninitialize();
        Assert.Empty(Of("sdk.offline"));
        WebHosts.Map(Cloud, "127.0.0.1", kernel.Realm.Port);
        Start();
        kernel.Stage.Until(() => Of("sdk.offline").Length == 25);
        // All 25 must arrive in the order in which they were logged, across the restart.
        Assert.Equal(Enumerable.Range(0, 25).Select(i => $"{i}"), Of("sdk.offline").Select(one => (string)Value(one)["number"]!));
    }

    /// <summary>Each game adds less than the server has set, and is over before the time is up.</summary>
    [Theory]
    [InlineData(100, 100_000, 0)]
    [InlineData(100_000, 30, 20)]
    public void WhatWaitsIsCountedOnInTheNextGame(int most, int longest, int minutesBetween)
    {
        Start(); // the device is told of at once, once a day
        // A file that exists while a sending is not yet complete. Waiting until it is gone keeps
        // the device's event out of the count that follows.
        var unfinished = CacheHelper.GetCacheDirAbsolutePath() + "/EventCollection/sdk/KinesisRecorder/unfinished";
        kernel.Stage.Until(() => Of("sdk.device").Length > 0 && !File.Exists(unfinished));
        // The first number limits how many events wait, the last how long. With 100, the three
        // games of 40 events pass it in the third, at 120. With 30 and twenty minutes between
        // games, the third begins at minute 40.
        kernel.Realm.Services.Configuration.Meta["ec"]!["v1"]!["global"]!["edges"] = new JsonArray(most, 5, longest);
        for (var game = 0; game < 3; game++)
        {
            // Declared inside the loop, so that each game has its own fixed time.
            var now = DateTimeOffset.UtcNow.AddMinutes(game * minutesBetween).ToUnixTimeMilliseconds();
            ORNSDKContext.GetNowTimeStampMillisecondAction = () => now;
            // Looked at before each start: the events of the earlier games must still be waiting.
            Assert.Empty(Of("sdk.short"));
            Start();
            for (var i = 0; i < 40; i++)
                ComponentManager.EventCmpt().LogEvent("short", "{}", 7);
            kernel.Stage.Frame(5);
        }
        // At least the 80 events of the first two games must have gone out. Those of the third may
        // follow later.
        kernel.Stage.Until(() => Of("sdk.short").Length >= 80);
    }

    [Fact]
    public void WhileTheServerWantsNoneSentAlsoThoseWaitThatWereOnTheirWay()
    {
        // What a program leaves that was killed while it sent.
        var folder = Directory.CreateDirectory(CacheHelper.GetCacheDirAbsolutePath() + "/EventCollection/sdk/KinesisRecorder").FullName;
        // The stored event and the marker of an unfinished sending have to lie there before Start,
        // which finds them as a restarted program would.
        File.WriteAllText(folder + "/000000000001.json", """{"event":{"name":"sdk.offline"}}""");
        File.WriteAllText(folder + "/unfinished", "");
        var flags = kernel.Realm.Services.Configuration.Meta["flags"]!;
        // Set in the realm before Start loads the configuration, so the hold applies from the
        // first load.
        flags["sdk"] = 1;
        Start();
        // Others may go.
        for (var i = 0; i < 20; i++)
            ModulesManager.ShareInstance().GetEventCollection()!.DefaultClient()!.Send(new ORNEvent("later", null), ORNEventEscalation.None, ORNEventImportance.Basic);
        // That these twenty arrive shows that the way is open. The stored event is therefore held
        // back, and not merely slow.
        kernel.Stage.Until(() => Of("sdk.later").Length == 20);
        Assert.Empty(Of("sdk.offline"));
        // Releasing takes a new Load, since the client learns of the flag from the configuration.
        // The event must then arrive just once.
        flags["sdk"] = 0;
        Load();
        kernel.Stage.Until(() => Of("sdk.offline").Length == 1);
    }

    [Fact]
    public void NeitherTheLogNorTheSettingsHoldTheStreamsKey()
    {
        Start();
        // Not before: a start with it turns on the native log for good.
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        // Loads the configuration again with the log switched on, so that anything written about
        // it is among what is searched below.
        Load();
        ComponentManager.EventCmpt().LogEvent("seen", """{"access_token":"do-not-tell"}""", 7);
        // The SDK is shut down before its settings and log files are read.
        kernel.Kungfu.Uninitialize();
        foreach (var key in Preferences.Keys())
            Assert.DoesNotContain(EventStreams.SecretKey, Preferences.GetString(key));
        var log = string.Concat(Directory.GetFiles(kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        // Proves that the event was logged. On an empty log the two checks after it would pass
        // without meaning anything.
        Assert.Contains("seen", log);
        Assert.DoesNotContain(EventStreams.SecretKey, log);
        Assert.DoesNotContain("do-not-tell", log);
    }
}
