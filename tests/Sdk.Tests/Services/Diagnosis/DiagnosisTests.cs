/*
 * Checks the diagnosis of connections, scenes and the launch by catching its events just before
 * they would enter the event collection. The class poses as the collection's proxy: SendEvent
 * stores name and parsed value, and Of picks them out by name. Configure posts a configuration as
 * if it had just been loaded, and Measure sends one measurement over the bridge, so neither needs
 * the realm's answer. Configuration and publisher are reached through static instances, so
 * settings outlive a test unless they are put back.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Tests.Kernel;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Modules.AppConf.Internal;
using ORN.Modules.ClientPerformanceDiagnosis;
using ORN.Modules.ClientPerformanceDiagnosis.Client;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Diagnosis;

/// <summary>What is measured on the player's device, as the event collection gets it.</summary>
public sealed class DiagnosisTests : IDisposable, IEventCollectionCompatProxy
{
    private readonly KernelStage kernel = new();
    private readonly List<(string Name, JObject Value)> events = [];
    /// <summary>
    /// While false, SendEvent refuses events and records nothing, as a collection does that cannot
    /// take them yet.
    /// </summary>
    private bool isOpen = true;

    public DiagnosisTests()
    {
        // Has to be registered before Start, because the sub modules are prepared during the
        // kernel's initialisation.
        kernel.Kungfu.InitializeSubModuleDelegate(() => ORNClientPerformanceDiagnosisKit.PrepareClientPerformanceDiagnosis(null));
        Start();
    }

    public void Dispose()
    {
        // Empty sections take back what a test has configured in the shared provider, while the
        // kernel is still there to deliver the notification.
        Configure("""{"cpd":{"sdk":{},"game":{},"daily_strategy":{}}}""");
        kernel.Dispose();
    }

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        if (isOpen)
            events.Add((eventName, JObject.Parse(eventValue)));
        return isOpen;
    }

    private void Start()
    {
        kernel.Initialize();
        // Run again after the kernel's own start, to put this class in as the proxy. The other way
        // round, the kernel's start could replace it.
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
    }

    private static void Configure(string meta) => ComponentManager.NotificationCenterCmpt().PostNotificationEasy(
        NotificationNames.PrimaryAppConfLoaded, new PrimaryAppConfigLoadedEvent { AppConfInternal = new AppConfInternal { rawString = "{}", metaData = meta } });

    /// <summary>
    /// Each call reports a request time of 20, so totals can be counted: three calls to one scene
    /// make 60.
    /// </summary>
    private static void Measure(string scene, int category = 3, string path = "/a", string method = "get") => ORNBridge.ExecuteCommonBridge("cpd://sdkdiagnosis/send_metric", new JObject
    {
        ["scene"] = scene,
        ["indicator_category"] = category,
        ["uri"] = path,
        ["request_time"] = 20,
        ["indicator_code"] = "5",
        ["method"] = method,
    }, null);

    private JObject[] Of(string name) => [.. events.Where(one => one.Name == name).Select(one => one.Value)];

    [Theory]
    [InlineData("""{"sdk":{"public":{"off":"0","lines":["${domain}/${domain}","",null]}}}""", "True brimhold.example/brimhold.example True True 300 False natural 0")]
    [InlineData("""{"sdk":{"public":{"lines":[""]}},"game":{"public":{"off":0,"interval":"60"},"scene_off":false}}""", "False  True True 60 True natural 0")]
    [InlineData("""{"sdk":{"public":{"off":"no","lines":["a"]},"scene_off":1},"game":{},"daily_strategy":{"mode":"interval","interval":1.5}}""", "False a False False 300 False interval 24")]
    [InlineData("""{"sdk":{"public":{"lines":"a"}},"game":{"public":{"off":false}},"daily_strategy":{"mode":"Interval"}}""", "False  True True 300 False natural 0")]
    public void TheServersWordsAreReadLeniently(string cpd, string expected)
    {
        // The expected text lists the SDK's line switch, lines and scene switch, then the game's
        // line switch, interval and scene switch, then mode and interval of the daily strategy. In
        // the first row "0" means not off, both ${domain} are filled in, and the empty and null
        // lines vanish. In the second no line is left, which turns the SDK's line diagnosis off.
        // In the third an interval of 1.5 becomes 24, and in the fourth "Interval" with a capital
        // is not recognised and gives natural 0.
        var config = new CPDConfig();
        config.Parse(cpd);
        Assert.Equal(expected, $"{config.Sdk.LineDiagnosisEnabled} {string.Join(';', config.Sdk.Lines)} {config.Sdk.SceneEnabled} "
            + $"{config.Game.LineDiagnosisEnabled} {config.Game.Interval} {config.Game.SceneEnabled} {config.DailyStrategy.Mode} {config.DailyStrategy.Interval}");
    }

    /// <summary>Whoever writes the list may slip, and the other hosts are measured all the same.</summary>
    [Theory]
    [InlineData("127.0.0.1,0.0.0.0", "0.0.0.0,127.0.0.1")]
    [InlineData("::,127.0.0.1", "127.0.0.1,::")]
    [InlineData(" 127.0. 0.1 ", "127.0.0.1")]
    public void EachHostOfTheListIsToldOf(string hosts, string expected)
    {
        // Each comma becomes the end of one JSON string and the start of the next, so "a,b" turns
        // into two entries of the list.
        Configure("""{"cpd":{"sdk":{"public":{"lines":["HOSTS"]}}}}""".Replace("HOSTS", hosts.Replace(",", "\",\"")));
        kernel.Stage.Until(() => Of("sdk.cpd.report.system").Length > 0);
        // The report's value is itself JSON written as a string, so it is parsed a second time.
        var told = JArray.Parse((string)Of("sdk.cpd.report.system")[0]["report_value"]!);
        // Sorted, so the test does not depend on which host is finished first.
        Assert.Equal(expected, string.Join(',', told.Select(host => (string?)host["host"]).Order(StringComparer.Ordinal)));
        // Any host but the loopback address must be told of with a loss of 1, that is, with
        // nothing come back.
        Assert.All(told, host => Assert.True((string?)host["host"] == "127.0.0.1" || (float)host["loss"]! == 1));
    }

    [Fact]
    public void AHandlerThatFailsIsCalledOnceAndKeepsTheOthersFromNothing()
    {
        int failing = 0, hearing = 0;
        Action fail = () =>
        {
            failing++;
            throw new InvalidOperationException("on purpose");
        }, hear = () => hearing++;
        // The failing handler is added first on purpose: a plain call of the event would stop at
        // its exception and not reach the second. Both are removed again because the provider is
        // shared.
        CPDConfigProvider.Instance.Configured += fail;
        CPDConfigProvider.Instance.Configured += hear;
        Configure("""{"cpd":{}}""");
        CPDConfigProvider.Instance.Configured -= fail;
        CPDConfigProvider.Instance.Configured -= hear;
        Assert.Equal((1, 1), (failing, hearing));
    }

    [Fact]
    public void RefusedEventsAreOfferedAgainButOnlySoMany()
    {
        isOpen = false;
        for (var i = 0; i < 100; i++)
            Measure($"sdk.{i}");
        isOpen = true;
        // Sent from a second thread and joined, so the event is queued for certain before the
        // checks begin.
        var other = new Thread(() => CPDEventClient.Send(new CPDLaunchEvent("from another thread")));
        other.Start();
        other.Join();
        // Being open again is not enough: what waits goes out with the next frame, not from the
        // sending thread.
        Assert.Empty(events);
        kernel.Stage.Frame();
        // Of 101 events the last 32 survive: sdk.69 to sdk.99 are 31, and the one from the thread
        // is the last. The oldest are dropped and the order is kept.
        Assert.Equal([.. Enumerable.Range(69, 31).Select(i => $"sdk.{i}"), "from another thread"], events.Select(one => (string?)one.Value["scene"]));
    }

    [Fact]
    public void TheReportsOfADayOutliveTheProgramAndGoOutOnTheNext()
    {
        // Noon, three days ahead: the date is new to the publisher, and the measurements stay
        // within one day whatever the hour of the test. The clock reads the variable now, so
        // raising it later moves the time.
        var now = new DateTimeOffset(DateTime.Today.AddDays(3).AddHours(12)).ToUnixTimeMilliseconds();
        ORNSDKContext.GetNowTimeStampMillisecondAction = () => now;
        // The first measurement on the new date goes out at once and does not return in the later
        // reports, so its events are cleared away.
        Measure("sdk.first");
        events.Clear();
        Measure("sdk.pay");
        Measure("sdk.pay", 1);
        Measure("other", path: "/b");
        Assert.Empty(Of("sdk.cpd.report.scene_report"));
        var file = ORNSDKContext.DataPathAppend("sdk.cpd.report.scene_report." + SampleGame.Id);
        kernel.Stage.Frame();
        // What the next program finds, also after a kill.
        Stage.Wait(() => File.Exists(file) && File.ReadAllText(file).Contains("other"));
        // Reading an entry and writing it again must give the same JSON, or a restart would lose
        // part of a report.
        var stored = JArray.Parse(File.ReadAllText(file)).Select(one => CPDSceneReport.FromJson((JObject)one)!.GetJsonData().ToString());
        Assert.Equal(JArray.Parse(File.ReadAllText(file)).Select(one => one.ToString()), stored);

        now += 24 * 3600 * 1000;
        // This measurement on the next day sends the stored reports and is itself counted in them:
        // sdk.pay has two from the day before and this one, hence 3 requests and a time of 60.
        // Category 3 was measured twice and category 1 once, hence [2, 1].
        Measure("sdk.pay");
        var reports = Of("sdk.cpd.report.scene_report");
        Assert.Equal(["sdk.pay", "other"], reports.Select(one => (string?)one["scene"]));
        Assert.Equal((3, 3, 60), ((int)reports[0]["requests"]!, (int)reports[0]["request_exception"]!, (int)reports[0]["total_request_time"]!));
        Assert.Equal([2, 1], reports[0]["reports"]![0]!["indicators"]!.Select(one => (int)one["total"]!));
        // Settle comes before the file is read, which must then hold an empty list, so that
        // nothing is reported twice.
        CPDPublisher.Instance.Settle();
        Assert.Equal("[]", File.ReadAllText(file));
    }

    [Fact]
    public void TheLaunchIsToldFromItsStartToItsEnd()
    {
        var launch = ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()!.GameLaunchDiagnosis()!;
        // End and Push before Start leave no event, and neither do the second Start and the second
        // End below. Three events remain of seven calls.
        launch.End();
        launch.Push(new CPDLaunchEvent("too early"));
        launch.Start();
        launch.Start();
        ORNBridge.ExecuteCommonBridge("cpd://launchdiagnosis/push_event", new JObject { ["name"] = "account", ["message"] = "no", ["result"] = false }, null);
        launch.End();
        launch.End();
        Assert.Equal(["start success", "account fail", "end success"], Of("sdk.cpd.report.login_flow").Select(one => $"{one["scene"]} {one["result"]}"));
        Assert.True((bool)events[0].Value["wifi"]!);
        // Has to come last, since it also takes away the prepared diagnosis.
        kernel.Kungfu.Uninitialize();
        Assert.Null(ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis());
    }
}
