using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Takes a text with tags for colours, icons, small animations and links apart into units that can be laid out. There is one, and
/// what it has found holds until the next text.
/// </summary>
public partial class HUDTextParse
{
    /// <summary>How many lines a layout can note; also the first size of the other arrays.</summary>
    public const int MostLines = 100;

    private static HUDTextParse? s_pTextParse;

    private readonly List<Color32> m_colors = [];
    private char[] m_ValidChars = new char[MostLines];
    private int m_nCharCount;
    private bool m_bCharDirty;

    /// <summary>The first <see cref="m_SpriteCount"/> count.</summary>
    public HUDCharInfo[] m_Sprites = new HUDCharInfo[MostLines];
    public int m_SpriteCount;

    /// <summary>For whoever lays the text out.</summary>
    public short[] LineHeight = new short[MostLines];

    /// <summary>The text without its tags.</summary>
    public string m_szText = "";

    /// <summary>The text has a colour tag, the last of which is <see cref="m_richColor"/>.</summary>
    public bool HasRichColor;
    public Color m_richColor = Color.White;

    /// <summary>The colour that was not set within another one.</summary>
    public Color m_topColor = Color.White;
    public readonly List<UIFontCustomObject> m_CustomObj = [];

    public static HUDTextParse Instance => s_pTextParse ??= new HUDTextParse();

    public void ParseText(string? szText)
    {
        m_SpriteCount = m_nCharCount = 0;
        m_szText = szText ?? "";
        m_colors.Clear();
        m_CustomObj.Clear();
        HasRichColor = m_bCharDirty = false;
        m_topColor = m_richColor = Color.White;
        for (var i = 0; i < m_szText.Length; i++)
        {
            var ch = m_szText[i];
            var next = i + 1 < m_szText.Length ? m_szText[i + 1] : '\0';
            switch (ch)
            {
                case '\0':
                    break;
                case '\n':
                    push_enter();
                    break;
                case '\\' when next == 'n':
                    push_enter();
                    i++;
                    break;
                case '\\' when next == '\\':
                    push_char(ch);
                    i++;
                    break;
                case '[':
                    i = ReadTag(m_szText, i);
                    break;
                default:
                    push_char(ch);
                    break;
            }
        }
        if (m_bCharDirty)
            m_szText = new string(m_ValidChars, 0, m_nCharCount);
    }

    /// <summary>Marks over and under a letter make room for each other, as vowel and tone do in ที่.</summary>
    internal void PlaceMarks(UIFont source)
    {
        if (source.dynamicFont is not { IsDestroyed: false } font)
            return;
        var marks = default(MarkStack);
        for (var i = 0; i < m_SpriteCount; i++)
        {
            ref var unit = ref m_Sprites[i];
            var next = i + 1 < m_SpriteCount ? m_Sprites[i + 1].ch : '\0';
            if (unit.bChar)
                unit.Shift = marks.Place(font, unit.ch, next, source.mDynamicFontStyle) * source.size;
        }
    }

    public Color32 GetLastColor() => m_colors.Count > 0 ? m_colors[^1] : new Color32(255, 255, 255);

    public void SetLastColor(ref HUDCharInfo pNode)
    {
        pNode.bCustomColor = m_colors.Count > 0;
        if (pNode.bCustomColor)
            pNode.CustomColor = m_colors[^1];
    }

    private void push_char(char ch) => PushLetter(UIFontUnitType.UnitType_Char, ch);

    private void push_link_char(char ch) => PushLetter(UIFontUnitType.UnitType_Link, ch);

    private void push_enter() => Push(UIFontUnitType.UnitType_Enter).ch = '\n';

    private void push_icon(int nIconID, int nWidth, int nHeight, int nSpace)
    {
        ref var unit = ref push_gif(nIconID, nWidth, nHeight);
        unit.CharType = UIFontUnitType.UnitType_Icon;
        unit.deltaSpace = nSpace;
    }

    private ref HUDCharInfo push_gif(int nGifID, int nWidth, int nHeight)
    {
        ref var unit = ref push_space(nWidth, nHeight);
        unit.CharType = UIFontUnitType.UnitType_Gif;
        unit.SpriteID = nGifID;
        return ref unit;
    }

    private ref HUDCharInfo push_space(int nW, int nH)
    {
        ref var unit = ref Push(UIFontUnitType.UnitType_Space);
        unit.SpriteWidth = (short)Math.Min(nW, short.MaxValue);
        unit.SpriteHeight = (short)Math.Min(nH, short.MaxValue);
        return ref unit;
    }

    private void PushLetter(UIFontUnitType kind, char ch)
    {
        ref var unit = ref Push(kind);
        unit.bChar = true;
        unit.ch = ch;
        SetLastColor(ref unit);
        if (ch != '\n')
            m_ValidChars[m_nCharCount++] = ch;
    }

    private ref HUDCharInfo Push(UIFontUnitType kind)
    {
        if (m_SpriteCount == m_Sprites.Length)
            AutoGrow();
        ref var unit = ref m_Sprites[m_SpriteCount++];
        unit = default;
        unit.CharType = kind;
        return ref unit;
    }

    // Never more letters than units.
    private void AutoGrow()
    {
        Array.Resize(ref m_Sprites, m_Sprites.Length * 2);
        Array.Resize(ref m_ValidChars, m_Sprites.Length);
    }
}
