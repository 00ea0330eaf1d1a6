/*
 * Supplies the vector arithmetic on which the boxes, rays and planes of the engine are built.
 * Lengths, angles and projections all come down to Dot and Cross, and the methods return new
 * values except for Normalize and the setters, which write in place. SmoothDamp is the one
 * operation with state between calls: the caller keeps the velocity and passes it by reference
 * each step. Comparison is tolerant through == and exact through Equals, which goes with the hash.
 */
using System;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// Three floats in the left-handed space of the engine: x right, y up, z forward.
/// <c>==</c> allows for rounding, <see cref="Equals(Vector3)"/> is exact.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vector3(float x, float y, float z = 0) : IEquatable<Vector3>
{
    public float x = x, y = y, z = z;

    public static Vector3 Zero => default;
    public static Vector3 One => new(1, 1, 1);
    public static Vector3 Up => new(0, 1, 0);
    public static Vector3 Down => new(0, -1, 0);
    public static Vector3 Left => new(-1, 0, 0);
    public static Vector3 Right => new(1, 0, 0);
    public static Vector3 Forward => new(0, 0, 1);
    public static Vector3 Back => new(0, 0, -1);

    public readonly float Length => MathF.Sqrt(x * x + y * y + z * z);
    public readonly float SqrLength => x * x + y * y + z * z;

    /// <summary>The same direction with length 1, or zero when this is too short to have a direction.</summary>
    public readonly Vector3 Normalized
    {
        get
        {
            var length = Length;
            return length > Maths.ShortestDirection ? this / length : default;
        }
    }

    /// <summary>
    /// Lets code loop over the axes, as Bounds.Raycast does with 0, 1 and 2.
    /// </summary>
    public float this[int index]
    {
        readonly get => index switch { 0 => x, 1 => y, 2 => z, _ => throw new ArgumentOutOfRangeException(nameof(index)) };
        set
        {
            switch (index)
            {
                case 0: x = value; break;
                case 1: y = value; break;
                case 2: z = value; break;
                default: throw new ArgumentOutOfRangeException(nameof(index));
            }
        }
    }

    public void Normalize() => this = Normalized;

    public static float Dot(Vector3 a, Vector3 b) => a.x * b.x + a.y * b.y + a.z * b.z;

    /// <summary>
    /// The order matters: Cross(b, a) is the negative of Cross(a, b). Right with Up gives Forward,
    /// and parallel vectors give zero. The triangle constructor of Plane takes its facing from this
    /// sign.
    /// </summary>
    public static Vector3 Cross(Vector3 a, Vector3 b) =>
        new(a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x);

    public static float Distance(Vector3 a, Vector3 b) => (a - b).Length;
    public static Vector3 Scale(Vector3 a, Vector3 b) => new(a.x * b.x, a.y * b.y, a.z * b.z);
    public static Vector3 Min(Vector3 a, Vector3 b) => new(MathF.Min(a.x, b.x), MathF.Min(a.y, b.y), MathF.Min(a.z, b.z));
    public static Vector3 Max(Vector3 a, Vector3 b) => new(MathF.Max(a.x, b.x), MathF.Max(a.y, b.y), MathF.Max(a.z, b.z));
    public static Vector3 Lerp(Vector3 a, Vector3 b, float t) => a + (b - a) * Maths.Clamp01(t);
    public static Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) => a + (b - a) * t;

    /// <returns>the unsigned angle between two directions in degrees; 0 when one of them is zero</returns>
    public static float Angle(Vector3 a, Vector3 b) => MathF.Atan2(Cross(a, b).Length, Dot(a, b)) * Maths.RadToDeg;

    /// <returns>the angle from <paramref name="a"/> to <paramref name="b"/> in degrees, positive when it turns about <paramref name="axis"/></returns>
    public static float SignedAngle(Vector3 a, Vector3 b, Vector3 axis) =>
        Dot(axis, Cross(a, b)) < 0 ? -Angle(a, b) : Angle(a, b);

    /// <summary>
    /// Dividing by the squared length means that onto needs no length of 1: (3, 4, 0) onto (2, 0,
    /// 0) is scaled by 6 / 4 and gives (3, 0, 0). A zero onto gives zero instead of NaN.
    /// </summary>
    public static Vector3 Project(Vector3 v, Vector3 onto)
    {
        var sqr = onto.SqrLength;
        return sqr > 0 ? onto * (Dot(v, onto) / sqr) : default;
    }

    /// <summary>
    /// A zero normal leaves v unchanged, because its projection is then zero.
    /// </summary>
    public static Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) => v - Project(v, normal);
    /// <summary>
    /// The normal must have length 1, since nothing here divides by it: (1, -1, 0) off (0, 1, 0)
    /// gives (1, 1, 0).
    /// </summary>
    public static Vector3 Reflect(Vector3 v, Vector3 normal) => v - normal * (2 * Dot(v, normal));

    public static Vector3 ClampLength(Vector3 v, float maxLength)
    {
        // Comparing squares saves the root for vectors that are short enough. Nothing exceeds an
        // infinite maxLength, so v then comes back as it is.
        var sqr = v.SqrLength;
        return sqr > maxLength * maxLength ? v * (maxLength / MathF.Sqrt(sqr)) : v;
    }

    public static Vector3 MoveTowards(Vector3 from, Vector3 to, float maxStep)
    {
        var way = to - from;
        var length = way.Length;
        return length <= maxStep || length == 0 ? to : from + way * (maxStep / length);
    }

    /// <inheritdoc cref="Maths.SmoothDamp"/>
    public static Vector3 SmoothDamp(Vector3 current, Vector3 target, ref Vector3 velocity, float smoothTime, float deltaTime, float maxSpeed = float.PositiveInfinity)
    {
        (var fade, var rate) = Maths.Damping(smoothTime, deltaTime);
        // Caps the distance that this step reacts to, which limits the speed. With a gap of 10,
        // maxSpeed 4 and smoothTime 1, the gap becomes 4.
        var gap = ClampLength(current - target, maxSpeed * smoothTime);
        // This is the target unless the gap was capped; then it is a nearer point on the way
        // there.
        var goal = current - gap;
        // Needs the old velocity, so it has to come before the next assignment.
        var push = (velocity + gap * rate) * deltaTime;
        velocity = (velocity - push * rate) * fade;
        return goal + (gap + push) * fade;
    }

    public static Vector3 operator +(Vector3 a, Vector3 b) => new(a.x + b.x, a.y + b.y, a.z + b.z);
    public static Vector3 operator -(Vector3 a, Vector3 b) => new(a.x - b.x, a.y - b.y, a.z - b.z);
    public static Vector3 operator -(Vector3 a) => new(-a.x, -a.y, -a.z);
    public static Vector3 operator *(Vector3 a, float s) => new(a.x * s, a.y * s, a.z * s);
    public static Vector3 operator *(float s, Vector3 a) => new(a.x * s, a.y * s, a.z * s);
    public static Vector3 operator /(Vector3 a, float s) => new(a.x / s, a.y / s, a.z / s);

    /// <summary>
    /// A vector with a NaN component is not == even to itself, though Equals finds it equal.
    /// </summary>
    public static bool operator ==(Vector3 a, Vector3 b) => (a - b).SqrLength < Maths.SameSqrDistance;
    public static bool operator !=(Vector3 a, Vector3 b) => !(a == b);

    /// <summary>
    /// Implicit because nothing is lost: a flat vector lands on z = 0. The opposite direction drops
    /// z and needs a cast.
    /// </summary>
    public static implicit operator Vector3(Vector2 v) => new(v.x, v.y, 0);
    public static explicit operator Vector3(Vector4 v) => new(v.x, v.y, v.z);

    public readonly bool Equals(Vector3 other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z);
    public override readonly bool Equals(object? other) => other is Vector3 v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z);
    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x:0.00###}, {y:0.00###}, {z:0.00###})");
}
