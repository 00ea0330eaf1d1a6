using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Driving.Motion;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class MotionTests
{
    private static Sprite Picture(int number) => Sprite.Create(Texture2D.White, new Rect(0, 0, 1, 1), default, 1 + number);

    /// <summary>Each direction has pictures of its own: direction d, picture p is number 10 d + p.</summary>
    private static SpriteAnimData.SpriteAnimClipInfo Clip(string name, int pictures, bool loop) => new()
    {
        name = name,
        loop = loop,
        fps = 12,
        soldierDirection = Enumerable.Range(0, 5).Select(d => new SpriteAnimData.SoldierDirection
        {
            spriteList = Enumerable.Range(0, pictures).Select(p => Picture(10 * d + p)).ToArray(),
        }).ToArray(),
    };

    private static (SpriteRenderFrame, Func<int>) Figure(params SpriteAnimData.SpriteAnimClipInfo[] clips)
    {
        var figure = new GameObject("Soldier");
        figure.SetActive(false);
        var renderer = figure.AddComponent<SpriteRenderer>();
        var frames = figure.AddComponent<SpriteRenderFrame>();
        frames.config = new SpriteAnimData { spriteAnimInfo = { spriteAnimClips = clips } };
        figure.SetActive(true);
        return (frames, () => renderer.Sprite ? (int)renderer.Sprite.PixelsPerUnit - 1 : -1);
    }

    [Theory]
    [InlineData(true, 1, 0.125f, "1 2 0 1")]
    [InlineData(false, 1, 0.125f, "1 2 2 2")]
    [InlineData(true, 2, 0.0625f, "1 2 0 1")]
    [InlineData(true, 0.5f, 0.125f, "0 1 1 2")]
    [InlineData(true, 1, 0.3f, "1 2 0 1")] // never more than one picture per frame
    public void PicturesFollowOneAnother(bool loop, float speed, float delta, string expected)
    {
        using var stage = new Stage();
        var (frames, shown) = Figure(Clip("idle", 1, true), Clip("walk", 3, loop));
        Assert.Equal(0, shown());
        frames.Play("walk", speed);
        var seen = Enumerable.Range(0, 4).Select(_ =>
        {
            stage.Frame(1, delta);
            return shown();
        }).ToArray();
        Assert.Equal(expected, string.Join(' ', seen));
    }

    [Theory]
    [InlineData(0, 1, 0, 2, false)]
    [InlineData(0, 0, 1, 4, false)]
    [InlineData(0, -1, 0, 2, true)]
    [InlineData(0, 0, -1, 0, false)]
    [InlineData(0, 0.93f, 0.37f, 2, false)] // 21.7 degrees
    [InlineData(0, 0.92f, 0.40f, 3, false)] // 23.5 degrees
    [InlineData(90, 1, 0, 4, false)]
    public void FiveDrawnDirectionsServeEight(float yaw, float x, float z, int group, bool mirrored)
    {
        using var stage = new Stage();
        var camera = new GameObject("Camera") { Tag = "MainCamera" };
        camera.AddComponent<Camera>();
        camera.Transform.EulerAngles = new Vector3(30, yaw, 0);
        var (frames, shown) = Figure(Clip("idle", 1, true));
        frames.Transform.Position = new Vector3(5, 7, 9);
        frames.LookAt(5 + x, 100, 9 + z);
        frames.Play("idle", 1);
        Assert.Equal((group * 10, mirrored), (shown(), frames.sp!.FlipX));
    }

    [Fact]
    public void AMotionPlaysOnlyTheClipsItKnows()
    {
        using var stage = new Stage();
        using var log = new FrameworkLog();
        var (frames, shown) = Figure(Clip("idle", 1, true), Clip("walk", 2, true), Clip("walk", 5, true));
        var motion = new MotionSpriteRender();
        motion.SetMotion(frames);
        motion.SetMotion(null);
        motion.Play("walk", 1);
        stage.Frame(1, 0.2f);
        Assert.Equal(0, shown());
        motion.Reset();
        motion.Play("walk", 1);
        stage.Frame(1, 0.2f);
        Assert.Equal((1, 12), (shown(), motion.GetClipInfo("walk")!.length));
        motion.Dispose();
        Assert.Null(motion.GetClipInfo("walk"));
        Assert.Equal(["ERROR go = Soldier stateName = walk", "ERROR clipName = walk is null"], log.All.Where(l => l.StartsWith("ERROR")));
    }

    [Fact]
    public void ASpriteStandsInTheWorldAndCanBeMirrored()
    {
        using var stage = new Stage(40, 40);
        var texture = new Texture2D(2, 1) { Filter = TextureFilter.Point };
        texture.SetPixels32([new Color32(255, 0, 0, 255), new Color32(0, 255, 0, 255)]);
        texture.Apply();
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Background) = (true, 1, Color.Black);
        camera.ClearMode = CameraClear.Color;
        camera.Transform.Position = new Vector3(0, 0, -5);
        var renderer = new GameObject("Sign").AddComponent<SpriteRenderer>();
        renderer.Sprite = Sprite.Create(texture, new Rect(0, 0, 2, 1), new Vector2(0.5f, 0), 2);

        string Row(int y)
        {
            stage.Frame();
            var picture = stage.Host.ReadFrame()!;
            return string.Join(' ', new[] { 5, 15, 25, 35 }.Select(x => picture[x, y]).Select(c => c.r > 200 ? "red" : c.g > 200 ? "green" : "-"));
        }
        Assert.Equal("- red green -", Row(15)); // one unit wide, half a unit above the middle
        Assert.Equal("- - - -", Row(25));
        renderer.FlipX = true;
        Assert.Equal("- green red -", Row(15));
        renderer.FlipY = true;
        Assert.Equal("- green red -", Row(25));
    }

    [Fact]
    public void ALineRunsThroughItsPoints()
    {
        using var stage = new Stage(40, 40);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Background, camera.ClearMode) = (true, 1, Color.Black, CameraClear.Color);
        camera.Transform.Position = new Vector3(0, 0, -5);
        var line = new GameObject("Line").AddComponent<LineRenderer>();
        (line.PointCount, line.StartWidth, line.EndWidth, line.StartColor) = (2, 0.2f, 0.2f, Color.Red);
        line.SetPoint(0, -0.9f, 0.5f, 3);
        line.SetPoint(1, 0.9f, 0.5f, 0);
        line.GetPoint(1, out var x, out _, out _);
        Assert.Equal(0.9f, x);

        string Row(int y)
        {
            stage.Frame();
            var picture = stage.Host.ReadFrame()!;
            return string.Concat(new[] { 0, 5, 20, 35 }.Select(x => picture[x, y].r > 200 ? '#' : '.'));
        }
        Assert.Equal((".###", "...."), (Row(10), Row(14)));
        line.SetPoint(1, -0.9f, -0.9f, 0); // downwards
        Assert.Equal(("#...", "#..."), (Row(12), Row(30)));
    }
}
