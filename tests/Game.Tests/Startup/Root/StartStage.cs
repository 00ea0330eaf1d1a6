using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Realm;
using Brimhold.Pack;
using Brimhold.Realm;
using Brimhold.Realm.Servers;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

/// <summary>The sample's own content, packed once for the whole run. Each copy is its owner's to change.</summary>
public sealed class PackedSample : IDisposable
{
    private static readonly Lazy<string> packed = new(Pack);

    /// <summary>What ./test has made of the land.</summary>
    private static readonly string? land = Directory.Exists($"{Checkout.Root}/artifacts/land") ? $"{Checkout.Root}/artifacts/land" : null;

    private readonly string root = Directory.CreateTempSubdirectory("brimhold-sample-").FullName;

    public PackedSample() => Copy(packed.Value, root);

    public string Content => $"{root}/content";

    public string Client => $"{root}/client";

    public string Published => $"{root}/published";

    /// <summary>Offers a changed text to all clients.</summary>
    public void Release(string file, string text)
    {
        File.WriteAllText($"{Content}/{file}", text);
        Assert.NotNull(Packer.Release(Content, Client, AppContext.BaseDirectory, Published, land).Version);
    }

    public void Dispose() => Directory.Delete(root, true);

    private static string Pack()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-packed-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, true);
        Copy(Checkout.Content, $"{folder}/content");
        Packer.Run($"{folder}/content", $"{folder}/client", AppContext.BaseDirectory, $"{folder}/published", land);
        return folder;
    }

    internal static void Copy(string from, string to, string except = "/")
    {
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            if (!file.EndsWith(except, StringComparison.Ordinal))
                File.Copy(file, copy);
        }
    }
}

