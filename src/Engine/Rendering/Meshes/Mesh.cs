using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// Triangles with positions, colours and up to four sets of texture coordinates. Front faces are clockwise.
/// Every setter takes a span, so the first entries of a longer array will do, and copies it.
/// </summary>
public sealed partial class Mesh : EngineObject
{
    internal const int UvChannels = 4;

    private Channel<Vector3> positions, normals;
    private Channel<Vector4> tangents;
    private Channel<Color32> colors;
    private UvChannel uv0, uv1, uv2, uv3;
    private Channel<int>[] triangles = new Channel<int>[1];
    private Bounds bounds;
    private bool boundsStale, boundsGiven;
    private List<Renderer>? watchers;

    /// <summary>A square of side 1 around the origin, seen from -z.</summary>
    public static Mesh Quad { get; } = BuiltInMeshes.MakeQuad("Quad", 0.5f);

    /// <summary>10 x 10 units on the ground, seen from above.</summary>
    public static Mesh Plane { get; } = BuiltInMeshes.MakePlane();

    /// <summary>For a mesh that is filled anew all the time: sending it is quick, and nothing is prepared for drawing it often.</summary>
    public bool IsDynamic { get; init; }

    public int VertexCount => positions.Count;

    public int SubMeshCount
    {
        get => triangles.Length;
        set
        {
            ArgumentOutOfRangeException.ThrowIfLessThan(value, 1);
            if (value == triangles.Length)
                return;
            Array.Resize(ref triangles, value);
            indicesStale = true;
        }
    }

    /// <summary>In the mesh's own space. Follows the positions until it is set.</summary>
    public Bounds Bounds
    {
        get
        {
            if (boundsStale)
                ComputeBounds();
            return bounds;
        }
        set
        {
            bounds = value;
            boundsGiven = true;
            boundsStale = false;
            TellWatchers();
        }
    }

    public ReadOnlySpan<Vector3> Positions => positions.Span;

    public ReadOnlySpan<Vector3> Normals => normals.Span;

    public ReadOnlySpan<Vector4> Tangents => tangents.Span;

    public ReadOnlySpan<Color32> Colors => colors.Span;

    public void SetPositions(ReadOnlySpan<Vector3> values)
    {
        // Triangles are checked against the number of vertices when they are uploaded.
        if (values.Length < positions.Count)
            indicesStale = true;
        positions.Set(values);
        verticesStale = true;
        if (boundsGiven)
            return;
        boundsStale = true;
        TellWatchers();
    }

    public void SetNormals(ReadOnlySpan<Vector3> values)
    {
        normals.Set(values);
        verticesStale = true;
    }

    public void SetTangents(ReadOnlySpan<Vector4> values)
    {
        tangents.Set(values);
        verticesStale = true;
    }

    public void SetColors(ReadOnlySpan<Color32> values)
    {
        colors.Set(values);
        verticesStale = true;
    }

    /// <summary>Channels 0 to 3.</summary>
    public void SetUvs(int channel, ReadOnlySpan<Vector2> values) => SetUvs(channel, MemoryMarshal.Cast<Vector2, float>(values), 2);

    public void SetUvs(int channel, ReadOnlySpan<Vector4> values) => SetUvs(channel, MemoryMarshal.Cast<Vector4, float>(values), 4);

    /// <summary>Texture coordinates as they were set: two or four numbers for each vertex.</summary>
    public ReadOnlySpan<float> GetUvs(int channel, out int width)
    {
        ref var uv = ref Uv(channel);
        width = uv.Width;
        return uv.Numbers.Span;
    }

    public Vector2[] GetUvs(int channel)
    {
        ref var uv = ref Uv(channel);
        var result = new Vector2[uv.Width == 0 ? 0 : uv.Numbers.Count / uv.Width];
        for (var i = 0; i < result.Length; i++)
            result[i] = new Vector2(uv.Numbers.Span[i * uv.Width], uv.Numbers.Span[i * uv.Width + 1]);
        return result;
    }

    /// <summary>Three vertex numbers for each triangle, clockwise as seen from the front.</summary>
    public void SetTriangles(ReadOnlySpan<int> indices, int subMesh = 0)
    {
        if (indices.Length % 3 != 0)
            throw new ArgumentException($"{indices.Length} vertex numbers don't make whole triangles", nameof(indices));
        ArgumentOutOfRangeException.ThrowIfNegative(subMesh);
        if (subMesh >= triangles.Length)
            SubMeshCount = subMesh + 1;
        triangles[subMesh].Set(indices);
        indicesStale = true;
    }

    public ReadOnlySpan<int> GetTriangles(int subMesh = 0) => triangles[subMesh].Span;

    /// <summary>Removes all vertices and triangles and keeps the memory for the next ones.</summary>
    public void Clear()
    {
        positions.Count = normals.Count = tangents.Count = colors.Count = 0;
        for (var i = 0; i < UvChannels; i++)
            Uv(i).Numbers.Count = 0;
        for (var i = 0; i < triangles.Length; i++)
            triangles[i].Count = 0;
        SubMeshCount = 1;
        verticesStale = indicesStale = true;
        boundsGiven = false;
        bounds = default;
        TellWatchers();
    }

    /// <summary>The mean of the normals of the triangles that share a vertex, larger ones counting more.</summary>
    public void RecalculateNormals()
    {
        var count = positions.Count;
        var sums = normals.Resize(count);
        sums.Clear();
        var points = positions.Span;
        foreach (ref var part in triangles.AsSpan())
        {
            var indices = part.Span;
            for (var i = 0; i + 2 < indices.Length; i += 3)
            {
                int a = indices[i], b = indices[i + 1], c = indices[i + 2];
                if ((uint)a >= (uint)count || (uint)b >= (uint)count || (uint)c >= (uint)count)
                    continue;
                var normal = Vector3.Cross(points[b] - points[a], points[c] - points[a]);
                sums[a] += normal;
                sums[b] += normal;
                sums[c] += normal;
            }
        }
        foreach (ref var sum in sums)
        {
            // Small triangles have tiny sums, which the vector type would take for zero.
            var length = sum.Length;
            sum = length > 0 ? sum / length : Vector3.Zero;
        }
        verticesStale = true;
    }

