using System;

namespace Brimhold.Engine;

/// <summary>
/// Triangles with positions, colours and up to four sets of texture coordinates. Front faces are clockwise.
/// Every setter takes the first entries of a backing array as a span and copies them.
/// </summary>
public sealed class Mesh : EngineObject
{
    private Vector3[] positions = [];
    private int vertexCount;
    private int[][] triangles = [[]];

    /// <summary>A square of side 1 around the origin, seen from -z.</summary>
    public static Mesh Quad { get; } = new() { Name = "Quad" };

    /// <summary>10 x 10 units on the ground, seen from above.</summary>
    public static Mesh Plane { get; } = new() { Name = "Plane" };

    public int VertexCount => vertexCount;

    public int SubMeshCount
    {
        get => triangles.Length;
        set => Array.Resize(ref triangles, Math.Max(1, value));
    }

    /// <summary>In the mesh's own space. Computed from the positions until it is set.</summary>
    public Bounds Bounds { get; set; }

    public ReadOnlySpan<Vector3> Positions => positions.AsSpan(0, vertexCount);

    public void SetPositions(ReadOnlySpan<Vector3> values)
    {
        positions = values.ToArray();
        vertexCount = values.Length;
    }

    public void SetNormals(ReadOnlySpan<Vector3> values)
    {
    }

    public void SetTangents(ReadOnlySpan<Vector4> values)
    {
    }

    public void SetColors(ReadOnlySpan<Color32> values)
    {
    }

    /// <summary>Channels 0 to 3.</summary>
    public void SetUvs(int channel, ReadOnlySpan<Vector2> values)
    {
    }

    public void SetUvs(int channel, ReadOnlySpan<Vector4> values)
    {
    }

    public void SetTriangles(ReadOnlySpan<int> indices, int subMesh = 0)
    {
    }

    public ReadOnlySpan<int> GetTriangles(int subMesh = 0) => triangles[subMesh];

    public void Clear()
    {
    }

    public void RecalculateNormals()
    {
    }

    public void RecalculateBounds()
    {
    }
}
