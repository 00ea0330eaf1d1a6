using System;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// A rotation. <c>a * b</c> turns by b first, then by a. Euler degrees turn about z, then x, then y.
/// Positive angles turn clockwise as seen against the axis, as usual in a left-handed space.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public struct Quaternion(float x, float y, float z, float w) : IEquatable<Quaternion>
{
    public float x = x, y = y, z = z, w = w;

    public static Quaternion Identity => new(0, 0, 0, 1);

    /// <summary>Scaled to length 1; identity when there is nothing to scale.</summary>
    public readonly Quaternion Normalized
    {
        get
        {
            var length = MathF.Sqrt(Dot(this, this));
            return length > float.Epsilon ? new(x / length, y / length, z / length, w / length) : Identity;
        }
    }

    /// <summary>Degrees in [0, 360). The same rotation always reads the same, bit for bit.</summary>
    public Vector3 EulerAngles
    {
        readonly get
        {
            // Doubles, and an arc tangent for x too: an arc sine would lose half of the digits near 90 degrees.
            double x = this.x, y = this.y, z = this.z, w = this.w;
            var size = x * x + y * y + z * z + w * w;
            if (size == 0)
                return default;

            var sinX = 2 * (x * w - y * z);
            double a = 2 * (x * z + y * w), b = size - 2 * (x * x + y * y);
            var cosX = Math.Sqrt(a * a + b * b);
            var pitch = Math.Atan2(sinX, cosX);
            // Looking straight up or down, y and z turn about the same axis: all of it is told as y.
            if (cosX < 1e-6 * size)
                return new(Wrap(pitch), Wrap(Math.Atan2(2 * (y * w - x * z), size - 2 * (y * y + z * z))), 0);
            return new(Wrap(pitch), Wrap(Math.Atan2(a, b)), Wrap(Math.Atan2(2 * (x * y + z * w), size - 2 * (x * x + z * z))));
        }
        set => this = Euler(value);
    }

    private static float Wrap(double radians)
    {
        var degrees = (float)(radians * (180 / Math.PI));
        if (degrees < 0)
            degrees += 360;
        return degrees >= 360 ? 0 : degrees;
    }

    public static Quaternion Euler(Vector3 degrees) => Euler(degrees.x, degrees.y, degrees.z);

    public static Quaternion Euler(float x, float y, float z)
    {
        (var sx, var cx) = MathF.SinCos(x * (Maths.DegToRad / 2));
        (var sy, var cy) = MathF.SinCos(y * (Maths.DegToRad / 2));
        (var sz, var cz) = MathF.SinCos(z * (Maths.DegToRad / 2));
        return new(
            cy * sx * cz + sy * cx * sz,
            sy * cx * cz - cy * sx * sz,
            cy * cx * sz - sy * sx * cz,
            cy * cx * cz + sy * sx * sz);
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis)
    {
        var unit = axis.Normalized;
        if (unit.Equals(default))
            return Identity;
        (var sin, var cos) = MathF.SinCos(degrees * (Maths.DegToRad / 2));
        return new(unit.x * sin, unit.y * sin, unit.z * sin, cos);
    }

    /// <returns>the rotation whose forward is <paramref name="forward"/> and whose up is as near to <paramref name="up"/> as it can be; identity for a zero direction</returns>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        var ahead = forward.Normalized;
        if (ahead.Equals(default))
            return Identity;
        var right = Vector3.Cross(up, ahead).Normalized;
        if (right.Equals(default))
            return FromTo(Vector3.Forward, ahead);
        return FromAxes(right, Vector3.Cross(ahead, right), ahead);
    }

    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.Up);

    /// <returns>the shortest turn from one direction to another</returns>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        Vector3 a = from.Normalized, b = to.Normalized;
        var cos = Vector3.Dot(a, b);
        if (cos < -0.999999f)
        {
            var side = Vector3.Cross(MathF.Abs(a.x) < 0.9f ? Vector3.Right : Vector3.Up, a);
            return AngleAxis(180, side);
        }
        var axis = Vector3.Cross(a, b);
        return new Quaternion(axis.x, axis.y, axis.z, 1 + cos).Normalized;
    }

    /// <summary>From three unit vectors at right angles: the images of x, y and z.</summary>
    internal static Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward)
    {
        var trace = right.x + up.y + forward.z;
        if (trace > 0)
        {
            var s = MathF.Sqrt(trace + 1) * 2;
            return new((up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4);
        }
        if (right.x >= up.y && right.x >= forward.z)
        {
            var s = MathF.Sqrt(1 + right.x - up.y - forward.z) * 2;
            return new(s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s);
        }
        if (up.y >= forward.z)
        {
            var s = MathF.Sqrt(1 + up.y - right.x - forward.z) * 2;
            return new((up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s);
        }
        else
        {
            var s = MathF.Sqrt(1 + forward.z - right.x - up.y) * 2;
            return new((forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s);
        }
    }

    public static Quaternion Inverse(Quaternion q)
    {
        var sqr = Dot(q, q);
        return sqr > 0 ? new(-q.x / sqr, -q.y / sqr, -q.z / sqr, q.w / sqr) : Identity;
    }

    public static float Dot(Quaternion a, Quaternion b) => a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;

    /// <returns>the angle between two rotations in degrees, 0 to 180</returns>
    public static float Angle(Quaternion a, Quaternion b)
    {
        var turn = Inverse(a) * b;
        return 2 * MathF.Atan2(new Vector3(turn.x, turn.y, turn.z).Length, MathF.Abs(turn.w)) * Maths.RadToDeg;
    }

    /// <summary>Turns evenly from a to b the shorter way; t is clamped to 0..1.</summary>
    public static Quaternion Slerp(Quaternion a, Quaternion b, float t)
    {
        t = Maths.Clamp01(t);
        var cos = Dot(a, b);
        float sign = cos < 0 ? -1 : 1;
        cos *= sign;
        if (cos > 0.9995f)
            return Blend(a, b, 1 - t, t * sign);
        float angle = MathF.Acos(cos), sin = MathF.Sin(angle);
        return Blend(a, b, MathF.Sin((1 - t) * angle) / sin, MathF.Sin(t * angle) / sin * sign);
    }

    /// <summary>Like <see cref="Slerp"/>, cheaper and not quite even; t is clamped to 0..1.</summary>
    public static Quaternion Lerp(Quaternion a, Quaternion b, float t)
    {
        t = Maths.Clamp01(t);
        return Blend(a, b, 1 - t, Dot(a, b) < 0 ? -t : t);
    }

    private static Quaternion Blend(Quaternion a, Quaternion b, float s, float t) =>
        new Quaternion(a.x * s + b.x * t, a.y * s + b.y * t, a.z * s + b.z * t, a.w * s + b.w * t).Normalized;

    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees)
    {
        var angle = Angle(from, to);
        return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
    }

    public static Quaternion operator *(Quaternion a, Quaternion b) => new(
        a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
        a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
        a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x,
        a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z);

    public static Vector3 operator *(Quaternion q, Vector3 v)
    {
        var tx = 2 * (q.y * v.z - q.z * v.y);
        var ty = 2 * (q.z * v.x - q.x * v.z);
        var tz = 2 * (q.x * v.y - q.y * v.x);
        return new(
            v.x + q.w * tx + q.y * tz - q.z * ty,
            v.y + q.w * ty + q.z * tx - q.x * tz,
            v.z + q.w * tz + q.x * ty - q.y * tx);
    }

    /// <summary>The same numbers but for rounding. A rotation and its negative turn alike but are not <c>==</c>.</summary>
    public static bool operator ==(Quaternion a, Quaternion b)
    {
        float x = a.x - b.x, y = a.y - b.y, z = a.z - b.z, w = a.w - b.w;
        return x * x + y * y + z * z + w * w < Maths.SameSqrDistance;
    }

    public static bool operator !=(Quaternion a, Quaternion b) => !(a == b);

    public readonly bool Equals(Quaternion other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z) && w.Equals(other.w);
    public override readonly bool Equals(object? other) => other is Quaternion q && Equals(q);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z, w);
    public override readonly string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"({x:0.00###}, {y:0.00###}, {z:0.00###}, {w:0.00###})");
}
