/*
 * Turns the widths and heights gathered in lines and items into offsets from the title's point,
 * and from these into click areas on the screen. RefreshTitleInfo starts AdjustLayoutLine when
 * m_bLineDirty is set; each line that needs it goes through AdjustLine, which places the
 * background and then the items from left to right. MoveItem stores a place, shifts the pictures
 * and moves the click area. Click areas also depend on the camera, so MoveTo calls MoveClicks
 * whenever the title itself is moved.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

// Gives lines and items their places. The lines stand one above the other over the title's point, each with its middle over it.
public partial class HUDTitleInfo
{
    /// <summary>
    /// Given to the click area of a title behind the camera, so far off that no touch on the screen
    /// reaches it.
    /// </summary>
    private static readonly Vector2 outOfSight = new(-1e6f, -1e6f);

    public void AdjustLayoutLine()
    {
        var most = HudSetting.Instance.m_maxTitleLine;
        float y = 0;
        for (var number = 1; number <= most; number++)
        {
            if (!_linesDict.TryGetValue(number, out var line))
                continue;
            if (line._items.Count == 0)
            {
                ShowBackground(line, false);
                continue;
            }
            var top = y + line.m_fOffsetY + line.height;
            // A clean line is laid out again too if something below it changed and shifted its
            // upper edge.
            if (line.bDirty || MathF.Abs(top - line.m_fbaseOffsetY) >= 0.1f)
            {
                // Without this, ApplyMove and StayInPlace could return early for a title that
                // stands still.
                m_bInitHUDMesh = line.bDirty = false;
                line.m_fbaseOffsetY = top;
                AdjustLine(line, new Vector2(line.m_fOffsetX - line.width * 0.5f, y + line.m_fOffsetY + line.height * 0.5f));
            }
            y = top;
        }
    }

    /// <summary>
    /// Takes the left end of the line at the middle of its height. Items must come after the one
    /// they stand beside, because Beside reads the place that MoveItem has just stored there;
    /// AddTitleType keeps that order.
    /// </summary>
    private void AdjustLine(HUDTitleLine line, Vector2 start)
    {
        PlaceBackground(line, start);
        var cursor = start.x;
        foreach (var kind in line._items)
        {
            if (Item(kind) is not { IsPlaced: true } item || !HudSetting.Instance.titleAttibuteDict.TryGetValue(kind, out var look))
                continue;
            var hasAnchor = line._items.Contains(look.alignTitleType);
            var place = hasAnchor ? Beside(Item(look.alignTitleType)!, look) : OnLine(line, item, look, new Vector2(cursor, start.y));
            MoveItem(item, place);
            // Items on the right or beside another take no room in the row. The others push the
            // cursor on, their own offset included.
            if (look.alignType != HUDAlignType.align_right && !hasAnchor)
                cursor = place.x + item.m_nWidth;
        }
    }

    /// <summary>
    /// Measures from the anchor's stored left edge: an anchor at -50 that is 40 wide puts a
    /// left-aligned item with offset 2 at -8.
    /// </summary>
    private static Vector2 Beside(HUDTitleItem anchor, in HudTitleAttribute look)
    {
        var x = look.alignType switch
        {
            HUDAlignType.align_left => anchor.m_nWidth,
            HUDAlignType.align_center => 0,
            HUDAlignType.align_right => -anchor.m_nWidth,
            _ => throw WrongAlignment(look),
        };
        return new Vector2(look.m_fOffsetX + anchor.m_fOffsetX + x, look.m_fOffsetY + anchor.m_fOffsetY);
    }

    /// <summary>The side and offset of an anchor that isn't there stand in for the item's own side.</summary>
    private static Vector2 OnLine(HUDTitleLine line, HUDTitleItem item, in HudTitleAttribute look, Vector2 cursor)
    {
        var (side, offset) = (look.alignType, new Vector2(look.m_fOffsetX, look.m_fOffsetY));
        if (look.alignTitleType != 0 && HudSetting.Instance.titleAttibuteDict.TryGetValue(look.alignTitleType, out var missing))
        {
            side = missing.alignType;
            // The offsets add up, while the side is replaced.
            offset += new Vector2(missing.m_fOffsetX, missing.m_fOffsetY);
        }
        // Centring shares out the line's spare width: with the cursor at -50, a line of 100 and an
        // item of 40, x is -20.
        var x = side switch
        {
            HUDAlignType.align_left => cursor.x,
            HUDAlignType.align_center => cursor.x + (line.width - item.m_nWidth) / 2,
            HUDAlignType.align_right => line.width * 0.5f,
            _ => throw WrongAlignment(look),
        };
        return new Vector2(x, cursor.y) + offset;
    }

    private static ArgumentOutOfRangeException WrongAlignment(in HudTitleAttribute look) =>
        new(nameof(look), $"The items {look.titleType} of titles are aligned to the side {(int)look.alignType}, which there isn't");

    /// <summary>
    /// The place is stored first, since SeenArea reads it when the click area is moved.
    /// </summary>
    private void MoveItem(HUDTitleItem item, Vector2 place)
    {
        (item.m_fOffsetX, item.m_fOffsetY) = (place.x, place.y);
        PlaceSprites(item, place);
        ClearLeftSprite(item.m_nStart, item.m_nCount);
        MoveClick(item);
    }

    /// <summary>Each picture keeps its place within the item, and the middle of its height lies on the item's.</summary>
    private void PlaceSprites(HUDTitleItem item, Vector2 place)
    {
        for (var picture = _getHudVertex(item.m_nStart, 0, false); picture is not null; picture = picture.m_pNext)
        {
            // Counted from Own each time, so repeated layouts don't add up.
            picture.Offset = new Vector2(picture.Own.x + place.x, picture.Own.y + place.y - picture.height * 0.5f);
            picture.hudMesh?.VertexDirty();
        }
    }

    /// <summary>
    /// Returns null if the line has no filled background, which tells PlaceBackground that there is
    /// nothing to place.
    /// </summary>
    private HUDTitleItem? ShowBackground(HUDTitleLine line, bool show)
    {
        if (line.bgId == 0 || Item(line.bgId) is not { IsPlaced: true } background)
            return null;
        SpritesShow(background.m_nStart, 0, 1, show);
        // A hidden title must not take clicks, even if its line is laid out meanwhile.
        if (background.clickID != 0)
            HUDTitleRender.Instance.EnableHudClickItem(background.clickID, show && !m_bNeedHide);
        return background;
    }

    private void PlaceBackground(HUDTitleLine line, Vector2 place)
    {
        if (ShowBackground(line, true) is not { } background)
            return;
        if (line.bLockSize)
            (background.m_fOffsetX, background.m_fOffsetY) = (place.x, place.y);
        else if (HudSetting.Instance.titleAttibuteDict.TryGetValue(line.bgId, out var look))
        {
            // Its own size is the room that it leaves around the items.
            SetSize(background.m_nStart, 0, 1, line.width + background.m_nWidth, 2 * background.m_nHeight);
            (background.m_fOffsetX, background.m_fOffsetY) = (look.m_fOffsetX, look.m_fOffsetY);
            place += new Vector2(look.m_fOffsetX, look.m_fOffsetY);
        }
        // Comes after SetSize, because the pictures are centred by their height.
        PlaceSprites(background, place);
        MoveClick(background);
    }

    /// <summary>Lets the item answer to clicks.</summary>
    public void AddTitleClick(int titleType, Action? callback)
    {
        // An empty item gets no click area, so it has to be filled first.
        if (Item(titleType) is not { IsPlaced: true } item)
            return;
        // Drops an earlier area, which would otherwise stay registered with its old callback.
        RemoveTitleClick(titleType);
        item.clickID = HUDTitleRender.Instance.RegisterHudClickItem(default, default, callback);
        _itemClickIdDict[titleType] = item.clickID;
        HUDTitleRender.Instance.EnableHudClickItem(item.clickID, !m_bNeedHide);
        MoveClick(item);
    }

    public void RemoveTitleClick(int titleType)
    {
        if (Item(titleType) is not { clickID: not 0 } item)
            return;
        HUDTitleRender.Instance.UnRegisterHudClickItem(item.clickID);
        item.clickID = 0;
        _itemClickIdDict.Remove(titleType);
    }

    private void MoveClicks()
    {
        // The lookup relies on each kind here also being in _itemDict: emptying an item removes
        // its click but leaves the item there.
        foreach (var (kind, _) in _itemClickIdDict)
            MoveClick(_itemDict[kind]);
    }

    /// <summary>The area that answers is the one where the item is seen.</summary>
    private void MoveClick(HUDTitleItem item)
    {
        if (item.clickID == 0 || !item.IsPlaced || HUDMesh.GetHUDMainCamera() is not { } camera)
            return;
        var settings = HudSetting.Instance;
        var scale = MathF.Min(settings.m_fScreenScaleX, settings.m_fScreenScaleY);
        // Offsets are scaled to pixels around the projected point: with a scale of 0.5 and the
        // point at x 400, an item at -50 that is 100 wide answers from 375 to 425.
        var at = camera.WorldToScreen(m_vPos);
        var seen = SeenArea(item);
        HUDTitleRender.Instance.MoveHudClickItem(
            item.clickID, this, at.z > 0 ? new Vector2(at.x + seen.x * scale, at.y + seen.y * scale) : outOfSight, seen.Size * scale);
    }

    private Rect SeenArea(HUDTitleItem item)
    {
        // The background of a line is as large as the line has made it.
        if (Line(item.m_nLine)?.bgId == item.m_nType && _getHudVertex(item.m_nStart, 0, false) is { } picture)
            return new Rect(picture.Offset.x, picture.Offset.y, picture.width, picture.height);
        // The stored y is the middle of the item, while the area starts at its lower edge.
        return new Rect(item.m_fOffsetX, item.m_fOffsetY - item.m_nHeight * 0.5f, item.m_nWidth, item.m_nHeight);
    }
}
