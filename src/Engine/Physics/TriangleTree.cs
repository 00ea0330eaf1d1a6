/*
 * Builds a tree of boxes over the triangles of a mesh and answers rays, ball contacts and free
 * tests against it. Trees come from Of, which reuses the one kept for a mesh while the mesh's
 * content hashes to the same number, and builds a new one otherwise. The constructor gathers the
 * usable triangles and Build sorts them in place, so that each leaf is a plain range of one array.
 * Raycast and Any then walk the nodes with a small stack of their own, entering only boxes that
 * can matter. Queries work in the space of the mesh, except that Touches judges the ball in the
 * world.
 */
using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Asked of triangles in the space of their mesh.</summary>
internal interface ITriangleTest
{
    /// <summary>
    /// True ends the search at once; a test that answers false each time is shown every triangle of
    /// the leaves in reach.
    /// </summary>
    bool Holds(Vector3 a, Vector3 b, Vector3 c);
}

/// <summary>The triangles of one mesh, sorted for rays and overlaps. Never changed once built, so many colliders share it.</summary>
internal sealed class TriangleTree
{
    /// <summary>
    /// Build makes a leaf at depth 62 at the latest. A walk takes one node and puts back two, so
    /// its stack grows by one entry per level, and the MaxDepth * 2 entries of the walkers can't
    /// run over.
    /// </summary>
    private const int LeafSize = 4, MaxDepth = 64;

    private readonly record struct Triangle(Vector3 A, Vector3 B, Vector3 C);

    /// <param name="First">The left child, the right one follows it; for a leaf the first triangle.</param>
    /// <param name="Count">Triangles of a leaf, 0 for an inner node.</param>
    private readonly record struct Node(Vector3 Min, Vector3 Max, int First, int Count);

    /// <summary>
    /// Holds its meshes weakly, so a tree kept here doesn't keep its mesh alive, and goes when the
    /// mesh does unless a collider still holds it.
    /// </summary>
    private static readonly ConditionalWeakTable<Mesh, TriangleTree> known = [];

    private readonly Triangle[] triangles;
    private readonly Node[] nodes;
    private readonly int fingerprint;
    /// <summary>
    /// The next free place in the node array while building; the root has taken place 0.
    /// </summary>
    private int used = 1;

    /// <summary>The tree of a mesh as it is now, from an earlier collider if nothing has changed since.</summary>
    public static TriangleTree Of(Mesh mesh)
    {
        var now = FingerprintOf(mesh);
        if (known.TryGetValue(mesh, out var tree) && tree.fingerprint == now)
            return tree;
        tree = new TriangleTree(mesh, now);
        known.AddOrUpdate(mesh, tree);
        return tree;
    }

    /// <summary>
    /// Reads all positions and indices, so even a call that finds a known tree costs time in
    /// proportion to the mesh. HashCode is seeded anew in each process, so the number must not be
    /// stored beyond the run.
    /// </summary>
    private static int FingerprintOf(Mesh mesh)
    {
        var hash = new HashCode();
        hash.AddBytes(MemoryMarshal.AsBytes(mesh.Positions));
        for (var part = 0; part < mesh.SubMeshCount; part++)
            hash.AddBytes(MemoryMarshal.AsBytes(mesh.GetTriangles(part)));
        return hash.ToHashCode();
    }

    private TriangleTree(Mesh mesh, int fingerprint)
    {
        this.fingerprint = fingerprint;
        var positions = mesh.Positions;
        var found = new List<Triangle>();
        for (var part = 0; part < mesh.SubMeshCount; part++)
        {
            var indices = mesh.GetTriangles(part);
            // One or two indices left over at the end of a part are ignored.
            for (var i = 0; i + 2 < indices.Length; i += 3)
            {
                // As uint a negative index becomes a huge one, so one comparison catches both ends
                // of the range.
                if ((uint)indices[i] >= positions.Length || (uint)indices[i + 1] >= positions.Length || (uint)indices[i + 2] >= positions.Length)
                    continue;
                var t = new Triangle(positions[indices[i]], positions[indices[i + 1]], positions[indices[i + 2]]);
                // Meshes fill up with triangles without area, and a broken position must not spoil the whole tree.
                if (Vector3.Cross(t.B - t.A, t.C - t.A).SqrLength is > 0 and < float.PositiveInfinity)
                    found.Add(t);
            }
        }
        triangles = found.ToArray();
        // Every leaf holds at least one triangle, and a tree with n leaves has 2n - 1 nodes, so
        // twice the triangles is always enough. Without triangles the root still needs its place,
        // since Bounds reads it.
        nodes = new Node[Math.Max(1, triangles.Length * 2)];
        Build(0, 0, triangles.Length, 0);
    }

