using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>A cell, or an offset between cells. Larger numbers keep their low 16 bits.</summary>
public struct Vector2Short : IEquatable<Vector2Short>
{
    public short x, y;

    public Vector2Short(short x, short y) => (this.x, this.y) = (x, y);

    public Vector2Short(int x, int y) : this((short)x, (short)y)
    {
    }

    public Vector2Short(Vector2Int cell) : this(cell.x, cell.y)
    {
    }

    public static implicit operator Vector2Int(Vector2Short cell) => new(cell.x, cell.y);

    public static bool operator ==(Vector2Short a, Vector2Short b) => a.Equals(b);

    public static bool operator !=(Vector2Short a, Vector2Short b) => !a.Equals(b);

    public readonly bool Equals(Vector2Short other) => x == other.x && y == other.y;

    public override readonly bool Equals(object? other) => other is Vector2Short cell && Equals(cell);

    public override readonly int GetHashCode() => (ushort)x | (y << 16);

    public override readonly string ToString() => $"({x}, {y})";
}

/// <summary>A point of an island's outline.</summary>
public struct Vector3Short_2 : IEquatable<Vector3Short_2>
{
    public short x, y, z;

    public Vector3Short_2(short x, short y, short z) => (this.x, this.y, this.z) = (x, y, z);

    public Vector3Short_2(int x, int y, int z) : this((short)x, (short)y, (short)z)
    {
    }

    public readonly bool Equals(Vector3Short_2 other) => x == other.x && y == other.y && z == other.z;

    public override readonly bool Equals(object? other) => other is Vector3Short_2 point && Equals(point);

    public override readonly int GetHashCode() => HashCode.Combine(x, y, z);
}

/// <summary>A position in tenths of a world unit. What lies beyond 16 bits wraps.</summary>
public class Vector3Short
{
    public short x, y, z;

    public Vector3Short()
    {
    }

    public Vector3Short(Vector3 position) : this(position.x, position.y, position.z)
    {
    }

    public Vector3Short(float fx, float fy, float fz) => (x, y, z) = (Tenths(fx), Tenths(fy), Tenths(fz));

    private static short Tenths(float length) => (short)(int)(length * 10);
}

/// <summary>One piece of a map that is loaded in pieces.</summary>
/// <param name="levelID">Index into <see cref="MapInfo.LODList"/>.</param>
/// <param name="clipID">Column and row of the piece on its level.</param>
public readonly record struct ClipIndex(int mapID, int levelID, Vector2Int clipID);
