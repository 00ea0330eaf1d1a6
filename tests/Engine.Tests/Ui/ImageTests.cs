/*
 * Checks what an Image draws, how big it wants to be, where a pointer hits it and when its mesh is
 * built again. Most tests lay out a small stage, run a frame and read single pixels back as
 * letters, so that an expected picture is a short string. The rest ask HitTest directly or count
 * calls in small components declared beside the test. A frame has to run before the picture is
 * read, since layout and meshes are brought up to date there.
 */
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Ui;

public class ImageTests
{
    /// <summary>8 x 8 pixels with borders of 2: the corner r, the edges g, the middle b; the upper row of the middle is w.</summary>
    private static Sprite Framed()
    {
        var texture = new Texture2D(8, 8) { Filter = TextureFilter.Point };
        var pixels = new Color32[64];
        for (var i = 0; i < 64; i++)
        {
            // Here x and y are not positions but tell whether the pixel lies in the border columns
            // or rows. Both make a corner, one an edge, none the middle. Rows count from the
            // bottom, so row 5 is the highest of the inner rows 2 to 5.
            var (x, y) = (i % 8 is < 2 or > 5, i / 8 is < 2 or > 5);
            pixels[i] = x && y ? Color.Red : x || y ? Color.Green : i / 8 == 5 ? Color.White : Color.Blue;
        }
        texture.SetPixels32(pixels);
        texture.Apply();
        return Sprite.Create(texture, new Rect(0, 0, 8, 8), new Vector2(0.5f, 0.5f), 100, new Vector4(2, 2, 2, 2));
    }

    /// <summary>
    /// Reads from the top down, as y is 0 in the uppermost row of a picture.
    /// </summary>
    private static string Column(Picture picture, int x) => string.Concat(Enumerable.Range(0, picture.Height).Select(y => Letter(picture[x, y])));

    /// <summary>
    /// The order counts: white also has a full red channel, so it must be tried before red. A
    /// colour without any full channel, such as the empty background, becomes a dot.
    /// </summary>
    private static char Letter(Color32 color) => color switch
    {
        { r: 255, g: 255, b: 255 } => 'w',
        { r: 255 } => 'r',
        { g: 255 } => 'g',
        { b: 255 } => 'b',
        _ => '.',
    };

    [Theory]
    // Stretched to three times its height.
    [InlineData(ImageType.Simple, 24, "ggggggwwwbbbbbbbbbgggggg")]
    // Borders keep their size; so does each tile, and the last one is cut.
    [InlineData(ImageType.Sliced, 16, "....ggwwwbbbbbbbbbgg....")]
    [InlineData(ImageType.Tiled, 14, ".....ggbbwbbbwbbbgg.....")]
    // In a rectangle that is too small only borders are left.
    [InlineData(ImageType.Sliced, 2, "...........gg...........")]
    public void ASpriteFillsTheRectangle(ImageType type, float height, string expected)
    {
        // With 24 units of height, an image 16 high leaves 4 dots at each end. Sliced, its borders
        // take 2 + 2 and the 4 inner rows share the other 12, 3 each. Tiled at 14, the inner 10
        // hold two whole tiles of 4 from the bottom and 2 rows of a third. At a height of 2 the
        // borders shrink to 1 each.
        using var stage = new Stage(24, 24);
        var image = UiBuilder.Add<Image>(UiBuilder.Canvas(), default, new Vector2(24, height));
        image.Sprite = Framed();
        image.Type = type;
        stage.Frame();
        Assert.Equal(expected, Column(stage.Picture(), 12));
    }

    [Fact]
    public void ProportionsAndNativeSizeComeFromTheSprite()
    {
        using var stage = new Stage(24, 24);
        var image = UiBuilder.Add<Image>(UiBuilder.Canvas(), default, new Vector2(24, 16));
        image.Sprite = Framed();
        image.PreserveAspect = true;
        stage.Frame();
        var picture = stage.Picture();
        // The square sprite fits into 24 x 16 as 16 x 16, which leaves 4 columns free on both
        // sides. Each sprite pixel is 2 wide, so the borders take 4 columns and the middle 8.
        Assert.Equal("....ggggbbbbbbbbgggg....", string.Concat(Enumerable.Range(0, 24).Select(x => Letter(picture[x, 12]))));
        image.SetNativeSize();
        Assert.Equal(new Vector2(8, 8), image.RectTransform.Rect.Size);
        Assert.Equal(8, LayoutSizes.Preferred(image.RectTransform, RectAxis.Horizontal));
    }

