using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Realm.Services;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Components.VO;
using ORN.Core.Configuration;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

/// <summary>The log, which players send to the support, and the statistics: both tell of failures and of no key.</summary>
public sealed class SecretsTests : IDisposable, IEventCollectionCompatProxy
{
    private const string Secret = "do-not-tell";

    private readonly KernelStage kernel = new();
    private readonly List<string> events = [];

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        kernel.Dispose();
    }

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        events.Add($"{eventName} {eventValue}");
        return true;
    }

    [Fact]
    public void FailedRequestsAreReportedInFullButForTheirSecrets()
    {
        kernel.Initialize();
        // Not before: a start with it turns on the native log for good.
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        new ORNConfigurationLoader().Load();
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.MetaLoaded, """{"ec":{"secret":"do-not-tell"}}""");
        var session = new ORNSession();
        session.SetUserId("7");
        session.SetAccesskey(Secret);
        session.SetSSOToken(Secret);
        new SessionLocalStorage().Write(session);
        new SessionLocalStorage().Read().DumpToLogCat();

        const string answer = """{"error":{"code":5,"message":"plain words"},"data":{"access_token":"do-not-tell","list":[{"key":"do-not-tell"}]}}""";
        kernel.Realm.Services.SetNext(KernelStage.Survey, new ServiceAnswer(401, answer), ServiceAnswer.OfStatus(500), new ServiceAnswer(200, Secret));
        for (var i = 0; i < 2; i++)
        {
            kernel.Run(KernelStage.Ask().SetQuery(new() { ["sso_token"] = Secret, ["page"] = "seen" }).SetBody(new() { ["access_key"] = Secret, ["name"] = "seen" })
                .SetHeader(new() { ["x-orn-account-token"] = Secret }));
        }

        Assert.Contains(events, report => report.StartsWith("sdk.api.failed") && report.Contains("http_401") && report.Contains("plain words"));
        Assert.Contains(events, report => report.StartsWith("sdk.api.failed") && report.Contains("http_500"));
        var log = string.Concat(Directory.GetFiles(kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        Assert.Contains("page=seen", log);
        foreach (var text in events.Append(log))
        {
            Assert.DoesNotContain(Secret, text);
            Assert.DoesNotContain(SampleGame.Key, text);
            Assert.DoesNotContain("signature=\"", text);
        }
    }
}
