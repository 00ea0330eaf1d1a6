/*
 * Loads the game's configuration from a realm on the test stage and checks what the SDK reports
 * when the network, the server or the document fails. The class is itself the listener: a load
 * ends in "fresh", in "kept" when a stored copy stands in, or in "nothing" when there is none, and
 * Take notes the word together with the configuration. Load empties the list, starts the request
 * and runs frames until exactly one answer is there. The tests change the realm or the host
 * mapping between such loads.
 */
using System;
using System.Collections.Generic;
using System.Text.Json.Nodes;
using Brimhold.Engine;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Framework;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using ORN.Modules.I18N.Extended;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public sealed class AppConfTests : IDisposable, ORNAppConfListener, INotificationObserver
{
    /// <summary>
    /// The realm's path for this document, used to queue bad answers for it.
    /// </summary>
    private const string Path = "/appconf/" + SampleGame.Id + "/server_config";

    private readonly KernelStage stage = new();
    private readonly List<string> heard = [];
    /// <summary>
    /// Replaced at every answer, and null after "nothing", so it has to be read again after each
    /// Load.
    /// </summary>
    private ORNPrimaryAppConf? configuration;

    public AppConfTests() => stage.Initialize();

    public void Dispose() => stage.Dispose();

    void ORNAppConfListener.OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime) => Take("fresh", appConf);

    void ORNAppConfListener.OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime) =>
        Take(appConfBackup == null ? "nothing" : "kept", appConfBackup?.appconf);

    /// <summary>
    /// Notifications go into the same list as the listener's answers, which lets a test check their
    /// order as well.
    /// </summary>
    void INotificationObserver.OnNotification(ORNNotification notification) => heard.Add((string)notification.GetObject()!);

    private void Take(string what, ORNPrimaryAppConf? appConf)
    {
        heard.Add(what);
        configuration = appConf;
    }

    private string Load()
    {
        heard.Clear();
        stage.Kungfu.LoadAppConf("server_config", this);
        stage.Stage.Until(() => heard.Count > 0);
        // Five more frames, so that a second answer to the same request would make Single fail.
        stage.Stage.Frame(5);
        return Assert.Single(heard);
    }

    [Fact]
    public void TheRealmClosesForMaintenanceAndOpensAgain()
    {
        Assert.Equal("fresh", Load());
        var data = configuration!.GetPrimaryAppConfParsedDataV2()!;
        Assert.False(data.UnderMaintenance());
        Assert.StartsWith("https://store", data.URLStoreGoogle);

        // The change reaches the client only with the next Load. Parsed data taken earlier belongs
        // to the earlier document, so it is fetched anew each time.
        stage.Realm.Notices = new RealmNotices(RealmNotice.Maintenance, DateTimeOffset.UtcNow.AddHours(1));
        Load();
        data = configuration!.GetPrimaryAppConfParsedDataV2()!;
        Assert.True(data.UnderMaintenance());
        Assert.Contains("bridge", data.MessagesContentMaintain);

        stage.Realm.Notices = new RealmNotices();
        Load();
        Assert.False(configuration!.GetPrimaryAppConfParsedDataV2()!.UnderMaintenance());
    }

    /// <summary>Whatever the addresses say instead, the last good document holds, and no later one is spoilt by it.</summary>
    [Theory]
    [InlineData("page")]
    [InlineData("refusal")]
    [InlineData("error")]
    [InlineData("damaged header")]
    public void WithTheRealmDownTheKeptCopyHolds(string fault)
    {
        Assert.Equal("fresh", Load());
        var good = configuration!.GetRawString();
        // The last case is a valid answer with status 200 whose header has words where the others
        // would have numbers. It shows that a readable body alone is not enough to replace the
        // kept copy.
        var answer = fault switch
        {
            "page" => ServiceAnswer.Html,
            "refusal" => ServiceAnswer.OfGateway(80000003, "The game is unknown"),
            "error" => ServiceAnswer.OfStatus(500),
            _ => new ServiceAnswer(200, "{}") { Headers = new Dictionary<string, string> { ["x-orn-meta"] = "1,one,now;t=x" } },
        };
        // Queued three times, so that further tries within the same load meet the fault too. The
        // load after it gets the realm's normal answer and must be fresh again.
        stage.Realm.Services.SetNext(Path, answer, answer, answer);
        Assert.Equal("kept", Load());
        Assert.Equal(good, configuration!.GetRawString());
        Assert.Equal("fresh", Load());
        Assert.Equal(good, configuration!.GetRawString());
    }

    [Fact]
    public void WithoutAnyAddressOnlyAPlayerWhoWasThereBeforeHasAConfiguration()
    {
        // No load has succeeded yet, so there is no copy to fall back on. The same failure after
        // the fresh load below gives "kept".
        KernelStage.Kill("*");
        Assert.Equal("nothing", Load());
        WebHosts.Map("*", "127.0.0.1", stage.Realm.Port);
        Assert.Equal("fresh", Load());
        stage.Realm.Dispose();
        Assert.Equal("kept", Load());
    }

    [Fact]
    public void ASilentAddressCostsFiveSecondsAndTheNextOneAnswers()
    {
        // One silent answer only, so the next try within the same load gets the document.
        stage.Realm.Services.SetNext(Path, ServiceAnswer.Silence);
        var start = DateTime.UtcNow;
        Assert.Equal("fresh", Load());
        // Less than four seconds would mean that the silence was not met, and more than ten that
        // it was waited out about twice.
        Assert.InRange((DateTime.UtcNow - start).TotalSeconds, 4, 10);
    }

    [Fact]
    public void TheSDKHearsOfItsOwnPartAndTheLastSDKDoesNot()
    {
        // Has to be set before the load, since the switch checked below is read from the loaded
        // document.
        stage.Realm.Services.Configuration.Meta["misc"] = new JsonObject { ["enablePGSAutoLogin"] = "0" };
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.MetaLoaded, this);
        stage.Kungfu.LoadAppConf("server_config", this);
        // One entry is the notification and the other the listener's answer. The notification must
        // come first, as heard[0] shows.
        stage.Stage.Until(() => heard.Count == 2);
        Assert.Contains("brimhold-events", heard[0]);
        Assert.Equal("0", configuration!.GetPGSAutoLoginSwitch());
        Assert.True(ComponentManager.ServerTimeCmpt().IsSynchronizedServerTime());

        heard.Clear();
        var answered = false;
        // Begun but not waited for, so its answer arrives after the SDK has been initialised
        // again.
        ModulesManager.ShareInstance().GetAppConfLoader()!.LoadPrimaryConfig("server_config", (_, _) => answered = true, (_, _, _) => answered = true);
        stage.Initialize();
        // Added after the second start, so that a notification caused by the old load would land
        // in heard and fail the test.
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.MetaLoaded, this);
        stage.Stage.Until(() => answered);
        Assert.Empty(heard);
    }

    [Fact]
    public void TextsComeInTheLanguageOfTheGameAndElseInEnglish()
    {
        ORNI18NImpl Texts(string gameId) => new(new ORNConfiguration { GameId = gameId });
        // This id and the third differ only in their sixth digit, 0 against 3, and that decides
        // between Thai and English. The short id "2041" also ends in English. A key without any
        // text gives null, not the key itself.
        Assert.Equal("ตกลง", Texts("2041109902").GetString("Common_Prompt_Action_Confirm"));
        Assert.Equal("OK", Texts("2041").GetString("Common_Prompt_Action_Confirm"));
        Assert.Equal("OK", Texts("2041139902").GetString("Common_Prompt_Action_Confirm"));
        Assert.Null(Texts("2041109902").GetString("Nobody_Has_Written_This"));
    }
}
