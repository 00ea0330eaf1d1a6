using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Where a cell's corners lie around its centre.</summary>
public static class HexMetrics
{
    public const float hexHeightToWidth = 0.8660254f;

    /// <summary>A hexagon's width for each unit from its top to its bottom corner.</summary>
    public const float hexWidthToHeigh = 0.8660254f;

    /// <summary>The height of the rectangle in a hexagon. Such rectangles cover the plane like the hexagons do.</summary>
    public const float hexDiameterToRectHeight = 0.75f;

    private static Vector3[]? _vertices;

    /// <summary>The six corners of a hexagon, whatever the layout.</summary>
    public static Vector3[] GetHexVertices(float size)
    {
        var (side, high, low) = (0.5f * hexWidthToHeigh * size, 0.5f * size, 0.25f * size);
        return [new(-side, 0, low), new(0, 0, high), new(side, 0, low), new(side, 0, -low), new(0, 0, -high), new(-side, 0, -low)];
    }

    /// <summary>The corners of a cell of the current layout. They are made once for a map, for the first size that is asked for.</summary>
    public static Vector3[] GetHexRectVertices(float size) => _vertices ??= HexTileMap.MapCellLayout switch
    {
        MapCellLayout.Hex => GetHexVertices(size),
        MapCellLayout.HexRect => Rectangle(0.5f * hexWidthToHeigh * size, 0.5f * hexDiameterToRectHeight * size),
        _ => Rectangle(0.5f * size, 0.5f * size),
    };

    public static void ClearHexRectVertices() => _vertices = null;

    private static Vector3[] Rectangle(float x, float z) => [new(-x, 0, -z), new(-x, 0, z), new(x, 0, z), new(x, 0, -z)];
}

/// <summary>Makes the shape of one cell, which the map's meshes repeat.</summary>
public static class HexMeshGenerator
{
    private static readonly int[] hexagonTriangles = [0, 1, 2, 0, 2, 3, 0, 3, 5, 5, 3, 4];
    private static readonly int[] rectangleTriangles = [0, 1, 2, 2, 3, 0];

    private static HexMeshData? _HexMeshData;

    /// <summary>The shape of a cell of the current layout, around the origin. It is made once for a map; don't change it.</summary>
    public static HexMeshData GenerateHexRectMesh(float diameter)
    {
        if (_HexMeshData != null)
            return _HexMeshData;
        var isHexagon = HexTileMap.MapCellLayout == MapCellLayout.Hex;
        var made = new HexMeshData();
        made.verts.AddRange(HexMetrics.GetHexRectVertices(diameter));
        made.tris.AddRange(isHexagon ? hexagonTriangles : rectangleTriangles);
        made.uvs.AddRange(isHexagon
            ? [new(0, 0.75f), new(0.5f, 1), new(1, 0.75f), new(1, 0.25f), new(0.5f, 0), new(0, 0.25f)]
            : [new(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
        return _HexMeshData = made;
    }

    public static void ClearHexRectMesh() => _HexMeshData = null;

    /// <summary>One hexagon around the origin, whatever the layout.</summary>
    public static HexMeshData GenerateHexMesh(HexCoords cell, float diameter)
    {
        var made = new HexMeshData();
        GenerateTop(cell, made.verts, made.tris, made.uvs, diameter);
        return made;
    }

    /// <summary>Adds one hexagon around the origin. Its texture isn't stretched to the hexagon's narrower width.</summary>
    public static void GenerateTop(HexCoords cell, List<Vector3> verts, List<int> tris, List<Vector2> uvs, float diameter)
    {
        verts.AddRange(HexMetrics.GetHexVertices(diameter));
        tris.AddRange(hexagonTriangles);
        foreach (var corner in HexMetrics.GetHexVertices(1))
            uvs.Add(new Vector2(corner.x + 0.5f, corner.z + 0.5f));
    }

    public sealed class HexMeshData
    {
        public readonly List<Vector3> verts = [];
        public readonly List<int> tris = [];
        public readonly List<Vector2> uvs = [];
    }
}
