/*
 * Collects coloured triangles in a list and writes them as a binary glTF file. Column, Box, Roof,
 * Beam and Blob build their shapes from Quad and Triangle, and Triangle alone adds to the list,
 * giving each face its flat normal. Add copies another solid into this one, DropUnseen removes
 * faces, and Soften replaces the flat normals. Save reads the list through MirroredCorners, which
 * changes it to the space and colours of glTF. Call Add and DropUnseen before Soften, since the
 * first works out flat normals anew and the second relies on them.
 */
using System;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Text;

namespace Brimhold.Art;

/// <summary>Triangles of one flat colour each. x right, y up, z away from the viewer; corners run clockwise as seen from outside.</summary>
internal sealed class Solid
{
    /// <summary>
    /// Three entries in a row make one triangle, so the count is always a multiple of three. Loops
    /// here step by three and rely on it.
    /// </summary>
    private readonly List<(Vector3 Position, Vector3 Normal, Vector3 Color)> corners = [];

    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 color)
    {
        var normal = Vector3.Cross(b - a, c - a);
        // Faces without area have no normal. Dropping them also lets Quad and Column take corners
        // that coincide, as at the tip of a cone.
        if (normal.LengthSquared() < 1e-12f)
            return;
        normal = Vector3.Normalize(normal);
        corners.Add((a, normal, color));
        corners.Add((b, normal, color));
        corners.Add((c, normal, color));
    }

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
    {
        Triangle(a, b, c, color);
        Triangle(a, c, d, color);
    }

    /// <summary>A frustum that stands on the ground, so its base is open: a cone when the top has no width.</summary>
    /// <param name="covered">Something stands on it, so that its top needs no faces.</param>
    public void Column(Vector3 foot, float height, float radius, float topRadius, int sides, Vector3 color, float turn = 0, bool covered = false)
    {
        // Each side adds two triangles and one of the top, or a single one in all for a cone.
        // Sides alternate between 0.94 and 1 of the colour, so that edges show.
        for (var i = 0; i < sides; i++)
        {
            var (s0, c0) = MathF.SinCos(turn + i * MathF.Tau / sides);
            var (s1, c1) = MathF.SinCos(turn + (i + 1) * MathF.Tau / sides);
            Vector3 low0 = foot + new Vector3(c0, 0, s0) * radius, low1 = foot + new Vector3(c1, 0, s1) * radius;
            Vector3 up = foot + Vector3.UnitY * height, high0 = up + new Vector3(c0, 0, s0) * topRadius, high1 = up + new Vector3(c1, 0, s1) * topRadius;
            var shade = color * (0.94f + 0.06f * (i % 2));
            Quad(low0, high0, high1, low1, shade);
            if (!covered)
                Triangle(up, high1, high0, color);
        }
    }

    /// <summary>
    /// The foot is the middle of the base, and the box has no floor. At takes shares of the size:
    /// for a size of (2, 1, 4) without a turn, At(.5, 1, .5) is the foot plus (1, 1, 2).
    /// </summary>
    public void Box(Vector3 foot, Vector3 size, Vector3 color, float turn = 0)
    {
        var (s, c) = MathF.SinCos(turn);
        Vector3 At(float x, float y, float z) =>
            foot + new Vector3(x * size.X * c - z * size.Z * s, y * size.Y, x * size.X * s + z * size.Z * c);
        Vector3 a = At(-.5f, 0, -.5f), b = At(.5f, 0, -.5f), d = At(.5f, 0, .5f), e = At(-.5f, 0, .5f);
        Vector3 f = At(-.5f, 1, -.5f), g = At(.5f, 1, -.5f), h = At(.5f, 1, .5f), i = At(-.5f, 1, .5f);
        Quad(a, f, g, b, color);
        Quad(b, g, h, d, color * 0.95f);
        Quad(d, h, i, e, color);
        Quad(e, i, f, a, color * 0.95f);
        Quad(f, i, h, g, color * 1.03f);
    }

    /// <summary>A saddle roof along the x axis of the turned box below it.</summary>
    public void Roof(Vector3 foot, Vector3 size, Vector3 color, Vector3 gable, float turn = 0)
    {
        var (s, c) = MathF.SinCos(turn);
        Vector3 At(float x, float y, float z) =>
            foot + new Vector3(x * size.X * c - z * size.Z * s, y * size.Y, x * size.X * s + z * size.Z * c);
        Vector3 a = At(-.5f, 0, -.5f), b = At(.5f, 0, -.5f), d = At(.5f, 0, .5f), e = At(-.5f, 0, .5f), left = At(-.5f, 1, 0), right = At(.5f, 1, 0);
        Quad(a, left, right, b, color);
        Quad(d, right, left, e, color * 0.92f);
        Triangle(b, right, d, gable);
        Triangle(e, left, a, gable);
    }

    /// <summary>A round beam between two places.</summary>
    public void Beam(Vector3 from, Vector3 to, float radius, Vector3 side, Vector3 end)
    {
        const int corners = 7;
        var along = Vector3.Normalize(to - from);
        // A steep beam is crossed with x instead of y, because the product of parallel vectors is
        // zero and has no direction. For the same reason the two places must differ.
        var right = Vector3.Normalize(Vector3.Cross(along, MathF.Abs(along.Y) > 0.8f ? Vector3.UnitX : Vector3.UnitY));
        var up = Vector3.Cross(right, along);
        Vector3 Ring(int i)
        {
            var (s, c) = MathF.SinCos(i * MathF.Tau / corners);
            return (right * c + up * s) * radius;
        }
        for (var i = 0; i < corners; i++)
        {
            Vector3 a = Ring(i), b = Ring(i + 1);
            Quad(from + a, to + a, to + b, from + b, side * (0.9f + 0.1f * (i % 2)));
            Triangle(to, to + b, to + a, end);
            Triangle(from, from + a, from + b, end);
        }
    }

    /// <summary>A lumpy ball, for crowns, rocks and clouds.</summary>
    /// <param name="glow">Makes the underside lighter, as a face is by what the ground throws back.</param>
    public void Blob(Vector3 centre, Vector3 radii, Vector3 color, int seed, float lumps = 0.12f, float glow = 0)
    {
        const float T = 1.618034f;
        Vector3[] points = [new(-1, T, 0), new(1, T, 0), new(-1, -T, 0), new(1, -T, 0), new(0, -1, T), new(0, 1, T),
            new(0, -1, -T), new(0, 1, -T), new(T, 0, -1), new(T, 0, 1), new(-T, 0, -1), new(-T, 0, 1)];
        int[] faces = [0,11,5, 0,5,1, 0,1,7, 0,7,10, 0,10,11, 1,5,9, 5,11,4, 11,10,2, 10,7,6, 7,1,8,
            3,9,4, 3,4,2, 3,2,6, 3,6,8, 3,8,9, 4,9,5, 2,4,11, 6,2,10, 8,6,7, 9,8,1];
        // The shift depends on seed and direction alone, so faces that share a corner move it to
        // the same spot and no gaps open. With lumps of 0.12 a corner lies between 0.88 and 1.12
        // of its radius; below 1 it stays on its side of the centre.
        Vector3 Place(Vector3 direction)
        {
            direction = Vector3.Normalize(direction);
            var hash = HashCode(seed, (int)MathF.Round(direction.X * 97), (int)MathF.Round(direction.Y * 97), (int)MathF.Round(direction.Z * 97));
            return centre + direction * radii * (1 + lumps * (hash - 0.5f) * 2);
        }
        for (var i = 0; i < faces.Length; i += 3)
        {
            Vector3 a = points[faces[i]], b = points[faces[i + 1]], c = points[faces[i + 2]];
            Vector3 ab = (a + b) / 2, bc = (b + c) / 2, ca = (c + a) / 2;
            // Each of the 20 faces is cut into four at the middles of its edges, which makes 80.
            foreach (var (p, q, r) in new[] { (a, ab, ca), (ab, b, bc), (ca, bc, c), (ab, bc, ca) })
            {
                Vector3 x = Place(p), y = Place(q), z = Place(r);
                // The table's corner order isn't relied on: a face whose normal points to the
                // centre gets two corners swapped.
                if (Vector3.Dot(Vector3.Cross(y - x, z - x), (x + y + z) / 3 - centre) < 0)
                    (y, z) = (z, y);
                // Light from above: the underside of a crown is darker than its top.
                var height = ((x + y + z) / 3 - centre).Y / radii.Y;
                // Height goes from about -1 to 1. At -0.8 the factor is 0.92 - 0.096 = 0.824, and
                // a glow of 0.1 adds 0.1 * (0.2 + 0.8), which gives 0.924.
                Triangle(x, y, z, color * (0.92f + 0.12f * height + glow * MathF.Max(0, 0.2f - height)));
            }
        }
    }

    /// <summary>Takes over what another one has, as it looks from there.</summary>
    /// <param name="paint">Gives each face another colour, from its own and its place.</param>
    public void Add(Solid other, Matrix4x4 place, Func<Vector3, Vector3, Vector3>? paint = null)
    {
        // The other must not be this solid itself, as the list would grow while it is read. A
        // place that mirrors would turn the faces inside out, since normals come from the moved
        // corners.
        for (var i = 0; i < other.corners.Count; i += 3)
        {
            Vector3 At(int corner) => Vector3.Transform(other.corners[i + corner].Position, place);
            var color = other.corners[i].Color;
            Triangle(At(0), At(1), At(2), paint is null ? color : paint(color, At(0)));
        }
    }

    /// <summary>Leaves out faces that are turned away from all places between these, where the only viewer stands.</summary>
    public void DropUnseen(params Vector3[] eyes)
    {
        // From the end, so that removals don't move the triangles still to be checked. If all eyes
        // are behind the plane of a face, so is each place between them. Without eyes the test
        // holds for each face, and nothing is left.
        for (var i = corners.Count - 3; i >= 0; i -= 3)
        {
            var (position, normal, _) = corners[i];
            if (Array.TrueForAll(eyes, eye => Vector3.Dot(eye - position, normal) < 0))
                corners.RemoveRange(i, 3);
        }
    }

    /// <summary>Lets faces that meet in a corner share its normal, as round things need it that have fur or shine.</summary>
    public void Soften()
    {
        // Only exactly equal positions count as one corner. Each triangle there weighs the same,
        // whatever its size, and their normals must not cancel out, or the sum has no direction.
        var shared = corners.GroupBy(c => c.Position).ToDictionary(g => g.Key, g => Vector3.Normalize(g.Aggregate(Vector3.Zero, (sum, c) => sum + c.Normal)));
        for (var i = 0; i < corners.Count; i++)
            corners[i] = corners[i] with { Normal = shared[corners[i].Position] };
    }

    /// <summary>
    /// Gives a number from 0 to 1 that is the same on each run for the same input, unlike the hash
    /// codes of .NET, so a seed keeps its shape.
    /// </summary>
    private static float HashCode(int a, int b, int c, int d)
    {
        var h = unchecked((uint)(a * 73856093 ^ b * 19349663 ^ c * 83492791 ^ d * 2654435));
        h ^= h >> 13;
        h = unchecked(h * 0x5bd1e995);
        h ^= h >> 15;
        return (h & 0xFFFF) / 65535f;
    }

    /// <summary>Three for each triangle, as glTF has them: its space is the mirror image of ours, and its colours are linear.</summary>
    public IEnumerable<(Vector3 Position, Vector3 Normal, Vector3 Color)> MirroredCorners
    {
        get
        {
            for (var i = 0; i < corners.Count; i += 3)
            {
                // Mirroring alone would turn each face inside out; swapping the second and third
                // corner turns it back, in keeping with the mirrored normal.
                foreach (var (position, normal, color) in new[] { corners[i], corners[i + 2], corners[i + 1] })
                    yield return (Mirror(position), Mirror(normal), Linear(color));
            }
        }
    }

    public static Vector3 Mirror(Vector3 v) => v with { X = -v.X };

    /// <summary>Writes a binary glTF file.</summary>
    public void Save(string path)
    {
        var name = Path.GetFileNameWithoutExtension(path);
        var count = corners.Count;
        using var body = new MemoryStream();
        void Write(Vector3 v)
        {
            Span<byte> bytes = stackalloc byte[12];
            BinaryPrimitives.WriteSingleLittleEndian(bytes, v.X);
            BinaryPrimitives.WriteSingleLittleEndian(bytes[4..], v.Y);
            BinaryPrimitives.WriteSingleLittleEndian(bytes[8..], v.Z);
            body.Write(bytes);
        }
        // All positions, then all normals, then all colours, as the accessors below expect. With
        // 100 triangles the count is 300 and each block has 3600 bytes, so they start at 0, 3600
        // and 7200.
        var ordered = MirroredCorners.ToArray();
        foreach (var corner in ordered)
            Write(corner.Position);
        foreach (var corner in ordered)
            Write(corner.Normal);
        foreach (var corner in ordered)
            Write(corner.Color);
        // Aggregate throws on an empty list, so a solid needs at least one triangle. This happens
        // before the file is created.
        var low = ordered.Select(c => c.Position).Aggregate(Vector3.Min);
        var high = ordered.Select(c => c.Position).Aggregate(Vector3.Max);
        string List(Vector3 v) => string.Create(CultureInfo.InvariantCulture, $"[{v.X},{v.Y},{v.Z}]");
        var size = count * 12;
        var json = $$$"""
            {"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],"nodes":[{"name":"{{{name}}}","mesh":0}],
            "meshes":[{"name":"{{{name}}}","primitives":[{"attributes":{"POSITION":0,"NORMAL":1,"COLOR_0":2}}]}],
            "accessors":[{"bufferView":0,"componentType":5126,"count":{{{count}}},"type":"VEC3","min":{{{List(low)}}},"max":{{{List(high)}}} },
            {"bufferView":1,"componentType":5126,"count":{{{count}}},"type":"VEC3"},{"bufferView":2,"componentType":5126,"count":{{{count}}},"type":"VEC3"}],
            "bufferViews":[{"buffer":0,"byteOffset":0,"byteLength":{{{size}}} },{"buffer":0,"byteOffset":{{{size}}},"byteLength":{{{size}}} },{"buffer":0,"byteOffset":{{{size * 2}}},"byteLength":{{{size}}} }],
            "buffers":[{"byteLength":{{{size * 3}}} }]}
            """;
        var head = Encoding.UTF8.GetBytes(json);
        // The parts of the file have to be multiples of four bytes long, so the JSON is filled up
        // with spaces: 701 becomes 704. The body, 36 bytes for each corner, needs no filling.
        Array.Resize(ref head, (head.Length + 3) / 4 * 4);
        for (var i = head.Length - 1; head[i] == 0; i--)
            head[i] = (byte)' ';
        using var file = new BinaryWriter(File.Create(path));
        file.Write(0x46546C67);
        file.Write(2);
        // The length of the whole file: its header of 12 bytes, then two parts with 8 bytes in
        // front of each.
        file.Write(12 + 8 + head.Length + 8 + (int)body.Length);
        file.Write(head.Length);
        file.Write(0x4E4F534A);
        file.Write(head);
        file.Write((int)body.Length);
        file.Write(0x004E4942);
        body.WriteTo(file.BaseStream);
    }

    private static Vector3 Linear(Vector3 color)
    {
        static float Channel(float c)
        {
            // Shades such as color * 1.03 can go beyond 1, so they are cut off here before the
            // sRGB curve is undone; 0.5 becomes about 0.21.
            c = Math.Clamp(c, 0, 1);
            return c <= 0.04045f ? c / 12.92f : MathF.Pow((c + 0.055f) / 1.055f, 2.4f);
        }
        return new Vector3(Channel(color.X), Channel(color.Y), Channel(color.Z));
    }
}
