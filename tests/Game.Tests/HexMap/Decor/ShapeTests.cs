/*
 * Builds rivers, banks, roads, holes and lakes through SplineManager and checks the meshes by
 * vertex, by area and by what is left after use. SplineManager is static and keeps recycled
 * objects for the next creation, so several tests recycle a shape, create another and expect the
 * same object without traces of the first. AreaFromAbove is the common measure: it shows in one
 * number whether a mesh has the right size and lies face up.
 */
using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Decor;

/// <summary>Ribbons and polygons from their control points, fresh and used again.</summary>
public sealed class ShapeTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        // The recycled objects belong to this stage, so they must be dropped before it goes, or
        // the next test would be handed them.
        SplineManager.Clear();
        stage.Dispose();
    }

    private static NewWaterUnitProto River(params Vector4[] points) => new() { width = 8, controlPoints = [.. points] };

    /// <summary>
    /// Looks at inactive objects too, so the mesh of a recycled ribbon can still be read.
    /// </summary>
    private static Mesh MeshOf(GameObject top) => top.GetComponentInChildren<MeshFilter>(true)!.Mesh!;

    /// <summary>
    /// Points 9 apart in x that swing up to 12 to either side, with widths of 6, 7 and 8 in turn.
    /// </summary>
    private static Vector4[] Winding(int count) => [.. Enumerable.Range(0, count).Select(i => new Vector4(i * 9, 0, MathF.Sin(i) * 12, 6 + i % 3))];

    /// <summary>The area of all triangles that are seen from above, minus that of those seen from below.</summary>
    private static float AreaFromAbove(Mesh mesh)
    {
        // Half the y of the cross product is the triangle's area as projected on the ground, so
        // the slopes of a river bed add nothing extra.
        var points = mesh.Positions;
        var triangles = mesh.GetTriangles();
        var area = 0f;
        for (var i = 0; i < triangles.Length; i += 3)
            area += Vector3.Cross(points[triangles[i + 1]] - points[triangles[i]], points[triangles[i + 2]] - points[triangles[i]]).y / 2;
        return area;
    }

    [Fact]
    public void ARiverHasItsBedBetweenItsEdgesAndLiesFaceUp()
    {
        var mesh = MeshOf(SplineManager.CreateSplineFromProto(River(new(0, 0, 0, 10), new(0, 0, 20, 10), new(0, 0, 40, 10)), false, false));
        // 17 samples of 7 vertices. The ends are never pushed sideways: x runs from the left edge to the right one.
        Assert.Equal([-5, -3.866667f, -2.733333f, 1.8f, 2.866667f, 3.933333f, 5], mesh.Positions[..7].ToArray().Select(p => p.x), (a, b) => Math.Abs(a - b) < 1e-4f);
        Assert.Equal([0, 0, -2, -2, -2, -0.2f, 0], mesh.Positions[..7].ToArray().Select(p => MathF.Round(p.y, 1)));
        // 17 samples of 7 make 119 vertices, so 118 is the last one used: the right edge at the
        // far end.
        Assert.Equal(new Vector3(5, 0, 40), mesh.Positions[118]);
        // 10 wide and 40 long makes 400; the rest is room for edges that are pushed outwards.
        Assert.InRange(AreaFromAbove(mesh), 400, 440);
        // The picture repeats a whole number of times.
        Assert.Equal(1 - 4, mesh.GetUvs(0)[118].x, 1e-4f);
        // What isn't used shows nothing.
        Assert.Equal(3871, mesh.VertexCount);
        // The spare vertices all sit on the last used one.
        Assert.All(mesh.Positions[119..].ToArray(), p => Assert.Equal(mesh.Positions[118], p));
        // 16 strips of 6 quads with 6 indices each make 576. After that one index repeats, which
        // gives triangles without area.
        Assert.Single(mesh.GetTriangles()[576..].ToArray().Distinct());
    }

    [Fact]
    public void ARiverThatIsUsedAgainLooksLikeANewOneAndAllocatesNoBuffers()
    {
        // 70 points make 69 spans of 8 samples and one at the end: 553 samples of 7 vertices, or
        // 3871. That fills the whole mesh before the narrow river uses it again.
        var wide = River(Winding(70));
        var narrow = River(Winding(5));
        // This one is never recycled, so the wide river below gets an object of its own and this
        // mesh stays a fair model.
        var expected = MeshOf(SplineManager.CreateSplineFromProto(narrow, true, false)).Positions.ToArray();
        var used = SplineManager.CreateSplineFromProto(wide, true, false);
        Assert.Equal(3871, MeshOf(used).VertexCount);
        SplineManager.RecycleSplineGo(SceneUnit.SceneUnitType.River, used);
        Assert.Equal(0, MeshOf(used).VertexCount);

        var random = GameRandom.State;
        var bytes = Stage.Allocated(() =>
        {
            Assert.Same(used, SplineManager.CreateSplineFromProto(narrow, true, false));
            SplineManager.RecycleSplineGo(SceneUnit.SceneUnitType.River, used);
        });
        // The positions alone of 3871 vertices would take some 46,000 bytes, so 2000 leaves no
        // room for new mesh buffers.
        Assert.InRange(bytes, 0, 2000);
        // Making a river must leave the game's shared random state as it was.
        Assert.Equal(random, GameRandom.State);
        SplineManager.CreateSplineFromProto(narrow, true, false);
        Assert.Equal(expected, MeshOf(used).Positions);
        var stencil = used.Transform.Find("StencilSpline")!;
        // Using the river again must not add further children.
        Assert.Equal(2, used.Transform.ChildCount);
        Assert.All(stencil.GetComponent<MeshFilter>()!.Mesh!.Positions.ToArray(), p => Assert.Equal(0, p.y));
    }

    [Fact]
    public void HandSetOffsetsMoveABankAndOnlyThat()
    {
        // A bank has 5 vertices per sample, so At(5) reads vertex 25, the first of its sample.
        Vector3 At(int sample, params (short, Vector2)[] offsets)
        {
            var proto = new NewBankUnitProto { width = 12, controlPoints = Winding(4), pointOffset = offsets.ToDictionary(o => o.Item1, o => o.Item2) };
            return MeshOf(SplineManager.CreateSplineFromProto(proto, false, false)).Positions[sample * 5];
        }

        // The offset's x goes to x and its y to z. Sample 5 moves by all of it, sample 9 not at
        // all.
        Assert.Equal(new Vector3(3, 0, -2), At(5, (7, new Vector2(3, -2))) - At(5));
        Assert.Equal(At(9), At(9, (7, new Vector2(3, -2))));
    }

    [Theory]
    [InlineData(0)] // all in one place
    [InlineData(1)] // no widths and rotations
    public void RibbonsOfPoorDataAreEmptyOrFlatButNeverBroken(int kind)
    {
        Vector4[] points = kind == 0 ? [new(1, 0, 1, 5), new(1, 0, 1, 5)] : [new(0, 0, 0, 0), new(0, 0, 9, 0)];
        var mesh = MeshOf(SplineManager.CreateRoadSplineFromProto(new NewRoadUnitProto { controlPoints = points }, null, false));
        // Two points in one place give no mesh at all. Two points 9 apart with no width still give
        // vertices, and their texture coordinates must stay finite although there is no width to
        // divide by.
        Assert.Equal(kind == 0, mesh.VertexCount == 0);
        Assert.All(mesh.GetUvs(0), uv => Assert.True(float.IsFinite(uv.x) && float.IsFinite(uv.y)));
    }

    /// <summary>
    /// Outlines that run counter-clockwise in x and z are filled. The notched one has 10 * 10 - 5 *
    /// 5 = 75. Three points give nothing, even in the right direction.
    /// </summary>
    [Theory]
    [InlineData("0,0 10,0 10,10 0,10", 100)]
    [InlineData("0,0 10,0 10,10 5,10 5,5 0,5", 75)] // the notch stays open
    [InlineData("0,0 10,0 10,5 10,10 0,10", 100)] // a point on an edge
    [InlineData("0,0 0,10 10,10 10,0", 0)] // clockwise
    [InlineData("0,0 10,0 10,10", 0)]
    public void AnOutlineIsFilledFaceUp(string outline, float area)
    {
        var hole = SplineManager.CreatePolygonFromProto(new NewHolePolygonUnitProto { position = new Vector3(100, 7, 0), points = Outline(outline) }, false);
        // An outline that can't be filled may leave no mesh, which counts as an area of 0.
        Assert.Equal(area, hole.GetComponent<MeshFilter>()!.Mesh is { } mesh ? AreaFromAbove(mesh) : 0, 1e-3f);
        // The first point is the outline's 0,0, so it must land on the given x and z; the height
        // of 7 is dropped.
        if (area > 0)
            Assert.Equal(new Vector3(100, 0, 0), hole.Transform.TransformPoint(hole.GetComponent<CustomLakePolygon>()!.points[0]));
    }

    /// <summary>
    /// A clockwise outline fills nothing, so whatever is seen after it would be left over from the
    /// square before.
    /// </summary>
    [Fact]
    public void AHoleOrLakeThatIsUsedAgainForAnOutlineThatGivesNothingShowsNothing()
    {
        var square = Outline("0,0 10,0 10,10 0,10");
        var clockwise = square.Reverse().ToArray();
        var hole = SplineManager.CreatePolygonFromProto(new NewHolePolygonUnitProto { points = square }, false);
        SplineManager.RecycleSplineGo(SceneUnit.SceneUnitType.HolePolygon, hole);
        Assert.Same(hole, SplineManager.CreatePolygonFromProto(new NewHolePolygonUnitProto { points = clockwise }, false));
        Assert.Null(hole.GetComponent<MeshFilter>()!.Mesh);

        var lake = SplineManager.CreatePolygonFromProto(new NewLakeUnitProto { points = [.. square] }, true, false);
        // The lake has two meshes, and both have to follow the outline.
        Assert.Equal([100, 100], Areas());
        SplineManager.RecycleSplineGo(SceneUnit.SceneUnitType.Lake, lake);
        SplineManager.CreatePolygonFromProto(new NewLakeUnitProto { points = [.. clockwise] }, true, false);
        Assert.Equal([0, 0], Areas());
        SplineManager.RecycleSplineGo(SceneUnit.SceneUnitType.Lake, lake);
        SplineManager.CreatePolygonFromProto(new NewLakeUnitProto { points = [.. Outline("0,0 5,0 5,5 0,5")] }, true, false);
        // 5 * 5 is 25: after an outline that gave nothing, the same lake must be able to show one
        // again.
        Assert.Equal([25, 25], Areas());

        int[] Areas() => [.. lake.GetComponentsInChildren<MeshFilter>().Select(f => f.Mesh is { } mesh ? (int)MathF.Round(AreaFromAbove(mesh)) : 0)];
    }

    [Fact]
    public void APolygonComesBackFromItsRecord()
    {
        var polygon = CustomLakePolygon.CreatePolygon(null, [.. Outline("0,0 10,0 10,10 0,10")]);
        polygon.Transform.Position = new Vector3(1, 2, 3);
        (polygon.bankWidth, polygon.randomSeed) = (4, 9);
        // Gives the record an offset to carry, so its list isn't empty when it is read.
        polygon.verticesOffsetListForWrite[3] = Vector3.One;
        polygon.GeneratePolygon();
        var bytes = new MemoryStream();
        SplineManager.SavePolygonToBinaryFile(polygon, new BinaryWriter(bytes));
        bytes.Position = 0;
        var copy = SplineManager.CreatePolygonFromBinaryFile(new BinaryReader(bytes), false, isEditior: true).GetComponent<CustomLakePolygon>()!;
        // The reader must end exactly where the writer did, or whatever follows in a file would be
        // read from the wrong place.
        Assert.Equal(bytes.Length, bytes.Position);
        Assert.Equal(polygon.points, copy.points);
        // The copy stands 5, 0, 5 from where the polygon was put, at 1 + 5, 2, 3 + 5. That is the
        // middle of the outline.
        Assert.Equal((new Vector3(6, 2, 8), 4, 9), (copy.Transform.Position, copy.bankWidth, copy.randomSeed));
    }

    /// <summary>
    /// Reads pairs of x and z separated by spaces; y is 0.
    /// </summary>
    private static Vector3[] Outline(string text) =>
        [.. text.Split(' ').Select(pair => pair.Split(',')).Select(pair => new Vector3(float.Parse(pair[0]), 0, float.Parse(pair[1])))];
}
