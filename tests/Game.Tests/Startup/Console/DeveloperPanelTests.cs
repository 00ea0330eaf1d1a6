using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Console;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.Ioc;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Startup;

/// <summary>The panel over the game's own scripts and packed commands.</summary>
public sealed class DeveloperPanelTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly ConsoleModule console = new();
    private readonly LogLines log = new();
    private ScriptLuaModule? scripts;

    public DeveloperPanelTests()
    {
        console.Init();
        console.Start();
    }

    public void Dispose()
    {
        log.Dispose();
        console.Dispose();
        scripts?.Dispose();
        ScriptLuaModule.ReleaseLastLuaEnv(false);
        stage.Dispose();
    }

    private void Start(string main)
    {
        stage.Content.Write("scripts/main.lua", main);
        stage.Start();
        scripts = (ScriptLuaModule)IoCRepository.Instance.Create(typeof(ScriptLuaModule), typeof(ScriptLuaModule));
        IocHelper.InjectIocContext(scripts);
        scripts.Start();
    }

    private object? Global(string name) => scripts!.Env!.Globals[name];

    [Fact]
    public void CommandsRunWithTheirValues()
    {
        stage.Content.Write("gm/GMScriptObject.data.json", """
            { "type": "OpenGMScriptObject", "fields": { "gMOptions": [
              { "methodName": "gold, isGift = ...", "displayName": "Give gold", "group": "Player", "tip": "At once", "category": "Cheats", "progertys": [
                { "displayName": "Amount", "eType": "Number", "defaultVal": 5 }, { "displayName": "?", "eType": 9 }, { "displayName": "As a gift", "eType": "Bool", "defaultVal": 0 } ] },
              { "methodName": "error 'no'", "displayName": "Fail", "group": "Player", "category": "Cheats" } ] } }
            """);
        Start("function main() end");
        console.LoadConsole();
        var service = (PanelEntries)DebugConsoleHost.LuaService;
        Assert.Equal("Give gold  0, Amount 5 0, As a gift False 2, Fail  0", string.Join(", ", service.Entries.Select(e => $"{e.Name} {e.Value} {e.Priority}")));

        service.Set(service.Entries[2], true);
        Assert.Null(Global("gold"));
        service.Run(service.Entries[0]);
        Assert.Equal((5L, true), (Global("gold"), Global("isGift")));
        service.Run(service.Entries[3]);
        Assert.Contains(log.Lines, l => l.Contains("\"Fail\"") && l.Contains("no"));

        // A value without a command acts by itself.
        service.AddProperty("Speed", 1, "speed = ...", "World", "", "Cheats", 0);
        service.Set(service.Entries[^1], 3);
        Assert.Equal(3L, Global("speed"));
        Assert.Throws<ArgumentException>(() => service.Set(service.Entries[^1], "fast"));
    }

    [Fact]
    public void ThePanelOpensShowsTabsAndEndsWithTheGame()
    {
        Start("function main() end");
        var calls = "";
        DebugConsoleHost.AddTab("Map", isShown => calls += isShown ? "+" : "-");
        console.LoadConsole(); // without commands
        stage.Frame(2);
        var panel = DebugConsoleHost.Instance;
        GameObject Find(string name) => PanelServices.Root.GetComponentsInChildren<Button>(true).First(b => b.Name == name).GameObject;
        EventKinds.Click.Send(Find("DEV"), new PointerEvent());
        Assert.True(panel.IsShown);
        EventKinds.Click.Send(Find("Map"), new PointerEvent());
        EngineLog.Write("<b>a line</b>");
        EventKinds.Click.Send(Find("Log"), new PointerEvent());
        stage.Frame(3);
        Assert.Contains(PanelServices.Root.GetComponentsInChildren<Text>(), t => t.text == "<b>a line</b>" && !t.SupportsTags);
        EventKinds.Click.Send(Find("Map"), new PointerEvent());
        LuaHelper.CloseDebugPanel();
        Assert.Equal(("+-+-", false), (calls, panel.IsShown));

        var root = PanelServices.Root;
        console.End();
        Assert.True(root.IsDestroyed);
        Assert.False(PanelServices.AreRunning);
    }

    /// <summary>15 frames are too few to leave out the longest ones.</summary>
    [Theory]
    [InlineData(15, true)]
    [InlineData(40, false)]
    public void FramesAreMeasured(int frames, bool isTooShort)
    {
        var test = new GameObject("test").AddComponent<PerformanceAutoTest>();
        stage.Frame(2);
        var button = GameObject.Find("开始测试")!;
        EventKinds.Click.Send(button, new PointerEvent());
        stage.Frame(frames + 1);
        Assert.True(test.IsRunning);
        Assert.Equal("停止测试", button.GetComponentInChildren<Text>()!.text);
        test.StopTest();
        Assert.Equal(isTooShort, log.Lines.Contains("数据量不足，建议重新测试！"));
        Assert.Contains(log.Lines, l => l.StartsWith("CPU平均每帧耗时： "));
        stage.Frame();
        Assert.Contains(GameObject.FindAll<Text>(), t => t.text.StartsWith("平均每帧耗时： "));
    }

    /// <summary>Without a length an effect is shown for two seconds, after its delay.</summary>
    [Theory]
    [InlineData(0, 2.9f, true, 1.9f)]
    [InlineData(0, 3, false, 2)]
    [InlineData(-1, 30, true, 29)]
    public void AnEffectIsShownAtAnyMoment(float duration, float at, bool isShown, float reached)
    {
        var effect = new GameObject("effect", typeof(ParticleSystem)).AddComponent<PlayEffectInEditor>();
        effect.Init(duration, 1);
        effect.Simulate(at);
        Assert.Equal(isShown, effect.GameObject.ActiveSelf);
        Assert.Equal(reached, effect.GetComponent<ParticleSystem>()!.Time, 0.03f);
    }

    [Fact]
    public void TipsAndTheirTextsComeFromTheScripts()
    {
        Start("""
            calls = {}
            local function note(name) return function(what, rect, side, mirror, offset, title, icon, mult)
                calls[#calls + 1] = table.concat({ name, tostring(what), rect and rect.Name or '', tostring(side), offset and offset.x or '', tostring(title) }, ' ')
            end end
            OpenTips, OpenTipsStr, CloseTips = note 'id', note 'text', note 'close'
            function main() end
            """);
        stage.Content.Write("ui/Tip.template.json", """
            { "objects": [ { "name": "Tip", "components": [ { "type": "RectTransform" },
              { "type": "UITips", "fields": { "tipId": 12, "alignment": "BottomLeft", "offset": { "x": 4, "y": 0 } } } ] } ] }
            """);
        stage.Pack();
        var tips = EngineObject.Copy(Engine.Assets.OpenLoose(stage.Content.Path).Load<GameObject>("Tip")!).GetComponent<UITips>()!;
        EventKinds.Click.Send(tips.GameObject, new PointerEvent());
        tips.SetTipsContext("Gold", "Chest", null);
        tips.ShowTips(true);
        tips.ShowTips(false);
        new GameObject("none", typeof(RectTransform)).AddComponent<UITips>().ShowTips(true);
        Assert.Equal("id 12 Tip(Clone) 6 4.0 | text Gold Tip(Clone) 6 4.0 Chest | close nil  nil  nil", ((LuaTable)Global("calls")!).Entries().Select(e => $"{e.Value}".Trim()).Aggregate((a, b) => $"{a} | {b}"));
    }
}
