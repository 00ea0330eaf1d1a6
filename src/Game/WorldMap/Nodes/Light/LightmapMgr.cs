using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using ImageState = Brimhold.Game.WorldMap.LightmapMgr_NodeData.ImageState;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Brings the baked light of the map's buildings, which is no part of their templates. Parts that want it stay hidden until it has
/// arrived; where there is none, they are shown without. The files of a group lie in a folder with its name.
/// </summary>
public class LightmapMgr : Singleton<LightmapMgr>
{
    private const string FILE_PATH = "/Res/LODMap/NodeInfo/LightMap/";
    private const int Later = 2;

    private readonly Dictionary<NodePlayer, LevelData> _levelData = [];

    /// <summary>The engine's list: the images of all layers, since several are seen while the levels change.</summary>
    private readonly List<Texture2D?> lightmaps = [];

    public static string GetFileName(string nodeName, int levelID) => $"{FILE_PATH}{nodeName}/{nodeName}_lightmap_{levelID}.bytes";

    public static string GetImageName(string nodeName, int levelID, int index) => $"{FILE_PATH}{nodeName}/{nodeName}_lightmap_{levelID}_{index}.hdr";

    public void NoticeShowPlayer(NodePlayer aNodePlayer) => LevelOf(aNodePlayer);

    public void NoticeAddNode(NodePlayer aNodePlayer, NodePlayerData aData)
    {
        if (!WantsLight(aData))
        {
            // The object may have been used for a part that has.
            if (_levelData.TryGetValue(aNodePlayer, out var known) && known.lit.Count > 0
                && aNodePlayer.GetNode(aData) is { } reused && known.lit.Remove(reused))
                LightmapMgr_NodeData.TakeLightFrom(reused);
            return;
        }
        var level = LevelOf(aNodePlayer);
        if (aNodePlayer.GetNode(aData) is { } node)
            node.SetActive(false);
        else
            level.objectless[aData.ShowingID] = aData;
        Request(level, aNodePlayer, aData);
    }

    public void NoticeNodeLoaded(NodePlayer aNodePlayer, int showingID)
    {
        if (!_levelData.TryGetValue(aNodePlayer, out var level) || !level.objectless.Remove(showingID, out var data))
            return;
        aNodePlayer.GetNode(showingID)?.SetActive(false);
        Request(level, aNodePlayer, data);
    }

    public void NoticeRemoveNode(NodePlayer aNodePlayer, NodePlayerData aData)
    {
        if (!WantsLight(aData) || !_levelData.TryGetValue(aNodePlayer, out var level))
            return;
        level.objectless.Remove(aData.ShowingID);
        if (level.nodeLightmapList.TryGetValue(aData.GroupInfo.GroupName, out var light))
            light.waiting.Remove(aData);
    }

    /// <summary>Forgets the player's parts. Its light stays for those that come.</summary>
    public void ClearPlayer(NodePlayer aNodePlayer)
    {
        if (!_levelData.TryGetValue(aNodePlayer, out var level))
            return;
        level.objectless.Clear();
        foreach (var light in level.nodeLightmapList.Values)
            light.waiting.Clear();
    }

    public void NoticeRemovePlayer(NodePlayer aNodePlayer)
    {
        if (!_levelData.Remove(aNodePlayer, out var level))
            return;
        foreach (var light in level.nodeLightmapList.Values)
        {
            for (var i = 0; i < light.images.Length; i++)
                lightmaps[light.lightmapIndexStart + i] = null;
        }
        if (_levelData.Count == 0)
            lightmaps.Clear();
        ShowLight();
        EndImports(level);
    }

    /// <summary>The end of a map.</summary>
    public void Clear()
    {
        LevelData[] ended = [.. _levelData.Values];
        _levelData.Clear();
        lightmaps.Clear();
        ShowLight();
        foreach (var level in ended)
            EndImports(level);
    }

    /// <summary>Loads all images of a group for one level of detail, whether they are seen or not.</summary>
    /// <param name="callback">Gets null when no layer of that level is there, or no light for the group.</param>
    public void LoadAllLightmap(string nodeName, int levelID, Action<LightmapMgr_NodeData?> callback)
    {
        NodePlayer? player = null;
        LightmapMgr_NodeData? light = null;
        foreach (var (candidate, level) in _levelData)
        {
            if (candidate.GetLevelID() != levelID)
                continue;
            player = candidate;
            if (level.nodeLightmapList.TryGetValue(nodeName, out light))
                break;
        }
        if (player == null || light is { isMissing: true })
        {
            callback(null);
            return;
        }
        light ??= Begin(LevelOf(player), player, nodeName);
        light.importAllData += callback;
        LoadAll(light);
    }

    /// <summary>Does nothing: light goes with its map.</summary>
    public void UnloadLightmap()
    {
    }

    private static bool WantsLight(NodePlayerData data) => (data.CustomType & (uint)NodeCustomType.back) != 0;

    private LevelData LevelOf(NodePlayer player)
    {
        if (!_levelData.TryGetValue(player, out var level))
            _levelData.Add(player, level = new LevelData());
        return level;
    }

    private bool IsCurrent(LightmapMgr_NodeData light) =>
        _levelData.TryGetValue(light.player, out var level) && level.nodeLightmapList.GetValueOrDefault(light.name) == light;

