using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;

namespace Brimhold.Game.City;

/// <summary>One area of the grid.</summary>
public class InnerCityGridItem(InnerCityGridMesh mesh, GameObject attachObj)
{
    public int Id;

    internal readonly InnerCityGridMesh _hudMesh = mesh;
    internal readonly Dictionary<long, HUDVertex> _vertexList = [];
    internal readonly GameObject _attachObj = attachObj;
}

/// <summary>
/// Shows the city's cells as squares while something is built or moved, in areas that are shown each for itself. Cells that come or go
/// are seen after the next rebuild.
/// </summary>
public class InnerCityGridRender
{
    private static InnerCityGridRender? instance;

    private readonly Dictionary<int, InnerCityGridItem> _gridItemDict = [];

    /// <summary>The areas that have changed since the last rebuild.</summary>
    private readonly HashSet<int> _rebuildAreaDict = new(6);
    private bool _bIsInit;
    private float _halfGridSize = 3.5f;
    private GameObject? _parent;

    static InnerCityGridRender() => GameSession.Ended += () =>
    {
        instance?.Clear();
        instance = null;
    };

    public static InnerCityGridRender Instance => instance ??= new InnerCityGridRender();

    /// <summary>Only the first call counts, until the grid is cleared.</summary>
    /// <param name="gridSize">World units along a cell's side.</param>
    /// <param name="tileData">The areas of cells, by the cells' indexes.</param>
    public void Init(float gridSize, int mapLength, Dictionary<int, int> tileData)
    {
        if (_bIsInit)
            return;
        (_bIsInit, _halfGridSize) = (true, gridSize / 2);
        _parent = WorldLayers.Create("InnerCityGridContainer");
        foreach (var (index, area) in tileData)
            AddTileData(area, index % mapLength, index / mapLength);
    }

    public void AddTileData(int id, int q, int r)
    {
        if (!_bIsInit)
            return;
        var area = _gridItemDict.TryGetValue(id, out var known) ? known : MakeArea(id);
        var key = TileGrid.KeyOf(q, r);
        if (area._vertexList.ContainsKey(key))
            return;
        var cell = HUDVertex.QueryVertex();
        cell.WorldPos = NpcAIManager.Instance.TransformGridToPosition(q, r);
        (cell.SpriteID, cell.hudMesh, cell.Offset) = (0, area._hudMesh, new Vector2(_halfGridSize, _halfGridSize));
        area._hudMesh.PushHUDVertex(cell);
        area._vertexList.Add(key, cell);
        _rebuildAreaDict.Add(id);
    }

    public void RemoveTileData(int id, int q, int r)
    {
        if (!_gridItemDict.TryGetValue(id, out var area) || !area._vertexList.Remove(TileGrid.KeyOf(q, r), out var cell))
            return;
        HUDVertex.Drop(cell);
        _rebuildAreaDict.Add(id);
    }

    /// <summary>Rebuilds all areas that have changed.</summary>
    /// <param name="id">Makes no difference.</param>
    public void RebuildMesh(int id) => RebuildAllMesh();

    /// <inheritdoc cref="RebuildMesh"/>
    public void RebuildAllMesh()
    {
        foreach (var id in _rebuildAreaDict)
        {
            if (_gridItemDict.TryGetValue(id, out var area))
                area._hudMesh.UpdateLogic();
        }
        _rebuildAreaDict.Clear();
    }

    /// <summary>Takes all cells out of an area.</summary>
    public void ClearVertex(int id)
    {
        if (!_gridItemDict.TryGetValue(id, out var area))
            return;
        foreach (var cell in area._vertexList.Values)
            HUDVertex.Drop(cell);
        area._vertexList.Clear();
        _rebuildAreaDict.Add(id);
    }

    public void ClearAllVertex()
    {
        foreach (var id in _gridItemDict.Keys)
            ClearVertex(id);
    }

    /// <summary>Takes the grid away.</summary>
    public void Clear()
    {
        ClearAllVertex();
        foreach (var area in _gridItemDict.Values)
            area._hudMesh.Release();
        _gridItemDict.Clear();
        _rebuildAreaDict.Clear();
        // At once, or a grid that is laid in the same frame would find the old container and go with it.
        EngineObject.DestroyNow(_parent);
        (_parent, _bIsInit) = (null, false);
    }

    /// <summary>Takes all cells away; the areas stay for the next <see cref="Init"/>.</summary>
    public void ClearData()
    {
        ClearAllVertex();
        _bIsInit = false;
    }

    public void SetVisible(int id, bool value)
    {
        if (_gridItemDict.TryGetValue(id, out var area) && area._attachObj)
            area._attachObj.SetActive(value);
    }

    public void SetAllVisible(bool value)
    {
        foreach (var id in _gridItemDict.Keys)
            SetVisible(id, value);
    }

    /// <summary>Colours the ground under what is to be built: red where it can't stand.</summary>
    /// <param name="id">Makes no difference.</param>
    /// <param name="row">Cells along its side.</param>
    public void UpdateGridColor(int id, Vector3 pos, float row, bool isBlock)
    {
        foreach (var area in _gridItemDict.Values)
            area._hudMesh.UpdateGridColor(pos, _halfGridSize * row, isBlock);
    }

    private InnerCityGridItem MakeArea(int id)
    {
        var mesh = new InnerCityGridMesh();
        mesh.SetAtlasIDForMapHud(0, 0);
        var shown = new GameObject($"MapGrid_{id}");
        shown.SetActive(false);
        shown.Transform.SetParent(_parent!.Transform, false);
        shown.AddComponent<MeshFilter>().Mesh = mesh.m_Mesh;
        shown.AddComponent<MeshRenderer>().SharedMaterial = mesh.m_mat;
        var area = new InnerCityGridItem(mesh, shown);
        _gridItemDict.Add(id, area);
        return area;
    }
}
