/*
 * Renders canvases and compares exact pixels, the extents of colours and batch counts with values
 * worked out beforehand. A test opens a Stage, adds elements, mostly with Block, calls Frame so
 * that layout and drawing take place, and measures the picture with Extent or Count. What is
 * changed after a frame shows in the next one, so each change is followed by another Frame before
 * the picture is taken again. Two small components, Effect and Caret, cover elements that are no
 * graphics themselves: one records the clip rectangle it is given, the other supplies its own
 * mesh.
 */
using System;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Ui;

/// <summary>Pictures of canvases. Test pictures are counted from the upper left, canvas places from the centre upwards.</summary>
public class DrawingTests
{
    /// <summary>
    /// Pixels are compared with these as whole values, so a pixel blended at an edge matches none
    /// of them.
    /// </summary>
    private static readonly Color32 black = new(0, 0, 0), red = new(255, 0, 0), green = new(0, 255, 0), blue = new(0, 0, 255);

    /// <summary>
    /// The place is that of the block's centre, seen from the parent's centre: on a stage 100 wide,
    /// x = -30 with a width of 20 covers the columns 10 to 30.
    /// </summary>
    private static Image Block(Component parent, Color color, float x, float y, float width, float height)
    {
        var image = UiBuilder.Add<Image>(parent, new Vector2(x, y), new Vector2(width, height));
        image.Color = color;
        return image;
    }

    /// <summary>Left, top, right and bottom edge of what has exactly this colour.</summary>
    private static (int, int, int, int) Extent(Picture picture, Color32 color)
    {
        // Right and bottom are one past the last pixel, so right - left is the width: a single
        // pixel at (3, 4) gives (3, 4, 4, 5). If the colour doesn't occur, left and top stay at
        // int.MaxValue and right and bottom at 0, which no expected extent equals.
        var (left, top, right, bottom) = (int.MaxValue, int.MaxValue, 0, 0);
        for (var y = 0; y < picture.Height; y++)
        {
            for (var x = 0; x < picture.Width; x++)
            {
                if (picture[x, y] != color)
                    continue;
                (left, top) = (Math.Min(left, x), Math.Min(top, y));
                (right, bottom) = (Math.Max(right, x + 1), Math.Max(bottom, y + 1));
            }
        }
        return (left, top, right, bottom);
    }

    private static int Count(Picture picture, Color32 color)
    {
        var count = 0;
        for (var i = 0; i < picture.Width * picture.Height; i++)
            count += picture[i % picture.Width, i / picture.Width] == color ? 1 : 0;
        return count;
    }

    [Fact]
    public void EdgesLieOnWholePixels()
    {
        // The centre of this screen lies in the middle of a pixel, and the blocks have places between pixels besides.
        using var stage = new Stage(101, 75);
        var canvas = UiBuilder.Canvas();
        // The centre is at x = 50.5, so this block reaches from 20.2 to 40.2 and the green one
        // from 40.2 to 60.2; both round to a common edge at 40. Downwards they reach from 32.1 to
        // 42.1, which becomes 32 to 42.
        Block(canvas, Color.Red, -20.3f, 0.4f, 20, 10);
        Block(canvas, Color.Green, -0.3f, 0.4f, 20, 10);
        Block(canvas, Color.Blue, 30, -20, 10, 0.2f);
        stage.Frame();
        var picture = stage.Picture();
        // Neighbours meet without a gap and without a mixed column; a thin line keeps one full pixel.
        Assert.Equal((20, 32, 40, 42), Extent(picture, red));
        Assert.Equal((40, 32, 60, 42), Extent(picture, green));
        // A height of 0.2 would round to nothing; 10 pixels mean one full row of the block's
        // width.
        Assert.Equal(10, Count(picture, blue));
        // If the four pure colours add up to the whole picture, no pixel has a mixed colour.
        Assert.Equal(picture.Width * picture.Height, Count(picture, red) + Count(picture, green) + Count(picture, blue) + Count(picture, black));
    }