    /// <summary>Drops bounds that were set and lets them follow the positions again.</summary>
    public void RecalculateBounds()
    {
        boundsGiven = false;
        boundsStale = true;
        TellWatchers();
    }

    protected override EngineObject CloneAsset()
    {
        var copy = new Mesh();
        copy.CopyShape(this);
        copy.SetBones(boneWeights, bindPoses);
        if (boundsGiven)
            copy.Bounds = bounds;
        return copy;
    }

    /// <summary>Takes over vertices and triangles.</summary>
    internal void CopyShape(Mesh from)
    {
        SetPositions(from.Positions);
        SetNormals(from.Normals);
        SetTangents(from.Tangents);
        SetColors(from.Colors);
        for (var i = 0; i < UvChannels; i++)
        {
            ref var uv = ref from.Uv(i);
            if (uv.Numbers.Count > 0)
                SetUvs(i, uv.Numbers.Span, uv.Width);
        }
        SubMeshCount = from.SubMeshCount;
        for (var i = 0; i < triangles.Length; i++)
            SetTriangles(from.triangles[i].Span, i);
    }

    private void SetUvs(int channel, ReadOnlySpan<float> numbers, int width)
    {
        ref var uv = ref Uv(channel);
        uv.Numbers.Set(numbers);
        uv.Width = width;
        verticesStale = true;
    }

    private ref UvChannel Uv(int channel)
    {
        switch (channel)
        {
            case 0: return ref uv0;
            case 1: return ref uv1;
            case 2: return ref uv2;
            case 3: return ref uv3;
            default: throw new ArgumentOutOfRangeException(nameof(channel), channel, "A mesh has texture coordinates 0 to 3");
        }
    }

    /// <summary>Lets a renderer hear when the bounds change.</summary>
    internal void AddWatcher(Renderer renderer)
    {
        watchers ??= [];
        renderer.watcherSlot = watchers.Count;
        watchers.Add(renderer);
    }

    internal void RemoveWatcher(Renderer renderer)
    {
        var last = watchers![^1];
        watchers[last.watcherSlot = renderer.watcherSlot] = last;
        watchers.RemoveAt(watchers.Count - 1);
    }

    private void TellWatchers()
    {
        if (watchers is null)
            return;
        foreach (var renderer in watchers)
            RendererTable.Queue(renderer);
    }

    private void ComputeBounds()
    {
        boundsStale = false;
        var points = positions.Span;
        if (points.Length == 0)
        {
            bounds = default;
            return;
        }
        Vector3 min = points[0], max = points[0];
        foreach (ref readonly var p in points)
        {
            min = Vector3.Min(min, p);
            max = Vector3.Max(max, p);
        }
        bounds = Bounds.MinMax(min, max);
    }

    /// <summary>A growing array that keeps its memory when it is filled again.</summary>
    private struct Channel<T> where T : unmanaged
    {
        private T[]? items;
        public int Count;

        public readonly Span<T> Span => items.AsSpan(0, Count);

        public void Set(ReadOnlySpan<T> values) => values.CopyTo(Resize(values.Length));

        public readonly Channel<T> Repeated(int times)
        {
            var result = default(Channel<T>);
            var to = result.Resize(Count * times);
            for (var i = 0; i < times; i++)
                Span.CopyTo(to[(i * Count)..]);
            return result;
        }

        public readonly Channel<T> Picked(ReadOnlySpan<int> from)
        {
            var result = default(Channel<T>);
            if (Count == 0)
                return result;
            var to = result.Resize(from.Length);
            for (var i = 0; i < to.Length; i++)
                to[i] = Span[Math.Min(from[i], Count - 1)];
            return result;
        }

        /// <summary>Compared bit by bit. What isn't there is the same everywhere.</summary>
        public readonly bool IsSame(int a, int b, int c)
        {
            if (Count == 0)
                return true;
            ReadOnlySpan<T> first = Span.Slice(Math.Min(a, Count - 1), 1), second = Span.Slice(Math.Min(b, Count - 1), 1), third = Span.Slice(Math.Min(c, Count - 1), 1);
            return MemoryMarshal.AsBytes(first).SequenceEqual(MemoryMarshal.AsBytes(second)) && MemoryMarshal.AsBytes(first).SequenceEqual(MemoryMarshal.AsBytes(third));
        }

        public Span<T> Resize(int count)
        {
            if (items is null || items.Length < count)
                items = new T[count];
            Count = count;
            return items.AsSpan(0, count);
        }
    }

    private struct UvChannel
    {
        public Channel<float> Numbers;
        public int Width;

        /// <summary>Where there are fewer than vertices, the last ones are repeated.</summary>
        public readonly ReadOnlySpan<float> At(int vertex) => Numbers.Span.Slice(Math.Min(vertex, Numbers.Count / Width - 1) * Width, Width);

        public readonly UvChannel Picked(ReadOnlySpan<int> from)
        {
            var result = new UvChannel { Width = Width };
            if (Numbers.Count == 0)
                return result;
            var to = result.Numbers.Resize(from.Length * Width);
            for (var i = 0; i < from.Length; i++)
                At(from[i]).CopyTo(to[(i * Width)..]);
            return result;
        }
    }
}
