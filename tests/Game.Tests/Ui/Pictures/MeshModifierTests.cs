using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class MeshModifierTests
{
    private static List<UiVertex> Quad(Rect rect)
    {
        UiVertex Corner(float x, float y, float u, float v) => new(new Vector3(x, y, 0), Color.White, new Vector2(u, v));
        var (a, b) = (Corner(rect.XMin, rect.YMin, 0, 0), Corner(rect.XMin, rect.YMax, 0, 1));
        var (c, d) = (Corner(rect.XMax, rect.YMax, 1, 1), Corner(rect.XMax, rect.YMin, 1, 0));
        return [a, b, c, c, d, a];
    }

    /// <summary>Each different corner as place, texture coordinates and red, in order of places.</summary>
    private static string Show(IEnumerable<UiVertex> list) => string.Join(" | ", list
        .OrderBy(v => v.Position.x).ThenBy(v => v.Position.y)
        .Select(v => FormattableString.Invariant($"{v.Position.x:0.#},{v.Position.y:0.#} {v.Uv0.x:0.##},{v.Uv0.y:0.##} {v.Color.r}")).Distinct());

    /// <summary>From black to full red over a picture of 10 x 20, with a key in its middle.</summary>
    [Theory]
    [InlineData(UIGradientEx.Type.Vertical, 0, 12, "0,0 0,0 0 | 0,10 0,0.5 51 | 0,20 0,1 255 | 10,0 1,0 0 | 10,10 1,0.5 51 | 10,20 1,1 255")]
    [InlineData(UIGradientEx.Type.Horizontal, 0, 12, "0,0 0,0 0 | 0,20 0,1 0 | 5,0 0.5,0 51 | 5,20 0.5,1 51 | 10,0 1,0 255 | 10,20 1,1 255")]
    [InlineData(UIGradientEx.Type.Horizontal, 0.25f, 12, "0,0 0,0 0 | 0,20 0,1 0 | 5,0 0.5,0 26 | 5,20 0.5,1 26 | 10,0 1,0 153 | 10,20 1,1 153")]
    public void AGradientHasVerticesAtItsKeys(UIGradientEx.Type type, float offset, int entries, string expected)
    {
        using var stage = new UiStage();
        var gradient = UiStage.Add<Image>(stage.Canvas, "image", 0, 0, 10, 20).GameObject.AddComponent<UIGradientEx>();
        (gradient.GradientType, gradient.Offset) = (type, offset);
        gradient.gradient = new Gradient([new(Color.Black, 0), new(new Color(0.2f, 0, 0), 0.5f), new(Color.Red, 1)], []);
        var quad = Quad(new Rect(0, 0, 10, 20));
        gradient.ModifyMesh(quad);
        Assert.Equal((entries, expected), (quad.Count, Show(quad)));

        var two = Quad(new Rect(0, 0, 10, 20)).Concat(Quad(new Rect(20, 0, 10, 20))).ToList();
        var before = Show(two);
        gradient.ModifyMesh(two);
        Assert.Equal(before, Show(two));
    }

    [Theory]
    [InlineData(UIGraphicMirror.MirrorType.Horizontal, "0,0 0,0 255 | 0,20 0,1 255 | 50,0 1,0 255 | 50,20 1,1 255 | 100,0 0,0 255 | 100,20 0,1 255")]
    [InlineData(UIGraphicMirror.MirrorType.Vertical, "0,0 0,0 255 | 0,10 0,1 255 | 0,20 0,0 255 | 100,0 1,0 255 | 100,10 1,1 255 | 100,20 1,0 255")]
    [InlineData(UIGraphicMirror.MirrorType.Quarter, "0,0 0,0 255 | 0,10 0,1 255 | 0,20 0,0 255 | 50,0 1,0 255 | 50,10 1,1 255 | 50,20 1,0 255 | 100,0 0,0 255 | 100,10 0,1 255 | 100,20 0,0 255")]
    public void APictureIsMirrored(UIGraphicMirror.MirrorType type, string expected)
    {
        using var stage = new UiStage();
        var mirror = UiStage.Add<Image>(stage.Canvas, "image", 0, 0, 100, 20).GameObject.AddComponent<UIGraphicMirror>();
        mirror.mirrorType = type;
        var quad = Quad(new Rect(0, 0, 100, 20));
        mirror.ModifyMesh(quad);
        Assert.Equal((type == UIGraphicMirror.MirrorType.Quarter ? 24 : 12, expected), (quad.Count, Show(quad)));

        var image = mirror.GetComponent<Image>()!;
        image.Sprite = Sprite.Create(new Texture2D(64, 32), new Rect(0, 0, 64, 32), default);
        mirror.SetNativeSize();
        var twice = type == UIGraphicMirror.MirrorType.Horizontal ? new Vector2(128, 32) : type == UIGraphicMirror.MirrorType.Vertical ? new Vector2(64, 64) : new Vector2(128, 64);
        Assert.Equal(twice, image.RectTransform.SizeDelta);

        image.Type = ImageType.Filled;
        quad = Quad(new Rect(0, 0, 100, 20));
        mirror.ModifyMesh(quad);
        Assert.Equal(6, quad.Count);
    }

    /// <summary>A frame with borders of 10 that is cut into columns. The left one keeps its width, wherever the pivot is.</summary>
    [Theory]
    [InlineData(100, 0, "0 10 45 50 55 90 100")]
    [InlineData(100, 0.5f, "-50 -40 -5 0 5 40 50")]
    [InlineData(30, 0.5f, "-15 -5 0 5 15")]
    public void AFrameKeepsItsBordersWhenItIsMirrored(float width, float pivot, string columns)
    {
        using var stage = new UiStage();
        var image = UiStage.Add<Image>(stage.Canvas, "frame", 0, 0, width, 20);
        image.RectTransform.Pivot = new Vector2(pivot, 0);
        (image.Type, image.Sprite) = (ImageType.Sliced, Sprite.Create(new Texture2D(30, 30), new Rect(0, 0, 30, 30), default, 100, new Vector4(10, 0, 10, 0)));
        var mirror = image.GameObject.AddComponent<UIGraphicMirror>();
        var left = -width * pivot;
        var list = Quad(new Rect(left, 0, 10, 20)).Concat(Quad(new Rect(left + 10, 0, width - 20, 20))).Concat(Quad(new Rect(left + width - 10, 0, 10, 20))).ToList();
        mirror.ModifyMesh(list);
        Assert.Equal(columns, string.Join(" ", list.Select(v => MathF.Round(v.Position.x)).Distinct().Order()));
    }

    [Fact]
    public void EverySecondTileIsMirrored()
    {
        using var stage = new UiStage();
        var image = UiStage.Add<Image>(stage.Canvas, "tiles", 0, 0, 30, 10);
        (image.Type, image.Sprite) = (ImageType.Tiled, Sprite.Create(new Texture2D(10, 10), new Rect(0, 0, 10, 10), default));
        var mirror = image.GameObject.AddComponent<UIGraphicMirror>();
        var list = Quad(new Rect(0, 0, 10, 10)).Concat(Quad(new Rect(10, 0, 10, 10))).Concat(Quad(new Rect(20, 0, 10, 10))).ToList();
        mirror.ModifyMesh(list);
        Assert.Equal("0 1 0", string.Join(" ", new[] { 0, 6, 12 }.Select(i => list[i].Uv0.x)));
    }
}