    [Fact]
    public void MovementIsSmoothAndEndsOnWholePixels()
    {
        using var stage = new Stage(40, 10);
        // The block covers the columns 5 to 15, so column 10, which is read below, lies on the
        // slope between the ramp's two texels.
        var block = Block(UiBuilder.Canvas(), Color.Red, -10, 0, 10, 10).RectTransform;
        var glyph = new Texture2D(2, 1) { Filter = TextureFilter.Linear };
        glyph.SetPixels32([new Color32(255, 0, 0), new Color32(0, 0, 0)]);
        glyph.Apply();
        var ramp = UiBuilder.Add<RawImage>(block, default, new Vector2(10, 10));
        ramp.Texture = glyph;
        stage.Frame();
        var seen = new System.Collections.Generic.List<int>();
        for (var i = 0; i < 5; i++)
        {
            // A tenth of a pixel is a hundredth of the ramp's width, and the colour falls from
            // full to nothing over half of that width, so red changes by about 255 * 0.02 = 5 in
            // each step. That is enough to tell the steps apart.
            block.AnchoredPosition += new Vector2(0.1f, 0);
            stage.Frame();
            seen.Add(stage.Picture()[10, 5].r);
        }
        // The slope of the picture creeps on by a tenth of a pixel in each frame.
        Assert.Equal(seen.Skip(1).Distinct().Count(), seen.Count - 1);
        // Nothing moves in this frame, so the block has to settle on whole pixels. The first value
        // seen is the one at rest too, which is why the comparison above leaves it out.
        stage.Frame();
        Assert.Equal(seen[0], stage.Picture()[10, 5].r);
    }

    [Theory]
    [InlineData(720, 1280, 720, 1280)]
    [InlineData(1080, 2340, 720, 1560)]
    [InlineData(1280, 720, 720, 405)]
    public void AScreenKeepsItsProportionsInAnyWindow(int width, int height, float canvasWidth, float canvasHeight)
    {
        using var stage = new Stage(720, 1280);
        var canvas = UiBuilder.Canvas();
        var scaler = canvas.GameObject.AddComponent<CanvasScaler>();
        scaler.ScaleMode = ScaleMode.ReferenceSize;
        scaler.ReferenceSize = new Vector2(720, 1280);
        // The bar is anchored to the bottom edge over the whole width, with 20 free at each side,
        // and reaches from 40 to 140 above the edge.
        var bar = Block(canvas, Color.Red, 0, 0, 0, 0).RectTransform;
        (bar.AnchorMin, bar.AnchorMax) = (Vector2.Zero, new Vector2(1, 0));
        (bar.OffsetMin, bar.OffsetMax) = (new Vector2(20, 40), new Vector2(-20, 140));
        stage.Frame();

        // Resizing after a first frame makes sure that the scaler follows a window that changes,
        // not only the size it started with.
        stage.Host.Resize(width, height);
        stage.Frame();
        Assert.Equal(new Vector2(canvasWidth, canvasHeight), canvas.RectTransform.Rect.Size);
        // The canvas stays 720 wide in each case, so the width alone gives the scale, and the
        // height follows: 1080 / 720 = 1.5 and 2340 / 1.5 = 1560.
        var scale = width / 720f;
        // The picture counts from the top, the offsets from the bottom, hence the subtraction. At
        // 1080 by 2340 the bar is expected at (30, 2130, 1050, 2280).
        Assert.Equal(
            ((int)MathF.Round(20 * scale), height - (int)MathF.Round(140 * scale), width - (int)MathF.Round(20 * scale), height - (int)MathF.Round(40 * scale)),
            Extent(stage.Picture(), red));
    }

