using System;
using Brimhold.Engine;
using Quarn.Runtime;

namespace HexTiles;

// Where cells lie in the world, and the other way round. The grid moves with the map's scene object.
public partial class HexTileMap : Behaviour
{
    private const float SquareRootOf3 = 1.7320508f;

    /// <summary>The centre of a cell in the world.</summary>
    public Vector3 HexPositionToWorldPosition(HexCoords cell) => Transform.TransformPoint(cell.GetPositionVector(tileDiameter));

    public Vector3 HexPositionToWorldPosition(int q, int r) => HexPositionToWorldPosition(new HexCoords(q, r));

    /// <summary>The cell under a place, as (q, r).</summary>
    public Vector2Int WorldPositionToHexPosition(Vector3 position)
    {
        var local = Transform.InverseTransformPoint(position);
        if (MapCellLayout != MapCellLayout.HexRect)
            return AxialAt(local);
        var row = Floor(local.z / (tileDiameter * HexMetrics.hexDiameterToRectHeight) + 0.5f);
        var columns = local.x / (tileDiameter * HexMetrics.hexWidthToHeigh);
        // Odd rows begin half a cell further to the right.
        HexCoords.ToAxialFromOffset(Floor((row & 1) == 1 ? columns : columns + 0.5f), row, out var q, out var r);
        return new Vector2Int(q, r);
    }

    /// <summary>The cell under a place; with the layout <see cref="MapCellLayout.HexRect"/> always none.</summary>
    public HexCoords QuantizeVector3ToHexCoords(Vector3 position)
    {
        if (MapCellLayout == MapCellLayout.HexRect)
            return HexCoords.zero;
        var axial = AxialAt(Transform.InverseTransformPoint(position));
        return HexCoords.CreateFromQR(axial.x, axial.y);
    }

    /// <summary>The column and row of the cell under a place; with the layout <see cref="MapCellLayout.HexRect"/> always (0, 0).</summary>
    public Vector2Int QuantizeVector3ToOffset(Vector3 position)
    {
        if (MapCellLayout == MapCellLayout.HexRect)
            return default;
        var axial = AxialAt(Transform.InverseTransformPoint(position));
        HexCoords.ToOffsetFromAxial(axial.x, axial.y, out var x, out var z);
        return new Vector2Int(x, z);
    }

    /// <summary>The centre of the cell under a place.</summary>
    public Vector3 QuantizePositionToHexGrid(Vector3 position) => HexPositionToWorldPosition(QuantizeVector3ToHexCoords(position));

    /// <summary>Like the cell, but between whole numbers. They are reached in a hexagon's centre, but in a square's lower left corner.</summary>
    public Vector2 WorldPositionToFractionalGrid(Vector3 position)
    {
        if (MapCellLayout == MapCellLayout.HexRect)
        {
            Log.Warn("WorldPositionToFractionalGrid基于六边形的长方形的函数未实现");
            return default;
        }
        return FractionalAt(Transform.InverseTransformPoint(position));
    }

    /// <summary>The way back from <see cref="WorldPositionToFractionalGrid"/>.</summary>
    public Vector3 FractionalGridToWorldPosition(float fQ, float fR)
    {
        var local = Vector3.Zero;
        switch (MapCellLayout)
        {
            case MapCellLayout.Hex:
                Log.Warn("FractionalGridToWorldPosition基于六边形的的函数未验证");
                var half = tileDiameter * 0.5f;
                local = new Vector3((fR * 0.5f + fQ) * (half * SquareRootOf3), 0, half * 3 * 0.5f * fR);
                break;
            case MapCellLayout.HexRect:
                Log.Warn("FractionalGridToWorldPosition基于六边形的长方形的函数未实现");
                break;
            default:
                local = new Vector3((fQ - 0.5f) * tileDiameter, 0, (fR - 0.5f) * tileDiameter);
                break;
        }
        return Transform.TransformPoint(local);
    }

    private static Vector2Int AxialAt(Vector3 local)
    {
        var place = FractionalAt(local);
        if (MapCellLayout == MapCellLayout.Rectangle)
            return new Vector2Int(Floor(place.x), Floor(place.y));
        FractionalHex.HexRound(place.x, place.y, out var q, out var r);
        return new Vector2Int(q, r);
    }

    private static Vector2 FractionalAt(Vector3 local)
    {
        var half = tileDiameter * 0.5f;
        return MapCellLayout == MapCellLayout.Rectangle
            ? new Vector2((local.x + half) / tileDiameter, (local.z + half) / tileDiameter)
            : new Vector2((local.x * SquareRootOf3 / 3 - local.z / 3) / half, local.z * 2 / 3 / half);
    }

    private static int Floor(float value) => (int)MathF.Floor(value);
}
