using System;

namespace Brimhold.Engine;

// Large meshes, such as the ground, are mostly out of view. Their triangles are looked at in stretches as they follow
// one another, and only those in view are drawn. The order stays, so nothing looks different.
public sealed partial class Mesh
{
    private const int StretchIndices = 3 * 512, FewestStretches = 4;

    private Bounds[]?[] stretches = [];
    private bool stretchesStale;

    /// <summary>Boxes around one stretch after another; none for a part that is too small for them, or a mesh that is always changing.</summary>
    internal ReadOnlySpan<Bounds> StretchesOf(int subMesh)
    {
        if (stretchesStale && steadyDraws == 0)
            return default;
        if (stretchesStale)
            FindStretches();
        return (uint)subMesh < (uint)stretches.Length ? stretches[subMesh] : default;
    }

    internal static (int First, int Count) StretchAt(int index, int indices) =>
        (index * StretchIndices, Math.Min(StretchIndices, indices - index * StretchIndices));

    private void FindStretches()
    {
        if (IsDynamic)
            return;
        stretchesStale = false;
        stretches = new Bounds[]?[triangles.Length];
        for (var part = 0; part < triangles.Length; part++)
        {
            var corners = triangles[part].Span;
            if (corners.Length < StretchIndices * FewestStretches)
                continue;
            var boxes = stretches[part] = new Bounds[(corners.Length + StretchIndices - 1) / StretchIndices];
            for (var i = 0; i < boxes.Length; i++)
                boxes[i] = BoundsOf(corners.Slice(i * StretchIndices, StretchAt(i, corners.Length).Count));
        }
    }

    private Bounds BoundsOf(ReadOnlySpan<int> corners)
    {
        var points = positions.Span;
        Vector3 min = Vector3.One * float.MaxValue, max = -min;
        foreach (var corner in corners)
        {
            if ((uint)corner >= (uint)points.Length)
                continue;
            min = Vector3.Min(min, points[corner]);
            max = Vector3.Max(max, points[corner]);
        }
        return Bounds.MinMax(min, max);
    }
}
