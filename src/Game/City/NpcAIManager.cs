using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;
using Quarn.Runtime.Driving.AStar;

namespace Brimhold.Game.City;

/// <summary>What lies on a cell of the city.</summary>
public enum BlockType
{
    Empty = 0,
    /// <summary>Belongs to a building, but one can walk there.</summary>
    BuildingExtraOccupy = 1,
    Road = 5,
    Building = 10,
    Lock = 999,
}

/// <summary>
/// Leads the people of the city, whom the scripts know by numbers other than 0, and knows the grid on which they find their ways.
/// What concerns somebody unknown is ignored.
/// </summary>
public partial class NpcAIManager : TSingleton<NpcAIManager>
{
    /// <summary>What an ordinary step costs, in tenths.</summary>
    public const short EmptyTerrainCost = 10;

    private const string Tuning = "ResCollectionPrefab";

    private readonly Dictionary<int, InnerCityRole> _roleDict = [];
    private Transform? _parent;

    /// <summary>By the cell's index; null before <see cref="Init"/>.</summary>
    private Dictionary<int, Node>? _map2D;
    private Vector3 _originalPos;
    private float _gridSize = 7;
    private int _mapLength, _mapWidth;
    private ResCollectionAnimationData? _resCollectionAnimationData;

    /// <summary>Lays the grid, on which nobody can walk yet. Until the parent has gone with its scene, only the first call counts.</summary>
    /// <param name="parent">Of all who live in the city.</param>
    /// <param name="tileData">The keys of the inner tables are the indexes of the cells.</param>
    /// <param name="mapLength">Columns.</param>
    /// <param name="mapWidth">Rows.</param>
    public void Init(Transform? parent, Dictionary<int, Dictionary<int, int>> tileData, int mapLength, int mapWidth)
    {
        if (_map2D is not null && _parent is not { IsDestroyed: true })
            return;
        if (mapLength <= 0 || mapWidth <= 0)
            throw new ArgumentException($"The city can't have {mapLength} columns and {mapWidth} rows");
        // Whoever lived in a city that has gone would keep his number from somebody here.
        if (_map2D is not null)
            RemoveAll();
        var count = 0;
        foreach (var area in tileData.Values)
            count += area.Count;
        _map2D = new Dictionary<int, Node>(count);
        foreach (var area in tileData.Values)
        {
            foreach (var index in area.Keys)
                _map2D[index] = new Node((short)(index % mapLength), (short)(index / mapLength), false, mapLength);
        }
        (_parent, _mapLength, _mapWidth) = (parent, mapLength, mapWidth);
        if (_resCollectionAnimationData)
            return;
        Borrowed.Ask(Tuning, false, found =>
        {
            found.DontDestroyOnLoad();
            _resCollectionAnimationData = found.GetComponent<ResCollectionAnimationData>();
        });
    }

    /// <summary>Places the grid and opens cells.</summary>
    /// <param name="mapTileData">By the indexes of the cells; the values don't matter.</param>
    /// <param name="gridSize">World units along a cell's side.</param>
    /// <param name="originalPos">The outer corner of cell (0, 0).</param>
    public void InitMapData(Dictionary<int, int> mapTileData, int gridSize, Vector3 originalPos)
    {
        (_originalPos, _gridSize) = (originalPos, gridSize);
        if (_map2D is null)
            return;
        foreach (var index in mapTileData.Keys)
            RefreshTileData(index % _mapLength, index / _mapLength, 0, EmptyTerrainCost);
    }

    /// <summary>Says what lies on a cell.</summary>
    /// <param name="block">A <see cref="BlockType"/>. Buildings can be entered where there is a cost.</param>
    /// <param name="terrainCost">Of a step there, in tenths; empty ground always has <see cref="EmptyTerrainCost"/>.</param>
    public void RefreshTileData(int Q, int R, int block, int terrainCost)
    {
        // What stands over the edge mustn't close a cell on the other side.
        if (CellAt(Q, R) is not { } node)
            return;
        node.Walkable = block < (int)BlockType.Building || terrainCost > 0;
        node.TerrainCost = block < (int)BlockType.Road ? EmptyTerrainCost : (short)terrainCost;
    }

    /// <summary>For scripts that tell of it; makes no difference.</summary>
    public void ChangeBlockStatus(int Q, int R, int block, int terrainCost)
    {
    }

    /// <inheritdoc cref="ChangeBlockStatus"/>
    public void InitBlockData(Dictionary<int, Dictionary<int, int>>? tileData, int[]? mapTileData, int zeroIndexValue)
    {
    }

    /// <inheritdoc cref="ChangeBlockStatus"/>
    public void SetBlockVisible(bool visible)
    {
    }

    public int ConvertGridToIndex(int gridX, int gridZ) => gridX + gridZ * _mapLength;

    public bool CheckPosValid(int x, int z) => (uint)x < (uint)_mapLength && (uint)z < (uint)_mapWidth;

    /// <returns>The middle of the cell, at height 0.</returns>
    public Vector3 TransformGridToPosition(int gridX, int gridZ) =>
        new((gridX + 0.5f) * _gridSize + _originalPos.x, 0, (gridZ + 0.5f) * _gridSize + _originalPos.z);

    public Vector2 TransformPositionToGrid(Vector3 pos) =>
        new(MathF.Floor((pos.x - _originalPos.x) / _gridSize), MathF.Floor((pos.z - _originalPos.z) / _gridSize));

    /// <returns>null until it has been loaded.</returns>
    public ResCollectionAnimationData? GetResAnimationData() => _resCollectionAnimationData;

    protected override void OnDispose()
    {
        RemoveAll();
        if (_resCollectionAnimationData)
            Borrowed.Return(_resCollectionAnimationData.GameObject);
        (_parent, _map2D, _resCollectionAnimationData) = (null, null, null);
        (_originalPos, _gridSize, _mapLength, _mapWidth) = (Vector3.Zero, 7, 0, 0);
    }

    private Node? CellAt(int x, int z) => CheckPosValid(x, z) ? _map2D?.GetValueOrDefault(ConvertGridToIndex(x, z)) : null;

    private InnerCityRole? Role(int id) => _roleDict.GetValueOrDefault(id);
}
