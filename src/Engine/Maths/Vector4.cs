/*
 * Offers arithmetic on four floats that treats w like the other three components, in lengths, dot
 * products and interpolation alike. Smaller vectors and colours convert to it implicitly, so they
 * can be passed wherever four values are wanted. As with the smaller float vectors, == is tolerant
 * while Equals and the hash are exact.
 */
using System;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Four floats: shader values, homogeneous points, borders (left, bottom, right, top).</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vector4(float x, float y, float z = 0, float w = 0) : IEquatable<Vector4>
{
    public float x = x, y = y, z = z, w = w;

    public static Vector4 Zero => default;
    public static Vector4 One => new(1, 1, 1, 1);

    public readonly float Length => MathF.Sqrt(SqrLength);
    public readonly float SqrLength => x * x + y * y + z * z + w * w;

    /// <summary>The same direction with length 1, or zero when this is too short to have a direction.</summary>
    public readonly Vector4 Normalized
    {
        // Divides w along with the rest: (0, 0, 3, 4) becomes (0, 0, 0.6, 0.8). This is not the
        // division by w that turns a homogeneous point into a position.
        get
        {
            var length = Length;
            return length > Maths.ShortestDirection ? this / length : default;
        }
    }

    public float this[int index]
    {
        readonly get => index switch { 0 => x, 1 => y, 2 => z, 3 => w, _ => throw new ArgumentOutOfRangeException(nameof(index)) };
        set
        {
            switch (index)
            {
                case 0: x = value; break;
                case 1: y = value; break;
                case 2: z = value; break;
                case 3: w = value; break;
                default: throw new ArgumentOutOfRangeException(nameof(index));
            }
        }
    }

    public static float Dot(Vector4 a, Vector4 b) => a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    public static float Distance(Vector4 a, Vector4 b) => (a - b).Length;
    public static Vector4 Scale(Vector4 a, Vector4 b) => new(a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w);
    public static Vector4 Lerp(Vector4 a, Vector4 b, float t) => a + (b - a) * Maths.Clamp01(t);

    public static Vector4 operator +(Vector4 a, Vector4 b) => new(a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w);
    public static Vector4 operator -(Vector4 a, Vector4 b) => new(a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w);
    public static Vector4 operator -(Vector4 a) => new(-a.x, -a.y, -a.z, -a.w);
    public static Vector4 operator *(Vector4 a, float s) => new(a.x * s, a.y * s, a.z * s, a.w * s);
    public static Vector4 operator *(float s, Vector4 a) => a * s;
    public static Vector4 operator /(Vector4 a, float s) => new(a.x / s, a.y / s, a.z / s, a.w / s);

    /// <summary>
    /// Compares the squared distance over all four components, so a difference in w alone is enough
    /// to make two values unequal.
    /// </summary>
    public static bool operator ==(Vector4 a, Vector4 b) => (a - b).SqrLength < Maths.SameSqrDistance;
    public static bool operator !=(Vector4 a, Vector4 b) => !(a == b);

    public static implicit operator Vector4(Vector2 v) => new(v.x, v.y);
    /// <summary>
    /// Leaves w at 0, which in homogeneous use means a direction that translation does not move.
    /// For a point, pass w = 1 to the constructor.
    /// </summary>
    public static implicit operator Vector4(Vector3 v) => new(v.x, v.y, v.z);
    /// <summary>
    /// Copies the channels unchanged in the order r, g, b, a, so alpha ends up in w.
    /// </summary>
    public static implicit operator Vector4(Color c) => new(c.r, c.g, c.b, c.a);

    public readonly bool Equals(Vector4 other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z) && w.Equals(other.w);
    public override readonly bool Equals(object? other) => other is Vector4 v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z, w);
    public override readonly string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"({x:0.00###}, {y:0.00###}, {z:0.00###}, {w:0.00###})");
}
