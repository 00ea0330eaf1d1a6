using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>One highlight: a set of cells that light up together, drawn by the <see cref="HexMeshChunk"/> of its instance.</summary>
public class OutlineObject : ResObject
{
    /// <summary>Pulses.</summary>
    public const ushort TYPE_SELECT = 1;

    /// <summary>Goes by itself after some seconds.</summary>
    public const ushort TYPE_HINT = 2;

    public const ushort TYPE_HINT_LOOP = 3;

    /// <summary>Above the ground, so that the highlight isn't hidden by it.</summary>
    private static readonly Vector3 height = new(0, 0.052f, 0);

    private readonly HashSet<HexCoords> _tiles = [];
    private Transform? root;

    public bool IsEmptyTiles => _tiles.Count == 0;

    /// <summary>What draws the highlight, once it has arrived.</summary>
    public Renderer? Renderer { get; private set; }

    /// <summary>It answers a click.</summary>
    protected override bool CanWait => false;

    private HexMeshChunk? Chunk => go != null ? go.GetComponent<HexMeshChunk>() : null;

    public static OutlineObject Create(ResProto proto, Transform root)
    {
        var made = Create<OutlineObject>(proto);
        made.root = root;
        return made;
    }

    public override void Clear()
    {
        Chunk?.Hide();
        base.Clear();
        _tiles.Clear();
        Renderer = null;
    }

    public void AddTiles(List<HexCoords> tiles)
    {
        var before = _tiles.Count;
        _tiles.UnionWith(tiles);
        if (_tiles.Count != before)
            SyncTiles();
    }

    public void RemoveTiles(List<HexCoords> tiles)
    {
        var before = _tiles.Count;
        _tiles.ExceptWith(tiles);
        if (_tiles.Count != before)
            SyncTiles();
    }

    public bool ContainTile(HexCoords cell) => _tiles.Contains(cell);

    protected override void ApplyData()
    {
        Place(root, pos);
        go!.Transform.LocalPosition = pos + height;
        Renderer = go.GetComponent<Renderer>();
        SyncTiles();
    }

    private void SyncTiles()
    {
        if (Chunk is not { } chunk)
            return;
        chunk.ClearTiles();
        foreach (var cell in _tiles)
            chunk.AddTile(cell);
    }
}
