using Brimhold.Engine;

namespace HexTiles;

/// <summary>The size of the open map.</summary>
public static class WorldMapDesc
{
    public static string? MapID;

    /// <summary>Columns and rows of cells.</summary>
    public static int tileResoX = 1500;
    public static int tileResoZ = 1500;
}

/// <summary>To which area each cell of a map belongs. A map that has it doesn't need its chunks for the question.</summary>
public class MapAreaData : DataAsset
{
    public ushort _version;
    public ushort _mapWidth;
    public ushort _mapHeight;
    public ushort[]? _tileArea;

    /// <summary>Makes room for the current size. All cells belong to area 0 then.</summary>
    public void Initialize() => _tileArea = new ushort[_mapWidth * _mapHeight];

    /// <summary>Whether the cell lies on the map, and the asset really knows it.</summary>
    internal bool Has(int x, int z) => (uint)x < _mapWidth && (uint)z < _mapHeight && x + z * _mapWidth < _tileArea?.Length;

    public ushort GetValue(int x, int z) => _tileArea![x + z * _mapWidth];

    public void SetValue(int x, int z, ushort value) => _tileArea![x + z * _mapWidth] = value;
}
