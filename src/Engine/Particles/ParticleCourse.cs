using System;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Brimhold.Engine;

/// <summary>How size and colour change over a particle's life, looked up instead of computed for each one.</summary>
internal sealed class ParticleCourse
{
    private const int Length = 256;

    private readonly float[] sizes = new float[Length];
    /// <summary>Four factors from 1 to 256 for each colour.</summary>
    private readonly Vector128<ushort>[] colors = new Vector128<ushort>[Length];

    public ParticleCourse(Curve size, Gradient color)
    {
        for (var i = 0; i < Length; i++)
        {
            var time = i / (Length - 1f);
            sizes[i] = size.KeyCount == 0 ? 1 : size.Evaluate(time);
            Color32 tint = color.Evaluate(time);
            LargestSize = Math.Max(LargestSize, sizes[i]);
            colors[i] = Vector128.Create((ushort)(tint.r + 1), (ushort)(tint.g + 1), (ushort)(tint.b + 1), (ushort)(tint.a + 1), 1, 1, 1, 1);
        }
    }

    public float LargestSize { get; }

    public float Size(float age) => sizes[Place(age)];

    public Color32 Color(float age, Color32 own) => Unsafe.BitCast<float, Color32>(Tint(age, Unsafe.BitCast<Color32, float>(own)));

    /// <summary>The same with the bytes of the colours as the bits of a float, as they lie beside a position.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Tint(float age, float own)
    {
        var bytes = Vector128.WidenLower(Vector128.CreateScalar(own).AsByte());
        var tinted = (bytes * colors[Place(age)]) >>> 8;
        return Vector128.Narrow(tinted, tinted).AsSingle().ToScalar();
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static int Place(float age) => Math.Clamp((int)(age * Length), 0, Length - 1);
}
