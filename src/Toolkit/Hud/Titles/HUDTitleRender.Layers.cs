using System;
using System.Collections.Generic;

namespace Brimhold.Toolkit.Hud;

// Titles of units that stand at the same place of the map are spread over layers, so that they don't run into each other.
public partial class HUDTitleRender
{
    public const int BatcherLayerEven = 0, BatcherLayerOdd = 1;

    /// <summary>Given out for each place of the map.</summary>
    public const int BatcherDynamicMin = 2, BatcherDynamicMax = 17;

    /// <summary>From here on they are the player's own.</summary>
    public const int BatcherLayerSelfEven = 18, BatcherLayerSelfOdd = 19;
    public const int BatcherLayerMax = 25;

    private readonly HUDTitleBatcher?[] m_titleBatchers = new HUDTitleBatcher?[BatcherLayerMax];

    /// <summary>By place of the map: how many titles each layer has there.</summary>
    private readonly Dictionary<long, Dictionary<int, int>> _dicTitleCountByPosId = [];
    private int _selfTitleDynamicLayer;
    private bool m_bDynamicShow = true, m_selfShow;

    /// <summary>Layers below this one are hidden.</summary>
    private int firstShown;

    public void RefreshTitleLayer(int titleId, int layer)
    {
        if (GetTitle(titleId) is not { } title)
            return;
        var batcher = LayerBatcher(layer);
        if (ReferenceEquals(title.m_pBatcher, batcher))
            return;
        title.m_pBatcher?.EraseTitle(title);
        batcher.PushTitle(title);
    }

    /// <summary>Finds a layer for a title that has come to a place, and counts it there.</summary>
    /// <param name="selfIdx">From 1 on for the player's own, which are not counted.</param>
    public int GetEmptyTitleLayer(long posId, int oldLayer, int selfIdx)
    {
        if (selfIdx >= 1)
        {
            if (oldLayer > BatcherLayerSelfOdd)
                return oldLayer;
            var isWithin = _selfTitleDynamicLayer is >= BatcherLayerSelfOdd and < BatcherLayerMax - 1;
            return _selfTitleDynamicLayer = isWithin ? _selfTitleDynamicLayer + 1 : BatcherLayerSelfOdd + 1;
        }
        var counts = CountsAt(posId);
        var chosen = oldLayer;
        if (oldLayer < BatcherDynamicMin || counts.GetValueOrDefault(oldLayer) > 0)
        {
            chosen = BatcherDynamicMin;
            for (var layer = BatcherDynamicMin; layer <= BatcherDynamicMax && counts.GetValueOrDefault(chosen) > 0; layer++)
            {
                if (counts.GetValueOrDefault(layer) < counts.GetValueOrDefault(chosen))
                    chosen = layer;
            }
        }
        AddTitleLayer(posId, chosen);
        return chosen;
    }

    public void AddTitleLayer(long posId, int layer)
    {
        if (layer is < BatcherDynamicMin or > BatcherDynamicMax)
            return;
        var counts = CountsAt(posId);
        counts[layer] = counts.GetValueOrDefault(layer) + 1;
    }

    public void ReleaseTitleLayer(long posId, int layer)
    {
        if (_dicTitleCountByPosId.TryGetValue(posId, out var counts) && counts.TryGetValue(layer, out var count))
            counts[layer] = count - 1;
    }

    /// <summary>Shows or hides the titles of units.</summary>
    public void DynamicTitleShow(bool show)
    {
        if (show == m_bDynamicShow)
            return;
        m_bDynamicShow = show;
        ShowLayersFrom(show ? 0 : BatcherLayerMax);
    }

    /// <summary>Hides the titles of everybody else, or shows all again.</summary>
    public void TitleShowSelf(bool show)
    {
        if (show == m_selfShow)
            return;
        m_selfShow = show;
        m_StaticBatcher.Show(!show);
        ShowLayersFrom(show ? BatcherLayerSelfEven : 0);
    }

    private void ShowLayersFrom(int first)
    {
        firstShown = first;
        for (var layer = 0; layer < BatcherLayerMax; layer++)
            m_titleBatchers[layer]?.Show(layer >= first);
        m_bMeshDirty = true;
    }

    private HUDTitleBatcher LayerBatcher(int layer)
    {
        layer = Math.Clamp(layer, 0, BatcherLayerMax - 1);
        if (m_titleBatchers[layer] is { } known)
            return known;
        var made = m_titleBatchers[layer] = new HUDTitleBatcher();
        made.Show(layer >= firstShown);
        return made;
    }

    private Dictionary<int, int> CountsAt(long posId)
    {
        if (!_dicTitleCountByPosId.TryGetValue(posId, out var counts))
            _dicTitleCountByPosId.Add(posId, counts = []);
        return counts;
    }

    private void ForgetLayers()
    {
        _dicTitleCountByPosId.Clear();
        _selfTitleDynamicLayer = BatcherLayerSelfOdd + 1;
    }
}
