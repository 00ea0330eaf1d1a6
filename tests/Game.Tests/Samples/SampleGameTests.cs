using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm;
using Brimhold.Realm.Servers;
using Brimhold.Toolkit.Net;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Plateform;
using Quarn.Modular.Ioc;
using Quarn.Modular.NetWork;
using Quarn.Modular.UI;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The sample's own scripts and screens, played against the realm's servers.</summary>
public sealed class SampleGameTests : IClassFixture<PackedSample>, IDisposable
{
    private readonly BundleStage stage;
    private readonly RealmFaults faults = new();
    private readonly Handovers handovers = new(new Records(null));
    private readonly Characters characters = new(new Records(null), []);
    private readonly GameServer game;
    private readonly LoginServer login;
    private readonly NetworkModule network;
    private readonly ScriptLuaModule scripts;

    public SampleGameTests(PackedSample sample)
    {
        stage = new BundleStage(packed: sample.Client);
        game = new GameServer(1, "Ashford", 0, handovers, faults, new Records(null), new Deliveries(new Records(null)));
        login = new LoginServer(0, [game], handovers, characters, _ => "70002", faults, () => false);
        stage.Start();
        var canvas = new GameObject("Root", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler));
        canvas.AddComponent<UIRoot>();
        GameMain.GetInstance();
        TivGameProperty.Instance.InitAppConfigInfo($$"""{ "LoginServer": [{ "host": "127.0.0.1", "port": "{{login.EndPoint.Port}}" }] }""");
        Global.DeviceLangType = LangType.EN;

