using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Takes the mesh of one graphic: vertices in the element's space, and triangles between them.
/// A graphic that needs several textures changes <see cref="Texture"/> between its triangles.
/// </summary>
public sealed class MeshBuilder
{
    /// <summary>Consecutive indices that are drawn with one texture; null stands for the graphic's main texture.</summary>
    internal readonly record struct Run(Texture? Texture, int Start, int Count);

    private readonly List<Run> runs = [];
    private UiVertex[] vertices = new UiVertex[64];
    private int[] indices = new int[96];
    private Texture? texture;
    private int runStart;

    public int VertexCount { get; private set; }

    public int IndexCount { get; private set; }

    public Span<UiVertex> Vertices => vertices.AsSpan(0, VertexCount);

    public ReadOnlySpan<int> Indices => indices.AsSpan(0, IndexCount);

    /// <summary>The texture of the triangles that follow; null is the graphic's main texture.</summary>
    public Texture? Texture
    {
        get => texture;
        set
        {
            if (ReferenceEquals(texture, value))
                return;
            EndRun();
            texture = value;
        }
    }

    internal List<Run> Runs
    {
        get
        {
            EndRun();
            return runs;
        }
    }

    /// <returns>The index of the new vertex.</returns>
    public int AddVertex(in UiVertex vertex)
    {
        if (VertexCount == vertices.Length)
            Array.Resize(ref vertices, VertexCount * 2);
        vertices[VertexCount] = vertex;
        return VertexCount++;
    }

    public int AddVertex(Vector3 position, Color32 color, Vector2 uv) => AddVertex(new UiVertex(position, color, uv));

    public void AddTriangle(int a, int b, int c)
    {
        if (IndexCount + 3 > indices.Length)
            Array.Resize(ref indices, indices.Length * 2);
        indices[IndexCount++] = a;
        indices[IndexCount++] = b;
        indices[IndexCount++] = c;
    }

    /// <summary>Four vertices from the lower left clockwise, and their two triangles.</summary>
    public void AddQuad(in UiVertex lowerLeft, in UiVertex upperLeft, in UiVertex upperRight, in UiVertex lowerRight)
    {
        var first = AddVertex(lowerLeft);
        AddVertex(upperLeft);
        AddVertex(upperRight);
        AddVertex(lowerRight);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first + 2, first + 3, first);
    }

    /// <summary>An upright rectangle in one colour.</summary>
    /// <param name="uv">Texture coordinates of its edges: left, bottom, right, top.</param>
    public void AddQuad(Rect rect, Color32 color, Vector4 uv) => AddQuad(
        new UiVertex(new Vector3(rect.XMin, rect.YMin, 0), color, new Vector2(uv.x, uv.y)),
        new UiVertex(new Vector3(rect.XMin, rect.YMax, 0), color, new Vector2(uv.x, uv.w)),
        new UiVertex(new Vector3(rect.XMax, rect.YMax, 0), color, new Vector2(uv.z, uv.w)),
        new UiVertex(new Vector3(rect.XMax, rect.YMin, 0), color, new Vector2(uv.z, uv.y)));

    /// <summary>Three vertices for each triangle; a quad gives 0, 1, 2, 2, 3, 0.</summary>
    public void GetTriangleList(List<UiVertex> result)
    {
        result.Clear();
        AddTriangles(0, IndexCount, result);
    }

    public void AddTriangleList(List<UiVertex> triangles)
    {
        for (var i = 0; i + 2 < triangles.Count; i += 3)
        {
            var first = AddVertex(triangles[i]);
            AddVertex(triangles[i + 1]);
            AddVertex(triangles[i + 2]);
            AddTriangle(first, first + 1, first + 2);
        }
    }

    public void Clear()
    {
        VertexCount = 0;
        IndexCount = 0;
        texture = null;
        runStart = 0;
        runs.Clear();
    }

    internal void CopyFrom(MeshBuilder other)
    {
        Clear();
        foreach (ref readonly var vertex in other.Vertices)
            AddVertex(vertex);
        foreach (var run in other.Runs)
        {
            Texture = run.Texture;
            for (var i = run.Start; i < run.Start + run.Count; i += 3)
                AddTriangle(other.indices[i], other.indices[i + 1], other.indices[i + 2]);
        }
    }

    internal void AddTriangles(int start, int count, List<UiVertex> result)
    {
        foreach (var index in indices.AsSpan(start, count))
            result.Add(vertices[index]);
    }

    private void EndRun()
    {
        if (IndexCount > runStart)
            runs.Add(new Run(texture, runStart, IndexCount - runStart));
        runStart = IndexCount;
    }
}
