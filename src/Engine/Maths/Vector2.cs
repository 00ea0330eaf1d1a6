/*
 * Provides a pair of floats and a pair of ints with the arithmetic for both. Operators and static
 * methods return new values and leave their operands alone; writes to the fields or the indexer,
 * and Normalize, change a value in place. The float pair has two kinds of equality, a tolerant ==
 * and an exact Equals that goes with the hash, while the int pair compares exactly in both. Ints
 * turn into floats implicitly, but the way back goes through Floor or Round, so that the caller
 * picks the rounding.
 */
using System;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Two floats. <c>==</c> allows for rounding, <see cref="Equals(Vector2)"/> is exact.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vector2(float x, float y) : IEquatable<Vector2>
{
    public float x = x, y = y;

    public static Vector2 Zero => default;
    public static Vector2 One => new(1, 1);
    public static Vector2 Up => new(0, 1);
    public static Vector2 Down => new(0, -1);
    public static Vector2 Left => new(-1, 0);
    public static Vector2 Right => new(1, 0);

    public readonly float Length => MathF.Sqrt(x * x + y * y);
    public readonly float SqrLength => x * x + y * y;

    /// <summary>The same direction with length 1, or zero when this is too short to have a direction.</summary>
    public readonly Vector2 Normalized
    {
        // A NaN length fails the comparison too and gives zero. Callers must be ready for a zero
        // result wherever they count on length 1.
        get
        {
            var length = Length;
            return length > Maths.ShortestDirection ? this / length : default;
        }
    }

    public float this[int index]
    {
        readonly get => index switch { 0 => x, 1 => y, _ => throw new ArgumentOutOfRangeException(nameof(index)) };
        set
        {
            switch (index)
            {
                case 0: x = value; break;
                case 1: y = value; break;
                default: throw new ArgumentOutOfRangeException(nameof(index));
            }
        }
    }

    public void Normalize() => this = Normalized;

    public static float Dot(Vector2 a, Vector2 b) => a.x * b.x + a.y * b.y;
    public static float Distance(Vector2 a, Vector2 b) => (a - b).Length;
    public static Vector2 Scale(Vector2 a, Vector2 b) => new(a.x * b.x, a.y * b.y);
    /// <summary>
    /// Works per component, so the result can be neither input: (1, 5) and (3, 2) give (1, 2).
    /// </summary>
    public static Vector2 Min(Vector2 a, Vector2 b) => new(MathF.Min(a.x, b.x), MathF.Min(a.y, b.y));
    public static Vector2 Max(Vector2 a, Vector2 b) => new(MathF.Max(a.x, b.x), MathF.Max(a.y, b.y));
    public static Vector2 Lerp(Vector2 a, Vector2 b, float t) => a + (b - a) * Maths.Clamp01(t);
    /// <summary>
    /// Goes past the ends when t leaves 0 to 1: from (0, 0) to (10, 0) with t = 1.5 gives (15, 0).
    /// </summary>
    public static Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) => a + (b - a) * t;

    /// <returns>the unsigned angle between two directions in degrees; 0 when one of them is zero</returns>
    public static float Angle(Vector2 a, Vector2 b) => MathF.Abs(SignedAngle(a, b));

    /// <returns>the angle from <paramref name="a"/> to <paramref name="b"/> in degrees, positive when it turns from x to y</returns>
    public static float SignedAngle(Vector2 a, Vector2 b) =>
        MathF.Atan2(a.x * b.y - a.y * b.x, Dot(a, b)) * Maths.RadToDeg;

    /// <summary>
    /// From (0, 0) to (3, 4) with maxStep 2 the length is 5, so the way is scaled by 0.4 to (1.2,
    /// 1.6). The last step returns the target itself, without rounding. The test for length 0
    /// matters for a negative maxStep, which would otherwise divide by zero; over a real distance a
    /// negative step leads away from the target.
    /// </summary>
    public static Vector2 MoveTowards(Vector2 from, Vector2 to, float maxStep)
    {
        var way = to - from;
        var length = way.Length;
        return length <= maxStep || length == 0 ? to : from + way * (maxStep / length);
    }

    public static Vector2 operator +(Vector2 a, Vector2 b) => new(a.x + b.x, a.y + b.y);
    public static Vector2 operator -(Vector2 a, Vector2 b) => new(a.x - b.x, a.y - b.y);
    public static Vector2 operator -(Vector2 a) => new(-a.x, -a.y);
    public static Vector2 operator *(Vector2 a, float s) => new(a.x * s, a.y * s);
    public static Vector2 operator *(float s, Vector2 a) => new(a.x * s, a.y * s);
    public static Vector2 operator *(Vector2 a, Vector2 b) => new(a.x * b.x, a.y * b.y);
    public static Vector2 operator /(Vector2 a, float s) => new(a.x / s, a.y / s);
    public static Vector2 operator /(Vector2 a, Vector2 b) => new(a.x / b.x, a.y / b.y);

    /// <summary>
    /// Being close does not carry over: a == b and b == c do not imply a == c. Values equal here
    /// can have different hashes, so dictionaries rely on Equals instead.
    /// </summary>
    public static bool operator ==(Vector2 a, Vector2 b) => (a - b).SqrLength < Maths.SameSqrDistance;
    public static bool operator !=(Vector2 a, Vector2 b) => !(a == b);

    public static explicit operator Vector2(Vector3 v) => new(v.x, v.y);
    /// <summary>
    /// Drops z and w without dividing by w, so a homogeneous point has to be divided beforehand.
    /// </summary>
    public static explicit operator Vector2(Vector4 v) => new(v.x, v.y);
    public static implicit operator Vector2(Vector2Int v) => new(v.x, v.y);

    public readonly bool Equals(Vector2 other) => x.Equals(other.x) && y.Equals(other.y);
    public override readonly bool Equals(object? other) => other is Vector2 v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y);
    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x:0.00###}, {y:0.00###})");
}

