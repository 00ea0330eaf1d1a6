using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

/// <summary>
/// The platform's panels with the templates, pictures and texts that come with the program, on a canvas like the game's. They are drawn
/// only for whoever wants to look at them: with BRIMHOLD_SHOTS set to a folder.
/// </summary>
internal sealed class PanelStage : IDisposable
{
    /// <summary>Packed once for all tests.</summary>
    private static readonly Lazy<string> content = new(PackBuiltIn);

    /// <summary>The folder with what comes with the program, packed.</summary>
    public static string BuiltIn => content.Value;

    public static readonly bool IsSeen = Environment.GetEnvironmentVariable("BRIMHOLD_SHOTS") is { Length: > 0 };

    public PanelStage(string language = "en", int width = 720, int height = 1280) : this(new UiStage(IsSeen ? width : 0, IsSeen ? height : 0, content.Value), language)
    {
    }

    public PanelStage(UiStage ui, string language)
    {
        Ui = ui;
        var scaler = Ui.Canvas.GameObject.AddComponent<CanvasScaler>();
        (scaler.ScaleMode, scaler.ReferenceSize, scaler.ScreenMatch) = (ScaleMode.ReferenceSize, new Vector2(1080, 1920), ScreenMatch.Expand);
        Ui.Frame();
        PanelWorkshop.Prepare(Ui.Canvas.GameObject, language);
    }

    public UiStage Ui { get; }

    /// <summary>An open panel or one of its parts, by name.</summary>
    public static GameObject? Find(string name) => GameObject.Find(name);

    public void Seconds(float seconds) => Ui.Frame((int)MathF.Ceiling(seconds * 60));

    public void Picture(string name)
    {
        if (IsSeen)
            Ui.Stage.Picture(name);
    }

    public void Touch(string name) => Touch(Find(name) ?? throw new InvalidOperationException($"Nobody can see {name}"));

    public void Touch(GameObject target)
    {
        var rect = (RectTransform)target.Transform;
        var middle = rect.TransformPoint(new Vector3(rect.Rect.Center.x, rect.Rect.Center.y, 0));
        Ui.Tap(middle.x, middle.y);
    }

    public void Dispose() => Ui.Dispose();

    private static string PackBuiltIn()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-builtin-").FullName;
        Directory.CreateSymbolicLink(Path.Combine(folder, "builtin"), $"{Checkout.Content}/builtin");
        var writer = new BundleWriter();
        var faults = new List<ContentFault>();
        foreach (var asset in ContentLibrary.Read(folder).Assets)
            asset.AddTo(writer, faults);
        var packed = Directory.CreateTempSubdirectory("brimhold-packed-").FullName;
        using var file = File.Create(Path.Combine(packed, BundlePlan.BuiltInBundle));
        writer.Write(file);
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            Directory.Delete(folder, true);
            Directory.Delete(packed, true);
        };
        return packed;
    }
}