    /// <summary>Around all triangles with an area; a box of size 0 when there are none.</summary>
    public Bounds Bounds => Bounds.MinMax(nodes[0].Min, nodes[0].Max);
    public bool IsEmpty => triangles.Length == 0;

    /// <summary>
    /// Fills node "at" for a range of the triangles. Sorting stays within that range, so the ranges
    /// of finished neighbours stay valid. Ten triangles split into 5 and 5, and each 5 into 2 and
    /// 3, which makes seven nodes.
    /// </summary>
    private void Build(int at, int first, int count, int depth)
    {
        var part = triangles.AsSpan(first, count);
        if (count == 0)
            return;
        Vector3 min = part[0].A, max = min, lowCenter = Center(part[0]), highCenter = lowCenter;
        foreach (var t in part)
        {
            min = Vector3.Min(min, Vector3.Min(t.A, Vector3.Min(t.B, t.C)));
            max = Vector3.Max(max, Vector3.Max(t.A, Vector3.Max(t.B, t.C)));
            lowCenter = Vector3.Min(lowCenter, Center(t));
            highCenter = Vector3.Max(highCenter, Center(t));
        }
        var spread = highCenter - lowCenter;
        var axis = spread.x >= spread.y && spread.x >= spread.z ? 0 : spread.y >= spread.z ? 1 : 2;
        if (count <= LeafSize || depth >= MaxDepth - 2)
        {
            nodes[at] = new Node(min, max, first, count);
            return;
        }
        part.Sort((a, b) => Center(a)[axis].CompareTo(Center(b)[axis]));
        // Both children get their places before either is built. Otherwise the left one's
        // descendants would come between them, and First + 1 would no longer be the right child.
        int left = used, half = count / 2;
        used += 2;
        nodes[at] = new Node(min, max, left, 0);
        Build(left, first, half, depth + 1);
        Build(left + 1, first + half, count - half, depth + 1);
    }

    /// <summary>
    /// Three times the true centre. It is only compared with others of its kind, so the division is
    /// spared.
    /// </summary>
    private static Vector3 Center(in Triangle t) => t.A + t.B + t.C;

    /// <summary>The nearest triangle that the ray meets, from either side. The direction may have any length; distances count in it.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal)
    {
        normal = default;
        // The root of an empty tree has Count 0 and would pass for an inner node with itself as a
        // child, so the walk must not begin.
        if (IsEmpty)
            return false;
        var hit = false;
        var inverse = Slabs.Invert(direction);
        Span<int> waiting = stackalloc int[MaxDepth * 2];
        var count = 1;
        waiting[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref nodes[waiting[--count]];
            if (!Slabs.Enter(node.Min, node.Max, origin, inverse, distance, out _, out _))
                continue;
            if (node.Count == 0)
            {
                // The left child is taken first, but the result doesn't hang on the order: each
                // hit shortens the distance, and later triangles must be at least as near.
                waiting[count++] = node.First + 1;
                waiting[count++] = node.First;
                continue;
            }
            foreach (ref readonly var t in triangles.AsSpan(node.First, node.Count))
            {
                if (!Meet(t, origin, direction, ref distance))
                    continue;
                hit = true;
                // Not normalised, and its side follows the winding of the triangle rather than the
                // ray, so the caller has to do both.
                normal = Vector3.Cross(t.B - t.A, t.C - t.A);
            }
        }
        return hit;
    }

    /// <summary>
    /// Solves for the weights u of B and v of C and the way "at" along the ray; distance changes
    /// only on a hit. With A (0,0,0), B (1,0,0), C (0,1,0), a ray from (0.25,0.25,-2) along (0,0,1)
    /// gives scale -1, u and v 0.25 and at 2. Along (0,0,2) at would be 1. The sign of scale isn't
    /// asked, so both sides count.
    /// </summary>
    private static bool Meet(in Triangle t, Vector3 origin, Vector3 direction, ref float distance)
    {
        Vector3 ab = t.B - t.A, ac = t.C - t.A, p = Vector3.Cross(direction, ac);
        var scale = Vector3.Dot(ab, p);
        if (scale == 0)
            return false;
        var from = origin - t.A;
        var u = Vector3.Dot(from, p) / scale;
        // Put as a negated condition, so that NaN is turned away too; "u < 0 || u > 1" would let
        // it through.
        if (!(u is >= 0 and <= 1))
            return false;
        var q = Vector3.Cross(from, ab);
        var v = Vector3.Dot(direction, q) / scale;
        if (!(v >= 0 && u + v <= 1))
            return false;
        var at = Vector3.Dot(ac, q) / scale;
        if (!(at >= 0 && at <= distance))
            return false;
        distance = at;
        return true;
    }

