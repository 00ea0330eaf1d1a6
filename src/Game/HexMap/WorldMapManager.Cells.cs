using System;
using System.Collections.Generic;
using Brimhold.Engine;
using HexTiles;
using Quarn.Runtime;

namespace Brimhold.Game.HexMap;

// What lies on cells, and how they are marked.
public partial class WorldMapManager
{
    /// <summary>Shapes of several cells, as steps from the one where they stand. Shape 0 is a single cell.</summary>
    private Dictionary<int, List<Vector2Int>>? m_CityShape;

    /// <summary>Used again by each call; null outside the map.</summary>
    private List<HexCoords>? m_lstRange;

    public HexGridData? GetFieldInfoByHex(int q, int r) => m_map ? m_map.GetFieldInfoByHex(q, r) : null;

    public HexGridData? GetFieldInfoByWorld(Vector3 vWorld) => m_map ? m_map.GetFieldInfoByWorld(vWorld) : null;

    /// <returns>A <see cref="MapLandformType"/>.</returns>
    public int GetLandFormType(int q, int r) => m_map ? (int)m_map.GetMapLandform(HexCoords.CreateFromQR(q, r)) : 0;

    /// <returns>A landform that at least so many cells around the view's centre have, else -1.</returns>
    public int GetLandFormInView(int viewRadius, int num) =>
        Ask(nameof(GetLandFormInView), -1, map => map.GetLandFormInView(viewRadius, num));

    /// <returns>The cells in view, as steps from the view's centre. The next call fills the same list anew.</returns>
    public List<Vector2Int>? GetVisibleGrids() => Ask(nameof(GetVisibleGrids), null, map => map.GetVisibleGrids());

    /// <returns>999 for a cell of no province.</returns>
    public ushort GetFieldProvince(int q, int r) =>
        Ask(nameof(GetFieldProvince), CommonDefine.MapConfig.Default_ProvinceID, map => map.GetFieldProvince(q, r));

    /// <summary>Adds a cell to a shape. Entering a map forgets all of them.</summary>
    public void SetCityShapeCfg(int shapeType, int q, int r)
    {
        m_CityShape ??= [];
        if (!m_CityShape.TryGetValue(shapeType, out var shape))
            m_CityShape[shapeType] = shape = [];
        shape.Add(new Vector2Int(q, r));
    }

    /// <summary>Lights up a shape's cells, and only those that it lists.</summary>
    /// <param name="type">Each type is a highlight of its own.</param>
    /// <param name="isReset">Forgets first what this highlight has shown.</param>
    public void SetTileSelect(ushort type, int q, int r, int shapeType, bool isReset)
    {
        if (m_lstRange is null || !m_map)
        {
            WarnOutside(nameof(SetTileSelect));
            return;
        }
        m_lstRange.Clear();
        if (m_CityShape?.GetValueOrDefault(shapeType) is not { } shape)
            return;
        foreach (var step in shape)
            m_lstRange.Add(HexCoords.CreateFromQR(q + step.x, r + step.y));
        m_map.SetTileHighLight(type, m_lstRange, true, isReset);
    }

    /// <param name="tileList">Entries with "q" and "r"; others are passed over.</param>
    /// <inheritdoc cref="SetTileSelect"/>
    public void SetMultiTileSelect(ushort type, List<Dictionary<string, int>?> tileList, bool isReset)
    {
        if (m_lstRange is null)
        {
            WarnOutside(nameof(SetMultiTileSelect));
            return;
        }
        m_lstRange.Clear();
        foreach (var tile in tileList)
        {
            if (tile is not null && tile.TryGetValue("q", out var q) && tile.TryGetValue("r", out var r))
                m_lstRange.Add(HexCoords.CreateFromQR(q, r));
        }
        if (m_map)
            m_map.SetTileHighLight(type, m_lstRange, true, isReset);
    }

    /// <param name="isReset">Clears the whole highlight.</param>
    public void ClearTileSelect(ushort type, int q, int r, bool isReset) => Ask(nameof(ClearTileSelect), false, map =>
    {
        map.SetTileHighLight(type, q, r, false, 0, isReset);
        return true;
    }, warns: true);

    public bool IsTileSelect(ushort type, int q, int r) =>
        Ask(nameof(IsTileSelect), false, map => map.IsTileHighLight(type, HexCoords.CreateFromQR(q, r)), warns: true);

    /// <summary>Marks a shape's cells and the one where it stands; all cells of a city if one stands there.</summary>
    /// <param name="tileStatus">Bits of <see cref="HexTileStatus"/>.</param>
    /// <param name="bAdd">Sets the bits, else clears them.</param>
    public void SetTileStatus(int q, int r, int shapeType, int tileStatus, bool bAdd)
    {
        if (m_lstRange is null)
            return;
        m_lstRange.Clear();
        if (m_CityShape?.GetValueOrDefault(shapeType) is not { } shape)
            return;
        m_lstRange.Add(HexCoords.CreateFromQR(q, r));
        foreach (var step in shape)
        {
            if (step != default)
                m_lstRange.Add(HexCoords.CreateFromQR(q + step.x, r + step.y));
        }
        if (m_map)
            m_map.SetTileStatus(m_lstRange, tileStatus, bAdd);
    }

    /// <summary>Marks the cells around one for the view from far above.</summary>
    public void SetMapViewStatus(int q, int r, int range, bool bAdd) => Ask(nameof(SetMapViewStatus), false, map =>
    {
        map.SetMapViewStatus(q, r, range, bAdd);
        return true;
    }, warns: true);

    private static void WarnOutside(string operation) => Log.Warn("地图还未激活或者已失效，不能调用{0}", operation);

    /// <summary>Scripts ask these at any time: a failure counts as having no map.</summary>
    private T Ask<T>(string operation, T none, Func<HexTileMap, T> ask, bool warns = false)
    {
        if (!m_map)
        {
            if (warns)
                WarnOutside(operation);
            return none;
        }
        try
        {
            return ask(m_map);
        }
        catch (Exception e)
        {
            Log.Error("{0} - Error {1}", operation, e.Message);
            return none;
        }
    }
}
