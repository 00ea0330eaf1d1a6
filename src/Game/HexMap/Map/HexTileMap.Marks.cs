using System.Collections.Generic;

namespace HexTiles;

// Cells that an author has marked. The game itself reads none of these sets.
public partial class HexTileMap
{
    private readonly HashSet<HexCoords> _highlightedTiles = [], _editorMarkTiles = [], _editorMarkTiles2 = [];
    private HashSet<HexCoords>? _selectedTiles;

    // Setting one copies the cells; none at all changes nothing.

    public HashSet<HexCoords> HighlightedTiles
    {
        get => _highlightedTiles;
        set => Refill(_highlightedTiles, value);
    }

    public HashSet<HexCoords> SelectedTiles
    {
        get => _selectedTiles ??= [];
        set => Refill(_selectedTiles, value);
    }

    public HashSet<HexCoords> EditorMarkTiles
    {
        get => _editorMarkTiles;
        set => Refill(_editorMarkTiles, value);
    }

    public HashSet<HexCoords> EditorMarkTiles2
    {
        get => _editorMarkTiles2;
        set => Refill(_editorMarkTiles2, value);
    }

    private static void Refill(HashSet<HexCoords>? set, HashSet<HexCoords>? from)
    {
        if (set is null || from is null || ReferenceEquals(set, from))
            return;
        set.Clear();
        set.UnionWith(from);
    }
}
