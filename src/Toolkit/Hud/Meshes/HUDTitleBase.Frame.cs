using System;

namespace Brimhold.Toolkit.Hud;

// Frames: a sprite whose corners keep their size while its edges and middle stretch.
public partial class HUDTitleBase
{
    /// <summary>Fills an area with the nine cells of a sprite.</summary>
    /// <param name="bAddIndex">The cells are the heads of nine slots, else the first nine pictures of one.</param>
    public void SlicedFill(int nStart, bool bAddIndex, int nSpriteID, int nWidth, int nHeight)
    {
        var atlases = CAtlasMng.instance;
        if (atlases.GetSafeSpriteByID(nSpriteID) is not { } sprite)
            return;
        var (outer, inner) = (sprite.outer, sprite.inner);
        int left = Nearest(inner.x - outer.x), right = Nearest(outer.XMax - inner.XMax);
        int top = Nearest(inner.y - outer.y), bottom = Nearest(outer.YMax - inner.YMax);
        int ownWidth = Nearest(outer.width), ownHeight = Nearest(outer.height);
        if (ownWidth > 0 && nWidth < left + right)
        {
            left = nWidth * left / ownWidth;
            right = nWidth - left;
        }
        // Rows from below.
        int first = bottom, third = top;
        if (ownHeight > 0 && nHeight < top + bottom)
        {
            third = nHeight * top / ownHeight;
            first = nHeight - third;
        }
        var atlas = atlases.GetAtlasByID(sprite.m_nAtlasID);
        (outer, inner) = (HUDVertex.ToTexCoords(outer, atlas), HUDVertex.ToTexCoords(inner, atlas));
        ReadOnlySpan<(int At, int Size, float From, float To)> columns =
        [
            (0, left, outer.x, inner.x), (left, nWidth - left - right, inner.x, inner.XMax), (nWidth - right, right, inner.XMax, outer.XMax),
        ];
        ReadOnlySpan<(int At, int Size, float From, float To)> rows =
        [
            (0, first, outer.y, inner.y), (first, nHeight - first - third, inner.y, inner.YMax), (nHeight - third, third, inner.YMax, outer.YMax),
        ];
        for (var i = 0; i < 9; i++)
        {
            var (column, row) = (columns[i % 3], rows[i / 3]);
            var cell = _getHudVertex(bAddIndex ? nStart + i : nStart, bAddIndex ? 0 : i, true)!;
            cell.SlicedFill(column.Size, row.Size, column.At, row.At, column.From, row.From, column.To, row.To);
        }
    }

    private static int Nearest(float length) => (int)(length + 0.5f);
}