    /// <summary>Whatever is drawn together, the picture must be that of painting one element after the other.</summary>
    [Fact]
    public void BatchesKeepTheDrawingOrder()
    {
        const int size = 128;
        using var stage = new Stage(size, size);
        var canvas = UiBuilder.Canvas();
        // A fixed seed makes a failure repeatable.
        var random = new Random(7);
        // Three textures that look the same force the elements into different batches while the
        // colour alone decides the picture.
        var textures = Enumerable.Range(0, 3).Select(_ => new Texture2D(1, 1)).ToArray();
        foreach (var texture in textures)
        {
            texture.SetPixels32([new Color32(255, 255, 255)]);
            texture.Apply();
        }
        // The model is painted here element by element, with y counted upwards as on the canvas.
        var expected = new Color32[size, size];
        var images = new RawImage[150];
        for (var i = 0; i < images.Length; i++)
        {
            images[i] = UiBuilder.Add<RawImage>(canvas);
            images[i].Texture = textures[random.Next(3)];
            // Red is i + 1, at most 150, so each image has a colour of its own and a wrong pixel
            // tells which element it came from.
            images[i].Color = new Color32((byte)(i + 1), (byte)random.Next(256), (byte)random.Next(256));
            // With anchors and pivot in the lower left corner, AnchoredPosition is the first pixel
            // the image covers.
            images[i].RectTransform.AnchorMin = images[i].RectTransform.AnchorMax = images[i].RectTransform.Pivot = Vector2.Zero;
        }
        for (var round = 0; round < 6; round++)
        {
            // At first everything is placed, later some elements move, and what was drawn together may overlap.
            foreach (var image in images)
            {
                // The first round places each image; later about one in five moves, so most of
                // what was built before has to remain valid.
                if (round > 0 && random.Next(5) > 0)
                    continue;
                image.RectTransform.AnchoredPosition = new Vector2(random.Next(size), random.Next(size));
                image.RectTransform.SizeDelta = new Vector2(random.Next(1, 24), random.Next(1, 24));
                image.GameObject.SetActive(random.Next(6) > 0);
                // A new sibling index changes the drawing order. The loop runs over the array and
                // not over the children, so reordering doesn't disturb it.
                image.RectTransform.SiblingIndex = random.Next(images.Length);
            }
            Array.Clear(expected);
            // Children come in drawing order, so a later one simply overwrites what is in the
            // array.
            foreach (var child in canvas.Transform)
            {
                if (!child.GameObject.ActiveSelf)
                    continue;
                var image = child.GetComponent<RawImage>()!;
                var (place, extent) = (image.RectTransform.AnchoredPosition, image.RectTransform.SizeDelta);
                // An image may start at 127 and be 23 wide, so the loops stop at the edge of the
                // stage as the screen does.
                for (var y = (int)place.y; y < Math.Min(size, place.y + extent.y); y++)
                {
                    for (var x = (int)place.x; x < Math.Min(size, place.x + extent.x); x++)
                        expected[x, y] = image.Color;
                }
            }
            stage.Frame();
            var picture = stage.Picture();
            // The model's rows count from the bottom and the picture's from the top, so row 0 is
            // compared with row 127. Alpha is set to 255 because cells that nothing covered have 0
            // after the clearing.
            for (var i = 0; i < size * size; i++)
                Assert.Equal(expected[i % size, i / size] with { a = 255 }, picture[i % size, size - 1 - i / size]);
            // Far fewer batches than elements shows that they are put together at all, without
            // which the test would prove nothing about batching.
            Assert.InRange(canvas.BatchCount, 3, 60);
        }
    }

    [Fact]
    public void RowsOfAListAreDrawnTogether()
    {
        using var stage = new Stage(200, 200);
        var canvas = UiBuilder.Canvas();
        var icon = new Texture2D(4, 4);
        // In tree order each row is grey, icon, red. Drawn strictly like that, the plain colours
        // and the icon texture would take turns and give 21 batches: 10 for the icons and 11 for
        // the runs between them.
        for (var i = 0; i < 10; i++)
        {
            var row = Block(canvas, Color.Grey, 0, 90 - 20 * i, 180, 18);
            // The icon covers x from -78 to -62 and the bar from 20 to 80, so they don't overlap
            // and may swap places in the drawing order.
            UiBuilder.Add<RawImage>(row, new Vector2(-70, 0), new Vector2(16, 16)).Texture = icon;
            Block(row, Color.Red, 50, 0, 60, 10);
        }
        stage.Frame();
        // The red bars lie on the grey rows only, so they can follow them at once.
        Assert.Equal(2, canvas.BatchCount);
    }

