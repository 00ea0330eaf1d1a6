/*
 * Builds the scene for labels drawn in batches, from test pictures that go through the real tools.
 * The constructor writes pictures and their settings to a folder, has them packed into an atlas,
 * writes a bundle and opens it again, so sprites and mapping come to the tests as they come to the
 * game. AddLabel and AddCanvas then make canvases from parts, Frame lets them be drawn, and Batch
 * and Picture show the result.
 */
using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using Brimhold.Pack;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Settings;
using SkiaSharp;

namespace Brimhold.Game.Tests.Hud.Labels;

/// <summary>
/// A flat view in which a pixel is a unit of a canvas, and an atlas as the asset tools make it: red, green and blue squares, white digits
/// of 20 x 30, and a yellow frame with a border of 30 pixels around a blue middle.
/// </summary>
internal sealed class LabelStage : IDisposable
{
    public const int Width = 200, Height = 100;

    private readonly ContentFolder content = new();
    private readonly Stage stage;
    private readonly Bundle bundle;
    private readonly Material material;

    public LabelStage(bool graphics = false)
    {
        stage = graphics ? new Stage(Width, Height) : new Stage();
        // The view is 2 * 0.5 = 1 unit high and 2 wide, shown on 100 x 200 pixels, so 0.01 units
        // are one pixel. The middle of the view is pixel (100, 50).
        var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Aspect) = (true, Height / 200f, Width / (float)Height);
        (camera.ClearMode, camera.Background) = (CameraClear.Color, Color.Black);
        camera.Transform.Position = new Vector3(0, 0, -10);
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
        // HudRun keeps the labels going; tests find it by the name "Run" to end the scene.
        new GameObject("Run").AddComponent<HudRun>();

        Draw("Red", 10, 10, SKColors.Red);
        Draw("Green", 10, 10, new SKColor(0, 255, 0));
        Draw("Blue", 10, 10, SKColors.Blue);
        Draw("Digit", 20, 30, SKColors.White);
        Draw("Frame", 70, 70, SKColors.Yellow, 30);
        // Settings lie beside their pictures under the same name, and all files must be there
        // before the folder is read.
        content.Write("Frame.import.json", """{ "border": { "x": 30, "y": 30, "z": 30, "w": 30 } }""");
        content.Write("Signs.atlas.json", """{ "Red": 1, "Green": 2, "Blue": 3, "Digit": 4, "Frame": 5 }""");
        // Three characters share one picture, and others have none, which tests use for the letter
        // that is missing.
        content.Write("Labels.labels.json", """{ "1": "Digit", "2": "Digit", "3": "Digit" }""");
        var library = ContentLibrary.Read(content.Path);
        // The atlas is made before the assets go into the bundle, as it adds to what the library
        // holds.
        AtlasMaker.Run(library);
        var writer = new BundleWriter();
        foreach (var asset in library.Assets)
            asset.AddTo(writer, library.Faults);
        // Faults can come from reading, packing or writing. Stopping here names the first, where a
        // test would fail later for a less clear reason.
        if (library.Faults.Count > 0)
            throw new InvalidOperationException(library.Faults[0].ToString());
        var file = Path.Combine(content.Path, ".labels.bundle");
        // The block closes the file before it is opened for reading.
        using (var output = File.Create(file))
            writer.Write(output);
        bundle = Bundle.Open(file)!;
        Mapping = bundle.Load<AtlasMapping>("Labels")!;
        material = new Material("HUD/Instanced");
    }

    public AtlasMapping Mapping { get; }

    /// <summary>
    /// Asked for with the material, mesh and mapping that AddLabel uses, so it is the batch of
    /// those labels. It is looked up anew each time because the batches end with the last scene.
    /// </summary>
    public HudRendererBatch Batch => HudRendererCenter.GetRendererBatch(material, BuiltIn.Load<Mesh>("NineQuads"), Mapping, null)!;

    public Sprite Sprite(string name) => bundle.Load<Sprite>(name)!;

    /// <summary>A root canvas, awake unless told otherwise.</summary>
    public HudCanvasRenderer AddLabel(float x, float y, float z, bool isActive, params ReadOnlySpan<HudComponentBase> parts)
    {
        var label = new GameObject("Label");
        // Switched off until all is set, so that the canvas finds its material, mapping and parts
        // when it awakens.
        label.SetActive(false);
        // Places are given in pixels from the middle, except for z, which is in units.
        label.Transform.Position = new Vector3(x / 100, y / 100, z);
        var canvas = label.AddComponent<HudCanvasRenderer>();
        (canvas.material, canvas.mesh, canvas.atlasMapping, canvas.fontAsset) = (material, BuiltIn.Load<Mesh>("NineQuads"), Mapping, FontAsset.Default);
        canvas.componets = [.. parts];
        label.SetActive(isActive);
        return canvas;
    }

    public HudCanvasRenderer AddLabel(params ReadOnlySpan<HudComponentBase> parts) => AddLabel(0, 0, 0, true, parts);

    /// <summary>A canvas below another, which lists it where the result stands in its own parts.</summary>
    public static HudSub AddCanvas(HudCanvasRenderer root, params ReadOnlySpan<HudComponentBase> parts)
    {
        // The caller has to put the result into the root's parts; until then the root doesn't know
        // where to draw it.
        var below = new GameObject("Part");
        below.SetActive(false);
        below.Transform.SetParent(root.Transform, false);
        var canvas = below.AddComponent<HudSubCanvasRenderer>();
        canvas.canvasRenderer = root;
        canvas.componets = [.. parts];
        below.SetActive(true);
        return new HudSub { m_SubRender = canvas, parent = root };
    }

    /// <summary>
    /// The part is named after its colour, so tests find it by that name even after its sprite has
    /// changed.
    /// </summary>
    public HudImage Square(string color, float x = 0, float size = 10) => new() { m_Name = color, m_Sprite = Sprite(color), m_Size = new Vector2(size, size), m_Position = new Vector2(x, 0) };

    /// <summary>What has been set is drawn after the second frame: jobs prepare it in the first.</summary>
    public void Frame(int count = 2) => stage.Frame(count);

    public Picture Picture(string test) => stage.Picture(test);

    public void Dispose()
    {
        // Ends what is shared between scenes while the stage that it uses is still there.
        HudRendererCenter.Destory();
        stage.Dispose();
        content.Dispose();
    }

    private void Draw(string name, int width, int height, SKColor color, int border = 0)
    {
        using var picture = new SKBitmap(width, height);
        // With a border the whole picture starts blue and the loop paints the edge. The frame of
        // 70 keeps a blue middle of 70 - 2 * 30 = 10 pixels. Without a border one colour fills it
        // and the loop doesn't run.
        picture.Erase(border > 0 ? SKColors.Blue : color);
        for (var i = 0; border > 0 && i < width * height; i++)
        {
            int x = i % width, y = i / width;
            if (x < border || y < border || x >= width - border || y >= height - border)
                picture.SetPixel(x, y, color);
        }
        content.Write(name + ".png", picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
    }
}
