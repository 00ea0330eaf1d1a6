using System;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>A rectangle from its lower left corner. The left and lower edge belong to it, the right and upper edge do not.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Rect(float x, float y, float width, float height) : IEquatable<Rect>
{
    public float x = x, y = y, width = width, height = height;

    public Rect(Vector2 position, Vector2 size) : this(position.x, position.y, size.x, size.y) { }

    public static Rect Zero => default;
    public static Rect MinMax(float xMin, float yMin, float xMax, float yMax) => new(xMin, yMin, xMax - xMin, yMax - yMin);

    // Setting one edge leaves the opposite one where it is.
    public float XMin { readonly get => x; set => (width, x) = (width + x - value, value); }
    public float YMin { readonly get => y; set => (height, y) = (height + y - value, value); }
    public float XMax { readonly get => x + width; set => width = value - x; }
    public float YMax { readonly get => y + height; set => height = value - y; }
    public Vector2 Min { readonly get => new(x, y); set => (XMin, YMin) = (value.x, value.y); }
    public Vector2 Max { readonly get => new(x + width, y + height); set => (XMax, YMax) = (value.x, value.y); }

    // Setting one of these moves or resizes, without touching the other.
    public Vector2 Position { readonly get => new(x, y); set => (x, y) = (value.x, value.y); }
    public Vector2 Size { readonly get => new(width, height); set => (width, height) = (value.x, value.y); }
    public Vector2 Center { readonly get => new(x + width / 2, y + height / 2); set => (x, y) = (value.x - width / 2, value.y - height / 2); }

    public readonly bool Contains(Vector2 p) => p.x >= x && p.x < XMax && p.y >= y && p.y < YMax;
    public readonly bool Overlaps(Rect other) => other.XMax > x && other.x < XMax && other.YMax > y && other.y < YMax;

    /// <returns>the common part, with size 0 when there is none</returns>
    public readonly Rect Intersect(Rect other)
    {
        float left = MathF.Max(x, other.x), bottom = MathF.Max(y, other.y);
        return new(left, bottom, MathF.Max(0, MathF.Min(XMax, other.XMax) - left), MathF.Max(0, MathF.Min(YMax, other.YMax) - bottom));
    }

    public static bool operator ==(Rect a, Rect b) => a.Equals(b);
    public static bool operator !=(Rect a, Rect b) => !a.Equals(b);
    public readonly bool Equals(Rect other) => x == other.x && y == other.y && width == other.width && height == other.height;
    public override readonly bool Equals(object? other) => other is Rect r && Equals(r);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, width, height);
    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x}, {y}, {width} x {height})");
}

