using System;
using System.Collections.Generic;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Framework.VO;
using Plateform;
using Quarn.Runtime.Util;
using Script.Game.Helpers;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>What the platform's configuration says about updates, maintenance and servers.</summary>
public sealed class ConfigurationTests : IDisposable
{
    private const long Eleven = 1709636400; // 11:00 UTC on 5 March 2024

    private readonly Stage stage = new();

    public void Dispose()
    {
        GameAnnouncementsHelper.Reset();
        TivGameProperty.Instance.ForgetAppConfigInfo();
        stage.Dispose();
    }

    private static AppConfigInfo Configure(string json)
    {
        GameAnnouncementsHelper.primaryAppConf = AppConfs.Of(json, Eleven);
        GameAnnouncementsHelper.standardTime = ORNEasternStandardTime.Of(Eleven);
        TivGameProperty.Instance.InitAppConfigInfo(json);
        return TivGameProperty.Instance.appConfigInfo!;
    }

    private static void LogIn(string player)
    {
        var session = new ORNSession();
        session.SetUserId(player);
        new ORNAccountModule(new ORNConfiguration()).SessionManager.CurrentORNSession = session;
    }

    [Theory]
    [InlineData("", "1234;5678", "5678", false, false)]
    [InlineData("", "1234;5678", "12", true, true)] // part of a listed player is none
    [InlineData("", "1234;5678", "", true, true)]
    [InlineData("3,7", "", "12", false, true)]
    [InlineData("3,17", "", "12", false, false)]
    public void OnlyListedPlayersEnterClosedServers(string servers, string players, string player, bool allClosed, bool seventhClosed)
    {
        LogIn(player);
        Configure($$"""{ "Update": { "isMaintain": { "state": "1", "serverIds": "{{servers}}", "whiteUid": "{{players}}" } } }""");
        Assert.Equal((allClosed, seventhClosed), (GameMaintenanceHelper.CheckIsAllMaintin(), GameMaintenanceHelper.CheckIsMaintinServer(7)));
    }

    [Fact]
    public void AReviewedClientPlaysOnServersOfItsOwnAndHearsOfNoUpdate()
    {
        UserDataManager.SetString(Quarn.Modular.Update.UpdateConfig.RES_VERSION_KEY, "1.4.2");
        const string Json = """
            { "LaunchPanel": { "updateVersion": "99.0.0" }, "LoginServer": [{ "host": "players", "port": "1" }],
              "IosReviewSetting": { "serverId": "SERVER", "clientVersion": "1.4.2", "loginServerIp": "reviewers", "loginServerPort": "2" } }
            """;
        var config = Configure(Json.Replace("SERVER", "42", StringComparison.Ordinal));
        Assert.True(config.IsOpenCheckServer());
        Assert.Equal((false, false, false, 42), (config.IsUpdate(), config.isOpenCdKey(), config.isOpenRate(), PlatformPaymentHelper.CheckServerIdForPay));
        Assert.Equal("reviewers", config.CheckLoginServer![0].host);

        // What can't be read leaves the server that was known.
        Assert.True(Configure(Json.Replace("SERVER", "", StringComparison.Ordinal)).IsOpenCheckServer());
        Assert.Equal(42, PlatformPaymentHelper.CheckServerIdForPay);
        UserDataManager.SetString(Quarn.Modular.Update.UpdateConfig.RES_VERSION_KEY, "1.4.3");
        Assert.True(Configure(Json).IsUpdate());
    }

    [Fact]
    public void AnUnreadableConfigurationIsReplacedByTheUsualOneAndNoneKeepsTheLast()
    {
        var game = TivGameProperty.Instance;
        Configure("""{ "LaunchPanel": { "silentHotUpdateSize": "7" } }""");
        game.InitAppConfigInfo("");
        Assert.Equal(7, game.GetSilentHotUpdateSize());
        game.InitAppConfigInfo("{ no json");
        Assert.Equal((1048576, false), (game.GetSilentHotUpdateSize(), game.IsHotUpdate()));
    }

    [Fact]
    public void ListsAreJsonToo()
    {
        var servers = JsonUtil.fromJson<List<HostPort>>("""[{"host":"a","port":"1"},{"host":"b"}]""");
        Assert.Equal(["a", "b"], servers!.ConvertAll(server => server.host));
        Assert.Equal("""[{"host":"a","port":"1"}]""", JsonUtil.toJson(servers[..1]));
        Assert.Null(JsonUtil.fromJson<AppConfigInfo>("null"));
    }

    [Fact]
    public void TheFirstPriceOfACurrencyCounts()
    {
        var item = new GameItemInfo();
        item.ParsePrice("USD:0.99|USD:1.99|:5|EUR:x");
        Assert.Equal((0.99f, 0, 2), (item.GetCurrenCyPrice(GameCurrency.USD), item.GetCurrenCyPrice(GameCurrency.EUR), item.PriceDict.Count));
    }
}
