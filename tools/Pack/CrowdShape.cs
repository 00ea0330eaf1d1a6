using System;
using System.Collections.Generic;
using System.Linq;
using System.Numerics;
using Brimhold.Formats.Content;
using SharpGLTF.Schema2;
using static Brimhold.Pack.ValueMaker;

namespace Brimhold.Pack;

/// <summary>
/// The mesh of a figure with as few vertices as its flat faces allow: the last corner of each triangle holds the colour and the normal of all
/// of it, and the others are shared. Crowds are drawn in flat colours anyway, and their cost is that of their vertices.
/// </summary>
internal sealed class CrowdShape
{
    private const int ShadeCorners = 8;

    /// <summary>So little above the ground that it never looks as if it floated.</summary>
    private const float ShadeHeight = 0.015f;

    private readonly record struct Place(Vector3 Position, Vector4 Bones);

    private readonly record struct Face(Vector3 Normal, uint Color);

    private readonly List<Place> places = [];
    private readonly List<Face?> faces = [];
    private readonly Dictionary<Place, List<int>> at = [];
    private readonly List<List<int>> parts = [];

    public CrowdShape(Mesh mesh)
    {
        foreach (var primitive in mesh.Primitives)
            Add(primitive);
    }

    /// <summary>A round shadow below the figure's feet, as a part of its own.</summary>
    public void AddShade(float radius)
    {
        var corners = new List<int>();
        for (var i = 0; i < ShadeCorners; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / ShadeCorners);
            places.Add(new Place(new Vector3(sin * radius, ShadeHeight, cos * radius), default));
            faces.Add(new Face(Vector3.UnitY, 0));
            if (i > 1)
                corners.AddRange([places.Count - 1 - i, places.Count - 2, places.Count - 1]);
        }
        parts.Add(corners);
    }

    public ContentValue Write() => Record(
        ("vertices", List(places.Select(p => Vector(p.Position)))),
        ("normals", List(faces.Select(f => Vector(f?.Normal ?? Vector3.UnitY)))),
        ("uv1", List(faces.Select(f => Packed(f?.Color ?? 0)))),
        ("uv2", List(places.Select(p => Record(("x", Real(p.Bones.X)), ("y", Real(p.Bones.Y)), ("z", Real(p.Bones.Z)), ("w", Real(p.Bones.W)))))),
        ("SubMeshIndices", List(parts.Select(p => Record(("indices", List(p.Select(Whole))))))));

    /// <summary>The shader takes red as whole and green as broken part of the first number, and blue as the second.</summary>
    private static ContentValue Packed(uint color) =>
        Record(("x", Real((color & 255) + (color >> 8 & 255) / 256f)), ("y", Real((color >> 16 & 255) / 255f)));

    private void Add(MeshPrimitive primitive)
    {
        var positions = primitive.GetVertexAccessor("POSITION").AsVector3Array();
        var normals = primitive.GetVertexAccessor("NORMAL")?.AsVector3Array();
        var colors = primitive.GetVertexAccessor("COLOR_0")?.AsColorArray();
        var joints = primitive.GetVertexAccessor("JOINTS_0").AsVector4Array();
        var weights = primitive.GetVertexAccessor("WEIGHTS_0").AsVector4Array();
        Place At(int corner) => new(Round(ModelSpace.Mirror(positions[corner])), Heaviest(joints[corner], weights[corner]));

        // First each face gets its own vertex; only then is it known which of them others can share.
        var triangles = new List<(Place A, Place B, int Own)>();
        foreach (var (a, b, c) in primitive.GetTriangleIndices())
        {
            // Mirroring turns the order round.
            var corners = new[] { At(a), At(c), At(b) };
            var face = new Face(normals is null ? Vector3.UnitY : Round(ModelSpace.Mirror(normals[a])), colors is null ? uint.MaxValue : ModelSpace.Displayed(colors[a]));
            var (last, own) = OwnVertex(corners, face);
            triangles.Add((corners[(last + 1) % 3], corners[(last + 2) % 3], own));
        }
        var part = new List<int>();
        foreach (var (a, b, own) in triangles)
            part.AddRange([AnyVertex(a), AnyVertex(b), own]);
        parts.Add(part);
    }

    private (int Corner, int Vertex) OwnVertex(Place[] corners, Face face)
    {
        // One that holds the same already, else one that holds nothing yet, else a new one.
        for (var i = 0; i < 3; i++)
        {
            if (VerticesAt(corners[i]).FindIndex(v => faces[v] == face) is >= 0 and var same)
                return (i, at[corners[i]][same]);
        }
        var free = Array.FindIndex(corners, c => VerticesAt(c).Count == 0);
        return (Math.Max(0, free), Make(corners[Math.Max(0, free)], face));
    }

    private int AnyVertex(Place place) => VerticesAt(place) is [var first, ..] ? first : Make(place, null);

    private int Make(Place place, Face? face)
    {
        places.Add(place);
        faces.Add(face);
        VerticesAt(place).Add(places.Count - 1);
        return places.Count - 1;
    }

    private List<int> VerticesAt(Place place)
    {
        if (!at.TryGetValue(place, out var known))
            at.Add(place, known = []);
        return known;
    }

    /// <summary>What differs by less than a hair is the same.</summary>
    private static Vector3 Round(Vector3 v)
    {
        const float Parts = 4096;
        return new Vector3(MathF.Round(v.X * Parts), MathF.Round(v.Y * Parts), MathF.Round(v.Z * Parts)) / Parts;
    }

    /// <summary>The two bones that move a vertex most: number, weight, number, weight.</summary>
    private static Vector4 Heaviest(Vector4 joints, Vector4 weights)
    {
        var best = Enumerable.Range(0, 4).OrderByDescending(i => weights[i]).Take(2).ToArray();
        var sum = weights[best[0]] + weights[best[1]];
        return sum > 0 ? new Vector4(joints[best[0]], weights[best[0]] / sum, joints[best[1]], weights[best[1]] / sum) : new Vector4(0, 1, 0, 0);
    }
}
