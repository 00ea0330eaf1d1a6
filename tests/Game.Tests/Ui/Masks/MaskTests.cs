/*
 * Checks how masks, clips and safe area bars limit what is drawn, and which values reach the
 * materials for it. Most tests build a small tree of images, run a few frames so that the masks
 * and helpers take effect, and then read the drawn colours at chosen places. Others ask a mask for
 * its changed material directly or read numbers from a material or an anchor. Places are counted
 * from the lower left, and the sizes are chosen so that each place read tells two outcomes apart.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class MaskTests
{
    /// <summary>The colour at a place counted from the lower left.</summary>
    private static string At(UiStage stage, int x, int y)
    {
        var picture = stage.Stage.Picture();
        // Rows of the picture count from the top, so the height is turned round here.
        var pixel = picture[x, picture.Height - 1 - y];
        // Only pure colours get a name. A blended or clipped edge shows up as its three numbers,
        // which makes a failure readable.
        return (pixel.r, pixel.g, pixel.b) switch { (255, 0, 0) => "red", (0, 255, 0) => "green", (0, 0, 255) => "blue", (0, 0, 0) => "none", _ => $"{pixel.r} {pixel.g} {pixel.b}" };
    }

    private static T Add<T>(Component parent, Color color, float x, float y, float width, float height) where T : Graphic
    {
        var image = UiStage.Add<T>(parent, "image", x, y, width, height);
        image.Color = color;
        return image;
    }

    /// <summary>A mask of 40 x 40 pixels with an image of 80 x 80 below it, and a later image that asks for the mask's number.</summary>
    [Theory]
    [InlineData(0, "red none blue")] // a usual mask takes its mark back: the later image finds none
    [InlineData(1, "blue none blue")]
    [InlineData(2, "blue none blue")]
    public void AMaskCutsWhatLiesBelowItAndMayLeaveItsMark(int id, string expected)
    {
        using var stage = new UiStage(100, 100);
        var ground = Add<Image>(stage.Canvas, Color.White, 0, 0, 40, 40);
        var mask = id == 0 ? ground.GameObject.AddComponent<Mask>() : ground.GameObject.AddComponent<CustomUIMaskAssignStencil>();
        (mask as CustomUIMaskAssignStencil)?.CustomStencilId = id;
        mask.ShowGraphic = false;
        Add<Image>(ground, Color.Red, 0, 0, 80, 80);
        var later = Add<RawImage>(stage.Canvas, Color.Blue, 0, 0, 30, 30);
        later.Material = new Material(Canvas.DefaultMaterial);
        // The usual mask has no number, so the later image asks for 1 there, the mark a mask at
        // the outermost level writes.
        later.Material.SetInt("_Stencil", Math.Max(1, id));
        later.Material.SetInt("_StencilComp", (int)CompareFunction.Equal);
        // This image has the default material and lies outside the mask. It must be blue in each
        // case, which shows that a mark left behind doesn't disturb ordinary images.
        Add<Image>(stage.Canvas, Color.Blue, 90, 90, 10, 10);
        stage.Frame(3);
        // (10, 10) lies in the mask and the later image, (60, 60) only in the red image beyond the
        // mask, and (95, 95) in the last image.
        Assert.Equal(expected, $"{At(stage, 10, 10)} {At(stage, 60, 60)} {At(stage, 95, 95)}");
        // (35, 35) is inside the mask of 40 but outside the later image of 30, so red must show
        // there whatever the mark is.
        Assert.Equal("red", At(stage, 35, 35));
    }

    /// <summary>
    /// The depth is the number of masks above the tested one. At depth 2 the mask reads the two
    /// bits of its parents, 1 + 2 = 3, and writes them with its own, 3 + 4 = 7. At depth 0 there is
    /// nothing to compare with, so the test is Always.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 255, 255, CompareFunction.Always)]
    [InlineData(2, 7, 3, 7, CompareFunction.Equal)]
    public void AMaskWritesAllBitsUpToItsOwn(int depth, int reference, int read, int write, CompareFunction test)
    {
        using var stage = new UiStage();
        Component parent = stage.Canvas;
        // The loop runs depth + 1 times, and each mask goes below the one before, so that the
        // parent ends up as the innermost.
        for (var i = 0; i <= depth; i++)
        {
            parent = UiStage.Add<Image>(parent, "mask", 0, 0, 50, 50);
            parent.GameObject.AddComponent<CustomUIMask>();
        }
        var material = parent.GetComponent<CustomUIMask>()!.Modify(Canvas.DefaultMaterial)!;
        Assert.Equal((reference, read, write, (int)test, (int)StencilOperation.Replace),
            (material.GetInt("_Stencil"), material.GetInt("_StencilReadMask"), material.GetInt("_StencilWriteMask"), material.GetInt("_StencilComp"), material.GetInt("_StencilOp")));
    }

    [Fact]
    public void ANinthMaskSaysSoAndDrawsAsItIs()
    {
        using var stage = new UiStage();
        Component parent = stage.Canvas;
        for (var i = 0; i < 9; i++)
        {
            parent = UiStage.Add<Image>(parent, "mask", 0, 0, 50, 50);
            parent.GameObject.AddComponent<CustomUIMask>();
        }
        // The log is opened only after the masks are built, so the single line expected is the one
        // from Modify.
        using var log = new LogLines();
        // The innermost of nine masks has eight above it, and one bit for each leaves none for its
        // own. It then hands back the very material it was given.
        Assert.Same(Canvas.DefaultMaterial, parent.GetComponent<CustomUIMask>()!.Modify(Canvas.DefaultMaterial));
        Assert.StartsWith("Attempting to use a stencil mask with depth > 8", Assert.Single(log.Lines));
    }

    [Fact]
    public void RawImagesBelowANumberedMaskGetTheirOwnMaterialOnce()
    {
        using var stage = new UiStage(100, 100);
        var ground = Add<Image>(stage.Canvas, Color.White, 0, 0, 40, 40);
        ground.GameObject.AddComponent<CustomUIMaskAssignStencil>().CustomStencilId = 5;
        // This image keeps the default material, which other elements share, so it must get a copy
        // before a number is written.
        var usual = Add<RawImage>(ground, Color.Red, 0, 0, 80, 80);
        var own = Add<RawImage>(ground, Color.Green, 20, 20, 60, 60);
        // An image that already has a material of its own keeps it, and the number is written
        // straight into it.
        var material = own.Material = new Material(Canvas.DefaultMaterial);
        var modify = ground.GameObject.AddComponent<ChildStencilModify>();
        stage.Frame(3);
        var copy = usual.Material;
        Assert.NotSame(Canvas.DefaultMaterial, copy);
        Assert.Same(material, own.Material);
        Assert.Equal((5, 5, 3), (copy.GetInt("_Stencil"), material.GetInt("_Stencil"), material.GetInt("_StencilComp")));
        // The second image covers the first from 20 on, and both reach 80. At (60, 60) nothing
        // shows because the mask ends at 40.
        Assert.Equal("red green none", $"{At(stage, 10, 10)} {At(stage, 30, 30)} {At(stage, 60, 60)}");
        // The component owns only the copies it made. The copy goes with it, while the material
        // given from outside must live on.
        EngineObject.DestroyNow(modify);
        Assert.True(copy.IsDestroyed);
        Assert.False(material.IsDestroyed);
    }

    /// <summary>A canvas of its own order inside a rectangular mask isn't clipped by it, unless it has a helper.</summary>
    [Fact]
    public void AClipReachesOtherCanvasesAndWhatAppearsLater()
    {
        using var stage = new UiStage(100, 100);
        var window = UiStage.Add<RectMask>(stage.Canvas, "window", 0, 0, 50, 50);
        var inner = UiStage.MakeCanvas("inner", window.Transform);
        UiStage.Place(inner, window.Transform, 0, 0, 100, 100);
        inner.OverrideSorting = true;
        var image = Add<Image>(inner, Color.Red, 0, 0, 100, 100);
        // The image is hidden while the helper is added, so the helper can't simply collect the
        // images once at its start.
        image.GameObject.SetActive(false);
        stage.Frame(2);
        var helper = inner.GameObject.AddComponent<CanvasClipHelper>();
        stage.Frame(2);
        image.GameObject.SetActive(true);
        stage.Frame(2);
        Assert.Equal("red none", $"{At(stage, 40, 40)} {At(stage, 60, 60)}");

        ((RectTransform)window.Transform).SizeDelta = new Vector2(70, 70);
        // The window has grown from 50 to 70, so (60, 60) has to appear without anybody telling
        // the helper.
        stage.Frame(2);
        Assert.Equal("red none", $"{At(stage, 60, 60)} {At(stage, 80, 80)}");
        helper.enabled = false;
        stage.Frame(2);
        // The image reaches to 100, so red here would mean that switching the helper off had
        // lifted the clip.
        Assert.Equal("none", At(stage, 80, 80));

        // Lent to another list, as rows are.
        helper.enabled = true;
        // The canvas is moved while it is inactive, so the helper has to find its new window when
        // it is shown again.
        inner.GameObject.SetActive(false);
        var other = UiStage.Add<RectMask>(stage.Canvas, "other", 0, 0, 90, 30);
        UiStage.Place(inner, other.Transform, 0, 0, 100, 100);
        inner.GameObject.SetActive(true);
        stage.Frame(2);
        // (80, 20) lies only in the new window of 90 x 30 and (20, 60) only in the old one of 70 x
        // 70, so a clip left from before fails at both.
        Assert.Equal("red none", $"{At(stage, 80, 20)} {At(stage, 20, 60)}");
    }

    /// <summary>An element of 200 x 100 units that shows half of its picture, and a second picture of 50 x 100 pixels.</summary>
    [Theory]
    [InlineData(true, "0.5 0 1 1")]
    [InlineData(false, "0.25 0 0.75 1")]
    public void AMaterialLearnsWhereItsPicturesLie(bool isImage, string uvRect)
    {
        using var stage = new UiStage();
        var texture = new Texture2D(100, 100);
        // Both kinds are described by lower left and upper right corners. The sprite takes the
        // right half of its texture, 50 / 100 to 100 / 100. The raw image starts at 0.25 and is
        // 0.5 wide, so it ends at 0.75.
        Graphic graphic = isImage ? UiStage.Add<Image>(stage.Canvas, "picture", 0, 0, 200, 100) : UiStage.Add<RawImage>(stage.Canvas, "picture", 0, 0, 200, 100);
        (graphic as Image)?.Sprite = Sprite.Create(texture, new Rect(50, 0, 50, 100), default);
        (graphic as RawImage)?.UvRect = new Rect(0.25f, 0, 0.5f, 1);
        var refresh = graphic.GameObject.AddComponent<RefreshUVRect>();
        refresh.mask = Sprite.Create(new Texture2D(50, 200), new Rect(0, 0, 50, 100), default);
        (refresh.ImageOffsetX, refresh.ImageOffsetY) = (20, -50);
        stage.Frame(2);
        var material = graphic.Material;
        Assert.NotSame(Canvas.DefaultMaterial, material);
        static string Show(Vector4 v) => FormattableString.Invariant($"{v.x} {v.y} {v.z} {v.w}");
        // The mask's sprite takes the lower 100 of 200 rows, hence 0.5 as its upper end.
        Assert.Equal((uvRect, "0 0 1 0.5"), (Show(material.GetVector("_UvRect")), Show(material.GetVector("_MaskUV"))));
        // The offset is divided by the element's size and its sign is turned: -20 / 200 = -0.1 and
        // 50 / 100 = 0.5. The mask's scale is its size over the element's, 50 / 200 and 100 / 100.
        Assert.Equal((new Vector2(-0.1f, 0.5f), new Vector2(0.25f, 1), new Vector2(0.5f, 0.5f)),
            (material.GetTextureOffset("_MainTex"), material.GetTextureScale("_MaskTex"), material.GetTextureOffset("_MaskTex")));
    }

    /// <summary>The sides of a screen of that shape that the bars cover.</summary>
    [Theory]
    [InlineData(384, 512, 0.125f)]
    [InlineData(270, 600, 0)]
    public void BarsCoverTheSidesOfAWideScreen(int width, int height, float margin)
    {
        // At 384 x 512 each bar takes 0.125 of the width, 48 pixels, which leaves 288 x 512, a
        // shape of 9 to 16. A screen of 270 x 600 is narrower than that already and needs no bars.
        using var stage = new RootStage(width, height);
        var bars = RootStage.Add("Bars", stage.Root.Transform);
        var (left, right) = (RootStage.Add("Left", bars), RootStage.Add("Right", bars));
        var holder = RootStage.Add("Holder", stage.Root.Transform).GameObject;
        // The holder stays inactive until the mask has its camera and bars, so that it doesn't
        // wake without them.
        holder.SetActive(false);
        var mask = holder.AddComponent<CameraSafeAreaMask>();
        (mask.camera, mask.SafeAreaLeftTf, mask.SafeAreaRightTf) = (holder.AddComponent<Camera>(), left, right);
        holder.SetActive(true);
        stage.Stage.Frame(2);
        Assert.Equal(margin > 0, bars.GameObject.ActiveSelf);
        // Without a margin the bars' parent is switched off, so their anchors don't matter.
        if (margin > 0)
            Assert.Equal((0, margin, 1 - margin, 1), (left.AnchorMin.x, left.AnchorMax.x, right.AnchorMin.x, right.AnchorMax.x));
    }
}
