using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

// Parts of the screen that answer before the scene does.
public partial class HUDTitleRender
{
    private readonly Dictionary<int, HUDTitleClickItem> m_HudClicks = [];

    /// <param name="pos">The lower left corner, in pixels.</param>
    /// <returns>the area's number</returns>
    public int RegisterHudClickItem(Vector2 pos, Vector2 size, Action? callback)
    {
        var area = ClassPoolMgr.AutoCreate<HUDTitleClickItem>();
        (area.pos, area.size, area.clickCallback, area.enable) = (pos, size, callback, true);
        m_HudClicks[area.GetHashCode()] = area;
        return area.GetHashCode();
    }

    public void EnableHudClickItem(int clickId, bool enable)
    {
        if (m_HudClicks.TryGetValue(clickId, out var area))
            area.enable = enable;
    }

    public void UpdateHudClickItemPoint(int clickId, Vector2 pos)
    {
        if (m_HudClicks.TryGetValue(clickId, out var area))
            area.pos = pos;
    }

    public void UnRegisterHudClickItem(int clickId)
    {
        if (m_HudClicks.Remove(clickId, out var area))
            ClassPoolMgr.Recycle(area);
    }

    /// <summary>Asked when a finger goes up, before anything of the scene is.</summary>
    /// <returns>whether an area took the click</returns>
    public bool CheckAndRunHudClick(Vector2 screenPosition)
    {
        if (m_bOpenUI)
            return false;
        foreach (var area in m_HudClicks.Values)
        {
            if (area.IsHidden || !area.Contains(screenPosition))
                continue;
            area.clickCallback?.Invoke();
            return true;
        }
        return false;
    }

    internal void MoveHudClickItem(int clickId, HUDTitleInfo title, Vector2 pos, Vector2 size)
    {
        if (m_HudClicks.TryGetValue(clickId, out var area))
            (area.Title, area.pos, area.size) = (title, pos, size);
    }
}
