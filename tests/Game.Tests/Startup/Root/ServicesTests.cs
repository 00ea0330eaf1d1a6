using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Platform;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Plateform;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Util;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Startup;

public sealed class ServicesTests
{
    [Theory]
    [InlineData("localize-tc", LangType.ZN, "20410299020", false)]
    [InlineData("localize-th", LangType.TH, "20410199020", false)]
    [InlineData("localize-it", LangType.IT, "20410199020", true)]
    [InlineData("localize-xx", LangType.EN, "20410199020", true)]
    public void ALanguageBringsItsOwnGame(string pack, LangType type, string gameId, bool hasOneLineLimit)
    {
        using var stage = new Stage();
        Global.ResetGameId(pack);
        Assert.Equal((type, gameId), (Global.DeviceLangType, Global.GetGameId()));
        Assert.Equal((int)type, UserDataManager.GetInt(Global.LanguageSetIdCacheKey));
        Assert.Equal(hasOneLineLimit, Global.CheckLangHudTextLineLimit());

        UserDataManager.SetInt(Global.LanguageSetIdCacheKey, 16);
        Assert.Equal((LangType.EN, 0), (Global.UpdateCurrentLang(), UserDataManager.GetInt(Global.LanguageSetIdCacheKey)));
    }

    [Fact]
    public void ScriptsKeepDocumentsAndNeverSeeAnError()
    {
        using var stage = new Stage();
        Assert.False(DatabaseHelper.InsertDataBySingle2Bson(new() { ["name"] = "Ann" }, "heroes"));
        Assert.Equal(0, DatabaseHelper.GetCount2Bson("heroes"));

        var database = (DatabaseModule)IoCRepository.Instance.Create(typeof(DatabaseModule), typeof(DatabaseModule));
        database.Start();
        for (var level = 1; level <= 5; level++)
            Assert.True(DatabaseHelper.InsertDataBySingle2Bson(new() { ["level"] = level, ["name"] = "Ann" }, "heroes"));
        var found = new List<int>();
        DatabaseHelper.FindDataByQuery2Bson("$.level > 2", "heroes", d => found.Add(d["level"]), 2);
        Assert.Equal([3, 4], found);
        var ann = DatabaseHelper.FindDataByQuerySingle2Bson("$.level = 5", "heroes")!;
        ann["level"] = 6;
        Assert.True(DatabaseHelper.UpdateDataBySingle2Bson(ann, "heroes"));
        Assert.Equal(3, DatabaseHelper.DeleteDataByQuery2Bson("$.level < 4", "heroes"));
        Assert.Equal(2, DatabaseHelper.GetCount2Bson("heroes"));

        DatabaseHelper.InsertDataBySingle2Bson(new() { ["said"] = " well ", ["title"] = "" }, "talk");
        DatabaseHelper.FindAllData2Bson("talk", d => Assert.Equal((" well ", ""), (d["said"].AsString, d["title"].AsString)));
        Assert.Equal(1, DatabaseHelper.GetCountByQuery2Bson("$.title = ''", "talk"));

        using var lua = new LuaHost();
        lua.AddAssembly(typeof(DatabaseHelper).Assembly);
        DatabaseHelper.Serve(lua);
        Assert.Equal(["Ann", 6L], lua.Run("""
            local db, seen = cs.DatabaseHelper, {}
            db.InsertDataBySingle2Bson({ level = 9, name = 'Bo' }, 'heroes')
            db.FindDataByQuery2Bson(cs.BsonExpression.Create('$.level < 9'), 'heroes', function(hero) seen[#seen + 1] = hero end, 9)
            local ann = seen[#seen]
            return ann.name.AsString, ann.level.AsInt64
            """, "test"));

        // Neither the library's own collections, which read any file, nor its parser's recursion are for scripts.
        var outside = Path.Combine(stage.DataFolder, "outside.json");
        File.WriteAllText(outside, """[{"secret":1}]""");
        lua.Set("outside", outside);
        Assert.Equal([0L, false], lua.Run("""
            local seen = 0
            cs.DatabaseHelper.FindAllData2Bson("$file('" .. outside .. "')", function() seen = seen + 1 end)
            return seen, (pcall(cs.BsonExpression.Create, string.rep('(', 200000) .. '1'))
            """, "test"));
        // A document that contains itself would take the process along.
        Assert.Equal([false, false, "[1]"], lua.Run("""
            local document, array, plain = cs.BsonDocument(), cs.BsonArray(), cs.BsonArray()
            document.me, document._id = document, cs.BsonValue('x')
            array:Add(array)
            plain:Add(cs.BsonValue(1))
            return (pcall(tostring, array)), cs.DatabaseHelper.UpdateDataBySingle2Bson(document, 'heroes'), tostring(plain)
            """, "test"));
        database.Dispose();
    }

