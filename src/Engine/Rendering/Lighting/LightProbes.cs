using System;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>Light from all directions as nine colours: one for all sides, three for the axes, five for finer differences.</summary>
[Serializable]
[InlineArray(9)]
public struct ProbeLight
{
    private Vector4 first;

    /// <summary>The light on a surface that faces this way.</summary>
    public readonly Color At(Vector3 n)
    {
        var sum = this[0] + this[1] * n.y + this[2] * n.z + this[3] * n.x + this[4] * (n.x * n.y) + this[5] * (n.y * n.z)
            + this[6] * (3 * n.z * n.z - 1) + this[7] * (n.x * n.z) + this[8] * (n.x * n.x - n.y * n.y);
        return new Color(MathF.Max(0, sum.x), MathF.Max(0, sum.y), MathF.Max(0, sum.z));
    }
}

/// <summary>Light that was measured at places of the scene, for things that move through it.</summary>
public sealed class LightProbes : DataAsset
{
    private const int Nearest = 4;

    private static readonly int property = Shader.PropertyId("_ProbeLight");

    [Stored] private Vector3[] positions = [];
    /// <summary>Nine for each place.</summary>
    [Stored] private Vector4[] colors = [];
    /// <summary>How much of up to four lights reaches each place.</summary>
    [Stored] private Vector4[] occlusion = [];

    /// <summary>Those of the scene, possibly none.</summary>
    public static LightProbes? Current { get; set; }

    public int Count => positions.Length;

    public void Set(Vector3[] places, ProbeLight[] lights, Vector4[] occlusions)
    {
        if (lights.Length != places.Length || occlusions.Length != places.Length)
            throw new ArgumentException("There must be one light and one occlusion for each place");
        positions = places;
        occlusion = occlusions;
        colors = new Vector4[places.Length * 9];
        for (var i = 0; i < lights.Length; i++)
            ((ReadOnlySpan<Vector4>)lights[i]).CopyTo(colors.AsSpan(i * 9));
    }

    /// <summary>Blends the nearest measurements, nearer ones counting more.</summary>
    public void Sample(Vector3 place, out ProbeLight light, out Vector4 occluded)
    {
        Span<(float Distance, int Index)> near = stackalloc (float, int)[Nearest];
        near.Fill((float.MaxValue, -1));
        for (var i = 0; i < positions.Length && i * 9 + 9 <= colors.Length; i++)
        {
            var entry = (Distance: (positions[i] - place).SqrLength, Index: i);
            foreach (ref var kept in near)
            {
                if (entry.Distance < kept.Distance)
                    (kept, entry) = (entry, kept);
            }
        }
        light = default;
        occluded = default;
        var total = 0f;
        foreach (var (distance, index) in near)
        {
            if (index < 0)
                break;
            var weight = 1 / (distance + 1e-4f);
            total += weight;
            for (var i = 0; i < 9; i++)
                light[i] += colors[index * 9 + i] * weight;
            if (index < occlusion.Length)
                occluded += occlusion[index] * weight;
        }
        if (total == 0)
        {
            occluded = Vector4.One;
            return;
        }
        for (var i = 0; i < 9; i++)
            light[i] /= total;
        occluded /= total;
    }

    /// <summary>Lets a renderer be lit by this instead of the scene's ambient light.</summary>
    public static void Apply(MaterialBlock block, in ProbeLight light) => block.SetVectors(property, light);
}
