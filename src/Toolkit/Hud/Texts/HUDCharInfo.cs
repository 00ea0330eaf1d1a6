using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

public enum UIFontUnitType
{
    UnitType_Char = 0,
    UnitType_Icon = 1,
    UnitType_Gif = 2,
    UnitType_Link = 3,
    UnitType_Space = 4,
    UnitType_Enter = 5,
}

public enum UIHyperlinkType
{
    None = 0,
    Underline = 1,
    Underline_Flash = 2,
}

/// <summary>One unit of a parsed text. Who lays the text out notes the unit's size and place here.</summary>
public struct HUDCharInfo
{
    public UIFontUnitType CharType;

    /// <summary>It is drawn as a letter.</summary>
    public bool bChar;
    public bool bCustomColor;
    public char ch;

    /// <summary>A sprite, or a small animation.</summary>
    public int SpriteID;

    /// <summary>0: the sprite's own.</summary>
    public short SpriteWidth, SpriteHeight;
    public int deltaSpace;
    public Color32 CustomColor;
    public int nX, nY, nLine, LineH;

    /// <summary>Of a mark over or under a letter, away from others.</summary>
    internal Vector2 Shift;
}

/// <summary>A link within a text.</summary>
public class UIFontCustomObject
{
    public UIFontUnitType m_type;
    public int m_nIconID;
    public string m_szLink = "";
    public string m_szCustomDesc = "";
    public UIHyperlinkType m_HyperlinkType;
}

/// <summary>A unit of a text with its place.</summary>
public class UIFontUnit
{
    public int m_nX, m_nY, m_nWidth, m_nHeight, m_nLineHeight;
    public UIFontUnitType m_type;
    public int m_nIconID, m_nObjIndex, m_nRow, m_nCharPos;
    public char m_ch;
    public Color32 m_color1, m_color2, m_color3, m_color4;
    public bool m_bCustomColor, m_bZoom;

    public int right => m_nX + m_nWidth;

    public int bottom => m_nY + m_nHeight;

    public int midX => m_nX + m_nWidth / 2;
}
