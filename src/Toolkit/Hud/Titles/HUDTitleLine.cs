using System.Collections.Generic;
using Quarn.Base;

namespace Brimhold.Toolkit.Hud;

/// <summary>One line of a title: kinds of items from left to right, perhaps on a background.</summary>
public class HUDTitleLine : IClear
{
    /// <summary>The background gives the size, whatever stands on it.</summary>
    public bool bLockSize;

    /// <summary>The background's kind; 0 for none.</summary>
    public int bgId;
    public readonly List<int> _items = [];

    /// <summary>By the kind: what it stands beside. It is laid out after that.</summary>
    private readonly Dictionary<int, int> anchors = [];
    public int width, height;

    /// <summary>Its upper edge when it was last laid out.</summary>
    public float m_fbaseOffsetY;
    public float m_fOffsetY, m_fOffsetX;
    public HUDAlignType AlignType = HUDAlignType.align_center;
    public bool bDirty;

    /// <summary>Puts a kind at the end, or before those that stand beside it.</summary>
    public void AddTitleType(int titleType, int alignTitleType)
    {
        if (_items.Contains(titleType))
            return;
        anchors[titleType] = alignTitleType;
        var at = _items.FindIndex(kind => anchors[kind] == titleType);
        _items.Insert(at < 0 ? _items.Count : at, titleType);
        // What it stands beside itself may come later now, and so may what that stands beside. Settings could lead in a circle.
        for (var steps = 0; steps < _items.Count && _items.IndexOf(alignTitleType) is var anchor && anchor > at && at >= 0; steps++)
        {
            _items.RemoveAt(anchor);
            _items.Insert(at, alignTitleType);
            alignTitleType = anchors[alignTitleType];
        }
    }

    public void RemoveTitleType(int titleType) => _items.Remove(titleType);

    public void Clear()
    {
        bLockSize = bDirty = false;
        bgId = width = height = 0;
        m_fbaseOffsetY = m_fOffsetY = m_fOffsetX = 0;
        AlignType = HUDAlignType.align_center;
        _items.Clear();
        anchors.Clear();
    }
}

/// <summary>One thing on a line: a text, a sprite or a bar. It is empty until something is put into it.</summary>
public class HUDTitleItem : IClear
{
    public string m_szText = "";

    /// <summary>Without its tags.</summary>
    public string m_szValidText = "";
    public int m_nWidth, m_nHeight;

    /// <summary>Its place from the title's point, in the middle of its height.</summary>
    public float m_fOffsetX, m_fOffsetY;
    public bool bLockSize;

    /// <summary>Sprites; 0 for none.</summary>
    public int m_nItemBg, m_nSpriteID;

    /// <summary>The slot of its pictures; -1 while it is empty.</summary>
    public int m_nStart;
    public int m_nCount, m_nOldCount;
    public int m_nType, m_nLine;

    /// <summary>The area that answers to clicks; 0 for none.</summary>
    public int clickID;

    /// <summary>What it has added to the width of its line.</summary>
    internal int AddedWidth;

    /// <summary>Of its text.</summary>
    internal int FontIndex;

    internal bool IsPlaced => m_nStart >= 0;

    internal void Empty()
    {
        var (kind, line) = (m_nType, m_nLine);
        Clear();
        (m_nType, m_nLine, m_nStart) = (kind, line, -1);
    }

    public void Clear()
    {
        m_szText = m_szValidText = "";
        m_nWidth = m_nHeight = m_nItemBg = m_nSpriteID = m_nStart = m_nCount = m_nOldCount = m_nType = m_nLine = clickID = AddedWidth = FontIndex = 0;
        m_fOffsetX = m_fOffsetY = 0;
        bLockSize = false;
    }
}