/// <summary>Two whole numbers: cells, pixels, sizes.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vector2Int(int x, int y) : IEquatable<Vector2Int>
{
    public int x = x, y = y;

    public static Vector2Int Zero => default;
    public static Vector2Int One => new(1, 1);

    /// <summary>
    /// The casts make the products floats, so large components do not overflow int here.
    /// </summary>
    public readonly float Length => MathF.Sqrt((float)x * x + (float)y * y);
    /// <summary>
    /// Stays in int, so the sum must fit: 30000 and 30000 give 1,800,000,000, just below the limit
    /// of 2,147,483,647.
    /// </summary>
    public readonly int SqrLength => x * x + y * y;

    public static Vector2Int Min(Vector2Int a, Vector2Int b) => new(Math.Min(a.x, b.x), Math.Min(a.y, b.y));
    public static Vector2Int Max(Vector2Int a, Vector2Int b) => new(Math.Max(a.x, b.x), Math.Max(a.y, b.y));
    /// <summary>
    /// Goes down for negative values too: -0.5 becomes -1, where a bare cast would give 0 and merge
    /// the cells on both sides of zero.
    /// </summary>
    public static Vector2Int Floor(Vector2 v) => new((int)MathF.Floor(v.x), (int)MathF.Floor(v.y));
    /// <summary>
    /// Halves go to the even neighbour: 0.5 becomes 0, 1.5 and 2.5 both become 2.
    /// </summary>
    public static Vector2Int Round(Vector2 v) => new((int)MathF.Round(v.x), (int)MathF.Round(v.y));

    public static Vector2Int operator +(Vector2Int a, Vector2Int b) => new(a.x + b.x, a.y + b.y);
    public static Vector2Int operator -(Vector2Int a, Vector2Int b) => new(a.x - b.x, a.y - b.y);
    public static Vector2Int operator -(Vector2Int a) => new(-a.x, -a.y);
    public static Vector2Int operator *(Vector2Int a, int s) => new(a.x * s, a.y * s);
    /// <summary>
    /// Truncates towards zero, unlike Floor: -3 / 2 is -1. A divisor of 0 throws, where the float
    /// pair would give infinity or NaN.
    /// </summary>
    public static Vector2Int operator /(Vector2Int a, int s) => new(a.x / s, a.y / s);
    public static bool operator ==(Vector2Int a, Vector2Int b) => a.x == b.x && a.y == b.y;
    public static bool operator !=(Vector2Int a, Vector2Int b) => !(a == b);

    public readonly bool Equals(Vector2Int other) => this == other;
    public override readonly bool Equals(object? other) => other is Vector2Int v && this == v;
    public override readonly int GetHashCode() => HashCode.Combine(x, y);
    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x}, {y})");
}