/// <summary>The whole client from its first frame on, as a player has it, with a realm that can be absent.</summary>
public sealed class StartStage : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory("brimhold-start-").FullName;
    private readonly HeldPorts ports = new();
    private readonly RealmOptions realmOptions;
    private readonly EngineHost host;
    private Brimhold.Realm.Realm? realm;
    private Vector2 last;

    /// <param name="missing">A file of the packaged content that is not there.</param>
    /// <param name="notices">As the realm's command line takes them, separated by spaces.</param>
    public StartStage(PackedSample sample, bool withRealm = true, string missing = "/", string notices = "")
    {
        realmOptions = new RealmOptions
        {
            DataFolder = $"{root}/realm",
            FilesFolder = sample.Published,
            MessagePort = ports.First,
            Notices = notices.Split(' ', StringSplitOptions.RemoveEmptyEntries).Aggregate(new RealmNotices(), (all, notice) => all.With(notice)),
        };
        Content = $"{root}/content";
        PackedSample.Copy(sample.Client, Content, missing);
        if (withRealm)
            StartRealm();
        else
            WebHosts.Map("*", "127.0.0.1", 1); // nobody listens there
        host = new EngineHost(new HostOptions { Graphics = false, DataFolder = $"{root}/data", ContentFolder = Content });
        Stage.ForgetGame(); // of which a test without a game may have left something
        Global.DeviceLangType = LangType.EN; // whatever the machine speaks
        Assert.NotNull(SceneManager.LoadAsync(FirstScene.Name));
    }

    public string Content { get; }

    public Brimhold.Realm.Realm Server => realm!;

    /// <summary>null while the client runs.</summary>
    public int? ExitCode => host.ExitCode;

    public void EndRealm() => realm!.Dispose();

    /// <summary>Where it was before, if there was one.</summary>
    public void StartRealm()
    {
        realm = Brimhold.Realm.Realm.Start(realmOptions);
        WebHosts.RealmCertificate = realm.Certificate;
        WebHosts.Map("*", "127.0.0.1", realm.Port);
    }

    /// <summary>The realm forgets everybody, and knows this one instead.</summary>
    public void ClearRealm(Member newcomer)
    {
        Directory.Delete($"{root}/realm/records", true);
        new Records($"{root}/realm/records").Write("members", newcomer);
    }

    /// <summary>A frame of a sixtieth of a second, whatever time it really takes.</summary>
    public void Frame(int count = 1)
    {
        for (var i = 0; i < count; i++)
            host.RunFrame(1 / 60f);
    }

    public void WaitFor(Func<bool> condition, string what) => Stage.Until(() => Frame(), condition, what);

    public void WaitForLoginScreen() => WaitFor(() => Find("LoginScreen") && !LaunchLoadingMgr.IsShowing(), "the login screen");

    /// <summary>From the login screen into the player's city.</summary>
    public void Enter(string name = "Elira")
    {
        WaitForLoginScreen();
        Find("Panel/Name/Field")!.GetComponent<InputField>()!.text = name;
        Touch("Log in");
        ChooseLand();
    }

    /// <summary>The second half of it, for whoever has logged in.</summary>
    public void ChooseLand()
    {
        Touch("Ashford");
        ComeHome();
    }

    /// <summary>The rest of it, for whoever has chosen his land.</summary>
    public void ComeHome()
    {
        // The steward would stand before all that a test wants to touch.
        ScriptLuaModule.LuaModule!.Env!.Run("require('guide').update = function() end", "test");
        // Whoever is new sees how the evening begins.
        WaitFor(() => Find("CityScreen") || Find("CusSceneSkipPanel"), "the game");
        if (Find("CusSceneSkipPanel"))
            Click("Skip");
        WaitForCity();
    }

    public void WaitForCity()
    {
        WaitFor(() => Find("CityScreen") && !Find("Curtain"), "the city");
        Frame(10);
    }

    /// <summary>Shows all places to which one can go from the city.</summary>
    public void OpenRealm()
    {
        Click("Realm");
        Frame(2);
    }

    /// <summary>Goes from the city to a place.</summary>
    public void Visit(string place)
    {
        OpenRealm();
        Label(place)!.GetComponentInParent<Button>()!.Clicked.Raise();
        WaitFor(() => !Find("CityScreen") && !Find("Curtain"), place);
    }

    /// <summary>An active object by its name, wherever it is, also with a copy's mark.</summary>
    public static GameObject? Find(string name) =>
        GameObject.Find(name) is { } found ? found : GameObject.Find(name + "(Clone)");

    public static void Click(string button) => Find(button)!.GetComponent<Button>()!.Clicked.Raise();

    /// <summary>The label of something to touch that can be seen.</summary>
    public static Text? Label(string text) => GameObject.FindAll<Text>().FirstOrDefault(t => t.text == text && t.GetComponentInParent<Selectable>() != null);

    /// <summary>Waits for the button and touches it where it is seen, whatever lies there.</summary>
    public void Touch(string label)
    {
        WaitFor(() => Label(label) != null, $"the button \"{label}\"");
        Touch(Label(label)!);
    }

    public void Touch(Component element)
    {
        Frame(2); // has its place after a layout
        WaitFor(() => !Find("TouchRest"), "what has just appeared to take touches");
        var rect = (RectTransform)element.Transform;
        var canvas = element.GetComponentInParent<Canvas>()!.RootCanvas;
        var point = RectTools.WorldToScreen(canvas.EventCamera, rect.TransformPoint(new Vector3(rect.Rect.Center.x, rect.Rect.Center.y, 0)));
        last = new Vector2(point.x, point.y);
        TouchAgain();
    }

    /// <summary>The same place as before, whatever has come there.</summary>
    public void TouchAgain()
    {
        InputQueue.ButtonDown(0, last.x, last.y);
        Frame(2);
        InputQueue.ButtonUp(0, last.x, last.y);
        Frame(2);
    }

    /// <summary>Writes wherever the cursor is, if it is anywhere.</summary>
    public void Type(string text)
    {
        InputQueue.Text(text);
        Frame();
    }

    public void Press(KeyCode key)
    {
        InputQueue.KeyDown(key);
        InputQueue.KeyUp(key);
        Frame();
    }

    public void Dispose()
    {
        // Takes what outlives scenes with it; the next test begins with nothing.
        GameHelper.EndGame();
        host.Dispose();
        realm?.Dispose();
        ports.Dispose();
        WebHosts.Clear();
        Directory.Delete(root, true);
    }
}
