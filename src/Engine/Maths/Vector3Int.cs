/*
 * Carries three ints that compare exactly: == and != go through Equals, and the hash is built from
 * the same three fields, so equal values hash alike and can serve as dictionary keys.
 */
using System;

namespace Brimhold.Engine;

/// <summary>Three whole numbers, such as a size with a count.</summary>
public struct Vector3Int(int x, int y, int z) : IEquatable<Vector3Int>
{
    public int x = x, y = y, z = z;

    public static bool operator ==(Vector3Int a, Vector3Int b) => a.Equals(b);
    public static bool operator !=(Vector3Int a, Vector3Int b) => !a.Equals(b);

    public readonly bool Equals(Vector3Int other) => x == other.x && y == other.y && z == other.z;
    public override readonly bool Equals(object? other) => other is Vector3Int v && Equals(v);
    public override readonly int GetHashCode() => HashCode.Combine(x, y, z);
    public override readonly string ToString() => $"({x}, {y}, {z})";
}
