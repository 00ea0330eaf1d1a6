using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Shares out a square: glyphs of about one height stand beside each other on a shelf, and the shelves above each other.</summary>
internal sealed class GlyphShelves
{
    private readonly List<Shelf> shelves = [];
    private int top;

    private struct Shelf
    {
        public int Y, Height, Used;
    }

    public int Side { get; private set; }

    public void Clear(int side)
    {
        Side = side;
        shelves.Clear();
        top = 0;
    }

    /// <summary>Finds a place on a shelf of about the glyph's height, or opens a new shelf.</summary>
    public bool TryPlace(int width, int height, out int x, out int y)
    {
        foreach (ref var shelf in CollectionsMarshal.AsSpan(shelves))
        {
            if (height > shelf.Height || height * 4 < shelf.Height * 3 || shelf.Used + width > Side)
                continue;
            (x, y) = (shelf.Used, shelf.Y);
            shelf.Used += width;
            return true;
        }
        (x, y) = (0, top);
        // A little room, so that glyphs of the same size with a longer tail fit too.
        var shelfHeight = Math.Min((height + 3) & ~3, Side - top);
        if (width > Side || height > shelfHeight)
            return false;
        shelves.Add(new Shelf { Y = top, Height = shelfHeight, Used = width });
        top += shelfHeight;
        return true;
    }
}
