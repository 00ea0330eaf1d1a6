using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

// Other forms of the same mesh that are quicker to draw. They are made for meshes that stay as they are for some frames.
public sealed partial class Mesh
{
    private const int MostGrouped = 64, VerticesPerGroup = 1024, LargestGroup = 256;

    private Channel<float> groupPlaces;
    private Mesh? group, welded, faces;
    private bool weldingIsVain, facesAreVain;
    private int steadyDraws;

    /// <summary>How many copies one group holds; 0 for an ordinary mesh.</summary>
    internal int GroupSize { get; private init; }

    /// <summary>
    /// A small mesh, repeated within one vertex buffer; each vertex tells which copy of its group it belongs to.
    /// A draw of many copies costs the most where each has only a few vertices.
    /// </summary>
    internal Mesh? Group => positions.Count > MostGrouped || !IsSteady ? null : group ??= MakeGroup();

    /// <summary>
    /// Positions alone, each place once, for what asks for nothing else, such as shadows. Faces in flat colours share
    /// no vertices otherwise, so that this has about a fifth of them.
    /// </summary>
    internal Mesh? Welded => weldingIsVain || !IsSteady ? null : welded ??= Weld();

    /// <summary>
    /// For meshes whose faces have one colour and one normal each: the last corner of every triangle holds what counts for
    /// all of it, and the others are shared where texture coordinates, or bones, are the same too. That makes a third of the
    /// vertices. Null for other meshes.
    /// </summary>
    internal Mesh? Faces => facesAreVain || !IsSteady ? null : faces ??= MakeFaces();

    private bool IsSteady => !IsDynamic && steadyDraws > 2 && positions.Count > 0 && !hasWrongCorners && !verticesStale && !indicesStale;

    private void DropForms()
    {
        steadyDraws = 0;
        weldingIsVain = facesAreVain = false;
        DestroyNow(group);
        DestroyNow(welded);
        DestroyNow(faces);
        group = welded = faces = null;
    }

    private Mesh MakeGroup()
    {
        var size = Math.Min(LargestGroup, VerticesPerGroup / positions.Count);
        var made = new Mesh { Name = Name + " (group)", GroupSize = size };
        made.positions = positions.Repeated(size);
        made.normals = normals.Repeated(size);
        made.tangents = tangents.Repeated(size);
        made.colors = colors.Repeated(size);
        for (var i = 0; i < UvChannels; i++)
            made.Uv(i) = new UvChannel { Numbers = Uv(i).Numbers.Repeated(size), Width = Uv(i).Width };
        var places = made.groupPlaces.Resize(made.positions.Count);
        for (var i = 0; i < places.Length; i++)
            places[i] = i / positions.Count;
        made.triangles = new Channel<int>[triangles.Length];
        for (var part = 0; part < triangles.Length; part++)
        {
            made.triangles[part] = triangles[part].Repeated(size);
            var corners = made.triangles[part].Span;
            for (var i = 0; i < corners.Length; i++)
                corners[i] += i / triangles[part].Count * positions.Count;
        }
        return made;
    }

    private Mesh? Weld()
    {
        var places = NumberPlaces(false, out var count);
        weldingIsVain = count > positions.Count * 3 / 4;
        if (weldingIsVain)
            return null;
        var made = new Mesh { Name = Name + " (welded)", SubMeshCount = triangles.Length };
        var to = made.positions.Resize(count);
        for (var i = 0; i < places.Length; i++)
            to[places[i]] = positions.Span[i];
        for (var part = 0; part < triangles.Length; part++)
        {
            var corners = made.triangles[part].Resize(triangles[part].Count);
            for (var i = 0; i < corners.Length; i++)
                corners[i] = places[triangles[part].Span[i]];
        }
        return made;
    }

    private Mesh? MakeFaces()
    {
        facesAreVain = !HasPlainFaces();
        if (facesAreVain)
            return null;
        var places = NumberPlaces(true, out var count);
        // For each new vertex the one that it is taken from, and for each place a vertex that lies there.
        var sources = new List<int>(positions.Count / 3 + count / 4);
        var at = new int[count];
        Array.Fill(at, -1);
        var made = new Mesh { Name = Name + " (faces)", SubMeshCount = triangles.Length };
        for (var part = 0; part < triangles.Length; part++)
        {
            var from = triangles[part].Span;
            var to = made.triangles[part].Resize(from.Length);
            for (var i = 0; i < from.Length; i += 3)
            {
                // The last corner is the face's own vertex; best at a place that has none yet.
                var own = at[places[from[i]]] < 0 ? 0 : at[places[from[i + 1]]] < 0 ? 1 : 2;
                to[i] = from[i + (own + 1) % 3];
                to[i + 1] = from[i + (own + 2) % 3];
                to[i + 2] = at[places[from[i + own]]] = sources.Count;
                sources.Add(from[i + own]);
            }
        }
        foreach (ref var part in made.triangles.AsSpan())
        {
            var corners = part.Span;
            for (var i = 0; i < corners.Length; i++)
            {
                if (i % 3 == 2)
                    continue;
                ref var shared = ref at[places[corners[i]]];
                if (shared < 0)
                {
                    shared = sources.Count;
                    sources.Add(corners[i]);
                }
                corners[i] = shared;
            }
        }
        var picked = CollectionsMarshal.AsSpan(sources);
        facesAreVain = picked.Length > positions.Count * 3 / 4;
        if (facesAreVain)
            return null;
        made.positions = positions.Picked(picked);
        made.normals = normals.Picked(picked);
        made.tangents = tangents.Picked(picked);
        made.colors = colors.Picked(picked);
        for (var i = 0; i < UvChannels; i++)
            made.Uv(i) = Uv(i).Picked(picked);
        return made;
    }

    /// <summary>Whether colour and normal are the same at all corners of each triangle.</summary>
    private bool HasPlainFaces()
    {
        foreach (ref var part in triangles.AsSpan())
        {
            var corners = part.Span;
            for (var i = 0; i < corners.Length; i += 3)
            {
                if (!normals.IsSame(corners[i], corners[i + 1], corners[i + 2]) || !colors.IsSame(corners[i], corners[i + 1], corners[i + 2])
                    || !tangents.IsSame(corners[i], corners[i + 1], corners[i + 2]))
                    return false;
            }
        }
        return true;
    }

    /// <summary>Gives vertices at the same place the same number, or those with the same texture coordinates there.</summary>
    private int[] NumberPlaces(bool withUvs, out int count)
    {
        var known = new Dictionary<(Vector3, ulong), int>(positions.Count);
        var numbers = new int[positions.Count];
        for (var i = 0; i < numbers.Length; i++)
        {
            ref var number = ref CollectionsMarshal.GetValueRefOrAddDefault(known, (positions.Span[i], withUvs ? SignUvs(i) : 0), out var exists);
            if (!exists)
                number = known.Count - 1;
            numbers[i] = number;
        }
        count = known.Count;
        return numbers;
    }

    private ulong SignUvs(int vertex)
    {
        var sum = new Checksum();
        for (var i = 0; i < UvChannels; i++)
        {
            if (Uv(i).Numbers.Count > 0)
                sum.AddNumbers(Uv(i).At(vertex));
        }
        return sum.Value;
    }
}
