using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>The shapes are 60 x 60 about the origin of the screen's overlay at (100, 100).</summary>
public sealed class ShapeTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    private T Make<T>() where T : Graphic
    {
        var made = UiStage.Add<T>(stage.Canvas, "Shape", 70, 70, 60, 60);
        made.RectTransform.Pivot = new Vector2(0.5f, 0.5f);
        made.RectTransform.AnchoredPosition = new Vector2(100, 100);
        return made;
    }

    [Theory]
    [InlineData(true, 20, 0.5f, 11, 9)] // nine segments from the centre
    [InlineData(true, 20, 1, 21, 20)]
    [InlineData(false, 4, 1, 8, 8)]
    [InlineData(false, 20, 0.5f, 20, 18)]
    [InlineData(true, 0, 1, 0, 0)]
    [InlineData(true, 20, -1, 0, 0)]
    public void ACircleHasWholeSegments(bool fill, int segments, float share, int vertices, int triangles)
    {
        var circle = Make<Circle>();
        (circle.fill, circle.segements, circle.fillPercent) = (fill, segments, share);
        var mesh = circle.Build();
        Assert.Equal((vertices, triangles * 3), (mesh.VertexCount, mesh.IndexCount));
        Assert.DoesNotContain(mesh.Indices.ToArray(), i => i >= vertices);
    }

    [Fact]
    public void ARingIsHitWhereItIsDrawnHoweverOften()
    {
        var ring = Make<Circle>();
        var texture = new Texture2D(40, 10);
        ring.sprite = Sprite.Create(texture, new Rect(20, 0, 20, 10), new Vector2(0.5f, 0.5f));
        (ring.fill, ring.thickness, ring.segements) = (false, 10, 40);
        stage.Frame();
        ring.MarkVerticesDirty();
        stage.Frame();
        bool[] hits = [.. new[] { 0f, 15, 25, 28, 31 }.Select(x => ring.HitTest(new Vector2(100 + x, 100.5f), null))];
        Assert.Equal([false, false, true, true, false], hits);
        Assert.Equal(1, ring.Build().Vertices[1].Uv0.x, 0.001f); // the sprite's right edge, not the texture's middle

        ring.thickness = 100;
        stage.Frame();
        Assert.Equal(30, ring.thickness);
        Assert.True(ring.HitTest(new Vector2(105, 100.5f), null));
    }

    [Fact]
    public void ALineHasRoundEnds()
    {
        var line = Make<Line>();
        line.AddPointer(Vector2.Zero);
        Assert.Equal(0, line.Build().VertexCount);
        line.AddPointer(new Vector2(100, 0));
        var mesh = line.Build();
        var points = mesh.Vertices.ToArray().Select(v => v.Position).ToArray();
        Assert.Equal(2 + 9 + 9, mesh.IndexCount / 3);
        Assert.Equal((-30f, 30f), (points.Min(p => p.y), points.Max(p => p.y)), (a, b) => Math.Abs(a.Item1 - b.Item1) + Math.Abs(a.Item2 - b.Item2) < 0.01f);
        Assert.InRange(points.Min(p => p.x), -30, -29.5f);
        Assert.InRange(points.Max(p => p.x), 129.5f, 130);

        line.headPointCount = 1000;
        line.pointer[1] = Vector2.Zero;
        Assert.All(line.Build().Vertices.ToArray(), v => Assert.Equal(Vector3.Zero, v.Position));
        Assert.True((ImageQuadLineDraw.RotateVector2(90, new Vector2(2, 1), new Vector2(1, 1)) - new Vector2(1, 2)).Length < 0.001f);
    }

    [Fact]
    public void ACurveFollowsItsPoints()
    {
        var curve = new GameObject("Curve", typeof(LineRenderer)).AddComponent<BezierCurve>();
        Transform[] points = [.. Enumerable.Range(0, 8).Select(i => new GameObject("Point") { Transform = { Position = new Vector3(i, 0, 0) } }.Transform)];
        curve.Init(points); // in the frame in which it was made; the eighth point completes no curve
        stage.Frame();
        var drawn = curve.lineRenderer!;
        Assert.Equal(100, drawn.PointCount);
        Assert.Equal(3, drawn.GetPoint(49).x, 0.001f);
        Assert.Equal(6, drawn.GetPoint(99).x, 0.001f);
        points[6].Position = new Vector3(9, 0, 0);
        stage.Frame();
        Assert.Equal(9, drawn.GetPoint(99).x, 0.001f);
    }

    private sealed class Circle : CircleImage
    {
        public MeshBuilder Build()
        {
            var builder = new MeshBuilder();
            BuildMesh(builder);
            return builder;
        }
    }

    private sealed class Line : ImageQuadLineDraw
    {
        public MeshBuilder Build()
        {
            var builder = new MeshBuilder();
            BuildMesh(builder);
            return builder;
        }
    }
}
