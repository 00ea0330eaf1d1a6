using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Script;
using ORN.Base.Foundation.UI.Framework;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.Script;

public sealed class ScriptModuleTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly LogLines log = new();
    private ScriptLuaModule module = null!;

    public void Dispose()
    {
        module.Dispose();
        ScriptLuaModule.ReleaseLastLuaEnv(false);
        log.Dispose();
        stage.Dispose();
    }

    /// <summary>Runs these scripts in the order of the game: main, then every frame.</summary>
    private void Start(string main, params (string Name, string Code)[] others)
    {
        stage.Content.Write("scripts/main.lua", main);
        foreach (var (name, code) in others)
            stage.Content.Write($"scripts/{name}", code);
        stage.Start();
        module = (ScriptLuaModule)IoCRepository.Instance.Create(typeof(ScriptLuaModule), typeof(ScriptLuaModule));
        IocHelper.InjectIocContext(module);
        stage.Updates.Add(delta =>
        {
            module.Update(delta);
            module.LateUpdate();
            module.FixedUpdate();
        });
        module.Start();
    }

    private string Eval(string code) => string.Join(" ", module.Env!.Run(code, "test").Select(r => r ?? "nil"));

    [Fact]
    public void MainRunsOnceAndThenEveryFrame()
    {
        Start("""
            local town = require 'city.town'
            heard = { town.name }
            function main(...) heard[#heard + 1] = 'main' .. select('#', ...) end
            function UpdateFunc(delta) heard[#heard + 1] = 'update' .. delta end
            function LateUpdateFunc(...) heard[#heard + 1] = 'late' .. select('#', ...) end
            """, ("city.town.lua", "return { name = ... }"));

        stage.Frame(1, 0.5f);

        Assert.Equal("city.town main0 update0.5 late0", Eval("return table.concat(heard, ' ')"));
        Assert.Equal("city.town", module.Require("city.town")!["name"]);
        stage.Content.Write("scripts/number.lua", "return 5");
        Assert.Throws<LuaException>(() => module.Require("number")); // not packed yet
        module.Env!.Run("package.loaded.number = 5", "test");
        Assert.Null(module.Require("number"));
    }

    [Fact]
    public void AScriptThatFailsInEveryFrameStopsNothing()
    {
        Start("""
            count = 0
            function main() cs.LuaHelper.RegisterFunc(15, function() error('no way back') end) end
            function UpdateFunc() count = count + 1 error('broken') end
            """);
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);

        stage.Frame(3);

        Assert.Equal("3", Eval("return count"));
        Assert.Single(log.Lines, l => l.Contains("broken") && l.Contains("main:3"));
        Assert.Single(log.Lines, l => l.Contains("no way back"));
    }

    [Fact]
    public void TheBackKeyOfAPlatformPanelIsNotTheGames()
    {
        Start("backs = 0 function main() cs.LuaHelper.RegisterFunc(15, function() backs = backs + 1 end) end");
        var (panels, closed) = (UIStackManager.Instance, 0);
        var panel = new PlatformPanel(() => closed++);
        panels.CanHandleBackKey = true;
        panels.OnUIShown(panel);
        Press();
        Assert.Equal("1 0", $"{closed} {Eval("return backs")}");

        panels.OnUIClosed(panel);
        panels.CanHandleBackKey = false;
        Press();
        Assert.Equal("1 1", $"{closed} {Eval("return backs")}");

        // What the scripts open in answer hears only of the next press.
        panels.CanHandleBackKey = true;
        stage.Updates.Add(_ => // as the platform's own object does
        {
            if (Input.KeyPressed(KeyCode.Escape))
                panels.OnBackKeyPressed();
        });
        module.Env!.Set("open", (Action)(() => panels.OnUIShown(panel)));
        Eval("cs.LuaHelper.UnRegisterFunc(15) cs.LuaHelper.RegisterFunc(15, function() open() end)");
        Press();
        Assert.Equal(1, closed);
        Press();
        Assert.Equal(2, closed);
        panels.OnUIClosed(panel);
        panels.CanHandleBackKey = false;

        void Press()
        {
            InputQueue.KeyDown(KeyCode.Escape);
            InputQueue.KeyUp(KeyCode.Escape);
            stage.Frame();
        }
    }

    private sealed class PlatformPanel(ORNBackKeyHandler back) : ORNUIStackManagementHandler
    {
        public Transform? GetUITransform() => null;

        public void CloseUI()
        {
        }

        public ORNUIPriority GetUIPriority() => ORNUIPriority.Normal;

        public ORNBackKeyHandler GetUIBackKeyHandler() => back;
    }

    /// <summary>A failure while the scripts start must reach whoever starts the game.</summary>
    [Theory]
    [InlineData("error('no good')", "no good")]
    [InlineData("function main() error('no good') end", "no good")]
    [InlineData("main = 5", "defines no function 'main'")]
    public void AFailingStartReachesTheCaller(string main, string message) =>
        Assert.Contains(message, Assert.Throws<LuaException>(() => Start(main)).Message);

    [Theory]
    [InlineData("function Dispose() hear('dispose') end", "stop dispose quit")]
    [InlineData("function Dispose() error('stuck') end", "stop quit")]
    [InlineData("Dispose = {}", "stop quit")]
    public void TheEndIsToldAndEverythingIsLetGo(string dispose, string told)
    {
        var heard = new List<string>();
        Start($$"""
            function main()
                local events = cs.LuaHelper
                events.RegisterFunc(4, function() hear('stop') end)
                events.RegisterFunc(2, function() hear('quit') end)
                events.RegisterFunc(7, function() hear('late') end)
            end
            {{dispose}}
            """);
        var old = module.Env!;
        old.Set("hear", (Action<string>)heard.Add);

        module.End();

        Assert.Equal(told, string.Join(' ', heard));
        LuaEventMgr.Instance.CallFunc(7);
        Assert.Equal(told, string.Join(' ', heard));
        Assert.Null(module.Env);
        Assert.False(old.IsDisposed);
    }

    [Fact]
    public void TheOldInterpreterGoesWhenTheNewOneRuns()
    {
        var root = GameMain.Instance;
        Start("function main() end");
        var (before, interpreters) = (GC.GetTotalMemory(true), new List<LuaHost>());
        for (var i = 0; i < 20; i++)
        {
            interpreters.Add(module.Env!);
            module.End();
            module.Start();
            Assert.False(interpreters[i].IsDisposed);
            stage.Frame();
            Assert.False(interpreters[i].IsDisposed);
            stage.Frame(2);
            Assert.True(interpreters[i].IsDisposed);
        }
        interpreters.Clear();
        Assert.InRange(GC.GetTotalMemory(true) - before, long.MinValue, 1_000_000);
        EngineObject.DestroyNow(root.GameObject);
    }

    [Fact]
    public void TablesRunFromTheirBundle()
    {
        stage.Content.Write("luatable/items.txt", "items = { sword = 5 }");
        stage.Content.Write("luatable/places.txt", "places = { 'harbour' }");
        Start("function main() cs.LuaHelper.DoAllTableFiles() end");

        Assert.Equal("5 harbour", Eval("return items.sword, places[1]"));
        Assert.NotNull(stage.Find("luatable.bundle"));
        module.UndoAllTableFiles();
        Assert.Equal(0, stage.Find("luatable.bundle")!.RefCount);
    }

    [Fact]
    public void TablesThatMustBeDownloadedRunWhenTheyAreThere()
    {
        stage.Content.Write("luatable/items.txt", "items = { sword = 5 }");
        stage.Files.Missing.Add("luatable.bundle");
        stage.Files.Downloads["luatable.bundle"] = null;
        Start("function main() cs.LuaHelper.DoAllTableFiles() end");
        Assert.Equal("nil", Eval("return items"));
        stage.Files.Missing.Clear();
        stage.Files.Finish("luatable.bundle", true);
        stage.Until(() => Eval("return items ~= nil") == "True");
        Assert.Equal("5", Eval("return items.sword"));
    }

    /// <summary>Scripts come over the network, so nothing may lead them out of the data folder.</summary>
    [Theory]
    [InlineData("cs.FileHelper.ReadTextFromFile('/etc/passwd', '')")]
    [InlineData("cs.ShellHelper.ProcessCommand('ls', '', '/')")]
    [InlineData("cs.WebRequest('/etc/passwd', 'GET')")]
    [InlineData("cs.HttpFileDown('https://x.example', '/tmp/x', false, true)")]
    [InlineData("cs.ClassPoolMgr.AutoCreate(cs.FileDownItem).Path = '/tmp/x'")]
    [InlineData("cs.Assets.OpenLoose('/etc')")]
    [InlineData("cs.JavaSystem.load('/tmp/x.so')")]
    [InlineData("cs.UnityFileAppender()")]
    [InlineData("cs.InvocationProxy.Instance:Invoke()")]
    [InlineData("cs.CSerialize(1, '/tmp/x')")]
    [InlineData("cs.ZipHelper.UnZipFileSync('a.zip', '/', '', nil, false)")]
    [InlineData("cs.IoCRepository.Instance:Create(cs.ApplicationModule, cs.ApplicationModule)")]
    public void ScriptsReachNeitherFilesNorPrograms(string code)
    {
        Start("function main() end");
        Assert.Contains("there is no type", Assert.Throws<LuaException>(() => Eval(code)).Message);
    }
}
