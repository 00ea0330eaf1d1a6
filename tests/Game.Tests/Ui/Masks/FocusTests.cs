/*
 * Checks a cover image that is dark except for holes closing in on buttons, by reading pixels of
 * the drawn picture. MakeGuide loads the shader, builds button and cover and sets the keywords
 * that fit the focus class under test. The focus object is then set up in a fixed order: Init,
 * ResetMaterial, corners, distance, centre and slider. After that each DriveMaterialSlider call
 * closes the hole a little, and Seen samples four points.
 */
using System.IO;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class FocusTests
{
    /// <summary>A button of 40 x 20 pixels at (100, 60) on a canvas of 200 x 100.</summary>
    [Theory]
    [InlineData(true, "open open dark dark")]
    [InlineData(false, "open dark dark dark")]
    public void AHoleClosesOnAButton(bool round, string expected)
    {
        using var stage = new UiStage(200, 100);
        var (cover, button) = MakeGuide(stage, round, false);
        IUIFocusMaterial focus = round ? new UIFocusMaterialCircular() : new UIFocusMaterialRect();
        var ends = 0;
        focus.SetDriveFinishCallback(() => ends++);
        focus.Init(stage.Canvas, cover);
        focus.ResetMaterial();
        focus.InitCorners(CornersOf(button));
        focus.CalculateDistance();
        focus.InitMaterialCenter();
        focus.InitMaterialSlider();
        stage.Frame(2);
        // Before the first drive the hole is so wide that none of the four points is covered.
        Assert.Equal("open open open open", Seen(stage));
        // Stops at the first finish callback; the limit of 300 keeps a hole that never closes from
        // hanging the test.
        for (var i = 0; i < 300 && ends == 0; i++)
        {
            focus.DriveMaterialSlider();
            stage.Frame();
        }
        // The button is 40 x 20, so a circle through its corners has a radius of about 22.4. It
        // leaves the point 18 above the centre open, while the rectangle ends 10 above it.
        Assert.Equal(expected, Seen(stage));
        focus.DriveMaterialSlider();
        // The callback comes again for a drive after the end, not just once.
        Assert.Equal(2, ends);
    }

    [Theory]
    [InlineData(true, "open open dark open")]
    [InlineData(false, "open dark dark open")]
    public void SeveralButtonsHaveHolesOfTheirOwn(bool round, string expected)
    {
        using var stage = new UiStage(200, 100);
        var (cover, button) = MakeGuide(stage, round, true);
        var second = UiStage.Add<Image>(stage.Canvas, "Second", 0, 0, 20, 20);
        IMultiUIFocusMaterial focus = round ? new MultiUIFocusMaterialCircular() : new MultiUIFocusMaterialRect();
        focus.Init(stage.Canvas, cover);
        focus.ResetMaterial();
        focus.SetOffetset(null);
        focus.InitCorners([CornersOf(button), CornersOf(second)]);
        focus.CalculateDistance();
        focus.InitMaterialMultiCenter();
        focus.InitMaterialSlider();
        for (var i = 0; i < 200; i++)
        {
            focus.DriveMaterialSlider();
            stage.Frame();
        }
        Assert.Equal(expected, Seen(stage));
    }

    private static (Material Cover, Image Button) MakeGuide(UiStage stage, bool round, bool many)
    {
        // The shader is made from its text first, because the material below asks for it by name.
        Shader.FromText(File.ReadAllText(ShaderFile()));
        var button = UiStage.Add<Image>(stage.Canvas, "Button", 100, 60, 40, 20);
        // Added after the button, so that it is drawn over it and only a hole lets the button
        // show.
        var cover = UiStage.Add<Image>(stage.Canvas, "Cover", 0, 0, 200, 100);
        cover.Color = Color.Red;
        cover.Material = new Material("UI/Focus Hole");
        if (round)
            cover.Material.EnableKeyword("_ROUND");
        if (many)
            cover.Material.EnableKeyword("_MANY");
        stage.Frame();
        return (cover.Material, button);
    }

    private static Vector3[] CornersOf(Image image)
    {
        var corners = new Vector3[4];
        image.RectTransform.GetWorldCorners(corners);
        return corners;
    }

    /// <summary>In the button, above its middle, far from it, and in the lower left corner.</summary>
    private static string Seen(UiStage stage)
    {
        var picture = stage.Stage.Picture();
        // The button reaches from (100, 60) to (140, 80), so the first point is its centre and the
        // second lies 8 pixels above its upper edge.
        return $"{At(120, 70)} {At(120, 88)} {At(180, 20)} {At(8, 8)}";

        // Rows of the picture are counted from the top and y from the bottom, so y = 70 is row 29.
        // Pure red is the cover; anything else counts as open.
        string At(int x, int y) => picture[x, 99 - y] is { r: 255, g: 0 } ? "dark" : "open";
    }

    /// <summary>
    /// The compiler fills in the path of this source file when the argument is left out. The first
    /// step up drops the file name and the other four lead to the folder that holds tests and
    /// content, so the sources must be present when the tests run.
    /// </summary>
    private static string ShaderFile([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../../../content/ui/FocusHole.glsl"));
}