        network = (NetworkModule)IoCRepository.Instance.Create(typeof(NetworkModule), typeof(NetworkModule));
        scripts = (ScriptLuaModule)IoCRepository.Instance.Create(typeof(ScriptLuaModule), typeof(ScriptLuaModule));
        IocHelper.InjectIocContext(scripts);
        network.Start();
        scripts.Start();
        // The film for new players and the city want more of the game than is here.
        scripts.Env!.Run("""
            require('player').hasSeen = function() return true end
            require('home').show = function() require('chat').setVisible(true) end
            """, "test");
        stage.Updates.Add(network.Update);
        stage.Updates.Add(scripts.Update);
    }

    public void Dispose()
    {
        RemoteBuilderMgr.CloseConnect(); // the scripts' connection would go on into the next test
        scripts.Dispose();
        ScriptLuaModule.ReleaseLastLuaEnv(false);
        network.Dispose();
        EngineObject.DestroyNow(GameMain.Instance.GameObject);
        login.Dispose();
        game.Dispose();
        stage.Dispose();
    }

    private static IEnumerable<Text> Labels => GameObject.FindAll<Text>().Where(t => t.text.Length > 0);

    /// <summary>Runs the game until these texts are on the screen.</summary>
    private void See(params string[] texts)
    {
        for (var watch = Stopwatch.StartNew(); !texts.All(text => Labels.Any(l => l.text == text)); Thread.Sleep(1))
        {
            if (watch.Elapsed.TotalSeconds > 60)
                Assert.Fail($"There is only: {string.Join(" | ", Labels.Select(l => l.text))}");
            stage.Frame();
        }
    }

    private static void Press(string label) => Labels.First(l => l.text == label).GetComponentInParent<Button>()!.Clicked.Raise();

    private static void Write(string hint, string text)
    {
        var field = Labels.First(l => l.text == hint).GetComponentInParent<InputField>()!;
        field.text = text;
        field.Submitted.Raise(text);
    }

    [Fact]
    public void APlayerEntersTalksAndComesBackAfterALostConnection()
    {
        using var log = new LogLines();
        See("Enter the realm");
        Press("Log in");
        See("A name has 1 to 16 characters.");
        Write("Your name", "Elira");
        See("Choose your land", "Ashford");
        Press("Ashford");
        See("Elira", "500");

        Write("Say something", "The bridge stands");
        See("The bridge stands");
        faults.Add(RealmFault.Cut, "game/ChatLine", 1);
        Write("Say something", "It has fallen");
        See("The connection is lost. Looking for a way back…");
        See("It has fallen"); // the server had heard it
        Assert.DoesNotContain(Labels, l => l.text.StartsWith("The connection is lost", StringComparison.Ordinal));

        // The next game shows the last one's talk before any server has answered.
        Assert.Equal(["The bridge stands", "It has fallen"],
            scripts.Env!.Run("local lines = require('cache').chat(1) return lines[1].text, lines[2].text", "test"));
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void AClosedRealmIsToldAndCanBeTriedAgain()
    {
        login.Dispose();
        See("Enter the realm");
        Write("Your name", "Elira");
        See("The gates stay closed. Try again in a moment.", "Log in");
        Assert.True(Labels.First(l => l.text == "Log in").GetComponentInParent<Button>()!.Interactable);
    }

    /// <summary>The device knows the account by its number alone.</summary>
    [Theory]
    [InlineData("70002", "", "Elira", true)]
    [InlineData("70002", "", "Elira", false)]
    [InlineData("70002", "Falk", "Falk", false)]
    [InlineData("70001", "", "Guest 70002", false)]
    public void AnAccountGetsInUnderTheNameWithWhichItCameLast(string owner, string written, string name, bool waits)
    {
        foreach (var former in (string[])["Elira", "Maren", "Elira"])
            characters.Enter(former, owner);
        See("Enter the realm");
        var field = Labels.First(l => l.text == "Your name").GetComponentInParent<InputField>()!;
        field.text = written;
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_AutoLoginSucc, 70002L);
        Assert.Equal(written, field.text);
        if (waits)
            See(name);
        Press("Log in");
        See("Choose your land", "Ashford");
        Press("Ashford");
        See(name, "500");
    }

    [Fact]
    public void WhoWantsSomebodyElsesNameReadsThatAndKeepsHisOwn()
    {
        characters.Enter("Falk", "70001");
        scripts.Env!.Run("require('cache').set('name', 'Elira')", "test");
        See("Enter the realm");
        Write("Your name", "Falk");
        See("Somebody else plays under this name.", "Log in");
        login.Dispose(); // as a server does with a stranger who says nothing for long
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < 0.5; Thread.Sleep(1))
            stage.Frame();
        See("Somebody else plays under this name.");
        Assert.Equal("Elira", scripts.Env!.Run("return (require 'cache'.get 'name')", "test")[0]);
    }

    /// <summary>Also on the second attempt the player waits for a server that takes the connection and then says nothing.</summary>
    [Theory]
    [InlineData("login/Servers", false)]
    [InlineData("game/Entered", true)]
    public void ASilentServerIsToldAndCanBeTriedAgain(string message, bool choosesLand)
    {
        faults.Add(RealmFault.Silent, message, 2);
        See("Enter the realm");
        for (var attempt = 0; attempt < 2; attempt++)
        {
            Write("Your name", "Elira");
            if (choosesLand)
            {
                See("Choose your land", "Ashford");
                Press("Ashford");
            }
            See("The gates stay closed. Try again in a moment.", "Log in");
        }
        Press("Log in");
        See("Choose your land", "Ashford");
        Press("Ashford");
        See("Elira", "500");
    }

    [Fact]
    public void ADamagedDatabaseMakesWayForANewOne()
    {
        See("Enter the realm");
        var lua = scripts.Env!;
        lua.Run("local cache = require 'cache' cache.set('name', 'Elira') cache.close()", "test");
        var file = Directory.GetFiles(Folders.Data, "sample.db", SearchOption.AllDirectories).Single();
        var bytes = File.ReadAllBytes(file);
        Array.Fill(bytes, (byte)0xAA, 0, bytes.Length / 2);
        File.WriteAllBytes(file, bytes);
        Assert.Null(lua.Run("return (require 'cache'.get 'name')", "test")[0]);
        Write("Your name", "Falk");
        See("Choose your land");
        Assert.Equal("Falk", lua.Run("local cache = require 'cache' cache.close() return cache.get 'name'", "test")[0]);
    }

    [Fact]
    public void APrizeOfTheFairIsThePlayersFromThenOn()
    {
        See("Enter the realm");
        Write("Your name", "Elira");
        See("Choose your land", "Ashford");
        Press("Ashford");
        See("500", "300", "200");
        scripts.Env!.Run("require('fair').open()", "test");
        See("Spin");
        Press("Spin");
        Press("Spin"); // a second touch wins nothing
        See("You have won!");
        // Goods stand in the bar, all else on the player's own page.
        GameObject.Find("Portrait")!.GetComponent<Button>()!.Clicked.Raise();
        stage.Frame(2);
        var goods = new[] { "Coin", "Wood", "Food" }.Select(name => GameObject.Find($"Goods/{name}/Count")!.GetComponent<Text>()!.text);
        var kept = GameObject.FindAll<Text>().Where(t => t.Name == "Count" && t.Transform.Parent!.Name.StartsWith("Keepsake", StringComparison.Ordinal));
        Assert.Equal(1, goods.Except(["500", "300", "200"]).Count() + kept.Count());
    }

    [Fact]
    public void WhoTurnsBackOnTheWayToALandStaysAtTheGates()
    {
        See("Enter the realm");
        Write("Your name", "Elira");
        See("Choose your land", "Ashford");
        scripts.Env!.Run("require('server').on('Handover', require('screens').back)", "test");
        Press("Ashford");
        See("Enter the realm", "Log in");
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < 0.3; Thread.Sleep(1))
            stage.Frame();
        Assert.DoesNotContain(Labels, l => l.text is "Sending a messenger…" || l.text.StartsWith("You were away", StringComparison.Ordinal));
    }

    [Fact]
    public void LargeCountsAreShort()
    {
        var counts = scripts.Env!.Run("""
            local counts = {}
            for i, number in ipairs { 0, 640, 1250, 9999, 10000, 12480, 125900, 1999999 } do counts[i] = require 'texts'.count(number) end
            return table.concat(counts, ' ')
            """, "test")[0];
        Assert.Equal("0 640 1,250 9,999 10k 12.4k 125k 1.9M", counts);
    }

    [Fact]
    public void EveryTextIsThereInAllLanguages()
    {
        var holes = scripts.Env!.Run("""
            local holes = {}
            for key, row in pairs(require 'words') do
                for column = 1, 3 do if (row[column] or '') == '' then holes[#holes + 1] = key end end
            end
            return table.concat(holes, ' ')
            """, "test")[0];
        Assert.Equal("", holes);
        Assert.DoesNotContain(Labels, l => l.text.StartsWith('@'));
    }
}