    [Fact]
    public void MasksCutInEachOther()
    {
        using var stage = new Stage(120, 120);
        var canvas = UiBuilder.Canvas();
        // Each of eight masks is 10 smaller; a block of its size plus a margin lies in each.
        Component parent = canvas;
        for (var i = 0; i < StencilMaterials.MostMasks; i++)
        {
            var mask = Block(parent, Color.White, 0, 0, 100 - 10 * i, 100 - 10 * i);
            // The mask's own white isn't drawn, so what shows is its content alone.
            mask.GameObject.AddComponent<Mask>().ShowGraphic = false;
            Block(mask, i % 2 == 0 ? Color.Red : Color.Green, 0, 0, 200, 200);
            // The next mask goes into this one, so the cuts add up from level to level.
            parent = mask;
        }
        // Beside and after the masks nothing is cut any more, and equal masks side by side don't show each other's content.
        Block(canvas, Color.Blue, -55, 0, 10, 120);
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((0, 0, 10, 120), Extent(picture, blue));
        // Mask i begins at row 10 + 5 * i and the next one 5 rows further down. Row 12 + 5 * i
        // therefore lies in the strip where only block i can be seen, for instance row 17 for the
        // green block of i = 1.
        for (var i = 0; i < StencilMaterials.MostMasks; i++)
            Assert.Equal(i % 2 == 0 ? red : green, picture[60, 12 + 5 * i]);
        // Two rows above the outermost mask, although the block in it is 200 high.
        Assert.Equal(black, picture[60, 8]);
        Assert.Equal((10, 10, 110, 110), Extent(picture, red));

        // Content is cut to the shape of the mask's picture, and stays so when the mask moves.
        ((RectTransform)canvas.Transform.GetChild(0)).AnchoredPosition = new Vector2(5, 0);
        stage.Frame();
        Assert.Equal((15, 10, 115, 110), Extent(stage.Picture(), red));
    }

    [Fact]
    public void NeighbouringMasksShowOnlyTheirOwnContent()
    {
        using var stage = new Stage(100, 50);
        var canvas = UiBuilder.Canvas();
        // The masks cover the columns 5 to 45 and 55 to 95. Each bar is 100 wide and reaches into
        // the neighbour's mask, so a mask that accepted foreign content would widen an extent.
        foreach (var (x, color) in new[] { (-25f, Color.Red), (25f, Color.Green) })
        {
            var mask = Block(canvas, Color.White, x, 0, 40, 40);
            mask.GameObject.AddComponent<Mask>();
            Block(mask, color, 0, 0, 100, 20);
        }
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((5, 15, 45, 35), Extent(picture, red));
        Assert.Equal((55, 15, 95, 35), Extent(picture, green));
    }

    /// <summary>
    /// Keeps the last clip rectangle it was told, or null when the caller says that none is valid.
    /// </summary>
    private sealed class Effect : Behaviour, IClippable
    {
        public Rect? Clip;

        public void SetClipRect(Rect clipRect, bool valid) => Clip = valid ? clipRect : null;

        public void SetClipSoftness(Vector2 softness)
        {
        }
    }

