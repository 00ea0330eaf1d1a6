using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Gives baked light to an object that is built like a group of the map: a child for each level of detail, with the parts below.</summary>
public class LightmapImporter
{
    /// <param name="nodeObj">Hidden until its light has come. Its first active child whose name ends in a number is lit: "tower_2".</param>
    /// <param name="nodeName">The group whose light it is.</param>
    /// <param name="callback">Gets false when there is no such child; the object then stays hidden.</param>
    public void ConnectLightmap(Transform nodeObj, string nodeName, Action<bool>? callback)
    {
        nodeObj.GameObject.SetActive(false);
        foreach (var level in nodeObj)
        {
            if (!level.GameObject.ActiveSelf || LevelNumber(level.Name) is not (> 0 and var number))
                continue;
            LightmapMgr.GetInstance().LoadAllLightmap(nodeName, number - 1, light =>
            {
                if (light != null && level)
                    Apply(light, level);
                if (nodeObj)
                    nodeObj.GameObject.SetActive(true);
                callback?.Invoke(true);
            });
            return;
        }
        callback?.Invoke(false);
    }

    private static int LevelNumber(string name) =>
        name.LastIndexOf('_') is > 0 and var line && int.TryParse(name.AsSpan(line + 1), out var number) ? number : 0;

    private static void Apply(LightmapMgr_NodeData light, Transform level)
    {
        foreach (var (part, info) in light.collection!.ChildLightMapInfoList)
        {
            if ((uint)part < level.ChildCount && !light.Apply(level.GetChild(part).GameObject, info))
                return;
        }
    }
}
