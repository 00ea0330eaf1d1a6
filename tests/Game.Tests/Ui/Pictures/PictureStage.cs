using System;
using System.IO;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.Ui;

/// <summary>The pictures A and B of one bundle, C of another and a text, behind the cache.</summary>
internal sealed class PictureStage : IDisposable
{
    public const string Signs = "signs.bundle", Banners = "banners.bundle";

    private readonly BundleStage stage = new();

    public PictureStage()
    {
        stage.Content.Write("signs/A.png", ContentFolder.Png(20, 10));
        stage.Content.Write("signs/B.png", ContentFolder.Png(8, 8));
        stage.Content.Write("banners/C.png", ContentFolder.Png(4, 4));
        stage.Content.Write("texts/Words.txt", "no picture");
        stage.Content.Write("default/DynamicDefault.png", ContentFolder.Png(2, 2));
        stage.Start();
        Cache.Init();
        IocHelper.InjectIocContext(Cache);
        Cache.Start();
        stage.Updates.Add(Cache.Update);
    }

    public SpriteManager Cache { get; } = new();

    public void Frame(int count = 1, float delta = 1 / 60f) => stage.Frame(count, delta);

    public void Until(Func<bool> done) => stage.Until(done);

    /// <summary>Whether the cache still needs the bundle.</summary>
    public bool IsOpen(string bundle) => stage.Find(bundle) is { RefCount: > 0 };

    /// <summary>The lines of the memory report that tell how many hold a picture.</summary>
    public string Held()
    {
        var report = new StringWriter { NewLine = "\n" };
        Cache.ShowDetailMemory(report);
        var lines = Array.FindAll(report.ToString().Split('\n'), static l => l.Contains("sprite:") || l.Contains("texture:"));
        return string.Join(", ", Array.ConvertAll(lines, static l => l.Trim().Replace("count: ", ""))).Replace("texture: DynamicDefault, 1", "").Trim(' ', ',');
    }

    public void Dispose()
    {
        Cache.Dispose();
        stage.Dispose();
    }
}
