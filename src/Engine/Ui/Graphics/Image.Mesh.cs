using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

// How a sprite fills the rectangle. Sliced and tiled pictures are cut along both axes by the same rule.
public partial class Image
{
    /// <summary>More tiles than that cost more than they show: they get larger instead.</summary>
    private const int MostTiles = 4096;

    private static readonly List<Stretch> columns = [];
    private static readonly List<Stretch> rows = [];

    /// <summary>A piece of one axis: where it lies, and which part of the texture it shows.</summary>
    private readonly record struct Stretch(float From, float To, float UvFrom, float UvTo, bool IsBorder);

    protected override void BuildMesh(MeshBuilder builder)
    {
        var rect = RectTransform.Rect;
        var sprite = ShownSprite;
        if (!sprite)
        {
            if (type == ImageType.Filled)
                AddFilled(builder, rect, new Vector4(0, 0, 1, 1));
            else
                builder.AddQuad(rect, Color, new Vector4(0, 0, 1, 1));
            return;
        }
        switch (type)
        {
            case ImageType.Sliced when !sprite.Border.Equals(default):
            case ImageType.Tiled:
                AddPieces(builder, rect, sprite);
                break;
            case ImageType.Filled:
                AddFilled(builder, Proportioned(rect, sprite), sprite.OuterUv);
                break;
            default:
                builder.AddQuad(Proportioned(rect, sprite), Color, sprite.OuterUv);
                break;
        }
    }

    /// <summary>The largest rectangle with the sprite's proportions, standing where the pivot says.</summary>
    internal Rect Proportioned(Rect rect, Sprite shown)
    {
        var size = shown.Rect.Size;
        if (!preserveAspect || size.x <= 0 || size.y <= 0 || rect.width <= 0 || rect.height <= 0)
            return rect;
        var scale = Math.Min(rect.width / size.x, rect.height / size.y);
        var pivot = RectTransform.Pivot;
        var fitted = size * scale;
        return new Rect(rect.x + (rect.width - fitted.x) * pivot.x, rect.y + (rect.height - fitted.y) * pivot.y, fitted.x, fitted.y);
    }

    private void AddPieces(MeshBuilder builder, Rect rect, Sprite shown)
    {
        Cut(columns, rect.XMin, rect.XMax, shown, 0);
        Cut(rows, rect.YMin, rect.YMax, shown, 1);
        Color32 tone = Color;
        if (type == ImageType.Sliced)
        {
            AddGrid(builder, tone);
            return;
        }
        foreach (var row in rows)
        {
            foreach (var column in columns)
            {
                if (fillCenter || row.IsBorder || column.IsBorder)
                    builder.AddQuad(Rect.MinMax(column.From, row.From, column.To, row.To), tone, new Vector4(column.UvFrom, row.UvFrom, column.UvTo, row.UvTo));
            }
        }
    }

    /// <summary>Neighbouring pieces of a sliced picture go on where the last one ended, so they share their corners.</summary>
    private void AddGrid(MeshBuilder builder, Color32 tone)
    {
        if (columns.Count == 0 || rows.Count == 0)
            return;
        var width = columns.Count + 1;
        for (var row = 0; row <= rows.Count; row++)
        {
            var (y, v) = row < rows.Count ? (rows[row].From, rows[row].UvFrom) : (rows[^1].To, rows[^1].UvTo);
            for (var column = 0; column < width; column++)
            {
                var (x, u) = column < columns.Count ? (columns[column].From, columns[column].UvFrom) : (columns[^1].To, columns[^1].UvTo);
                builder.AddVertex(new Vector3(x, y, 0), tone, new Vector2(u, v));
            }
        }
        for (var row = 0; row < rows.Count; row++)
        {
            for (var column = 0; column < columns.Count; column++)
            {
                if (!fillCenter && !rows[row].IsBorder && !columns[column].IsBorder)
                    continue;
                var corner = row * width + column;
                builder.AddTriangle(corner, corner + width, corner + width + 1);
                builder.AddTriangle(corner + width + 1, corner + 1, corner);
            }
        }
    }