    /// <summary>Which eighths of the turn about the centre are filled, clockwise from the top.</summary>
    private static string Filled(Picture picture)
    {
        // Points on a ring around the centre (12, 12), with y counted from the top. Each lies
        // about 20 degrees from the nearest axis, at 20, 70, 110, 160 and so on, so that no
        // expected edge runs through one.
        var places = new[] { (15, 2), (21, 8), (21, 15), (15, 21), (8, 21), (2, 15), (2, 8), (8, 2) };
        return string.Concat(places.Select((p, i) => picture[p.Item1, p.Item2].r > 0 ? (char)('0' + i) : '.'));
    }

    [Theory]
    [InlineData(FillMethod.Horizontal, 0, true, 0.3f, ".....56.")]
    [InlineData(FillMethod.Horizontal, 1, true, 0.3f, ".12.....")]
    [InlineData(FillMethod.Vertical, 0, true, 0.3f, "...34...")]
    [InlineData(FillMethod.Vertical, 1, true, 0.3f, "0......7")]
    // About the lower left corner, a little further than the diagonal.
    [InlineData(FillMethod.Radial90, 0, true, 0.55f, "0....567")]
    [InlineData(FillMethod.Radial90, 0, false, 0.45f, ".1234...")]
    // About the middle of an edge, from one side nearly to the middle.
    [InlineData(FillMethod.Radial180, 0, true, 0.4f, "....4567")]
    [InlineData(FillMethod.Radial180, 2, true, 0.4f, "0123....")]
    // About the centre.
    [InlineData(FillMethod.Radial360, 0, true, 0.45f, "....4567")]
    [InlineData(FillMethod.Radial360, 0, false, 0.45f, "0123....")]
    [InlineData(FillMethod.Radial360, 2, true, 0.35f, "012.....")]
    [InlineData(FillMethod.Radial360, 1, true, 1, "01234567")]
    [InlineData(FillMethod.Radial360, 1, true, 0, "........")]
    public void AFilledImageShowsItsShare(FillMethod method, int origin, bool clockwise, float amount, string expected)
    {
        using var stage = new Stage(24, 24);
        // There is no sprite, so the whole rectangle is one plain colour and a dot can only mean
        // "not filled". For example, Horizontal with 0.3 fills 7.2 of 24 columns, which reaches
        // the two places at x = 2 but not those at x = 8. Radial360 from the bottom with 0.45
        // turns 162 degrees, from 180 to 342, and so just takes in place 7 at 340.
        var image = UiBuilder.Add<Image>(UiBuilder.Canvas(), default, new Vector2(24, 24));
        (image.Type, image.FillMethod, image.FillOrigin, image.FillClockwise, image.FillAmount) = (ImageType.Filled, method, origin, clockwise, amount);
        stage.Frame();
        Assert.Equal(expected, Filled(stage.Picture()));
    }

    private sealed class Veto : Behaviour, IRaycastFilter
    {
        /// <summary>
        /// Lets through only the left half of a stage that is 100 wide.
        /// </summary>
        public bool Accepts(Vector2 screenPoint, Camera? camera) => screenPoint.x < 50;
    }

    [Fact]
    public void PointersMeetWhatCanBeSeen()
    {
        using var stage = new Stage(100, 100);
        var canvas = UiBuilder.Canvas();
        var view = UiBuilder.Add<RectMask>(canvas, default, new Vector2(80, 80));
        var group = UiBuilder.Rect(view).GameObject.AddComponent<CanvasGroup>();
        var image = UiBuilder.Add<Image>(group, default, new Vector2(100, 40));
        stage.Frame();
        // The image covers y from 30 to 70, and the mask cuts x to 10 to 90. So (70, 20) misses
        // the image itself, while (95, 50) is on the image but outside the mask.
        bool Hits(float x, float y) => image.HitTest(new Vector2(x, y), null);
        Assert.True(Hits(70, 50));
        Assert.False(Hits(70, 20));
        Assert.False(Hits(95, 50));

        // The filter sits on an ancestor, not on the image, and still has its say. It stays for
        // the rest of the test, which is why later points keep x below 50.
        view.GameObject.AddComponent<Veto>();
        Assert.True(Hits(40, 50));
        Assert.False(Hits(70, 50));
        group.BlocksRaycasts = false;
        Assert.False(Hits(40, 50));
        // Must be on again, or the alpha checks below would fail to hit for the wrong reason.
        group.BlocksRaycasts = true;

        // The middle of this sprite is transparent.
        var ring = new Texture2D(4, 4);
        // Pixels 5, 6, 9 and 10 are the inner 2 x 2 of the 4 x 4. Stretched over 100 x 40 each
        // pixel is 25 x 10, so (40, 50) falls on pixel 9, which is clear, and (20, 50) on the
        // opaque first column.
        ring.SetPixels32(Enumerable.Range(0, 16).Select(i => new Color32(255, 255, 255, (byte)(i is 5 or 6 or 9 or 10 ? 0 : 255))).ToArray());
        image.Sprite = Sprite.Create(ring, new Rect(0, 0, 4, 4), default, 100, new Vector4(1, 1, 1, 1));
        image.AlphaHitThreshold = 0.5f;
        Assert.False(Hits(40, 50));
        Assert.True(Hits(20, 50));
        // Sliced, the transparent part reaches to one unit from the edges.
        image.Type = ImageType.Sliced;
        Assert.False(Hits(20, 50));
        Assert.True(Hits(20, 30.5f));
    }

