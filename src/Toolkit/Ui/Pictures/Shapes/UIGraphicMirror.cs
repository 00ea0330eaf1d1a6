/*
 * Rewrites the triangle list of the graphic on the same object each time it is handed to
 * ModifyMesh. Simple and sliced pictures are pressed towards the lower left and then doubled by
 * appended mirror copies, while tiled ones keep their positions and only have texture coordinates
 * turned round. MirrorsX and MirrorsY, both derived from the stored type, decide which axes a path
 * touches. The list is edited in place, so pressing has to come before mirroring. A change of type
 * shows only after the graphic is marked dirty, which the property does.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Shows a picture in one half (or quarter) of its rectangle and mirrored in the rest, so that symmetrical frames need half their
/// texture. Of a tiled picture every second tile is mirrored. Filled pictures stay as they are.
/// </summary>
public class UIGraphicMirror : Behaviour, IMeshModifier
{
    public enum MirrorType
    {
        /// <summary>The left half to the right.</summary>
        Horizontal = 0,
        /// <summary>The lower half upwards.</summary>
        Vertical = 1,
        /// <summary>The lower left quarter to all four.</summary>
        Quarter = 2,
    }

    [Stored] private MirrorType m_MirrorType;

    public MirrorType mirrorType
    {
        get => m_MirrorType;
        set
        {
            if (m_MirrorType == value)
                return;
            m_MirrorType = value;
            MarkDirty();
        }
    }

    /// <summary>
    /// Quarter makes both this and MirrorsY true, so it needs no case of its own.
    /// </summary>
    private bool MirrorsX => m_MirrorType != MirrorType.Vertical;

    private bool MirrorsY => m_MirrorType != MirrorType.Horizontal;

    /// <summary>Gives the element the size at which the sprite has its own.</summary>
    public void SetNativeSize()
    {
        if (GetComponent<Image>() is not { Sprite: { IsDestroyed: false } sprite } image)
            return;
        var size = sprite.Rect.Size / image.PixelsPerUnit;
        // With both anchors in one place, SizeDelta is the whole size and not an addition to the
        // parent's. At one pixel per unit a sprite of 100 by 40 then gets 200 by 80 for Quarter
        // and 200 by 40 for Horizontal.
        image.RectTransform.AnchorMax = image.RectTransform.AnchorMin;
        image.RectTransform.SizeDelta = new Vector2(size.x * (MirrorsX ? 2 : 1), size.y * (MirrorsY ? 2 : 1));
        image.MarkVerticesDirty();
    }

    public void ModifyMesh(List<UiVertex> triangles)
    {
        if (!IsActiveAndEnabled || GetComponent<Graphic>() is not { } graphic)
            return;
        // A graphic that is no Image goes the simple way. Filled matches no case, which leaves the
        // list untouched.
        switch ((graphic as Image)?.Type ?? ImageType.Simple)
        {
            case ImageType.Simple:
                DrawSimple(triangles, triangles.Count);
                break;
            case ImageType.Sliced:
                DrawSliced(triangles, triangles.Count);
                break;
            case ImageType.Tiled:
                DrawTiled(triangles, triangles.Count);
                break;
        }
    }

    /// <summary>
    /// ModifyMesh does nothing while this is disabled, so switching either way needs a rebuild to
    /// show or remove the mirroring.
    /// </summary>
    protected override void OnEnable() => MarkDirty();

    protected override void OnDisable() => MarkDirty();

    // What follows works on triangle lists: three entries for each triangle, of which the first count take part.

    protected void DrawSimple(List<UiVertex> output, int count)
    {
        var rect = ((RectTransform)Transform).Rect;
        SimpleScale(rect, output, count);
        MirrorAll(rect, output, count);
    }

    protected void DrawSliced(List<UiVertex> output, int count)
    {
        // Without borders there is no width to keep, so simple pressing will do.
        if (GetComponent<Image>()?.Sprite is not { } sprite || sprite.Border.Equals(default))
        {
            DrawSimple(output, count);
            return;
        }
        var rect = ((RectTransform)Transform).Rect;
        SlicedScale(rect, output, count);
        // Pressing can flatten the middle parts. They are dropped before mirroring so that they
        // aren't copied as well, and only the entries that are left take part.
        MirrorAll(rect, output, SliceExcludeVerts(output, count));
    }

    protected void DrawTiled(List<UiVertex> verts, int count)
    {
        if (GetComponent<Image>() is not { Sprite: { IsDestroyed: false } sprite } image || count < 3)
            return;
        var rect = image.RectTransform.Rect;
        var tile = sprite.Rect.Size / image.PixelsPerUnit;
        var uv = sprite.InnerUv;
        for (var i = 0; i + 2 < count; i += 3)
        {
            // Both triangles of an upright quad have the same bounds, hence the same centre, and
            // so are turned together. With tiles 50 wide, a centre 75 from the left lies in tile
            // 1, which is turned, and one at 125 in tile 2, which is not.
            if (MirrorsX && IsOdd(GetCenter(verts[i].Position.x, verts[i + 1].Position.x, verts[i + 2].Position.x) - rect.XMin, tile.x))
                Overturn(verts, i, uv.x, uv.z, true);
            if (MirrorsY && IsOdd(GetCenter(verts[i].Position.y, verts[i + 1].Position.y, verts[i + 2].Position.y) - rect.YMin, tile.y))
                Overturn(verts, i, uv.y, uv.w, false);
        }
    }

    /// <summary>Presses the picture into its half.</summary>
    protected void SimpleScale(Rect rect, List<UiVertex> verts, int count)
    {
        for (var i = 0; i < count; i++)
        {
            var vertex = verts[i];
            // In a rectangle from 0 to 100 a corner at 100 goes to 50 and one at 0 stays, which
            // leaves the right half to the copies.
            if (MirrorsX)
                vertex.Position.x = (rect.XMin + vertex.Position.x) / 2;
            if (MirrorsY)
                vertex.Position.y = (rect.YMin + vertex.Position.y) / 2;
            verts[i] = vertex;
        }
    }

    /// <summary>Presses all but the left and lower borders, which keep their widths.</summary>
    protected void SlicedScale(Rect rect, List<UiVertex> verts, int count)
    {
        var borders = GetAdjustedBorders(rect);
        for (var i = 0; i < count; i++)
        {
            var vertex = verts[i];
            if (MirrorsX)
                vertex.Position.x = rect.XMin + Press(vertex.Position.x - rect.XMin, borders.x, rect.width);
            if (MirrorsY)
                vertex.Position.y = rect.YMin + Press(vertex.Position.y - rect.YMin, borders.y, rect.height);
            verts[i] = vertex;
        }
    }

    /// <summary>Appends mirrored copies of the vertices.</summary>
    protected static void MirrorVerts(Rect rect, List<UiVertex> verts, int count, bool isHorizontal)
    {
        var middle = rect.Center;
        // The count is fixed beforehand, so copies appended here are not mirrored again. Around a
        // middle of 50 a corner at 20 is copied to 80 with its texture coordinates unchanged,
        // which is what turns the picture round.
        for (var i = 0; i < count; i++)
        {
            var vertex = verts[i];
            if (isHorizontal)
                vertex.Position.x = 2 * middle.x - vertex.Position.x;
            else
                vertex.Position.y = 2 * middle.y - vertex.Position.y;
            verts.Add(vertex);
        }
    }

    /// <summary>Drops the triangles that have become lines.</summary>
    /// <returns>How many entries are left.</returns>
    protected static int SliceExcludeVerts(List<UiVertex> verts, int count)
    {
        for (var i = 0; i + 2 < count;)
        {
            var (a, b, c) = (verts[i].Position, verts[i + 1].Position, verts[i + 2].Position);
            // A quad pressed flat along an axis has two corners meeting in each of its triangles,
            // so comparing corners finds them.
            if (a != b && b != c && c != a)
            {
                i += 3;
                continue;
            }
            // The last triangle fills the gap, and i stays where it is so that the moved one is
            // checked next. The order of the triangles may change.
            count -= 3;
            for (var corner = 0; corner < 3; corner++)
                verts[i + corner] = verts[count + corner];
        }
        verts.RemoveRange(count, verts.Count - count);
        return count;
    }

    /// <summary>The widths of the sprite's borders in the picture: left, bottom, right, top. Without room they shrink alike.</summary>
    protected Vector4 GetAdjustedBorders(Rect rect)
    {
        if (GetComponent<Image>() is not { Sprite: { IsDestroyed: false } sprite } image)
            return default;
        var borders = sprite.Border / image.PixelsPerUnit;
        var (wide, high) = (borders.x + borders.z, borders.y + borders.w);
        // Borders of 30 and 50 in a width of 40 become 15 and 25. Each axis shrinks on its own.
        if (wide > rect.width)
            (borders.x, borders.z) = (borders.x * rect.width / wide, borders.z * rect.width / wide);
        if (high > rect.height)
            (borders.y, borders.w) = (borders.y * rect.height / high, borders.w * rect.height / high);
        return borders;
    }

    /// <summary>The middle between the smallest and the largest.</summary>
    protected static float GetCenter(float p1, float p2, float p3) => (Math.Min(Math.Min(p1, p2), p3) + Math.Max(Math.Max(p1, p2), p3)) / 2;

    /// <summary>
    /// Reflects one coordinate between start and end: from 0.25 to 0.75, a value of 0.3 becomes
    /// 0.7.
    /// </summary>
    protected static Vector4 GetOverturnUV(Vector4 uv, float start, float end, bool isHorizontal) =>
        isHorizontal ? new Vector4(start + end - uv.x, uv.y, 0, 0) : new Vector4(uv.x, start + end - uv.y, 0, 0);

    private void MirrorAll(Rect rect, List<UiVertex> verts, int count)
    {
        verts.EnsureCapacity(count * (m_MirrorType == MirrorType.Quarter ? 4 : 2));
        if (MirrorsX)
            MirrorVerts(rect, verts, count, true);
        // Takes the whole list, with the copies of the first pass, so for Quarter 6 entries become
        // 12 and then 24.
        if (MirrorsY)
            MirrorVerts(rect, verts, verts.Count, false);
    }

    /// <summary>
    /// Keeps distances within the border and halves those beyond, but lets none of these fall below
    /// the border or the order of the vertices would break. With a length of 100 and a border of
    /// 20, 10 stays 10, 30 becomes 20, 80 becomes 40 and 100 becomes 50. A border over half the
    /// length is cut at the middle.
    /// </summary>
    private static float Press(float distance, float border, float length) =>
        distance <= border ? Math.Min(distance, length / 2) : Math.Max(Math.Min(border, length / 2), distance / 2);

    /// <summary>
    /// The first test also keeps a tile without size out of the division.
    /// </summary>
    private static bool IsOdd(float distance, float tile) => tile > 0 && (int)MathF.Floor(distance / tile) % 2 == 1;

    private static void Overturn(List<UiVertex> verts, int first, float start, float end, bool isHorizontal)
    {
        for (var i = first; i < first + 3; i++)
            verts[i] = verts[i] with { Uv0 = GetOverturnUV(verts[i].Uv0, start, end, isHorizontal) };
    }

    private void MarkDirty() => GetComponent<Graphic>()?.MarkVerticesDirty();
}
