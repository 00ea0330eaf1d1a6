using Brimhold.Engine;
using Xunit;

namespace Brimhold.Engine.Tests.Ui;

public class DrawingTests
{
    [Fact]
    public void ImagesLieOnWholePixels()
    {
        using var stage = new Stage(101, 60);
        var canvas = UiBuilder.Canvas();
        var image = UiBuilder.Add<Image>(canvas, new Vector2(10, 5), new Vector2(20, 10));
        image.Color = Color.Red;
        stage.Frame();
        var picture = stage.Picture();
        // x from 50 to 70 of 101, y from 30 to 40 from below.
        Assert.Equal(new Color32(255, 0, 0), picture[55, 25]);
    }
}
