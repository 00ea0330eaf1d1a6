/*
 * Turns a talk's text into placed pictures. ShowTalk has the shared parser split the text into
 * units, BreakLines measures them and writes their places back into the parser's array, and
 * AddText makes a picture of each letter, shadow, icon and animation from those places. The frame
 * takes its slots first but is sized only when the extent of the text is known. The parser is a
 * shared instance that carries the units between these steps, so no other text may be parsed until
 * AddText is done.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using static Brimhold.Toolkit.Hud.HUDTextParse;

namespace Brimhold.Toolkit.Hud;

// Breaks the text into lines and makes the pictures.
public partial class HUDTalk
{
    /// <summary>
    /// Blanks have this width in every font; Measure does not ask the font for them.
    /// </summary>
    private const int SpaceWidth = 6;

    /// <summary>From the middle of the usual width to the unit.</summary>
    private const int Shift = 10;

    public void ShowTalk(string szTalk)
    {
        var settings = HudSetting.Instance;
        var parser = HUDTextParse.Instance;
        parser.ParseText(szTalk);
        // The parsed text, not the raw one, is kept, because RebuildCharUV has the font prepare it
        // again.
        m_szTalk = parser.m_szText;
        m_HyperlinkNode.ClearAnSetNull();
        var font = CAtlasMng.instance.GetHUDTitleFont(0);
        if (font)
        {
            // Comes before BreakLines and AddText, which ask the font for the glyphs of this text.
            font.PrepareQueryText(m_szTalk);
            parser.PlaceMarks(font);
        }
        AddFrame(settings);
        var (width, height) = BreakLines(parser, font, settings);
        AddText(parser, font, settings.m_talkTitleAttr);

        int borderX = settings.TalkBorderWidth, borderY = settings.TalkBorderHeight;
        // The border counts on both sides: a text of 200 by 40 with borders of 15 and 20 gets a
        // frame of 230 by 80.
        SlicedFill(0, true, settings.m_TalkBkId, width + 2 * borderX, height + 2 * borderY);
        // Taken from the usual width, not the real one, so short and long texts begin at the same
        // place: with 300 the text starts at 10 - 150 = -140 and the frame, with a border of 15,
        // at -155.
        var left = Shift - settings.m_nTalkWidth / 2;
        Offset(0, FrameSlots, left - borderX, settings.m_nTalkBkOffsetY - borderY);
        Offset(FrameSlots, m_vexterList.size, left, 0);
        Attach(m_MeshRender);
    }

    private void AddFrame(HudSetting settings)
    {
        for (var i = 0; i < FrameSlots; i++)
        {
            var cell = _getHudVertex(i, 0, true)!;
            cell.SpriteID = settings.m_TalkBkId;
            cell.AtlasID = CAtlasMng.instance.GetAtlasIDBySpriteID(settings.m_TalkBkId);
        }
    }

    /// <summary>
    /// Gives each unit its place, with the last line at height 0. Languages with blanks between their words break only there,
    /// and a word that is too long widens the bubble; the others break anywhere.
    /// </summary>
    private static (int Width, int Height) BreakLines(HUDTextParse parser, UIFont? font, HudSetting settings)
    {
        var look = settings.m_talkTitleAttr;
        var keepsWords = Global.CheckLangHudTextLineLimit();
        int fontHeight = font ? font.GetFontHeight() : 0, wrapWidth = settings.m_nTalkWidth;
        int x = 0, y = 0, line = 0, lineHeight = fontHeight, widest = 0;
        // Whether the previous unit could begin a new line; icons and animations take this over
        // from it. Without word keeping it stays true throughout.
        bool wasTested = !keepsWords, afterBlank = false;
        for (var i = 0; i < parser.m_SpriteCount; i++)
        {
            ref var unit = ref parser.m_Sprites[i];
            Measure(ref unit, font, fontHeight);
            bool tests;
            if (unit is { bChar: true, ch: ' ' })
            {
                tests = wasTested && !keepsWords;
                afterBlank |= keepsWords;
            }
            else if (unit.bChar)
            {
                // When words are kept, only the first letter after a blank is tested. With a width
                // of 300 and letters of 12, a word starting at 290 wraps, while one starting at
                // 280 stays and may run past the edge.
                tests = keepsWords ? afterBlank : wasTested;
                afterBlank = false;
            }
            else
                tests = wasTested;
            wasTested = tests;
            if ((tests && x + unit.SpriteWidth > wrapWidth) || unit.CharType == UIFontUnitType.UnitType_Enter)
            {
                if (line == MostLines - 1)
                {
                    // There is no room for more.
                    parser.m_SpriteCount = i;
                    break;
                }
                // The finished line's height is noted before the next line starts again from the
                // font's height, which is thus the least a line can have.
                parser.LineHeight[line++] = (short)lineHeight;
                y += lineHeight + look.LineGap;
                lineHeight = fontHeight;
                x = 0;
            }
            (unit.nX, unit.nY, unit.nLine) = (x, y, line);
            x += look.CharGap + unit.SpriteWidth;
            lineHeight = Math.Max(lineHeight, unit.SpriteHeight);
            widest = Math.Max(widest, x);
            // A word that ran to 340 lets the following lines reach 340 too.
            if (keepsWords)
                wrapWidth = Math.Max(wrapWidth, x);
        }
        // The loop stores a height only when a line is followed by another, so the last one is
        // stored here.
        parser.LineHeight[line] = (short)lineHeight;
        var height = y + lineHeight;
        foreach (ref var unit in parser.m_Sprites.AsSpan(0, parser.m_SpriteCount))
            unit.nY = height - unit.nY - parser.LineHeight[unit.nLine];
        return (widest, height);
    }

    private static void Measure(ref HUDCharInfo unit, UIFont? font, int fontHeight)
    {
        var atlases = CAtlasMng.instance;
        var animations = UISpriteGifManager.Instance;
        // The size from the parser stays where no case below applies, such as for an icon whose
        // sprite is not found.
        int width = unit.SpriteWidth, height = unit.SpriteHeight;
        if (unit is { bChar: true, ch: ' ' })
            (width, height) = (SpaceWidth, fontHeight);
        else if (unit.bChar)
        {
            var glyph = default(CharacterInfo);
            if (font)
                font.GetCharacterInfo(unit.ch, out glyph);
            (width, height) = (HUDVertex.GetCharWidth(glyph), HUDVertex.GetCharHeight(glyph));
        }
        else if (unit.CharType == UIFontUnitType.UnitType_Icon && atlases.GetSafeSpriteByID(unit.SpriteID) is not null)
            (width, height) = (atlases.GetSpriteWidth(unit.SpriteID), atlases.GetSpriteHeight(unit.SpriteID));
        else if (unit.CharType == UIFontUnitType.UnitType_Gif)
            (width, height) = (animations.GetSpriteGifWidth(unit.SpriteID), animations.GetSpriteGifHeight(unit.SpriteID));
        else if (unit.CharType == UIFontUnitType.UnitType_Enter)
            width = 0;
        (unit.SpriteWidth, unit.SpriteHeight) = ((short)width, (short)height);
    }

    private void AddText(HUDTextParse parser, UIFont? font, in HudTitleAttribute look)
    {
        var slot = FrameSlots;
        var colors = new CornerColors(look);
        foreach (ref readonly var unit in parser.m_Sprites.AsSpan(0, parser.m_SpriteCount))
        {
            if (unit.bChar && font && font.GetCharacterInfo(unit.ch, out var glyph))
            {
                // This is the unit's own Shift, not the constant of this class.
                var (x, y) = (unit.nX + unit.Shift.x, unit.nY + unit.Shift.y);
                // The copies take the slots before their letter. With four of them the first
                // letter's copies have slots 9 to 12 and the letter itself 13.
                foreach (var (moveX, moveY) in TextShadow.Of(look))
                    PushShadow(glyph, slot++, 0, unit.ch, x, y, look.clrShadow, moveX, moveY);
                var own = colors.Of(unit);
                PushChar(glyph, slot++, 0, unit.ch, x, y, own.LeftUp, own.LeftDown, own.RightUp, own.RightDown);
            }
            else if (unit.CharType == UIFontUnitType.UnitType_Gif)
            {
                var animation = new HUDGif();
                animation.InitGif(unit.SpriteID);
                var picture = PushSprite(slot++, 0, animation.GetSpriteID(), unit.SpriteWidth, unit.SpriteHeight, unit.nX, unit.nY);
                picture.hudGif = animation;
                // UpdateGif goes through this list only, so an animation that is not added would
                // stand still.
                m_HyperlinkNode.Add(picture);
            }
            else if (unit.CharType == UIFontUnitType.UnitType_Icon)
                PushSprite(slot++, 0, unit.SpriteID, unit.SpriteWidth, unit.SpriteHeight, unit.nX, unit.nY);
        }
    }
}