    private void Request(LevelData level, NodePlayer player, NodePlayerData data)
    {
        var name = data.GroupInfo.GroupName;
        if (!level.nodeLightmapList.TryGetValue(name, out var light))
            light = Begin(level, player, name);
        if (!light.waiting.Contains(data))
            light.waiting.Add(data);
        if (light.collection != null)
            LoadImagesOf(light, data);
        if (light.collection != null || light.isMissing)
            ShowReady(light);
    }

    private LightmapMgr_NodeData Begin(LevelData level, NodePlayer player, string name)
    {
        var light = new LightmapMgr_NodeData(name, player);
        level.nodeLightmapList.Add(name, light);
        var path = "Assets" + GetFileName(name, player.GetLevelID() + 1);
        ResourceMgr.GetInstance().LoadTextAsset(path, file => OnCollection(light, path, file), Later);
        return light;
    }

    private void OnCollection(LightmapMgr_NodeData light, string path, TextAsset? file)
    {
        ResourceMgr.GetInstance().UnloadSoon(file);
        if (!IsCurrent(light))
            return;
        light.collection = Read(path, file);
        if (light.collection is { } collection)
        {
            light.loadingCount = collection.ImageCount;
            light.images = new ImageState[collection.ImageCount];
            light.lightmapIndexStart = lightmaps.Count;
            for (var i = 0; i < collection.ImageCount; i++)
                lightmaps.Add(null);
            foreach (var data in light.waiting.ToArray())
                LoadImagesOf(light, data);
        }
        else
            light.isMissing = true;
        ShowReady(light);
        LoadAll(light);
    }

    /// <returns>null for a missing or damaged file; the parts are then shown without baked light.</returns>
    private static NodeLightMapInfoCollection? Read(string path, TextAsset? file)
    {
        var collection = MapFiles.Read<NodeLightMapInfoCollection>(path, file, SerializeClass.GetInstance().Read_NodeLightMapInfoCollection);
        // Each image is named by a renderer in the file, so there can't be more of them than bytes.
        if (collection == null || (uint)collection.ImageCount <= file!.Bytes.Length)
            return collection;
        EngineLog.Error($"The map file {path} is damaged: it can't have {collection.ImageCount} images");
        return null;
    }

    private void LoadImagesOf(LightmapMgr_NodeData light, NodePlayerData data)
    {
        if (light.InfoOf(data.ChildID) is not { } info)
            return;
        foreach (var place in info.NodeLightMapInfoList.Values)
            LoadImage(light, place.lightmapIndex);
    }

    private void LoadAll(LightmapMgr_NodeData light)
    {
        if (light.importAllData == null)
            return;
        for (var i = 0; i < light.images.Length; i++)
            LoadImage(light, i);
        AnswerImport(light);
    }

    private static void AnswerImport(LightmapMgr_NodeData light)
    {
        if (light.importAllData is not { } callback || !(light.isMissing || light is { collection: not null, loadingCount: < 1 }))
            return;
        light.importAllData = null;
        callback(light.isMissing ? null : light);
    }

    /// <summary>Who still waits for all images of a group hears that there will be none.</summary>
    private static void EndImports(LevelData level)
    {
        foreach (var light in level.nodeLightmapList.Values)
        {
            var callback = light.importAllData;
            light.importAllData = null;
            callback?.Invoke(null);
        }
    }

    private void LoadImage(LightmapMgr_NodeData light, int index)
    {
        if ((uint)index >= light.images.Length || light.images[index] != ImageState.Unasked)
            return;
        light.images[index] = ImageState.Loading;
        var file = "Assets" + GetImageName(light.name, light.player.GetLevelID() + 1, index);
        ResourceMgr.GetInstance().LoadAsset(file, image => OnImage(light, index, image as Texture2D), true);
    }

    private void OnImage(LightmapMgr_NodeData light, int index, Texture2D? image)
    {
        if (!IsCurrent(light))
            return;
        light.images[index] = ImageState.Answered;
        light.loadingCount--;
        if (image == null)
            EngineLog.Warn($"Image {index} of the baked light of the map's \"{light.name}\" is missing");
        else
        {
            lightmaps[light.lightmapIndexStart + index] = image;
            ShowLight();
        }
        ShowReady(light);
        AnswerImport(light);
    }

    private void ShowLight() => Lightmaps.Colors = [.. lightmaps];

    private void ShowReady(LightmapMgr_NodeData light)
    {
        for (var i = 0; i < light.waiting.Count;)
        {
            var data = light.waiting[i];
            var info = light.isMissing ? null : light.InfoOf(data.ChildID);
            if (info != null && !light.HasAllImagesOf(info))
            {
                i++;
                continue;
            }
            light.waiting.RemoveAt(i);
            // Without an object yet, it asks again when that has arrived.
            if (light.player.GetNode(data) is not { } node)
                continue;
            if (info == null)
                LightmapMgr_NodeData.TakeLightFrom(node);
            else if (!light.Apply(node, info))
                continue;
            else
                LevelOf(light.player).lit.Add(node);
            node.SetActive(true);
        }
    }

    /// <summary>One layer.</summary>
    private sealed class LevelData
    {
        public readonly Dictionary<string, LightmapMgr_NodeData> nodeLightmapList = [];

        /// <summary>The parts whose object has yet to arrive, by showing id.</summary>
        public readonly Dictionary<int, NodePlayerData> objectless = [];

        /// <summary>Objects that wear baked light, also hidden ones that wait for their next use.</summary>
        public readonly HashSet<GameObject> lit = [];
    }
}
