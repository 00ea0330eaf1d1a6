using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.ScriptApi;

public sealed class LuaHelperTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly LogLines log = new();

    public void Dispose()
    {
        log.Dispose();
        stage.Dispose();
    }

    [Fact]
    public void ListenersFollowTheMapThatIsShown()
    {
        var scene = InputDispatcher.Instance.SceneGesture;
        var heard = new List<string>();
        scene.onDownAction += _ => heard.Add("first");
        LuaHelper.SetLODSceneMode(true);
        var distant = Game.WorldMap.SceneMgr.GetInstance().LODCameraBridge!;
        Assert.Null(scene.onDownAction);
        distant.onDownAction += _ => heard.Add("second");
        scene.onDownAction += _ => heard.Add("third");
        LuaHelper.SetLODSceneMode(true);

        LuaHelper.SetLODSceneMode(false);

        scene.onDownAction!(default);
        Assert.Equal(["third", "first", "second"], heard);
        Assert.Null(distant.onDownAction);
    }

    [Fact]
    public void PooledObjectsAreLentActiveAndComeBack()
    {
        stage.WriteTemplate("ui", "Flag");
        stage.Content.Write("ui/Words.txt", "no object");
        stage.Start();
        using var pools = (AssetPoolModule)IoCRepository.Instance.Create(typeof(AssetPoolModule), typeof(AssetPoolModule));
        IocHelper.InjectIocContext(pools);
        pools.Start();
        GameObject? lent = null;
        LuaHelper.RequestGameObject("Flag", false, o => lent = o, 42);
        Assert.Equal((true, 42), (lent!.ActiveSelf, lent.GetComponent<AssetItem>()!.itemId));
        LuaHelper.RecyleGameObject(lent);
        LuaHelper.RequestGameObject("Flag", false, null, 1); // comes straight back
        GameObject? next = null;
        LuaHelper.RequestGameObject("Flag", false, o => next = o, 2);
        Assert.Same(lent, next);

        var answers = new List<GameObject?>();
        LuaHelper.RequestGameObject("Words", false, answers.Add, 1);
        LuaHelper.RequestGameObject("Missing", false, answers.Add, 1);
        Assert.Equal([null, null], answers);
    }

    [Fact]
    public void ASceneReplacesTheOthersAndAMissingOneIsTold()
    {
        stage.Content.Write("scene/dynamicload/Town/Town.scene.json", """{ "objects": [ { "name": "Hall", "components": [ { "type": "Transform" } ] } ] }""");
        stage.Content.Write("bundles.json", """{ "scene/dynamicload/Town": "scene/dynamicload/Town.bundle" }""");
        stage.Start();
        var root = GameMain.Instance;
        var done = new List<string>();

        LuaHelper.LoadScene("Town", () => done.Add(GameObject.Find("Hall")!.Name));
        stage.Until(() => done.Count == 1);
        LuaHelper.LoadScene("Village", () => done.Add("village"));
        LuaHelper.AdditiveScene("Village", () => done.Add("village too"));
        stage.Frame(2);

        Assert.Equal(["Hall", "village", "village too"], done);
        EngineObject.DestroyNow(root.GameObject);
    }

    [Fact]
    public void ASceneComesWhenItsBundleHasBeenDownloadedAndTheOldOneStaysUntilThen()
    {
        string[] scenes = ["Town", "Port", "Mill", "Farm", "Inn"];
        foreach (var name in scenes)
            stage.Content.Write($"scene/dynamicload/{name}/{name}.scene.json", $$"""{ "objects": [ { "name": "{{name}}", "components": [ { "type": "Transform" } ] } ] }""");
        stage.Content.Write("bundles.json", $"{{ {string.Join(", ", Array.ConvertAll(scenes, name => $"\"scene/dynamicload/{name}\": \"scene/dynamicload/{name}.bundle\""))} }}");
        stage.Start();
        var root = GameMain.Instance;
        var done = new List<string>();
        Go("Town");
        stage.Until(() => done.Count == 1);

        Download("scene/dynamicload/Port.bundle");
        Go("Port");
        LuaHelper.AdditiveScene("Town", () => done.Add("another Town"));
        stage.Frame(5);
        Assert.Equal((1, 1), (done.Count, stage.Find("scene/dynamicload/Town.bundle")!.RefCount));
        Arrive("scene/dynamicload/Port.bundle", true);
        stage.Until(() => done.Count == 3);
        Assert.Equal(["Town: Town", "Port: Port", "another Town"], done);
        Assert.Equal(0, stage.Find("scene/dynamicload/Town.bundle")!.RefCount);

        // One that can't be had leaves the one that is there as it is, and so does one that has come too late.
        Download("scene/dynamicload/Mill.bundle");
        Go("Mill");
        Arrive("scene/dynamicload/Mill.bundle", false);
        stage.Until(() => done.Count == 4);
        Assert.Equal(("Mill: Town Port", 1), (done[3], stage.Find("scene/dynamicload/Port.bundle")!.RefCount));
        Download("scene/dynamicload/Mill.bundle");
        Go("Mill");
        Go("Town");
        stage.Until(() => done.Count == 5);
        Arrive("scene/dynamicload/Mill.bundle", true);
        stage.Until(() => done.Count == 6);
        stage.Frame(5);
        Assert.Equal(["Town: Town", "Mill: Town"], done[4..]);
        Assert.Equal(1, stage.Find("scene/dynamicload/Town.bundle")!.RefCount);

        // What was to join one that another has overtaken doesn't join the other.
        Download("scene/dynamicload/Farm.bundle");
        Go("Farm");
        LuaHelper.AdditiveScene("Town", () => done.Add("left out"));
        Go("Port");
        stage.Until(() => done.Count == 7);
        Arrive("scene/dynamicload/Farm.bundle", true);
        stage.Until(() => done.Count == 9);
        Assert.Equal(["Port: Port", "Farm: Port", "left out"], done[6..]);
        Assert.Null(GameObject.Find("Town"));
        // One that is asked for again isn't overtaken.
        Download("scene/dynamicload/Inn.bundle");
        Go("Inn");
        Go("Inn");
        Arrive("scene/dynamicload/Inn.bundle", true);
        stage.Until(() => done.Count == 11);
        Assert.Equal(["Inn: Inn", "Inn: Inn"], done[9..]);
        EngineObject.DestroyNow(root.GameObject);

        void Go(string scene) => LuaHelper.LoadScene(scene, () => done.Add($"{scene}: {string.Join(' ', Array.FindAll(scenes, n => GameObject.Find(n) != null))}"));
        void Download(string bundle)
        {
            stage.Files.Missing.Add(bundle);
            stage.Files.Downloads[bundle] = null;
        }
        void Arrive(string bundle, bool success)
        {
            stage.Files.Missing.Remove(bundle);
            stage.Files.Finish(bundle, success);
        }
    }

    [Fact]
    public void LinksWithTheKeywordOpenOutside()
    {
        var view = new GameObject("Page").AddComponent<WebView>();
        var pages = new List<string>();
        LuaHelper.WebViewSetPageLoadEvent(view, (status, url) => pages.Add($"{status} {url}"));
        LuaHelper.SetWebViewJumpType(view, true);
        Assert.True(view.MayLoad!("https://brimhold.example/news?JumpType=out"));
        // An address that the system must not open stays where it is, too.
        Assert.False(view.MayLoad!("file:///etc/passwd?jumptype=out"));
        LuaHelper.WebViewSetLinkOpenType(view, "shop");
        Assert.False(view.MayLoad!("file:///shop"));
        LuaHelper.WebViewSetLinkOpenType(view, "");
        Assert.Null(view.MayLoad);

        view.Load("nowhere"); // fails, which ends the waiting
        view.Load("nowhere");
        Assert.Empty(pages);
    }

    [Fact]
    public void TimesAreTheMomentInThePlayersZone()
    {
        using var zone = new PlayerZone("Europe/London"); // an hour before UTC in 1970
        Assert.Equal(new DateTime(2024, 1, 15, 12, 0, 0), LuaHelper.GetDateTime(1705320000));
        Assert.Equal(new DateTime(2024, 7, 15, 13, 0, 0), LuaHelper.GetDateTime(1721044800));
        Assert.InRange(DateTime.Now - LuaHelper.GetDateTime(long.MaxValue), TimeSpan.FromDays(29.9), TimeSpan.FromDays(30.1));
    }

    [Fact]
    public void ScriptsCallTheFacadeWithPlainValues()
    {
        using var host = new LuaHost();
        host.AddAssembly(typeof(LuaHelper).Assembly);
        host.AddAssembly(typeof(MonoLua).Assembly);
        host.AddAssembly(typeof(GameObject).Assembly);
        host.Set("button", new GameObject("Button"));
        Assert.Equal(["3 of 4.5", 2L, true, "Button", 0L], host.Run("""
            local LuaHelper = cs.LuaHelper
            LuaHelper.SetGameObjectPosition(button, 1, 2, 3)
            assert(button.Transform.Position.z == 3)
            LuaHelper.BindLuaTable(button, { clicks = 5 })
            assert(button:GetComponent(cs.MonoLua).lua.clicks == 5)
            assert(LuaHelper.AttachComponent(button, cs.CanvasGroup) == LuaHelper.AttachComponent(cs.CanvasGroup, button))
            return LuaHelper.StringFormat('{0} of {1}', { 3, 4.5 }), LuaHelper.GetStringLength('🏰'), LuaHelper.GetOrAddCanvasGroup(nil) == nil,
                LuaHelper.Instantiate(button, nil).Name, LuaHelper.RemoteSend(1, 'abc')
            """, "test"));
    }
}
