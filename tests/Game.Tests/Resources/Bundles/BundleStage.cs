using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Startup;
using Brimhold.Pack;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;

namespace Brimhold.Game.Tests.Resources;

/// <summary>The bundle module over really packed content, in an engine of its own.</summary>
internal sealed class BundleStage : IDisposable
{
    private readonly Stage stage;
    private readonly string? packed;

    /// <param name="width">With a size it draws.</param>
    /// <param name="packed">Content that is packed already, in place of what a test writes.</param>
    public BundleStage(int width = 0, int height = 0, string? packed = null)
    {
        this.packed = packed;
        stage = new Stage(width, height);
        ClassPoolMgr.Reset();
        Files = new FileCatalogue(Output + "/Android/");
        IoCRepository.Instance.Bind<IAssetsFileService>(Files);
        Module.Init();
        // Scripts run here without the game's root object.
        ScriptLuaModule.Assemblies.Add(typeof(GameMain).Assembly);
    }

    public ContentFolder Content { get; } = new();

    private string Output => packed ?? Content.Path + "/.packed";

    public FileCatalogue Files { get; }

    public AssetBundleModule Module { get; } = new();

    /// <summary>What else lives on the frame.</summary>
    public List<Action<float>> Updates { get; } = [];

    public void Pack() => Packer.Run(Content.Path, Output, null);

    /// <summary>Writes a template with a text of another bundle.</summary>
    public void WriteTemplate(string file, string name, string? usedText = null)
    {
        var components = usedText is null ? "" : $$""", { "type": "BundleProbe", "fields": { "text": { "asset": "{{usedText}}" } } }""";
        Content.Write(file + "/" + name + ".template.json", $$"""{ "objects": [ { "name": "{{name}}", "components": [ { "type": "Transform" }{{components}} ] } ] }""");
    }

    /// <summary>Packs what was written and starts the module.</summary>
    public void Start()
    {
        if (packed is null)
            Pack();
        IocHelper.InjectIocContext(Module);
        Module.Start();
    }

    public void Frame(int count = 1, float delta = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
        {
            stage.Frame(1, delta);
            Module.Update(delta);
            foreach (var update in Updates)
                update(delta);
        }
    }

    public Picture Picture([CallerMemberName] string test = "") => stage.Picture(test);

    public void Until(Func<bool> done, [CallerArgumentExpression(nameof(done))] string what = "") => Stage.Until(() => Frame(), done, what);

    public AssetBundleInfo? Open(string name, ResourceLoadType type = ResourceLoadType.NormalLoad)
    {
        AssetBundleInfo? opened = null;
        Module.LoadAssetBundle(name, info => opened = info, ResourceLoadMethod.Sync, type);
        return opened;
    }

    public AssetBundleInfo? Find(string name) => Module.TryGetLoadedABType(name, out _, out var info) ? info : null;

    public void Dispose()
    {
        ResPreLoader.Destroy(); // or the next game would load through this one's services
        Module.Dispose();
        ClassPoolMgr.Reset();
        stage.Dispose();
        Content.Dispose();
    }
}

/// <summary>Files that are all there, unless a test says otherwise.</summary>
internal sealed class FileCatalogue(string folder) : IAssetsFileService
{
    public HashSet<string> Missing { get; } = [];

    public Dictionary<string, string> Variants { get; } = [];

    /// <summary>Those who wait for a download, by file.</summary>
    public Dictionary<string, Action<string, bool>?> Downloads { get; } = [];

    public string GetAssetbundlePath(string assetbundleName) => Missing.Contains(assetbundleName) ? "" : folder + assetbundleName;

    public string GetAssetbundleHash(string assetbundleName) => "";

    public bool IsNeedUpdateAssetbundle(string assetbundleName) => Downloads.ContainsKey(assetbundleName);

    public void CheckAndCacheAssetbundle(string assetbundleName, Action<string, bool>? callback) => Downloads[assetbundleName] += callback;

    public void Finish(string name, bool success)
    {
        Downloads.Remove(name, out var waiting);
        waiting?.Invoke(name, success);
    }

    public string CheckAssetbundleName(string assetbundleName) => Variants.GetValueOrDefault(assetbundleName, assetbundleName);

    public void CheckEnablePackAssetVariant() => throw new NotSupportedException();

    public void EnablePackAssetVariantByName(string name, string targetName) => throw new NotSupportedException();

    public void CheckLocalAssetsFile() => throw new NotSupportedException();
}

public sealed class BundleProbe : Component
{
    public TextAsset? text;
    public GameObject? part;
}
