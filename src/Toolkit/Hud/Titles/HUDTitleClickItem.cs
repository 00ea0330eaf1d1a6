using System;
using Brimhold.Engine;
using Quarn.Base;

namespace Brimhold.Toolkit.Hud;

/// <summary>A part of the screen that answers to clicks, in pixels from the lower left.</summary>
public class HUDTitleClickItem : IClear
{
    private static int s_HudClickItemID;

    private int _hashId;
    public Action? clickCallback;

    /// <summary>The lower left corner.</summary>
    public Vector2 pos;
    public Vector2 size;
    public bool enable = true;

    /// <summary>It answers only while the title can be seen.</summary>
    internal HUDTitleInfo? Title;

    internal bool IsHidden => !enable || Title is { m_pBatcher: null or { m_bShow: false } } or { IsLost: true };

    /// <summary>The edges belong to it.</summary>
    public bool Contains(Vector2 point) => point.x >= pos.x && point.x <= pos.x + size.x && point.y >= pos.y && point.y <= pos.y + size.y;

    /// <summary>Its number, which it keeps in the pool.</summary>
    public override int GetHashCode() => _hashId == 0 ? _hashId = ++s_HudClickItemID : _hashId;

    public void Clear()
    {
        clickCallback = null;
        Title = null;
        pos = size = default;
        enable = true;
    }
}
