using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>The baked light of one kind of group on one layer.</summary>
public class LightmapMgr_NodeData
{
    private static readonly List<Renderer> renderers = [];

    /// <summary>null until its file has been read.</summary>
    public NodeLightMapInfoCollection? collection;

    /// <summary>Images that haven't arrived yet.</summary>
    public int loadingCount;

    /// <summary>Where the group's images begin in the engine's list.</summary>
    public int lightmapIndexStart;

    internal readonly string name;
    internal readonly NodePlayer player;

    /// <summary>Parts that stay hidden until their images are there.</summary>
    internal readonly List<NodePlayerData> waiting = [];

    /// <summary>Who wants all images; gets null when there is no light to be had.</summary>
    internal Action<LightmapMgr_NodeData?>? importAllData;

    /// <summary>The file is missing or damaged: the parts are shown without baked light.</summary>
    internal bool isMissing;
    internal ImageState[] images = [];

    internal LightmapMgr_NodeData(string name, NodePlayer player) => (this.name, this.player) = (name, player);

    internal enum ImageState : byte
    {
        Unasked,
        Loading,
        Answered,
    }

    internal ChildLightMapInfo? InfoOf(int part) => collection!.ChildLightMapInfoList.GetValueOrDefault(part);

    internal bool HasAllImagesOf(ChildLightMapInfo info)
    {
        foreach (var lit in info.NodeLightMapInfoList.Values)
        {
            if ((uint)lit.lightmapIndex < images.Length && images[lit.lightmapIndex] != ImageState.Answered)
                return false;
        }
        return true;
    }

    /// <summary>Gives the part's renderers their light.</summary>
    /// <returns>false when the object has other renderers than the light was baked for.</returns>
    internal bool Apply(GameObject part, ChildLightMapInfo info)
    {
        var places = info.NodeLightMapInfoList;
        var left = places.Count;
        var own = part.GetComponent<Renderer>();
        var hasOwn = own != null && places.TryGetValue(-1, out _);
        if (hasOwn)
        {
            Apply(own!, places[-1]);
            left--;
        }
        if (left <= 0)
            return true;
        Collect(part.Transform);
        // Some files count the root's renderer once more among the others, and some don't.
        var first = hasOwn && left == renderers.Count - 1 ? 1 : 0;
        var fits = true;
        for (var i = first; i < renderers.Count && fits; i++)
        {
            fits = places.TryGetValue(i - first, out var place);
            if (fits)
                Apply(renderers[i], place!);
        }
        renderers.Clear();
        if (!fits)
            EngineLog.Error("配置数量不一致!" + name);
        return fits;
    }

    /// <summary>An object that is used again may still wear the light of its former place.</summary>
    internal static void TakeLightFrom(GameObject part)
    {
        Collect(part.Transform);
        foreach (var renderer in renderers)
            renderer.LightmapIndex = -1;
        renderers.Clear();
    }

    private void Apply(Renderer renderer, NodeLightMapInfo place)
    {
        renderer.LightmapIndex = lightmapIndexStart + place.lightmapIndex;
        renderer.LightmapScaleOffset = place.lightmapOffsetScale;
    }

    /// <summary>In the engine's order, without what is switched off below the part; the part itself is while it waits.</summary>
    private static void Collect(Transform at)
    {
        if (at.GameObject.GetComponent<Renderer>() is { } own)
            renderers.Add(own);
        foreach (var child in at)
        {
            if (child.GameObject.ActiveSelf)
                Collect(child);
        }
    }
}