    private sealed class Counted : Image
    {
        public int Builds;

        /// <summary>
        /// Counts the builds of the real mesh and leaves the result as it is.
        /// </summary>
        protected override void BuildMesh(MeshBuilder builder)
        {
            Builds++;
            base.BuildMesh(builder);
        }
    }

    [Fact]
    public void OnlyWhatChangedIsBuiltAgain()
    {
        using var stage = new Stage(100, 100);
        var canvas = UiBuilder.Canvas();
        var group = UiBuilder.Rect(canvas).GameObject.AddComponent<CanvasGroup>();
        var images = Enumerable.Range(0, 3).Select(i => UiBuilder.Add<Counted>(group, new Vector2(10 * i, 0), new Vector2(5, 5))).ToArray();
        stage.Frame(3);
        // Three frames without a change cost one build, not three.
        Assert.All(images, i => Assert.Equal(1, i.Builds));

        images[1].Color = Color.Red;
        images[0].RectTransform.AnchoredPosition = new Vector2(0, 20);
        images[0].Tint = Color.Grey;
        group.Alpha = 0.5f;
        images[2].RectTransform.SizeDelta = new Vector2(6, 6);
        stage.Frame(3);
        // Moving, tinting and the alpha of the group leave image 0 at one build. A new Color or a
        // new size needs another one, as for images 1 and 2.
        Assert.Equal([1, 2, 2], images.Select(i => i.Builds));
    }

    private sealed class Doubled : Behaviour, IMeshModifier
    {
        public int Corners;

        public void ModifyMesh(List<UiVertex> triangles)
        {
            Corners = triangles.Count;
            // Goes through a copy, because adding to a list while it is enumerated throws.
            foreach (var corner in triangles.ToArray())
                triangles.Add(corner with { Position = corner.Position + new Vector3(10, 0, 0) });
        }
    }

    [Fact]
    public void ModifiersChangeTheMesh()
    {
        using var stage = new Stage(50, 10);
        var canvas = UiBuilder.Canvas();
        var image = UiBuilder.Add<Image>(canvas, new Vector2(-20, 0), new Vector2(4, 10));
        var modifier = image.GameObject.AddComponent<Doubled>();
        // Three colours on one quad: the middle one needs corners of its own.
        var bar = UiBuilder.Add<Image>(canvas, new Vector2(10, 0), new Vector2(21, 10));
        var gradient = bar.GameObject.AddComponent<UIGradient>();
        gradient.gradient = new Gradient([new ColorKey(Color.Red, 0), new ColorKey(Color.Green, 0.5f), new ColorKey(Color.Blue, 1)], []);
        gradient.Direction = RectAxis.Horizontal;
        stage.Frame();
        // Two triangles of three corners, counted before the modifier added its own six.
        Assert.Equal(6, modifier.Corners);
        var picture = stage.Picture();
        // The image is 4 wide around x = 5 and covers columns 3 to 6; its copy, 10 further right,
        // covers 13 to 16.
        Assert.Equal("...wwww......wwww...", string.Concat(Enumerable.Range(0, 20).Select(x => Letter(picture[x, 5]))));
        // With colours only at the corners of the quad, the middle would be a blend of red and
        // blue instead of green.
        Assert.Equal(new Color32(0, 255, 0), picture[34, 5]);
    }
}