    private void Cut(List<Stretch> result, float from, float to, Sprite shown, int axis)
    {
        result.Clear();
        var (first, last) = Borders(to - from, shown, axis);
        var (outer, inner) = (shown.OuterUv, shown.InnerUv);
        var (outerFrom, outerTo, innerFrom, innerTo) = axis == 0 ? (outer.x, outer.z, inner.x, inner.z) : (outer.y, outer.w, inner.y, inner.w);
        if (first > 0)
            result.Add(new Stretch(from, from + first, outerFrom, innerFrom, true));
        CutMiddle(result, from + first, to - last, innerFrom, innerTo, TileSize(shown, axis));
        if (last > 0)
            result.Add(new Stretch(to - last, to, innerTo, outerTo, true));
    }

    private void CutMiddle(List<Stretch> result, float from, float to, float uvFrom, float uvTo, float tile)
    {
        var length = to - from;
        if (type != ImageType.Tiled || tile <= 0)
        {
            // Even without room it must be there: the borders on both sides of it show different parts of the texture.
            result.Add(new Stretch(from, Math.Max(from, to), uvFrom, uvTo, false));
            return;
        }
        tile = Math.Max(tile, length / MathF.Sqrt(MostTiles));
        for (var i = 0; ; i++)
        {
            var start = from + i * tile;
            var rest = to - start;
            // A sliver that only rounding has left over is no tile.
            if (rest < 0.001f)
                return;
            var share = Math.Min(1, rest / tile);
            result.Add(new Stretch(start, start + tile * share, uvFrom, uvFrom + (uvTo - uvFrom) * share, false));
        }
    }

    private float TileSize(Sprite shown, int axis)
    {
        var border = shown.Border;
        return (shown.Rect.Size[axis] - (axis == 0 ? border.x + border.z : border.y + border.w)) / PixelsPerUnit;
    }

    /// <summary>The widths of both borders along an axis. In a rectangle that is too small for them they shrink alike.</summary>
    private (float First, float Last) Borders(float length, Sprite shown, int axis)
    {
        var border = shown.Border / PixelsPerUnit;
        var (first, last) = axis == 0 ? (border.x, border.z) : (border.y, border.w);
        var both = first + last;
        return both > length && both > 0 ? (first * length / both, last * length / both) : (first, last);
    }

    /// <summary>The pixel of the texture that is shown at a place of the rectangle.</summary>
    private Vector2 PixelAt(Vector2 local, Sprite shown)
    {
        var rect = RectTransform.Rect;
        var sliced = type is ImageType.Sliced or ImageType.Tiled;
        if (!sliced)
            rect = Proportioned(rect, shown);
        var pixel = Vector2.Zero;
        for (var axis = 0; axis < 2; axis++)
        {
            var (at, length, pixels) = (local[axis] - rect.Min[axis], rect.Size[axis], shown.Rect.Size[axis]);
            if (!sliced)
                pixel[axis] = length > 0 ? at / length * pixels : 0;
            else
                pixel[axis] = SlicedPixel(at, length, pixels, shown, axis);
            pixel[axis] = shown.Rect.Min[axis] + Maths.Clamp(pixel[axis], 0, pixels - 1);
        }
        return pixel;
    }

    private float SlicedPixel(float at, float length, float pixels, Sprite shown, int axis)
    {
        var (first, last) = Borders(length, shown, axis);
        var border = axis == 0 ? shown.Border.x : shown.Border.y;
        var farBorder = axis == 0 ? shown.Border.z : shown.Border.w;
        if (at < first)
            return at / first * border;
        if (at >= length - last && last > 0)
            return pixels - (length - at) / last * farBorder;
        var middle = pixels - border - farBorder;
        var share = type == ImageType.Tiled
            ? Maths.Repeat(at - first, Math.Max(0.001f, TileSize(shown, axis))) * PixelsPerUnit
            : (at - first) / Math.Max(0.001f, length - first - last) * middle;
        return border + share;
    }
}
