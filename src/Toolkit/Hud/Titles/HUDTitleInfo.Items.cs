/*
 * Fills the items of a title with bars, texts and sprites. Each push looks up the item and its
 * look with Find, gets the slot from SlotOf, pushes pictures from index 0 on, and ends in Place,
 * which clears leftovers, notes the slot and marks the line for layout. SlotOf must run before
 * Place, which compares the old count of pictures with the new one. Texts go through the one
 * shared HUDTextParse, so its units must be used up before another text is parsed.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

// What stands on the lines. An item's pictures fill one slot, its background first.
public partial class HUDTitleInfo
{
    /// <summary>A bar over its background. Its length is its filling, from 0 to 1.</summary>
    public void PushBlood(int titleType, int spriteID, int bgID, float fBloodPos)
    {
        if (Find(titleType, out var look) is not { } item)
            return;
        var slot = SlotOf(item, look);
        var next = 0;
        if (bgID != 0)
            PushSprite(slot, next++, bgID, look.Width, look.Height, 0, 0);
        PushSprite(slot, next, spriteID, BarWidth(look.Width, fBloodPos), look.Height - (int)look.SpriteOffsetY, 0, 0);
        // An empty bar is hidden but keeps its picture, so UpdateBloodPos can show it again.
        SpritesShow(slot, next++, 1, fBloodPos > 0);
        (item.m_nItemBg, item.m_nSpriteID, item.m_szText, item.m_szValidText) = (bgID, spriteID, "", "");
        // The item is noted with its full width, not the filled one, because UpdateBloodPos
        // reckons the filling from it.
        Place(item, look, slot, next, look.Width, look.Height, look.Width + (int)look.m_fOffsetX);
    }

    /// <summary>Fills the bar anew.</summary>
    /// <param name="spriteID">Below 1: the same as before.</param>
    public void UpdateBloodPos(int titleType, int spriteID, float fBloodPos)
    {
        if (Item(titleType) is not { IsPlaced: true } item)
            return;
        // PushBlood put the bar behind its background, if there is one.
        var at = item.m_nItemBg != 0 ? 1 : 0;
        // Of a width of 40, a filling of 0.5 gives 20 and one of 0.01 gives 1.
        var width = BarWidth(item.m_nWidth, fBloodPos);
        if (spriteID < 1 || spriteID == item.m_nSpriteID)
            SetSize(item.m_nStart, at, 1, width, item.m_nHeight);
        else
        {
            item.m_nSpriteID = spriteID;
            PushSprite(item.m_nStart, at, spriteID, width, item.m_nHeight, 0, 0);
        }
        SpritesShow(item.m_nStart, at, 1, fBloodPos > 0);
        if (Line(item.m_nLine) is { } line)
            line.bDirty = true;
        m_bLineDirty = true;
    }

    /// <summary>A bar that isn't empty can be seen.</summary>
    private static int BarWidth(int width, float filling) => filling > 0 ? Math.Max(1, (int)(width * filling)) : 0;

    private void PushText(int titleType, string text, int bgID, int fontIndex)
    {
        if (Find(titleType, out var look) is not { } item || CAtlasMng.instance.GetHUDTitleFont(fontIndex) is not { } font)
            return;
        // The same text on the same background and in the same font keeps its pictures.
        if (item.IsPlaced && (item.m_szText, item.m_nItemBg, item.FontIndex) == (text, bgID, fontIndex))
            return;
        var parser = HUDTextParse.Instance;
        parser.ParseText(text);
        // The font gets the text without tags before its glyphs are asked for below.
        font.PrepareQueryText(parser.m_szText);
        parser.PlaceMarks(font);
        var slot = SlotOf(item, look);
        // Index of the next picture in the slot, and in the end their count.
        var next = 0;
        var hasBackground = CAtlasMng.instance.GetSafeSpriteByID(bgID) is not null;
        if (hasBackground)
            PushSprite(slot, next++, bgID, look.Width, look.Height, 0, 0);
        int x = look.Width, height = font.GetFontHeight();
        // For letters without a colour of their own: the last colour tag's if the text has one,
        // otherwise the look's.
        var colors = parser.HasRichColor ? new CornerColors(parser.m_richColor) : new CornerColors(look);
        foreach (ref readonly var unit in parser.m_Sprites.AsSpan(0, parser.m_SpriteCount))
        {
            // Links, animations, spaces and line breaks get no picture and no room here, and
            // neither does a letter without a glyph.
            if (unit.CharType == UIFontUnitType.UnitType_Char && font.GetCharacterInfo(unit.ch, out var glyph))
            {
                // Half the difference in height centres the letter: 20 within 30 gives -5.
                var y = (int)look.FontOffsetY + (HUDVertex.GetCharHeight(glyph) - look.Height) / 2 + unit.Shift.y;
                // The copies come before their letter, since later pictures are drawn over earlier
                // ones.
                foreach (var (moveX, moveY) in TextShadow.Of(look))
                    PushShadow(glyph, slot, next++, unit.ch, x + unit.Shift.x, y, look.clrShadow, moveX, moveY);
                var own = colors.Of(unit);
                // A mark's shift moves its picture but not the place of the next letter.
                x += PushChar(glyph, slot, next++, unit.ch, x + unit.Shift.x, y, own.LeftUp, own.LeftDown, own.RightUp, own.RightDown).width + look.CharGap;
            }
            else if (unit.CharType == UIFontUnitType.UnitType_Icon && CAtlasMng.instance.GetSafeSpriteByID(unit.SpriteID) is not null)
            {
                var icon = PushSprite(slot, next++, unit.SpriteID, unit.SpriteWidth, unit.SpriteHeight, x, look.SpriteOffsetY);
                // The icon's width is taken from the pushed picture, as the tag may have left it
                // at 0. With a width of 20, a gap of 1 and a deltaSpace of 3, the next unit stands
                // 18 further on.
                x += icon.width + look.CharGap - unit.deltaSpace;
                height = Math.Max(height, icon.height);
            }
        }
        // Nothing can be shown, so the item goes.
        if (next == 0)
        {
            RemoveTitleItem(titleType);
            return;
        }
        var width = x - look.CharGap;
        // The background had to be pushed first to lie behind the text, but its size is known only
        // now.
        if (hasBackground)
            SetSize(slot, 0, 1, width + 2 * look.Width, height);
        (item.m_nItemBg, item.m_nSpriteID, item.m_szText, item.m_szValidText, item.FontIndex) = (bgID, 0, text, parser.m_szText, fontIndex);
        Place(item, look, slot, next, width, height, look.alignType == HUDAlignType.align_right ? 0 : width + (int)look.m_fOffsetX);
    }

    /// <param name="asBackground">Of the whole line.</param>
    private void PushSprite(int titleType, int spriteID, int bgID, string? color, bool asBackground)
    {
        if (spriteID == 0 || Find(titleType, out var look) is not { } item)
            return;
        var atlases = CAtlasMng.instance;
        if (item.IsPlaced && spriteID == item.m_nSpriteID && bgID == item.m_nItemBg)
        {
            // The pictures are the same, but the colour may be another.
            Tint(item, color);
            return;
        }
        var slot = SlotOf(item, look);
        var (next, width, height) = (0, 0, 0);
        if (atlases.GetSafeSpriteByID(bgID) is { } background)
        {
            (width, height) = SizeOf(background, look);
            PushSprite(slot, next++, bgID, width, height, 0, 0);
        }
        if (atlases.GetSafeSpriteByID(spriteID) is { } sprite)
        {
            // With a background the sprite takes over the background's size.
            if (bgID == 0)
                (width, height) = SizeOf(sprite, look);
            PushSprite(slot, next++, spriteID, width, height, look.SpriteOffsetX, look.SpriteOffsetY);
        }
        if (next == 0)
        {
            RemoveTitleItem(titleType);
            return;
        }
        (item.m_nItemBg, item.m_nSpriteID, item.m_szText, item.m_szValidText) = (bgID, spriteID, "", "");
        if (asBackground)
        {
            // Find has refused items without a line. With bgId set, Place leaves this item out of
            // the line's row and width.
            var line = Line(item.m_nLine)!;
            (line.bgId, line.bLockSize) = (titleType, look.bLockSize);
            // A locked line keeps this size whatever is placed on it later.
            if (look.bLockSize)
                (line.width, line.height) = (look.Width, look.Height);
            else
                (width, height) = (look.Width, look.Height);
        }
        Place(item, look, slot, next, width, height, look.alignType == HUDAlignType.align_right ? 0 : width + (int)look.m_fOffsetX);
        // Must follow Place, which notes the start and count that Tint uses to find the sprite.
        Tint(item, color);
    }

    private static (int Width, int Height) SizeOf(UISpriteInfo sprite, in HudTitleAttribute look) =>
        look.bLockSize ? (look.Width, look.Height) : ((int)sprite.outer.width, (int)sprite.outer.height);

    /// <summary>The sprite is the last of the item's pictures.</summary>
    private void Tint(HUDTitleItem item, string? color)
    {
        // The colour comes without its '#'. One that is missing or can't be read leaves the sprite
        // as it is.
        if (!string.IsNullOrEmpty(color) && Color.TryParse("#" + color, out var tint))
            SetSpriteColor(item.m_nStart, item.m_nCount - 1, item.m_nSpriteID, tint);
    }

    /// <returns>null when the title has no such item, or the item no line</returns>
    private HUDTitleItem? Find(int titleType, out HudTitleAttribute look) =>
        HudSetting.Instance.titleAttibuteDict.TryGetValue(titleType, out look) && Item(titleType) is { } item && _linesDict.ContainsKey(item.m_nLine)
            ? item
            : null;

    private int SlotOf(HUDTitleItem item, in HudTitleAttribute look)
    {
        // Kept for Place, which overwrites m_nCount.
        item.m_nOldCount = item.m_nCount;
        if (item.IsPlaced)
            return item.m_nStart;
        item.bLockSize = look.bLockSize;
        // A new item starts behind all pictures the title has so far.
        return m_vexterList.size;
    }

    /// <summary>Notes what the item has become, and lets its line be laid out.</summary>
    /// <param name="added">What it takes of the line's width.</param>
    private void Place(HUDTitleItem item, in HudTitleAttribute look, int slot, int count, int width, int height, int added)
    {
        // If six pictures become four, those from index 4 on are left over and must go.
        if (item.m_nOldCount > count)
            ClearLeftSprite(slot, count);
        (item.m_nStart, item.m_nCount, item.m_nWidth, item.m_nHeight) = (slot, count, width, height);
        var line = Line(item.m_nLine)!;
        if (line.bgId != item.m_nType)
        {
            line.AddTitleType(item.m_nType, look.alignTitleType);
            if (!line.bLockSize)
            {
                line.height = Math.Max(line.height, height);
                // Just the difference is added, so placing an item again doesn't count it twice:
                // from 30 to 50 the line grows by 20. The height, by contrast, doesn't shrink
                // here.
                line.width += added - item.AddedWidth;
                item.AddedWidth = added;
            }
        }
        line.bDirty = m_bLineDirty = true;
    }
}
