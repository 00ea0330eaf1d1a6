using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Finds the widgets that guides point at.</summary>
public static class GuideGuidUtl
{
    /// <summary>Tells the log of widgets that come, and of those that can't be told apart.</summary>
    public static bool bGuideGuidLog;

    private static readonly Dictionary<int, List<GuideInfo>> ms_vGuids = new(16);

    /// <summary>Those whose number and tag another one has: each takes the place when that one goes.</summary>
    private static readonly List<GuideGuid> waiting = [];

    private readonly record struct GuideInfo(GuideGuid guide, string tag);

    /// <param name="bCheck">Not used.</param>
    public static void OnAdd(GuideGuid? guid, bool bCheck)
    {
        if (!guid || guid.guid == 0)
            return;
        if (!ms_vGuids.TryGetValue(guid.guid, out var list))
            ms_vGuids[guid.guid] = list = new List<GuideInfo>(2);
        list.RemoveAll(entry => !entry.guide);
        var tag = GuideTag.GetTag(guid)?.GetTag(false) ?? "";
        // It was used elsewhere before, where another one may have its place now.
        if (list.Exists(entry => ReferenceEquals(entry.guide, guid) && entry.tag != tag))
            OnRemove(guid);
        foreach (var (other, itsTag) in list)
        {
            if (other.guid != guid.guid || itsTag != tag)
                continue;
            if (bGuideGuidLog)
                EngineLog.Error($"[GuideGuid] {guid.guid}对应路径{GetNodeFullPath(other.Transform)}下已存在相同PathTag的节点:{tag}, 引导节点产生歧义, 请联系程序同学处理引导节点命名");
            if (!ReferenceEquals(other, guid) && !waiting.Contains(guid))
                waiting.Add(guid);
            return;
        }
        list.Add(new GuideInfo(guid, tag));
        if (bGuideGuidLog)
            Log($"添加guid:{guid.guid},组件:{guid.Name}  tag:{tag}");
    }

    public static void OnRemove(GuideGuid? guid)
    {
        if (guid is null || guid.guid == 0)
            return;
        waiting.Remove(guid);
        if (!ms_vGuids.TryGetValue(guid.guid, out var list) || list.RemoveAll(entry => ReferenceEquals(entry.guide, guid)) == 0)
            return;
        var next = waiting.FindAll(other => other && other.guid == guid.guid);
        waiting.RemoveAll(other => !other || other.guid == guid.guid);
        next.ForEach(other => OnAdd(other, false));
    }

    /// <param name="tag">Empty for the latest one. It doesn't matter while only one has the number.</param>
    public static GuideGuid? FindGuide(int guid, string? tag)
    {
        if (guid == 0 || !ms_vGuids.TryGetValue(guid, out var list) || list.Count == 0)
            return null;
        if (list.Count == 1 || string.IsNullOrEmpty(tag))
            return list[^1].guide ? list[^1].guide : null;
        foreach (var entry in list)
        {
            if (entry.guide && entry.tag == tag)
                return entry.guide;
        }
        return null;
    }

    /// <inheritdoc cref="GuideGuid.GetWidget"/>
    /// <inheritdoc cref="FindGuide"/>
    public static Transform? GetWidget(int guid, string? pathTag, int listIndex) =>
        FindGuide(guid, pathTag)?.GetWidget(listIndex);

    /// <summary>The names from the root down, such as "UI/Panel/Btn".</summary>
    public static string GetNodeFullPath(Transform? node)
    {
        var path = "";
        for (var at = node; at; at = at.Parent)
            path = path.Length == 0 ? at.Name : $"{at.Name}/{path}";
        return path;
    }

    public static void Log(string log)
    {
        if (bGuideGuidLog)
            EngineLog.Warn("GuideLog: " + log);
    }
}