    [Fact]
    public void RectangularMasksClipWhatMovesBelowThem()
    {
        using var stage = new Stage(100, 100);
        var canvas = UiBuilder.Canvas();
        // The view covers 20 to 80 in both directions and the inner mask the rows 30 to 70, so
        // only the overlap of both may show the block.
        var view = UiBuilder.Rect(canvas);
        view.SizeDelta = new Vector2(60, 60);
        var mask = view.GameObject.AddComponent<RectMask>();
        var inner = UiBuilder.Rect(view);
        inner.SizeDelta = new Vector2(200, 40);
        var innerMask = inner.GameObject.AddComponent<RectMask>();
        var block = Block(inner, Color.Red, 0, 0, 100, 100);
        var effect = UiBuilder.Add<Effect>(view);
        // The effect is no graphic, so the test hands it to the mask itself. It then gets the
        // rectangle in canvas units from the centre, -30 to 30.
        mask.Add(effect);
        stage.Frame();
        Assert.Equal((20, 30, 80, 70), Extent(stage.Picture(), red));
        Assert.Equal(new Rect(-30, -30, 60, 60), effect.Clip);

        block.RectTransform.AnchoredPosition = new Vector2(60, 0);
        stage.Frame();
        Assert.Equal((60, 30, 80, 70), Extent(stage.Picture(), red));
        // The block now starts at column 90, beyond the view's edge at 80. It must not only be
        // invisible but cause no batch either.
        block.RectTransform.AnchoredPosition = new Vector2(90, 0);
        stage.Frame();
        Assert.Equal(0, canvas.BatchCount);

        block.RectTransform.AnchoredPosition = Vector2.Zero;
        view.SizeDelta = new Vector2(20, 60);
        // The view is now 20 wide, 40 to 60, and the padding's first value takes 5 from the left,
        // which leaves 45 to 60.
        mask.Padding = new Vector4(5, 0, 0, 0);
        stage.Frame();
        Assert.Equal((45, 30, 60, 70), Extent(stage.Picture(), red));

        innerMask.Softness = new Vector2(0, 10);
        stage.Frame();
        var picture = stage.Picture();
        // The edge fades in over 10 rows, and each row is measured at its middle: 0.5 / 10 * 255 =
        // 13 in row 30, 1.5 / 10 * 255 = 38 in row 31, 9.5 / 10 * 255 = 242 in row 39, and full
        // red from row 40.
        Assert.Equal([13, 38, 242, 255], [picture[50, 30].r, picture[50, 31].r, picture[50, 39].r, picture[50, 40].r]);
        innerMask.Softness = default;
        // With the outer mask off, only the inner one cuts, so the block has its full width again,
        // and the effect must be told that its rectangle is no longer valid.
        mask.enabled = false;
        stage.Frame();
        Assert.Equal((0, 30, 100, 70), Extent(stage.Picture(), red));
        Assert.Null(effect.Clip);
    }

    [Fact]
    public void GroupsAndFadesMultiplyTheAlpha()
    {
        using var stage = new Stage(20, 20);
        var canvas = UiBuilder.Canvas();
        var outer = UiBuilder.Rect(canvas).GameObject.AddComponent<CanvasGroup>();
        var inner = UiBuilder.Rect(outer).GameObject.AddComponent<CanvasGroup>();
        var block = Block(inner, Color.White, 0, 0, 20, 20);
        (outer.Alpha, inner.Alpha) = (0.5f, 0.5f);
        stage.Frame();
        // 0.5 * 0.5 of 255 is about 64. Once the inner group ignores the outer one, its own half
        // remains, about 128.
        Assert.Equal(64, stage.Picture()[10, 10].r, 1f);
        inner.IgnoreParentGroups = true;
        stage.Frame();
        Assert.Equal(128, stage.Picture()[10, 10].r, 1f);
        inner.Alpha = 1;

        Time.Scale = 0;
        block.FadeTo(0, 1, ignoreTimeScale: true);
        // Two frames of 0.25 s are half of the fade of one second. It runs although the time scale
        // is 0, since it was told to ignore that.
        stage.Frame(2, 0.25f);
        Assert.Equal(128, stage.Picture()[10, 10].r, 2f);
        stage.Frame(3, 0.25f);
        Assert.Equal(0, stage.Picture()[10, 10].r);
        // An element without any alpha is left out of the drawing altogether.
        Assert.Equal(0, canvas.BatchCount);
        // This fade follows the scaled time, which stands still, so even 1.5 s later nothing has
        // appeared.
        block.FadeTo(1, 1);
        stage.Frame(3, 0.5f);
        Assert.Equal(0, stage.Picture()[10, 10].r);

        // A fade that is under way goes on with the colour while another takes over the alpha.
        Time.Scale = 1;
        block.TintTo(Color.Red, 1);
        block.FadeTo(1, 0);
        stage.Frame(4, 0.25f);
        Assert.Equal(red, stage.Picture()[10, 10]);
    }

