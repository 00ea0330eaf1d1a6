using System;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>A cell with a height. Sorted by column, then by row, as long as rows stay below 5000.</summary>
public class HexPosition : IComparable<HexPosition>
{
    public HexCoords Coordinates;
    public float Elevation;

    public HexPosition()
    {
    }

    public HexPosition(HexCoords coordinates, float elevation) => (Coordinates, Elevation) = (coordinates, elevation);

    /// <summary>As if all cells were hexagons.</summary>
    public Vector3 GetPositionVector(float hexWidth)
    {
        var half = hexWidth * 0.5f;
        return new Vector3(half * 1.7320508f * (Coordinates.R * 0.5f + Coordinates.Q), Elevation, half * 3 * 0.5f * Coordinates.R);
    }

    public int CompareTo(HexPosition? other) => other is null ? 1 : Order.CompareTo(other.Order);

    private int Order => Coordinates.R + Coordinates.Q * 10000;
}
