using System;
using System.Collections.Generic;
using System.Security.Cryptography.X509Certificates;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Resources;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

/// <summary>The part of a client that brings itself up to date, with a player who agrees to everything.</summary>
public sealed class UpdateClient : IDisposable
{
    private readonly EngineHost host;
    private readonly Core core = new();

    public UpdateClient(string content, string data, int realmPort, X509Certificate2 certificate)
    {
        host = new EngineHost(new HostOptions { Graphics = false, DataFolder = data, ContentFolder = content });
        WebHosts.Map("*", "127.0.0.1", realmPort);
        WebHosts.RealmCertificate = certificate;
        foreach (var type in new[] { typeof(DatabaseModule), typeof(ApplicationModule), typeof(ResPackModule), typeof(AssetsFileModule), typeof(AssetBundleModule) })
            core.AddModule((IModule)IoCRepository.Instance.Create(type, type));
        core.Init();
        core.Inject();
        core.Start();
    }

    /// <summary>What the update scene was told.</summary>
    public List<UpdateEventType> Steps { get; } = [];

    public ApplicationModule Application => IoCRepository.Instance.Get<ApplicationModule>()!;
    public AssetsFileModule Files => IoCRepository.Instance.Get<AssetsFileModule>()!;
    public ResPackModule Packs => IoCRepository.Instance.Get<ResPackModule>()!;

    /// <returns>the last step</returns>
    public UpdateEventType Update(AssetFileDownType type = AssetFileDownType.ASSET_TYPE_NOW)
    {
        Check(type);
        if (Steps[^1] != UpdateEventType.ASSET_NEED_UPDATE)
            return Steps[^1];
        UpdateScene.IsHotUpdateing = true;
        Files.RunAssetsFileUpdate(type);
        WaitUntil(() => Steps[^1] >= UpdateEventType.ASSET_CHECK_FINISH);
        UpdateScene.IsHotUpdateing = Steps[^1] != UpdateEventType.ASSET_CHECK_FINISH;
        return Steps[^1];
    }

    /// <summary>Goes as far as the question whether to download.</summary>
    public void Check(AssetFileDownType type = AssetFileDownType.ASSET_TYPE_NOW)
    {
        Steps.Clear();
        if (CheckVersion("1.0.0") != UpdateEventType.APP_VER_CHECK_FINISH)
            return;
        Packs.UpdateResPackInfo();
        Files.RunAssetsFileCheck("1.0.1", Steps.Add, type);
        WaitUntil(() => Steps[^1] >= UpdateEventType.ASSET_NEED_UPDATE && Steps[^1] != UpdateEventType.ASSET_INSTALL);
    }

    public UpdateEventType CheckVersion(string clientVersion)
    {
        Application.RunAppVerCheck("https://config.example", clientVersion, Steps.Add, false);
        WaitUntil(() => Steps[^1] != UpdateEventType.APP_VER_CHECK_BEGIN);
        return Steps[^1];
    }

    public void WaitUntil(Func<bool> condition)
    {
        var end = DateTime.UtcNow.AddSeconds(30);
        while (!condition())
        {
            Assert.True(DateTime.UtcNow < end, $"Still waiting after {string.Join(", ", Steps)}");
            host.RunFrame(1 / 60f);
            core.Update(1 / 60f);
            Thread.Sleep(1);
        }
    }

    /// <summary>The text of an asset as the client would load it now; null when its bundle can't be used.</summary>
    public string? Read(string bundle, string asset)
    {
        var path = Files.GetAssetbundlePath(bundle);
        if (path.Length == 0 || Bundle.Open(path) is not { } open)
            return null;
        var text = open.Load<TextAsset>(asset)?.Text;
        open.Unload(true);
        return text;
    }

    /// <summary>Fetches a file as the bundle module does when it needs it.</summary>
    public bool Fetch(string bundle)
    {
        bool? answer = null;
        Files.CheckAndCacheAssetbundle(bundle, (_, success) => answer = success);
        WaitUntil(() => answer != null);
        return answer!.Value;
    }

    public void Dispose()
    {
        core.Dispose();
        host.Dispose();
        WebHosts.Clear();
    }
}