    [Theory]
    [InlineData(59, "00:59")]
    [InlineData(3725, "01:02:05")]
    [InlineData(90061, "1d 01:01:01")]
    [InlineData(86400, "1d 00:00")]
    public void TheRestOfAMaintenanceIsReadable(int seconds, string expected) => Assert.Equal(expected, MaintinManager.SecToString(seconds));

    [Theory]
    [InlineData("1", "2024-03-05 10:00", "2024-03-05 12:00", 3600, true)]
    [InlineData("1", "2024-3-5 10:0", "2024-3-5 10:30", 0, false)]
    [InlineData("1", "", "", 0, true)]
    [InlineData("0", "2024-03-05 10:00", "2024-03-05 12:00", 3600, false)]
    public void MaintenanceHasAWindow(string state, string start, string end, int left, bool closed)
    {
        using var stage = new Stage();
        const long Eleven = 1709636400; // 11:00 UTC on that day
        var config = AppConfs.Of(
            $$"""{ "Update": { "isMaintain": { "state": "{{state}}", "offset": "+00:00", "startAt": "{{start}}", "endAt": "{{end}}" } } }""", Eleven);
        var data = config.GetPrimaryAppConfParsedDataV2()!;
        Assert.Equal(closed, data.UnderMaintenance());
        if (left > 0)
            Assert.Equal(left, data.MaintainTimePeriod.EndAt!.Timestamp - Eleven);
    }

    [Theory]
    [InlineData("10.0.1", 10_000_001)]
    [InlineData("1.2", 1_002_000)]
    [InlineData("1.2.3.4", 1_002_003)]
    [InlineData("", 0)]
    public void VersionsCompareAsNumbers(string version, int number) => Assert.Equal(number, TivGameProperty.VersionStrToInt(version));

    [Fact]
    public void AMessageReachesWhoIsAddedMeanwhileAndMayBeRaisedAgain()
    {
        var heard = new List<string>();
        var bus = new GameMessage();
        bus.Init();
        void Late(object? p) => heard.Add($"late {p}");
        void First(object? p)
        {
            heard.Add($"first {p}");
            if (p is 1)
                return;
            bus.AddListener(GameMessageDefine.MessageType.OnGSConnected, Late);
            bus.Raise(GameMessageDefine.MessageType.OnGSConnected, 1);
        }
        bus.AddListener(GameMessageDefine.MessageType.OnGSConnected, First);
        bus.Raise(GameMessageDefine.MessageType.OnLSConnected, 0);
        bus.Raise(GameMessageDefine.MessageType.OnGSConnected, 0);
        Assert.Equal(["first 0", "first 1", "late 1", "late 0"], heard);
        bus.RemoveListener(GameMessageDefine.MessageType.OnGSConnected, First);
        bus.RemoveListener(GameMessageDefine.MessageType.OnGSConnected, Late);
        bus.Raise(GameMessageDefine.MessageType.OnGSConnected, 2);
        Assert.Equal(4, heard.Count);
    }
}
