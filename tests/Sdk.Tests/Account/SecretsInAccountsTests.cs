/*
 * Drives account requests through success and failure, gathers every key and token they yield, and
 * then searches the log files and the reported events for them. The class stands in for the
 * statistics service, so each event lands in its list. Run makes one request at a time and
 * collects the session's secrets after it, because a request may have replaced them. Logging is a
 * static switch, turned on within the test and off in Dispose.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Account;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Account;

/// <summary>Players send their log to the support, and the statistics are read by many: neither may open an account.</summary>
public sealed class SecretsInAccountsTests : IDisposable, IEventCollectionCompatProxy
{
    private readonly AccountStage stage = new();
    private readonly List<string> events = [];

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        stage.Dispose();
    }

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        events.Add($"{eventName} {eventValue}");
        return true;
    }

    [Fact]
    public void NeitherTheLogNorTheStatisticsHoldWhatOpensAnAccount()
    {
        stage.Start();
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
        // Of the sign-in token only the part after the dot counts as secret; the name before it
        // may be logged.
        var secrets = new List<string> { "sign-in-proof" };
        var profile = new ORNGoogleAccountAuthenticationProfile();
        profile.SetToken("anna.sign-in-proof");
        var answers = 0;
        var check = new CheckThirdPartyHasBindTask(profile);
        check.SetCheckAccountBindStateDelegate((_, _) => answers++);

        void Run(Action ask)
        {
            ask();
            // Each request's callback raises the shared counter, so waiting for one more answer
            // keeps the requests from overlapping.
            var expected = answers + 1;
            stage.Kernel.Stage.Until(() => answers == expected);
            secrets.Add(AccountStage.Session.GetAccesskey());
            secrets.Add(AccountStage.Session.GetSSOToken());
        }

        void LogIn() => new ThirdPartyCreateAndLoginTask(ScenarioOnBanned.Switching, profile).CreateAndLogin((_, _) => answers++);

        Run(LogIn);
        Run(check.CheckHasBind);
        Run(() => new SessionService().RequestVerifyAccessKey(AccountStage.Session.GetAccesskey(), renewed =>
        {
            secrets.Add(renewed.GetAccesskey());
            answers++;
        }, null, null, null));
        Run(() => new SessionService().RequestBindingProfile(AccountStage.Session.GetAccesskey(), [], (_, _) => answers++));
        // An expired token makes the session ask the service rather than hand out the one it
        // holds.
        AccountStage.Session.SetSSOTokenExpirationTime(0);
        Run(() => AccountStage.Session.RequestSSOTokenForWeb("test", (_, _) => answers++));
        // Failures tell more than successes.
        foreach (var failure in (ServiceAnswer[])[ServiceAnswer.Refusal(7, "No"), ServiceAnswer.OfStatus(500), new(200, """{"error":{"code":0},"data":{"user_id":"1","access_token":{"x":"sign-in-proof"}}}""")])
        {
            foreach (var path in (string[])["/ums/member/platform", "/ums/member/binding/platform", AccountStage.VerifyKey, AccountStage.SsoToken])
                stage.Services.SetNext(path, failure, failure);
            Run(LogIn);
            Run(check.CheckHasBind);
            // Only the last callback is given here, so the wait ends with a reported failure.
            Run(() => new SessionService().RequestVerifyAccessKey(AccountStage.Session.GetAccesskey(), null, null, null, _ => answers++));
        }

        var log = string.Concat(Directory.GetFiles(stage.Kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        // This and the next two checks keep the search from passing for lack of material: the log
        // must name a request, a failure must have been reported, and at least five different
        // secrets must have been gathered.
        Assert.Contains("/ums/member/binding/platform", log);
        Assert.Contains(events, report => report.StartsWith("sdk.api.failed") && report.Contains("/ums/member/"));
        Assert.True(secrets.Distinct().Count() >= 5);
        foreach (var text in events.Append(log))
            Assert.All(secrets, secret => Assert.DoesNotContain(secret, text));
    }
}
