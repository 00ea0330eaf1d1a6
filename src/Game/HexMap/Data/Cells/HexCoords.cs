using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>
/// Names one cell of the map: axial as (<see cref="Q"/>, <see cref="R"/>), and as column and row (<see cref="X"/>, <see cref="Z"/>).
/// Only the axial pair counts when cells are compared.
/// </summary>
public struct HexCoords : IEquatable<HexCoords>
{
    private const int Nowhere = -9999;

    /// <summary>The widest range that also has cells beside the map.</summary>
    private const int FreeRange = 200;

    private static readonly HexCoords s_Zero = CreateFromQR(Nowhere, Nowhere);
    private static readonly List<HexCoords> _rangeResults = [];

    public int Q;

    /// <summary>Grows towards the north, +z in the world.</summary>
    public int R;

    /// <summary>Always 0.</summary>
    public int S;

    /// <summary>The column; 0 in cells that the constructor made.</summary>
    public int X;

    /// <summary>The row; 0 in cells that the constructor made.</summary>
    public int Z;

    public HexCoords(int q, int r)
    {
        Q = q;
        R = r;
    }

    /// <summary>Stands for no cell. It is not (0, 0).</summary>
    public static HexCoords zero => s_Zero;

    private static bool IsRectangle => HexTileMap.MapCellLayout == MapCellLayout.Rectangle;

    public static HexCoords CreateFromQR(int q, int r)
    {
        var cell = new HexCoords(q, r);
        ToOffsetFromAxial(q, r, out cell.X, out cell.Z);
        return cell;
    }

    public static HexCoords CreateFromOffset(int x, int z)
    {
        ToAxialFromOffset(x, z, out var q, out var r);
        return new HexCoords(q, r) { X = x, Z = z };
    }

    /// <summary>The cell that was packed by the conversion to a 64-bit number.</summary>
    public static HexCoords CreateFromBit(long number) => CreateFromQR((short)number, (int)number >> 16);

    /// <summary>Packs the cell into one number for scripts. Only 16 bits of each coordinate are kept.</summary>
    public static explicit operator long(HexCoords cell) => (cell.R << 16) | (cell.Q & 0xFFFF);

    public static void ToOffsetFromAxial(int q, int r, out int x, out int z)
    {
        x = IsRectangle ? q : q + (r >> 1);
        z = r;
    }

    public static void ToAxialFromOffset(int x, int z, out int q, out int r)
    {
        q = IsRectangle ? x : x - (z >> 1);
        r = z;
    }

    public readonly Vector2Int ToOffset()
    {
        ToOffsetFromAxial(Q, R, out var x, out var z);
        return new Vector2Int(x, z);
    }

    public static HexCoords operator +(HexCoords a, HexCoords b) => CreateFromQR(a.Q + b.Q, a.R + b.R);

    public static HexCoords operator -(HexCoords a, HexCoords b) => CreateFromQR(a.Q - b.Q, a.R - b.R);

    public readonly HexCoords Scale(int k) => CreateFromQR(k * Q, k * R);

    /// <summary>How many steps from cell to cell lie between the two.</summary>
    public readonly int Distance(HexCoords other)
    {
        var dq = Q - other.Q;
        var dr = R - other.R;
        return IsRectangle
            ? Math.Max(Math.Abs(dq), Math.Abs(dr))
            : (Math.Abs(dq) + Math.Abs(dq + dr) + Math.Abs(dr)) / 2;
    }

    public void Reset() => this = default;

    /// <summary>Makes this no cell, equal to <see cref="zero"/>.</summary>
    public void Empty() => this = new HexCoords(Nowhere, Nowhere);

    /// <summary>
    /// All cells up to this distance; of a very wide range only those on the map. The next call fills the same list anew, so copy
    /// what must last.
    /// </summary>
    public readonly List<HexCoords> CoordinateRange(int range)
    {
        if (range < 0)
            throw new ArgumentOutOfRangeException(nameof(range), "Range must be at least 0");
        _rangeResults.Clear();
        if (range == 0)
        {
            _rangeResults.Add(this);
            return _rangeResults;
        }
        if (range > FreeRange)
        {
            AddCellsOfTheMap(range);
            return _rangeResults;
        }
        if (IsRectangle)
        {
            for (var dq = -range; dq <= range; dq++)
            {
                for (var dr = -range; dr <= range; dr++)
                    _rangeResults.Add(CreateFromQR(Q + dq, R + dr));
            }
            return _rangeResults;
        }
        for (var dq = -range; dq <= range; dq++)
        {
            var last = Math.Max(-range, -range - dq);
            for (var dr = Math.Min(range, range - dq); dr >= last; dr--)
                _rangeResults.Add(CreateFromQR(Q + dq, R + dr));
        }
        return _rangeResults;
    }

