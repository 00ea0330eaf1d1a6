/*
 * Checks the shapes that interface elements draw or react to: radar charts, meshes, polygons as
 * hit areas, and images stretched into lines. The drawing classes build their meshes in a
 * protected method, so small subclasses call it with a fresh builder and return the result.
 * Vertices are then counted or compared as rounded text, without rendering a picture. The other
 * tests read the hit test or the rectangle of the element directly.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class DrawnShapeTests : IDisposable
{
    private sealed class Radar : UIRadarImage
    {
        public MeshBuilder Build()
        {
            var mesh = new MeshBuilder();
            BuildMesh(mesh);
            return mesh;
        }
    }

    private sealed class Drawn : MeshImage
    {
        public MeshBuilder Build()
        {
            var mesh = new MeshBuilder();
            BuildMesh(mesh);
            return mesh;
        }
    }

    private sealed class HudGraphic : UIMeshGraphic
    {
        public MeshBuilder Build()
        {
            var mesh = new MeshBuilder();
            BuildMesh(mesh);
            return mesh;
        }
    }

    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Adding 0 turns a rounded -0 into 0, which would otherwise be written as "-0" and spoil the
    /// comparison.
    /// </summary>
    private static string Show(Vector3 v) => FormattableString.Invariant($"{MathF.Round(v.x) + 0f} {MathF.Round(v.y) + 0f} {MathF.Round(v.z) + 0f}");

    /// <summary>
    /// From three values on, each value brings 7 vertices and 3 triangles: 5 x 7 = 35 and 5 x 3 =
    /// 15. With two values there is no polygon, so the usual rectangle of 4 vertices and 2
    /// triangles is drawn.
    /// </summary>
    [Theory]
    [InlineData(new[] { 1f, 0.5f }, 4, 2)] // a plain rectangle
    [InlineData(new[] { 1f, 0.5f, 0.5f, 0.5f, 0.5f }, 35, 15)]
    [InlineData(new[] { 1f, 0f, 0f }, 21, 9)]
    public void ARadarChartHasAPartForEachValue(float[] values, int vertices, int triangles)
    {
        var radar = UiStage.Add<Radar>(stage.Canvas, "radar", 100, 100, 50, 50);
        radar.RefeshRadarGraph([.. values]);
        // New values start the chart at scale zero, and it grows to its full size during the
        // frames that follow.
        Assert.Equal(Vector3.Zero, radar.Transform.LocalScale);
        stage.Frame(40);
        Assert.Equal(Vector3.One, radar.Transform.LocalScale);
        var mesh = radar.Build();
        Assert.Equal((vertices, triangles * 3), (mesh.VertexCount, mesh.IndexCount));
        // Neighbouring values of 0 fall on the same point, where an edge has no direction to work
        // with. The sum is NaN as soon as either part is.
        Assert.DoesNotContain(mesh.Vertices.ToArray(), v => float.IsNaN(v.Position.x + v.Position.y));
        // The first value is 1 in both longer rows, so its vertex stands straight up at the same
        // height whatever the number of parts.
        if (values.Length > 2)
            Assert.Equal("0 110 0", Show(mesh.Vertices[1].Position));
    }

    [Fact]
    public void AMeshIsTurnedMovedAndScaled()
    {
        var mesh = new Mesh();
        mesh.SetPositions([new Vector3(0, 0, 1), new Vector3(0, 1, 0), new Vector3(0, 0, 0)]);
        mesh.SetTriangles([0, 1, 2]);
        var holder = UiStage.Add<RectTransform>(stage.Canvas, "mesh", 0, 0, 10, 10).GameObject;
        // The component is added to an inactive holder, so that its mesh and its overrides are set
        // before it wakes.
        holder.SetActive(false);
        var image = holder.AddComponent<Drawn>();
        (image.mesh, image.overrideRotation, image.overridePostion, image.overrideScale) = (mesh, new Vector3(0, 90, 0), new Vector3(1, 0, 0), new Vector3(10, 20, 30));
        holder.SetActive(true);
        // The order is turn, move, scale. (0, 0, 1) turns to (1, 0, 0), moves to (2, 0, 0) and is
        // scaled by 10 to (20, 0, 0). Scaling before the move would give another result.
        Assert.Equal("20 0 0, 10 20 0, 10 0 0", string.Join(", ", image.Build().Vertices.ToArray().Select(v => Show(v.Position))));
    }

    [Fact]
    public void AHudMeshIsDrawnAsFarAsItIsComplete()
    {
        var graphic = UiStage.Add<HudGraphic>(stage.Canvas, "hud", 0, 0, 10, 10);
        // Without a mesh to draw, the graphic falls back to the plain rectangle.
        Assert.Equal(4, graphic.Build().VertexCount);
        var mesh = graphic.m_DrawMesh = new HUDMesh();
        for (var i = 0; i < 3; i++)
        {
            mesh.mVerts.Add(new Vector3(i, 0, 0));
            mesh.mOffset.Add(new Vector2(0, i));
            mesh.mCols.Add(Color.Red);
            mesh.mUvs.Add(default);
        }
        // The second triangle names vertex 3, but only 0 to 2 exist. It must be left out as a
        // whole, so that 3 of the 6 indices remain.
        foreach (var index in new[] { 0, 1, 2, 2, 3, 0 })
            mesh.mIndices.Add(index);
        var built = graphic.Build();
        // A vertex is drawn at its position plus its offset, here (2, 0) + (0, 2).
        Assert.Equal((3, 3, "2 2 0"), (built.VertexCount, built.IndexCount, Show(built.Vertices[2].Position)));
    }

    /// <summary>The hit area is a triangle in the lower left of an element of 100 x 100.</summary>
    [Theory]
    [InlineData(120, 120, true)]
    [InlineData(180, 180, false)]
    public void APointerMeetsOnlyThePolygon(float x, float y, bool meets)
    {
        // The polygon's points count from the element's corner at (100, 100). The pointer at (120,
        // 120) is at (20, 20), below the slanted side where x + y = 100, and the one at (180, 180)
        // is at (80, 80), beyond it.
        var image = UiStage.Add<UIPolygonCollider2DImage>(stage.Canvas, "image", 100, 100, 100, 100);
        var plain = UiStage.Add<Image>(stage.Canvas, "plain", 100, 100, 100, 100);
        // The same polygon is tested in two ways, by an image that has the check built in and by a
        // filter beside a plain image.
        plain.GameObject.AddComponent<UIPolygonCollider2DRaycastFilter>();
        foreach (var target in new[] { image.GameObject, plain.GameObject })
            target.AddComponent<PolygonCollider2D>().Points = [default, new Vector2(0, 100), new Vector2(100, 0)];
        stage.Frame();
        Assert.Equal((meets, meets), (image.HitTest(new Vector2(x, y), null), plain.HitTest(new Vector2(x, y), null)));
    }

    /// <summary>A line drawn between two elements, 3 and 4 steps of 10 apart: its size, its angle and where its middle lies.</summary>
    [Theory]
    [InlineData("lengthwise", "10 50", 323.13f)]
    [InlineData("crosswise", "50 10", 53.13f)]
    [InlineData("by place", "10 50", 323.13f)]
    public void AnImageBecomesALine(string form, string size, float angle)
    {
        // The ends are 30 and 40 apart, so the length is 50, the middle is (115, 220) and the
        // direction is 53.13 degrees.
        var (from, to) = (UiStage.Add<RectTransform>(stage.Canvas, "from", 100, 200, 0, 0), UiStage.Add<RectTransform>(stage.Canvas, "to", 130, 240, 0, 0));
        var line = UiStage.Add<Image>(stage.Canvas, "line", 0, 0, 5, 5).GameObject.AddComponent<ImageLineDraw>();
        void Draw(RectTransform a, RectTransform b)
        {
            if (form == "lengthwise")
                line.DrawLine(a, b, 10, 1);
            else if (form == "crosswise")
                line.DrawLineCross(a, b, 10, 1);
            else
                line.DrawLineByPos(a.Position.x, a.Position.y, b.Position.x, b.Position.y, 10, 1);
        }
        Draw(from, to);
        var rect = (RectTransform)line.Transform;
        // A line lengthwise points down when it isn't turned.
        var turned = form == "crosswise" ? angle : (angle + 180) % 360;
        Assert.Equal(turned, rect.EulerAngles.z, 0.01f);
        Assert.Equal((size, "115 220 0"), ($"{rect.Rect.width} {rect.Rect.height}", Show(rect.Position)));
        // Both ends are the same here, so there is no direction. The angle must be 0 and the
        // smaller side 1, not 0.
        Draw(from, from);
        Assert.Equal((0, 1), (rect.EulerAngles.z, Math.Min(rect.Rect.width, rect.Rect.height)));
    }
}
