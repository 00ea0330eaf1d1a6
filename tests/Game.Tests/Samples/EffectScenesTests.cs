using System;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Game.Samples;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The sample's scenes of fire, sound and film, each started alone.</summary>
public class EffectScenesTests
{
    private static void Run(string scene, Action<Stage> look, [CallerFilePath] string here = "")
    {
        _ = typeof(BarrelOrgan).Assembly;
        using var stage = new Stage(270, 480);
        Assets.OpenLoose(Path.GetFullPath(Path.Combine(here, "../../../../content")));
        using var log = new LogLines();
        SceneManager.Load(scene);
        stage.Frame(40);
        look(stage);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void TheCampfireBurns() => Run("Camp", stage =>
    {
        // Wood that is thrown on lets it flare up.
        GameObject.Find("Fire/Blaze")!.GetComponent<ParticleSystem>()!.Play();
        stage.Frame(12);
        Assert.All(GameObject.FindAll<ParticleSystem>(), s => Assert.True(s.ParticleCount > 0, s.Name));
        var picture = stage.Picture();
        // Flames above the logs, night above the trees.
        Assert.Contains(Enumerable.Range(290, 70), y => picture[135, y] is { r: > 220, g: > 110, b: < 140 });
        Assert.True(picture[20, 20] is { r: < 60, b: > 40 });
    });

    [Fact]
    public void TheOrganIsAsFastAsItsTune() => Run("Organ", stage =>
    {
        var organ = GameObject.FindFirst<BarrelOrgan>()!;
        Assert.Equal(SoundResult.Done, SoundEngine.Act(NameHash.Of("Organ"), SoundAction.Resume, organ.GameObject));
        var before = organ.Transform.Position;
        organ.Pace = 90;
        Assert.Equal(90, SoundEngine.GetParameter("OrganPace"));
        stage.Frame(60);
        var way = Vector3.Distance(before, organ.Transform.Position);
        // A whole round takes 16 seconds at half pace.
        Assert.InRange(way, 1.1f, 2f);
    });

    [Fact]
    public void TheFilmShowsOnTheWall() => Run("Play", stage =>
    {
        var film = GameObject.FindFirst<VideoPlayer>()!;
        stage.Until(() => film.Frame >= 2);
        stage.Frame();
        var picture = stage.Picture();
        // However far the film has come: the castle's red flag against the sky, and a dark wood below.
        Assert.Contains(Enumerable.Range(0, 121), i => picture[154 + i % 11, 190 + i / 11] is var flag && flag.r > flag.g + 60 && flag.r > flag.b + 60);
        Assert.True(picture[135, 185].b > picture[135, 268].b + 15, $"{picture[135, 185]}, {picture[135, 268]}");
    });

    [Fact]
    public void TheValleyHasHoursAndLooks() => Run("Vista", stage =>
    {
        var day = Brightness(stage.Picture(), 0, 0, 270, 480);
        GameObject.FindFirst<DayTimes>()!.GoTo(2);
        stage.Frame(120);
        var night = stage.Picture();
        Assert.InRange(Brightness(night, 0, 0, 270, 480), day * 0.15f, day * 0.6f);
        Assert.True(Brightest(night) > 200, "No window is lit");

        float corner = Brightness(night, 0, 440, 30, 40), middle = Brightness(night, 120, 220, 30, 40);
        GameObject.Find("Looks/Edges")!.GetComponent<VolumeFade>()!.IsOn = true;
        stage.Frame(60);
        var darker = stage.Picture();
        Assert.True(Brightness(darker, 0, 440, 30, 40) < corner * 0.8f);
        Assert.InRange(Brightness(darker, 120, 220, 30, 40), middle * 0.9f, middle * 1.1f);
    });

    [Fact]
    public void FrostedGlassShowsWhatLiesBehindItWithoutItsEdges() => Run("Vista", stage =>
    {
        var clear = stage.Picture();
        var canvas = new GameObject("Screen", typeof(RectTransform), typeof(Canvas));
        var pane = new GameObject("Pane", typeof(RectTransform), typeof(RawImage), typeof(FrostedGlass));
        pane.Transform.SetParent(canvas.Transform, false);
        var rect = (RectTransform)pane.Transform;
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2(0, 0), new Vector2(1, 0.5f));
        rect.OffsetMin = rect.OffsetMax = default;
        stage.Frame(3);
        var frosted = stage.Picture();
        for (var y = 250; y < 470; y += 55)
        {
            for (var x = 10; x < 250; x += 60)
                Assert.InRange(Brightness(frosted, x, y, 50, 50), Brightness(clear, x, y, 50, 50) - 18, Brightness(clear, x, y, 50, 50) + 18);
        }
        Assert.True(Edges(frosted, 250) < Edges(clear, 250) * 0.35f, $"{Edges(frosted, 250)} of {Edges(clear, 250)}");
        Assert.True(Edges(frosted, 20) > Edges(clear, 20) * 0.8f);
    });

    private static float Brightness(Picture picture, int left, int top, int width, int height)
    {
        float sum = 0;
        for (var y = top; y < top + height; y++)
        {
            for (var x = left; x < left + width; x++)
                sum += Light(picture[x, y]);
        }
        return sum / (width * height);
    }

    private static float Brightest(Picture picture) =>
        Enumerable.Range(0, picture.Width * picture.Height).Max(i => Light(picture[i % picture.Width, i / picture.Width]));

    /// <summary>How much neighbours differ in 200 rows from here on.</summary>
    private static float Edges(Picture picture, int top)
    {
        float sum = 0;
        for (var y = top; y < top + 200; y++)
        {
            for (var x = 1; x < picture.Width; x++)
                sum += MathF.Abs(Light(picture[x, y]) - Light(picture[x - 1, y]));
        }
        return sum;
    }

    private static float Light(Color32 color) => (color.r + color.g + color.b) / 3f;
}
