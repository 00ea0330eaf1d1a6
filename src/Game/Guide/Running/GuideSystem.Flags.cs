using System;
using System.Collections.Generic;

namespace Framework.Guide;

// Which guides are done, and which triggers that leaves.
public partial class GuideSystem
{
    private const int FlagsPerMask = 64;
    private const string TriggerRemoved = "移除引导组:";

    private readonly Dictionary<int, List<TriggerNode>> m_vTriggers = new(128);
    private readonly Dictionary<int, ulong> m_vGuideFlags = [];

    /// <summary>A mask holds the tags 64k + 1 to 64k + 64, the last one as its lowest bit.</summary>
    public void GetKeyIndex(int tag, ref int key, ref int index)
    {
        key = (int)MathF.Floor(tag * 0.015625f);
        index = tag % FlagsPerMask;
        if (index != 0)
            return;
        index = FlagsPerMask;
        key--;
    }

    public bool IsTrigged(int tag)
    {
        var (key, bit) = FlagOf(tag);
        return (m_vGuideFlags.GetValueOrDefault(key) & bit) != 0;
    }

    public void SetFlagValue(int key, ulong maskValue) => m_vGuideFlags[key] = maskValue;

    public void UpdateFlag(int tag)
    {
        var (key, bit) = FlagOf(tag);
        m_vGuideFlags[key] = m_vGuideFlags.GetValueOrDefault(key) | bit;
    }

    /// <summary>Ends what runs, and begins anew with the guides that aren't done.</summary>
    /// <param name="flags">What is done; null for nothing.</param>
    /// <param name="bMaskFlag">Each entry is a mask of 64 tags; else each is a tag.</param>
    public void ResetRefresh(List<ulong>? flags, bool bMaskFlag)
    {
        if (m_vDatas is null)
            return;
        Clear();
        for (var i = 0; i < (flags?.Count ?? 0); i++)
        {
            if (bMaskFlag)
                SetFlagValue(i, flags![i]);
            else
                UpdateFlag((int)flags![i]);
        }
        RefreshTriggers();
    }

    /// <summary>Lets the guides start that aren't done. One that runs and is done ends.</summary>
    public void RefreshTriggers()
    {
        m_vTriggers.Clear();
        if (m_vDatas is null)
            return;
        var runsThoughDone = false;
        foreach (var group in m_vDatas.Values)
        {
            foreach (var trigger in group.vTriggers)
            {
                if (!IsTrigged(trigger.GetTag()))
                    TriggersOf(trigger.type).Add(trigger);
                else
                    runsThoughDone |= m_pDoingTriggerNode is { } running && running.Guid == trigger.Guid && running.guideGroupGUID == group.Guid;
            }
        }
        foreach (var list in m_vTriggers.Values)
        {
            var sorted = list;
            SortUtility.QuickSortUp(ref sorted, 0, -1, -1);
        }
        if (runsThoughDone)
            OverGuide(true);
    }

    private List<TriggerNode> TriggersOf(int type)
    {
        if (!m_vTriggers.TryGetValue(type, out var list))
            m_vTriggers[type] = list = new List<TriggerNode>(64);
        return list;
    }

    private (int Key, ulong Bit) FlagOf(int tag)
    {
        int key = 0, index = 0;
        GetKeyIndex(tag, ref key, ref index);
        return (key, 1ul << (index % FlagsPerMask));
    }

    private void RemoveOver(TriggerNode trigger)
    {
        if (trigger.guideGroup is not { bRemoveOver: true } group || !m_vTriggers.TryGetValue(trigger.type, out var list) || list.Count == 0)
            return;
        if (bGuideLogEnable)
            Log(TriggerRemoved + group.Guid, ELogType.Warning);
        list.Remove(trigger);
    }
}