    /// <summary>The cells at exactly this distance, in a new list: around from the southwest, against the clock.</summary>
    public readonly List<HexCoords> Ring(int radius)
    {
        if (radius < 0)
            throw new ArgumentOutOfRangeException(nameof(radius), "Range must be at least 0");
        if (radius == 0)
            return [this];
        return IsRectangle
            ? Walk(CreateFromQR(Q - radius, R - radius), 2 * radius, [Rectside.East, Rectside.North, Rectside.West, Rectside.South])
            : Walk(CreateFromQR(Q, R - radius), radius, Hexside.HexsideList);
    }

    private readonly void AddCellsOfTheMap(int range)
    {
        for (var z = 0; z < WorldMapDesc.tileResoZ; z++)
        {
            for (var x = 0; x < WorldMapDesc.tileResoX; x++)
            {
                var cell = CreateFromOffset(x, z);
                if (Distance(cell) <= range)
                    _rangeResults.Add(cell);
            }
        }
    }

    private static List<HexCoords> Walk(HexCoords cell, int steps, IReadOnlyList<Gridside> sides)
    {
        var cells = new List<HexCoords>(steps * sides.Count);
        foreach (var side in sides)
        {
            for (var i = 0; i < steps; i++)
            {
                cells.Add(cell);
                cell = cell.GetNeighbor(side);
            }
        }
        return cells;
    }

    public readonly HexCoords GetNeighbor(Gridside side) => this + Grid_side(side);

    public static void GetNeighbor(int Q, int R, out int X, out int Z, Gridside side)
    {
        var step = Grid_side(side);
        ToOffsetFromAxial(Q + step.Q, R + step.R, out X, out Z);
    }

    public static HexCoords Grid_side(Gridside side) => GridMetrics.Grid_side(side);

    /// <summary>The cell's centre in the map's own space.</summary>
    /// <param name="hexWidth">From corner to opposite corner, or the side of a square.</param>
    public readonly Vector3 GetPositionVector(float hexWidth)
    {
        if (IsRectangle)
            return new Vector3(Q * hexWidth, 0, R * hexWidth);
        var h = hexWidth * 0.5f;
        return new Vector3(h * 1.7320508f * (R * 0.5f + Q), 0, h * 3 * 0.5f * R);
    }

    public static bool operator ==(HexCoords a, HexCoords b) => a.Q == b.Q && a.R == b.R;

    public static bool operator !=(HexCoords a, HexCoords b) => !(a == b);

    public readonly bool Equals(HexCoords other) => this == other;

    public override readonly bool Equals(object? obj) => obj is HexCoords other && this == other;

    public override readonly int GetHashCode() => (17 * 23 + Q) * 23 + R;

    public override readonly string ToString() => $"(q={Q}, r={R})";

    public readonly string ToOffsetString() => $"(x={X}, z={Z})";
}

/// <summary>Finds the hexagon that a fractional axial position lies in.</summary>
public struct FractionalHex
{
    public double q;
    public double r;
    public double s;

    public static void HexRound(float fQ, float fR, out int Q, out int R)
    {
        var fS = -fQ - fR;
        var q = (int)Math.Round((double)fQ);
        var r = (int)Math.Round((double)fR);
        var s = (int)Math.Round((double)fS);
        var errorQ = Math.Abs(q - fQ);
        var errorR = Math.Abs(r - fR);
        var errorS = Math.Abs(s + fQ + fR);
        // The three must add up to 0: the one that was rounded furthest gives way.
        if (errorQ > errorR && errorQ > errorS)
            q = -r - s;
        else if (errorR > errorS)
            r = -q - s;
        Q = q;
        R = r;
    }
}