    [Fact]
    public void NestedCanvasesCanBringTheirOwnOrder()
    {
        using var stage = new Stage(20, 20);
        var canvas = UiBuilder.Canvas();
        var first = UiBuilder.Rect(canvas).GameObject.AddComponent<Canvas>();
        Block(first, Color.Red, 0, 0, 20, 20);
        Block(canvas, Color.Green, 0, 0, 20, 20);
        stage.Frame();
        // Without an order of its own the nested canvas keeps its place in the tree, before the
        // green block, and is painted over.
        Assert.Equal(green, stage.Picture()[10, 10]);
        first.OverrideSorting = true;
        first.SortingOrder = 32000;
        stage.Frame();
        Assert.Equal(red, stage.Picture()[10, 10]);
        // An order below the outer canvas's puts the nested one behind it, even behind its earlier
        // elements.
        first.SortingOrder = -1;
        stage.Frame();
        Assert.Equal(green, stage.Picture()[10, 10]);
        first.SortingOrder = 1;
        // The order was changed just before and must take effect when the object comes back, while
        // a canvas that is off mustn't show at all.
        first.GameObject.SetActive(false);
        stage.Frame();
        Assert.Equal(green, stage.Picture()[10, 10]);
        first.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal(red, stage.Picture()[10, 10]);

        // One that has been off from the beginning.
        var late = UiBuilder.Rect(canvas).GameObject;
        // The canvas is added to an object that is already off, and a frame passes before it is
        // switched on, so it has to join the sorting at that moment. Its order 2 beats the red
        // canvas's 1.
        late.SetActive(false);
        var top = late.AddComponent<Canvas>();
        (top.OverrideSorting, top.SortingOrder) = (true, 2);
        Block(top, Color.Green, 0, 0, 20, 20);
        stage.Frame();
        late.SetActive(true);
        stage.Frame();
        Assert.Equal(green, stage.Picture()[10, 10]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ACanvasHangsBeforeItsCamera(bool orthographic)
    {
        using var stage = new Stage(100, 60);
        var camera = new GameObject("Camera", typeof(Camera)).GetComponent<Camera>()!;
        (camera.ClearMode, camera.Background, camera.Orthographic) = (CameraClear.Color, Color.Black, orthographic);
        // An odd place and rotation, so that the picture is right only if the canvas really
        // follows the camera.
        camera.Transform.Position = new Vector3(300, 20, -70);
        camera.Transform.EulerAngles = new Vector3(20, 130, 5);
        var canvas = UiBuilder.Canvas();
        (canvas.RenderMode, canvas.Camera, canvas.PlaneDistance) = (CanvasMode.Camera, camera, 50);
        var block = Block(canvas, Color.Red, -30, 10, 20, 10);
        stage.Frame();
        // On a stage of 100 by 60 the block's centre is at column 50 - 30 = 20 and row 30 - 10 =
        // 20, the same for both kinds of camera.
        Assert.Equal((10, 15, 30, 25), Extent(stage.Picture(), red));

        // The canvas's scale turns world lengths into UI units, and pointers find the same places.
        Assert.True(RectTools.ScreenToLocal(canvas.RectTransform, new Vector2(10, 45), camera, out var local));
        // Screen points count from the lower left: (10, 45) less the centre (50, 30) is (-40, 15).
        Assert.True(Vector2.Distance(new Vector2(-40, 15), local) < 0.01f, $"{local}");
        Assert.True(Vector2.Distance(new Vector2(20, 40), RectTools.WorldToScreen(camera, block.Transform.Position)) < 0.01f);

        // The camera moves after the canvas was placed, and the picture has to stay as it was.
        camera.Transform.Position = new Vector3(0, 0, 0);
        stage.Frame();
        Assert.Equal((10, 15, 30, 25), Extent(stage.Picture(), red));
    }

    [Fact]
    public void ACanvasStandsInTheWorld()
    {
        using var stage = new Stage(40, 40);
        var camera = new GameObject("Camera", typeof(Camera)).GetComponent<Camera>()!;
        (camera.ClearMode, camera.Background, camera.Orthographic, camera.OrthographicSize) = (CameraClear.Color, Color.Black, true, 2);
        var canvas = UiBuilder.Canvas();
        canvas.RenderMode = CanvasMode.World;
        canvas.RectTransform.SizeDelta = new Vector2(100, 100);
        canvas.Transform.LocalScale = new Vector3(0.01f, 0.01f, 0.01f);
        canvas.Transform.Position = new Vector3(0.5f, 0, 5);
        var corner = Block(canvas, Color.Red, 0, 0, 50, 50).RectTransform;
        // Anchors and pivot in the upper right corner put the block exactly into that quarter of
        // the canvas.
        corner.AnchorMin = corner.AnchorMax = corner.Pivot = Vector2.One;
        stage.Frame();
        // Ten pixels for each unit of the world: the canvas covers x 20 to 30, the block its upper right quarter.
        Assert.Equal((25, 15, 30, 20), Extent(stage.Picture(), red));
        // A quarter turn to the left takes the upper right quarter to the upper left, columns 20
        // to 25.
        canvas.Transform.EulerAngles = new Vector3(0, 0, 90);
        stage.Frame();
        Assert.Equal((20, 15, 25, 20), Extent(stage.Picture(), red));
    }

    /// <summary>Draws a bar with a mesh of its own, as wide as the image beside it has become.</summary>
    private sealed class Caret : Behaviour, ILateRebuild
    {
        /// <summary>
        /// Has to be set before the late rebuild runs, which reads its width without a check.
        /// </summary>
        public Image Leader = null!;

        public void LateRebuild()
        {
            // The width is read here and not when the caret is queued, so it is the one the leader
            // has after the layout.
            var (width, mesh) = (Leader.RectTransform.Rect.width, new Mesh());
            mesh.SetPositions([new Vector3(0, 0, 0), new Vector3(0, 2, 0), new Vector3(width, 2, 0), new Vector3(width, 0, 0)]);
            mesh.SetTriangles([0, 1, 2, 2, 3, 0]);
            var renderer = GetComponent<CanvasRenderer>()!;
            renderer.SetMesh(mesh);
            renderer.Color = Color.Green;
        }
    }

    [Fact]
    public void MeshesCanBeMadeAfterAllElementsAreBuilt()
    {
        using var stage = new Stage(40, 20);
        var canvas = UiBuilder.Canvas();
        var image = Block(canvas, Color.Red, 0, 5, 10, 4);
        var caret = UiBuilder.Rect(canvas, "Caret", typeof(CanvasRenderer), typeof(Caret)).GetComponent<Caret>()!;
        caret.Leader = image;
        // The image grows from 10 to 16 before the frame; a caret 10 wide would show that its mesh
        // was built from an old size.
        image.RectTransform.SizeDelta = new Vector2(16, 4);
        Canvas.RebuildLate(caret);
        stage.Frame();
        // The mesh starts in the caret's own origin, the middle of the stage: 16 columns from 20
        // on and 2 rows upwards from row 10.
        Assert.Equal((20, 8, 36, 10), Extent(stage.Picture(), green));
        // The caret isn't queued again, so nothing rebuilds the mesh and the bar stays away.
        caret.GetComponent<CanvasRenderer>()!.Clear();
        stage.Frame();
        Assert.Equal(0, Count(stage.Picture(), green));
    }
}
