using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Particles;

public class TrailTests
{
    private static Texture2D Stripes()
    {
        // Red, green, blue from the object on.
        var texture = new Texture2D(3, 1) { Filter = TextureFilter.Point };
        texture.SetPixels32([Red, Green, Blue]);
        texture.Apply();
        return texture;
    }

    [Fact]
    public void ATrailShowsTheLastWayAndForgetsIt()
    {
        using var stage = new Stage(100, 20);
        FlatCamera(20);
        var trail = new GameObject("Comet").AddComponent<TrailRenderer>();
        (trail.Seconds, trail.StartWidth, trail.EndWidth, trail.Color) = (0.5f, 10, 10, new Gradient());
        trail.SharedMaterial = new Material("Effects/Particle");
        trail.SharedMaterial.SetTexture("_MainTex", Stripes());
        trail.SharedMaterial.SetTextureScale("_MainTex", new Vector2(1, 1));
        void Fly(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                trail.Transform.Position += new Vector3(2, 0, 0);
                stage.Frame(1, 1 / 30f);
            }
        }
        trail.Transform.Position = new Vector3(-40, 0, 0);
        Fly(30);
        // It is at 20 and was at -10 half a second ago: a third of the texture for each ten units.
        var picture = stage.Picture();
        Assert.Equal((Red, Green, Blue), (picture[65, 10], picture[55, 10], picture[45, 10]));
        Assert.Equal((Black, Black, Black), (picture[72, 10], picture[38, 10], picture[55, 3]));

        // Fixed to the way, a texture doesn't move with the object.
        (trail.Texture, trail.TileLength) = (TrailTexture.Tiled, 30);
        trail.SharedMaterial.GetTexture("_MainTex")!.Wrap = TextureWrap.Repeat;
        stage.Frame(1, 0);
        var before = stage.Picture()[60, 10];
        Fly(3);
        Assert.Equal(before, stage.Picture()[60, 10]);

        trail.Clear();
        stage.Frame(1, 0);
        Assert.Equal(Black, stage.Picture()[60, 10]);
        Fly(2);
        trail.Emitting = false;
        Fly(20);
        Assert.Equal(Black, stage.Picture()[75, 10]);
    }

    [Fact]
    public void ALineRunsThroughItsPointsAndShowsItsColours()
    {
        using var stage = new Stage(100, 20);
        FlatCamera(20);
        var line = new GameObject("Line").AddComponent<LineRenderer>();
        (line.StartWidth, line.EndWidth, line.StartColor, line.EndColor) = (10, 2, Color.Red, Color.Red);
        line.SetPoints([new(-40, 0, 0), new(0, 0, 0), new(40, 0, 0)]);
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((Red, Red, Black, Red), (picture[12, 10], picture[12, 6], picture[85, 6], picture[85, 10]));
        line.InWorld = false;
        line.Transform.Position = new Vector3(0, 6, 0);
        stage.Frame();
        Assert.Equal((Black, Red), (stage.Picture()[50, 10], stage.Picture()[50, 4]));
    }
}
