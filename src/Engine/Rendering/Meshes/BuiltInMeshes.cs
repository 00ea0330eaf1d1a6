/*
 * Builds a few simple meshes in code, each from corner positions and triangle indices. The two
 * properties are filled once, when the class is first initialised, and their meshes are then
 * shared by all who read them, so a change to one shows everywhere. MakeQuad and MakePlane build a
 * new mesh at each call.
 */
using System;

namespace Brimhold.Engine;

/// <summary>Shapes that need no file.</summary>
internal static class BuiltInMeshes
{
    /// <summary>Covers the target without any matrix: corners from -1 to 1.</summary>
    public static Mesh FullScreen { get; } = MakeQuad("Full screen", 1);

    /// <summary>What one copy of the instanced head-up display is drawn with: corners from 0 to 1, and z numbers the quads.</summary>
    public static Mesh NineQuads { get; } = MakeNineQuads();

    /// <summary>
    /// The quad is centred on the origin and reach is half its side, so 0.5 gives a side of 1.
    /// Texture coordinates run from 0 to 1 whatever the reach.
    /// </summary>
    public static Mesh MakeQuad(string name, float reach)
    {
        var mesh = Start(name);
        mesh.SetPositions([new(-reach, -reach, 0), new(-reach, reach, 0), new(reach, reach, 0), new(reach, -reach, 0)]);
        mesh.SetNormals([Vector3.Back, Vector3.Back, Vector3.Back, Vector3.Back]);
        mesh.SetUvs(0, [new Vector2(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
        mesh.SetTriangles([0, 1, 2, 2, 3, 0]);
        return mesh;
    }

    /// <summary>10 x 10 squares of side 1, seen from above.</summary>
    public static Mesh MakePlane()
    {
        // Neighbouring squares share their points: 11 x 11 = 121 vertices, and 600 indices.
        const int cells = 10, points = cells + 1;
        var positions = new Vector3[points * points];
        var normals = new Vector3[points * points];
        var uvs = new Vector2[points * points];
        var triangles = new int[cells * cells * 6];
        for (var i = 0; i < positions.Length; i++)
        {
            // Rows run along x: i = 12 gives x = 1, z = 1, which lands at (-4, 0, -4).
            int x = i % points, z = i / points;
            positions[i] = new Vector3(x - cells / 2f, 0, z - cells / 2f);
            normals[i] = Vector3.Up;
            uvs[i] = new Vector2((float)x / cells, (float)z / cells);
        }
        for (int cell = 0, at = 0; cell < cells * cells; cell++)
        {
            // Steps over the last point of each row, where no square begins: cell 9 starts at
            // point 9, cell 10 at point 11.
            var corner = cell / cells * points + cell % cells;
            foreach (var next in (int[])[corner, corner + points, corner + points + 1, corner + points + 1, corner + 1, corner])
                triangles[at++] = next;
        }
        var mesh = Start("Plane");
        mesh.SetPositions(positions);
        mesh.SetNormals(normals);
        mesh.SetUvs(0, uvs);
        mesh.SetTriangles(triangles);
        return mesh;
    }

    private static Mesh MakeNineQuads()
    {
        const int quads = 9;
        var corners = new Vector3[quads * 4];
        var triangles = new int[quads * 6];
        // Quad i owns vertices 4i to 4i + 3, so quad 2 has the indices 8, 9, 10, 10, 11, 8.
        for (var i = 0; i < quads; i++)
        {
            ((Span<Vector3>)[new(0, 0, i), new(0, 1, i), new(1, 1, i), new(1, 0, i)]).CopyTo(corners.AsSpan(i * 4));
            ((Span<int>)[i * 4, i * 4 + 1, i * 4 + 2, i * 4 + 2, i * 4 + 3, i * 4]).CopyTo(triangles.AsSpan(i * 6));
        }
        var mesh = Start("NineQuads");
        mesh.SetPositions(corners);
        mesh.SetTriangles(triangles);
        return mesh;
    }

    private static Mesh Start(string name) => new() { Name = name, Flags = ObjectFlags.KeepWhenUnused };
}
