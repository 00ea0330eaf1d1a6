using System;
using System.Linq;
using Brimhold.Engine;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.View;

public sealed class MeshTests : IDisposable
{
    /// <summary>Of a hexagon with a diameter of 8: 3/8 * sqrt(3) * 64.</summary>
    internal const float CellArea = 41.569f;

    private readonly Stage stage = new();
    private readonly GameObject root = new("Root");

    public MeshTests() => Begin(MapCellLayout.Hex, 8, 10);

    public void Dispose()
    {
        Begin(MapCellLayout.Hex, 8, 10);
        stage.Dispose();
    }

    /// <summary>What a new map does.</summary>
    private static void Begin(MapCellLayout layout, float diameter, int chunkSize)
    {
        (HexTileMap.MapCellLayout, HexTileMap.tileDiameter, HexTileMap.ChunkSize) = (layout, diameter, chunkSize);
        HexMeshGenerator.ClearHexRectMesh();
        HexMetrics.ClearHexRectVertices();
        HexMeshChunk.ClearHexRectMesh();
    }

    private static Mesh MeshOf(Component shown) => shown.GetComponent<MeshFilter>()!.Mesh!;

    /// <summary>The ground that a mesh covers, seen from above; triangles that face down count against it.</summary>
    internal static float Area(Mesh mesh)
    {
        var points = mesh.Positions;
        var corners = mesh.GetTriangles();
        var area = 0f;
        for (var i = 0; i < corners.Length; i += 3)
            area += Vector3.Cross(points[corners[i + 1]] - points[corners[i]], points[corners[i + 2]] - points[corners[i]]).y / 2;
        return area;
    }

    [Theory]
    [InlineData(MapCellLayout.Hex, CellArea)]
    [InlineData(MapCellLayout.HexRect, CellArea)]
    [InlineData(MapCellLayout.Rectangle, 64)]
    public void CellsOfEveryLayoutCoverTheGroundOnce(MapCellLayout layout, float area)
    {
        Begin(layout, 8, 4);
        var chunk = HexMeshChunk.Create(default, null, root.Transform);
        for (var i = 0; i < 3; i++)
            chunk.AddTile(HexCoords.CreateFromOffset(i, i));
        stage.Frame();
        var mesh = MeshOf(chunk);
        Assert.Equal(3 * area, Area(mesh), 0.01f);
        Assert.All(mesh.Normals.ToArray(), normal => Assert.Equal(Vector3.Up, normal));
        var center = HexCoords.CreateFromOffset(1, 1).GetPositionVector(8);
        var cell = mesh.VertexCount / 3;
        var sum = mesh.Positions.Slice(cell, cell).ToArray().Aggregate((a, b) => a + b) / cell;
        Assert.True((sum - center).Length < 1e-4f, $"{sum} instead of {center}");
    }

    [Fact]
    public void AChunkFollowsItsCellsAndForgetsThemWhenItIsHidden()
    {
        Begin(MapCellLayout.Hex, 8, 2);
        var chunk = HexMeshChunk.Create(default, null, root.Transform);
        Assert.Equal(("ChunkRect", 0), (MeshOf(chunk).Name, MeshOf(chunk).VertexCount));
        for (var i = 0; i < 5; i++)
            chunk.AddTile(new HexCoords(i, 0));
        stage.Frame();
        Assert.Equal(0, MeshOf(chunk).VertexCount);
        chunk.RemoveTile(new HexCoords(2, 0));
        stage.Frame();
        Assert.Equal((24, 48), (MeshOf(chunk).VertexCount, MeshOf(chunk).GetTriangles().Length));
        chunk.Hide();
        chunk.Show();
        Assert.Equal(0, MeshOf(chunk).VertexCount);
        stage.Frame();
        Assert.Equal(0, Stage.Allocated(() => stage.Frame()));
    }

    [Fact]
    public void TheNextMapHasItsOwnMeasures()
    {
        var first = HexMeshChunk.Create(default, null, root.Transform);
        first.AddTile(new HexCoords(0, 0));
        first.Refresh();
        Begin(MapCellLayout.Rectangle, 2, 20);
        var next = HexMeshChunk.Create(default, null, root.Transform);
        for (var i = 0; i < 400; i++)
            next.AddTile(new HexCoords(i, 0));
        next.Refresh();
        Assert.Equal(1600, Area(MeshOf(next)), 0.1f);
    }

    [Fact]
    public void AChunkKnowsItsBlockOfCells()
    {
        var chunk = HexMeshChunk.Create(new Vector2Int(1, 2), null, root.Transform);
        Assert.True(chunk.IsInRange(HexCoords.CreateFromOffset(10, 29)));
        Assert.False(chunk.IsInRange(HexCoords.CreateFromOffset(9, 29)));
        Assert.False(chunk.IsInRange(HexCoords.CreateFromOffset(10, 30)));
        Assert.False(chunk.IsOutRangeByOffset(0, 10, 0, 20));
        Assert.True(chunk.IsOutRangeByOffset(0, 9, 0, 20));
    }
}
