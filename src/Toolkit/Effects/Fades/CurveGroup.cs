using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Leads up to four numbers along a curve each. A number whose curve has fewer than two keys stays as it is.</summary>
internal sealed class CurveGroup
{
    private Curve? x, y, z, w;

    /// <summary>When the last of the curves ends.</summary>
    public float Length { get; private set; }

    /// <summary>Whether any number is led.</summary>
    public bool IsUsed { get; private set; }

    public static bool IsUsable(Curve? curve) => curve is { KeyCount: > 1 };

    public bool Take(Curve? x, Curve? y, Curve? z, Curve? w = null)
    {
        (Length, IsUsed) = (float.MinValue, false);
        (this.x, this.y, this.z, this.w) = (Usable(x), Usable(y), Usable(z), Usable(w));
        return IsUsed;
    }

    public Vector4 First(Vector4 present) =>
        new(x?[0].value ?? present.x, y?[0].value ?? present.y, z?[0].value ?? present.z, w?[0].value ?? present.w);

    public Vector4 Last(Vector4 present) => At(float.MaxValue, present);

    /// <summary>Each stays at its last value once its own curve has ended.</summary>
    public Vector4 At(float time, Vector4 present) => new(At(x, time, present.x), At(y, time, present.y), At(z, time, present.z), At(w, time, present.w));

    private static float At(Curve? curve, float time, float present) =>
        curve is null ? present : time < curve.Keys[^1].time ? curve.Evaluate(time) : curve.Keys[^1].value;

    private Curve? Usable(Curve? curve)
    {
        if (!IsUsable(curve))
            return null;
        (Length, IsUsed) = (Math.Max(Length, curve!.Keys[^1].time), true);
        return curve;
    }
}