    /// <summary>Does a ball in the world touch a triangle of the mesh as it stands there?</summary>
    public bool Touches(in Matrix4x4 localToWorld, in Matrix4x4 worldToLocal, Vector3 center, float radius)
    {
        var test = new BallTest(localToWorld, center, radius);
        // The ball's box is brought into the mesh's space only to choose candidates. The exact
        // test runs in the world, because under an uneven scale the ball would be no ball in
        // there.
        return Any(new Bounds(center, Vector3.One * (radius * 2)).Transformed(worldToLocal), ref test);
    }

    /// <summary>Does the test hold for any triangle whose box may touch this one?</summary>
    public bool Any<T>(in Bounds search, ref T test) where T : struct, ITriangleTest, allows ref struct
    {
        if (IsEmpty)
            return false;
        Vector3 min = search.Min, max = search.Max;
        Span<int> waiting = stackalloc int[MaxDepth * 2];
        var count = 1;
        waiting[0] = 0;
        while (count > 0)
        {
            ref readonly var node = ref nodes[waiting[--count]];
            // Strict comparisons, so boxes that merely touch are still entered.
            if (node.Min.x > max.x || node.Min.y > max.y || node.Min.z > max.z || node.Max.x < min.x || node.Max.y < min.y || node.Max.z < min.z)
                continue;
            if (node.Count == 0)
            {
                waiting[count++] = node.First + 1;
                waiting[count++] = node.First;
                continue;
            }
            foreach (ref readonly var t in triangles.AsSpan(node.First, node.Count))
            {
                if (test.Holds(t.A, t.B, t.C))
                    return true;
            }
        }
        return false;
    }

    private readonly struct BallTest(Matrix4x4 place, Vector3 center, float radius) : ITriangleTest
    {
        public bool Holds(Vector3 a, Vector3 b, Vector3 c)
        {
            var nearest = ClosestPoint(place.MultiplyPoint3x4(a), place.MultiplyPoint3x4(b), place.MultiplyPoint3x4(c), center);
            return (nearest - center).SqrLength <= radius * radius;
        }
    }

    /// <summary>By the regions around a triangle: its corners, its edges, its face.</summary>
    internal static Vector3 ClosestPoint(Vector3 a, Vector3 b, Vector3 c, Vector3 p)
    {
        // Corners are asked before the edges that end in them, and the face comes last, when
        // nothing else has matched. The dot products d1 to d6 tell how far p lies along ab and ac,
        // seen from a, b and c in turn.
        Vector3 ab = b - a, ac = c - a, ap = p - a;
        float d1 = Vector3.Dot(ab, ap), d2 = Vector3.Dot(ac, ap);
        if (d1 <= 0 && d2 <= 0)
            return a;
        var bp = p - b;
        float d3 = Vector3.Dot(ab, bp), d4 = Vector3.Dot(ac, bp);
        if (d3 >= 0 && d4 <= d3)
            return b;
        // Not above 0 when p lies on the outer side of ab. For a (0,0,0), b (4,0,0), c (0,4,0) and
        // p (1,-2,3), d1 is 4, d3 is -12 and vc is -128, so the result is a quarter of the way
        // along ab, (1,0,0).
        var vc = d1 * d4 - d3 * d2;
        if (vc <= 0 && d1 >= 0 && d3 <= 0)
            return a + ab * (d1 / (d1 - d3));
        var cp = p - c;
        float d5 = Vector3.Dot(ab, cp), d6 = Vector3.Dot(ac, cp);
        if (d6 >= 0 && d5 <= d6)
            return c;
        var vb = d5 * d2 - d1 * d6;
        if (vb <= 0 && d2 >= 0 && d6 <= 0)
            return a + ac * (d2 / (d2 - d6));
        var va = d3 * d6 - d5 * d4;
        if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0)
            return b + (c - b) * ((d4 - d3) / (d4 - d3 + (d5 - d6)));
        // Here all three are above 0 and serve as weights of the corners. With the same triangle
        // and p (1,1,5) they are 128, 64 and 64, which gives (1,1,0).
        var sum = va + vb + vc;
        return a + ab * (vb / sum) + ac * (vc / sum);
    }
}
