using System;
using System.Diagnostics;
using System.IO;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Pack;
using Brimhold.Realm;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

/// <summary>The sample's own content, packed once for several tests of the start.</summary>
public sealed class PackedSample : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory("brimhold-sample-").FullName;

    public PackedSample()
    {
        var source = AppContext.BaseDirectory;
        while (!File.Exists($"{source}/Brimhold.slnx"))
            source = Path.GetDirectoryName(source) ?? throw new DirectoryNotFoundException("The tests run outside the repository");
        Copy($"{source}/content", Content);
        Packer.Run(Content, Client, null, Published);
    }

    public string Content => $"{root}/content";

    public string Client => $"{root}/client";

    public string Published => $"{root}/published";

    /// <summary>Offers a changed text to all clients.</summary>
    public void Release(string file, string text)
    {
        File.WriteAllText($"{Content}/{file}", text);
        Assert.NotNull(Packer.Release(Content, Client, AppContext.BaseDirectory, Published).Version);
    }

    public void Dispose() => Directory.Delete(root, true);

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
    private readonly RealmOptions realmOptions;
    private readonly EngineHost host;
    private Realm.Realm? realm;

    /// <param name="missing">A file of the packaged content that is not there.</param>
    public StartStage(PackedSample sample, bool withRealm = true, string missing = "/")
    {
        realmOptions = new RealmOptions { DataFolder = $"{root}/realm", FilesFolder = sample.Published };
        Content = $"{root}/content";
        PackedSample.Copy(sample.Client, Content, missing);
        if (withRealm)
            StartRealm();
        else
            WebHosts.Map("*", "127.0.0.1", 1); // nobody listens there
        host = new EngineHost(new HostOptions { Graphics = false, DataFolder = $"{root}/data", ContentFolder = Content });
        Global.DeviceLangType = LangType.EN; // whatever the machine speaks
        Assert.NotNull(SceneManager.LoadAsync(FirstScene.Name));
    }

    public string Content { get; }

    public void StartRealm()
    {
        realm = Realm.Realm.Start(realmOptions);
        WebHosts.RealmCertificate = realm.Certificate;
        WebHosts.Map("*", "127.0.0.1", realm.Port);
    }

    /// <summary>A frame of a sixtieth of a second, whatever time it really takes.</summary>
    public void Frame(int count = 1)
    {
        for (var i = 0; i < count; i++)
            host.RunFrame(1 / 60f);
    }

    public void WaitFor(Func<bool> condition, string what)
    {
        var waited = Stopwatch.StartNew();
        while (!condition())
        {
            Assert.True(waited.Elapsed.TotalSeconds < 60, $"Still waiting for {what}");
            Frame();
            Thread.Sleep(1); // for the other threads
        }
    }

    public void WaitForLoginScreen() => WaitFor(() => Find("LoginScreen") && !LaunchLoadingMgr.IsShowing(), "the login screen");

    /// <summary>An active object by its name, wherever it is, also with a copy's mark.</summary>
    public static GameObject? Find(string name) =>
        GameObject.Find(name) is { } found ? found : GameObject.Find(name + "(Clone)");

    public static void Click(string button) => Find(button)!.GetComponent<Button>()!.Clicked.Raise();

    public void Dispose()
    {
        // Takes what outlives scenes with it; the next test begins with nothing.
        GameHelper._ReturnLoginScene();
        host.Dispose();
        realm?.Dispose();
        WebHosts.Clear();
        Directory.Delete(root, true);
    }
}
