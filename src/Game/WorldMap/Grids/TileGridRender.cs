using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Grids of pictures on the ground, by their numbers. An unknown number does nothing.</summary>
public class TileGridRender
{
    private readonly Dictionary<int, TileGridRenderItem> _renderMap = [];
    private int _count;

    static TileGridRender() => GameSession.Ending += Instance.Clear;

    public static TileGridRender Instance { get; } = new();

    /// <param name="obj">Has a mesh filter and a renderer, and goes with the grid.</param>
    /// <returns>The grid's number, from 1 on.</returns>
    public int Init(GameObject obj, int atlasID)
    {
        var made = new TileGridRenderItem();
        made.Init(obj, atlasID);
        _renderMap.Add(++_count, made);
        return _count;
    }

    /// <inheritdoc cref="TileGridRenderItem.AddTileData"/>
    public void AddTileData(int index, int q, int r, int spriteId, float alpha) => Find(index)?.AddTileData(q, r, spriteId, alpha);

    public void RemoveTileData(int index, int q, int r) => Find(index)?.RemoveTileData(q, r);

    /// <summary>Shows what was changed.</summary>
    public void RebuildMesh(int index) => Find(index)?.RebuildMesh();

    /// <summary>Empties the grid and keeps it.</summary>
    public void ClearData(int index) => Find(index)?.ClearData();

    /// <summary>Ends the grid, with its scene object.</summary>
    public void ClearByKey(int index)
    {
        if (_renderMap.Remove(index, out var grid))
            grid.Clear();
    }

    public void SetVisible(int index, bool value) => Find(index)?.SetVisible(value);

    public bool IsInit(int index) => Find(index) is { IsInit: true };

    public void Clear()
    {
        foreach (var grid in _renderMap.Values)
            grid.Clear();
        _renderMap.Clear();
        _count = 0;
    }

    private TileGridRenderItem? Find(int index) => _renderMap.GetValueOrDefault(index);
}