/// <summary>A box along the axes, kept as centre and half size.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Bounds(Vector3 center, Vector3 size) : IEquatable<Bounds>
{
    public Vector3 Center = center, Extents = size * 0.5f;

    public static Bounds MinMax(Vector3 min, Vector3 max) => new((min + max) * 0.5f, max - min);

    public Vector3 Size { readonly get => Extents * 2; set => Extents = value * 0.5f; }

    // Setting one corner leaves the opposite one where it is.
    public Vector3 Min { readonly get => Center - Extents; set => this = MinMax(value, Max); }
    public Vector3 Max { readonly get => Center + Extents; set => this = MinMax(Min, value); }

    public void Encapsulate(Vector3 point) => this = MinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));
    public void Encapsulate(Bounds other) => this = MinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
    public void Expand(float amount) => Extents += new Vector3(amount, amount, amount) * 0.5f;

    public readonly bool Contains(Vector3 p)
    {
        var away = p - Center;
        return MathF.Abs(away.x) <= Extents.x && MathF.Abs(away.y) <= Extents.y && MathF.Abs(away.z) <= Extents.z;
    }

    public readonly bool Intersects(Bounds other)
    {
        Vector3 away = other.Center - Center, reach = other.Extents + Extents;
        return MathF.Abs(away.x) <= reach.x && MathF.Abs(away.y) <= reach.y && MathF.Abs(away.z) <= reach.z;
    }

    public readonly Vector3 ClosestPoint(Vector3 p) => Vector3.Max(Min, Vector3.Min(Max, p));
    public readonly float SqrDistance(Vector3 p) => (ClosestPoint(p) - p).SqrLength;

    /// <summary>Where a ray enters the box; 0 when it starts inside.</summary>
    public readonly bool Raycast(in Ray ray, out float distance)
    {
        distance = 0;
        var last = float.PositiveInfinity;
        for (var axis = 0; axis < 3; axis++)
        {
            float from = Center[axis] - ray.Origin[axis], reach = Extents[axis], step = ray.Direction[axis];
            if (MathF.Abs(step) < 1e-12f)
            {
                if (MathF.Abs(from) > reach)
                    return false;
                continue;
            }
            float a = (from - reach) / step, b = (from + reach) / step;
            distance = MathF.Max(distance, MathF.Min(a, b));
            last = MathF.Min(last, MathF.Max(a, b));
            if (distance > last)
                return false;
        }
        return true;
    }

    /// <returns>the box along the axes around this one after a transform without projection</returns>
    public readonly Bounds Transformed(in Matrix4x4 m)
    {
        Bounds result;
        result.Center = m.MultiplyPoint3x4(Center);
        result.Extents = new(
            MathF.Abs(m.m00) * Extents.x + MathF.Abs(m.m01) * Extents.y + MathF.Abs(m.m02) * Extents.z,
            MathF.Abs(m.m10) * Extents.x + MathF.Abs(m.m11) * Extents.y + MathF.Abs(m.m12) * Extents.z,
            MathF.Abs(m.m20) * Extents.x + MathF.Abs(m.m21) * Extents.y + MathF.Abs(m.m22) * Extents.z);
        return result;
    }

    public static bool operator ==(Bounds a, Bounds b) => a.Center == b.Center && a.Extents == b.Extents;
    public static bool operator !=(Bounds a, Bounds b) => !(a == b);
    public readonly bool Equals(Bounds other) => Center.Equals(other.Center) && Extents.Equals(other.Extents);
    public override readonly bool Equals(object? other) => other is Bounds b && Equals(b);
    public override readonly int GetHashCode() => HashCode.Combine(Center, Extents);
    public override readonly string ToString() => $"(center {Center}, size {Size})";
}

/// <summary>A half-line. The direction always has length 1, so that distances along the ray are lengths.</summary>
public readonly struct Ray(Vector3 origin, Vector3 direction)
{
    public readonly Vector3 Origin = origin, Direction = direction.Normalized;

    public Vector3 GetPoint(float distance) => Origin + Direction * distance;
    public override string ToString() => $"(from {Origin}, along {Direction})";
}

/// <summary>The points p with <c>Dot(Normal, p) + Distance == 0</c>.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Plane(Vector3 normal, float distance)
{
    public Vector3 Normal = normal;
    public float Distance = distance;

    public Plane(Vector3 normal, Vector3 point) : this(normal.Normalized, -Vector3.Dot(normal.Normalized, point)) { }

    /// <summary>Through a triangle, whose normal points to where its corners are seen clockwise.</summary>
    public Plane(Vector3 a, Vector3 b, Vector3 c) : this(Vector3.Cross(b - a, c - a), a) { }

    /// <returns>positive on the side that the normal points to</returns>
    public readonly float DistanceTo(Vector3 point) => Vector3.Dot(Normal, point) + Distance;
    public readonly Vector3 ClosestPoint(Vector3 point) => point - Normal * DistanceTo(point);

    /// <summary>Where a ray meets the plane. False when it runs parallel to it or away from it.</summary>
    public readonly bool Raycast(in Ray ray, out float distance)
    {
        var slope = Vector3.Dot(Normal, ray.Direction);
        distance = MathF.Abs(slope) < 1e-9f ? 0 : -DistanceTo(ray.Origin) / slope;
        return distance > 0;
    }

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"(normal {Normal}, distance {Distance})");
}
