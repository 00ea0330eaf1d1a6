using System;

namespace Brimhold.Engine;

// Small meshes in groups. A draw of many copies costs the most where each has only a few vertices, so such a mesh is
// repeated within one vertex buffer, and each vertex tells which copy of its group it belongs to.
public sealed partial class Mesh
{
    private const int MostVertices = 64, VerticesPerGroup = 1024, LargestGroup = 256;

    private Channel<float> groupPlaces;
    private Mesh? group;
    private int unchangedDraws;

    /// <summary>How many copies one group holds; 0 for an ordinary mesh.</summary>
    internal int GroupSize { get; private init; }

    /// <summary>The mesh in groups, if it is small enough and doesn't change all the time.</summary>
    internal Mesh? Group
    {
        get
        {
            if (Store is not null || positions.Count is 0 or > MostVertices)
                return null;
            if (verticesStale || indicesStale)
            {
                DropGroup();
                return null;
            }
            return group ??= ++unchangedDraws > 2 ? MakeGroup() : null;
        }
    }

    private void DropGroup()
    {
        unchangedDraws = 0;
        DestroyNow(group);
        group = null;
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
}
