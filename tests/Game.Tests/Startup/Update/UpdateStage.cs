/*
 * Packs content into a temporary folder, starts a realm that serves the published files and runs
 * the client's modules against it without graphics. The order in the constructor matters: the
 * realm serves what the packer has published, and the client needs the realm's port and
 * certificate. A test offers a change with Write and Release, lets Update play it through and
 * looks at the result with Read. The services report into Steps, whose last entry decides how long
 * Update waits. Start can be called again for a new client on the same data folder, while the
 * realm runs on.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Startup;
using Brimhold.Pack;
using Brimhold.Realm;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

/// <summary>A packed client, its data folder and a realm that offers updates; the client can be started again and again.</summary>
public sealed class UpdateStage : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory("brimhold-update-").FullName;
    private EngineHost? host;
    private Core? core;

    /// <param name="content">The first content, which the client is packed with, by file name.</param>
    public UpdateStage(Dictionary<string, string> content, string plan = "{}")
    {
        // The braces in the plan mark where the address of the files goes: the default plan is
        // replaced as a whole, a longer one keeps its text around them, and one without them is
        // written as it is.
        Write("release.json", plan.Replace("{}", """{ "configuration": { "resUrl": "https://files.example" } }"""));
        Write(content);
        Assert.Empty(Packer.Run(Content.Path, Packed, null, Published).Faults);
        Server = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = $"{root}/realm", FilesFolder = Published });
        Start();
    }

    public ContentFolder Content { get; } = new();
    public string Packed => $"{root}/packed";
    public string Published => $"{root}/published";
    public Realm.Realm Server { get; }
    public List<UpdateEventType> Steps { get; } = [];
    public ApplicationModule Application => IoCRepository.Instance.Get<ApplicationModule>()!;
    public AssetsFileModule Files => IoCRepository.Instance.Get<AssetsFileModule>()!;
    public ResPackModule Packs => IoCRepository.Instance.Get<ResPackModule>()!;

    public void Write(string file, string text) => Content.Write(file, text);

    public void Write(Dictionary<string, string> files)
    {
        foreach (var (file, text) in files) Write(file, text);
    }

    public void Release()
    {
        var (faults, version) = Packer.Release(Content.Path, Packed, AppContext.BaseDirectory, Published);
        Assert.Empty(faults);
        Assert.NotNull(version);
    }

    /// <summary>As when the program starts.</summary>
    public void Start()
    {
        End();
        host = new EngineHost(new HostOptions { Graphics = false, DataFolder = $"{root}/data", ContentFolder = Packed });
        // Must follow End, which clears the map, and precede the modules, so that whatever host
        // they ask for is answered by the local realm.
        WebHosts.Map("*", "127.0.0.1", Server.Port);
        WebHosts.RealmCertificate = Server.Certificate;
        core = new Core();
        foreach (var type in new[] { typeof(DatabaseModule), typeof(ApplicationModule), typeof(ResPackModule), typeof(AssetsFileModule), typeof(AssetBundleModule) })
            core.AddModule((IModule)IoCRepository.Instance.Create(type, type));
        core.Init();
        core.Inject();
        core.Start();
    }

    private void End()
    {
        // The modules go first, while the host they run on still exists. On the first start both
        // are null and nothing is disposed.
        core?.Dispose();
        host?.Dispose();
        WebHosts.Clear();
        Steps.Clear();
    }

    /// <summary>What the update scene does, with a player who agrees to everything.</summary>
    /// <returns>the last step</returns>
    public UpdateEventType Update(AssetFileDownType type = AssetFileDownType.ASSET_TYPE_NOW)
    {
        Application.RunAppVerCheck("https://config.example", "1.0.0", Steps.Add, false);
        // Relies on the first step being reported before RunAppVerCheck returns, for the last
        // entry of an empty list can't be read.
        WaitUntil(() => Steps[^1] != UpdateEventType.APP_VER_CHECK_BEGIN);
        if (Steps[^1] != UpdateEventType.APP_VER_CHECK_FINISH) return Steps[^1];
        Packs.UpdateResPackInfo();
        Files.RunAssetsFileCheck("1.0.1", Steps.Add, type);
        // Goes by the order of the enum: steps below ASSET_NEED_UPDATE are still on the way, and
        // so is ASSET_INSTALL although it ranks higher. What remains is the question, the finish
        // or an error.
        WaitUntil(() => Steps[^1] >= UpdateEventType.ASSET_NEED_UPDATE && Steps[^1] != UpdateEventType.ASSET_INSTALL);
        if (Steps[^1] != UpdateEventType.ASSET_NEED_UPDATE) return Steps[^1];
        Files.RunAssetsFileUpdate(type);
        WaitUntil(() => Steps[^1] >= UpdateEventType.ASSET_CHECK_FINISH);
        return Steps[^1];
    }

    public void WaitUntil(Func<bool> condition)
    {
        // The limit is real time, while frames count a sixtieth of a second however long they
        // take; the short sleep leaves other threads time to work.
        var end = DateTime.UtcNow.AddSeconds(30);
        while (!condition())
        {
            Assert.True(DateTime.UtcNow < end, $"Still waiting after the steps {string.Join(", ", Steps)}");
            Frame();
            Thread.Sleep(1);
        }
    }

    public void Frame()
    {
        host!.RunFrame(1 / 60f);
        core!.Update(1 / 60f);
    }

    /// <summary>The text of an asset as the client would load it now; null when its bundle can't be used.</summary>
    public string? Read(string bundle, string asset)
    {
        var path = Files.GetAssetbundlePath(bundle);
        if (path.Length == 0 || Bundle.Open(path) is not { } open) return null;
        // The text is taken out before the bundle is unloaded; an asset that is missing gives null
        // as well.
        var text = open.Load<TextAsset>(asset)?.Text;
        open.Unload(true);
        return text;
    }

    public string[] Leftovers() => [.. Directory.EnumerateFiles($"{root}/data/files/update", "*", SearchOption.AllDirectories)
        .Where(f => f.EndsWith(".zip", StringComparison.Ordinal) || f.EndsWith(".down", StringComparison.Ordinal))];

    public void Dispose()
    {
        // Client and realm must let go of their files before the folder that holds them can be
        // deleted.
        End();
        Server.Dispose();
        Content.Dispose();
        Directory.Delete(root, true);
    }
}
