using System;
using System.Collections;
using System.Collections.Generic;
using System.IO;
using System.Reflection;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Cuts a map into square pieces that cover the same land on every level, with a file for each piece of each level.</summary>
public class MapClipTool
{
    /// <summary>The folder of a map's files.</summary>
    public virtual string GetDirector(int mapID) => $"/Res/LODMap/MapInfo/MapClip_{mapID}/";

    /// <summary>The file of the map itself, without what is in the pieces.</summary>
    public virtual string GetMapFileName(int mapID) => $"{GetDirector(mapID)}LODMapInfo_{mapID}_v3.bytes";

    /// <returns>null when the pieces have no files of their own.</returns>
    public virtual string? GetClipFileName(int mapID, int levelID, Vector2Int clipID) =>
        $"{GetDirector(mapID)}LODMapInfo_{mapID}_L{levelID}_{clipID.x}_{clipID.y}_v3.bytes";

    /// <summary>The piece in which a cell lies.</summary>
    /// <param name="cellWidth">The width of one of the layer's cells in world units.</param>
    /// <param name="mapClipSize">The edge of a piece in world units.</param>
    public virtual Vector2Int GetClipID(Vector2Int cellID, int cellWidth, int mapClipSize) => cellID * cellWidth / mapClipSize;

    public void CreateDirectory(int mapID) => Directory.CreateDirectory(MapFiles.AssetFolder + GetDirector(mapID));

    /// <summary>Writes the pieces of a map that is held whole, from the first layer of each level. The loaded map stays as it is.</summary>
    public virtual void ClipMap(int mapID)
    {
        var source = LoadedMap(mapID);
        if (source.MapClipSize < 1)
            return;
        CreateDirectory(mapID);
        var map = DeepCopy(source);
        var levels = map.LODList.ConvertAll(level => Cut(level.DetailInfo.LayerList[0], map.MapClipSize));
        SerializeClass.GetInstance().Save_MapInfo(MapFiles.AssetFolder + GetMapFileName(mapID), map);
        for (var i = 0; i < levels.Count; i++)
        {
            foreach (var (clipID, clip) in levels[i])
                SerializeClass.GetInstance().Save_MapLayerClip(MapFiles.AssetFolder + GetClipFileName(mapID, i, clipID), clip);
        }
    }

    /// <summary>A copy that shares no record and no collection with the original. Objects of the engine are shared.</summary>
    public T DeepCopy<T>(T obj) where T : class => (T)Copy(obj)!;

    protected static MapInfo LoadedMap(int mapID) =>
        InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().GetMapInfo(mapID) ?? throw new InvalidOperationException($"Map {mapID} isn't loaded.");

    /// <summary>Moves the layer's cells and groups into pieces.</summary>
    private Dictionary<Vector2Int, MapLayerClip> Cut(MapLayerInfo layer, int clipSize)
    {
        var clips = new Dictionary<Vector2Int, MapLayerClip>();
        foreach (var (at, cell) in layer.CellInfoList)
        {
            var clipID = GetClipID(at, layer.CellWidth, clipSize);
            if (!clips.TryGetValue(clipID, out var clip))
                clips.Add(clipID, clip = new MapLayerClip());
            clip.CellInfoList.Add(at, cell);
            foreach (var groupID in cell.GroupIDList)
            {
                // A cell keeps the ids of groups that were taken away.
                if (layer.GroupPosList.TryGetValue(groupID, out var group))
                    clip.GroupPosList.TryAdd(groupID, group);
            }
        }
        (layer.ClipLoad, layer.CellInfoList, layer.GroupPosList) = (true, [], []);
        return clips;
    }

    private static object? Copy(object? value)
    {
        if (value is null or string or ValueType or Delegate or EngineObject)
            return value;
        var type = value.GetType();
        if (value is Array array)
        {
            var copies = (Array)array.Clone();
            if (!type.GetElementType()!.IsValueType)
            {
                for (var i = 0; i < copies.Length; i++)
                    copies.SetValue(Copy(copies.GetValue(i)), i);
            }
            return copies;
        }
        // A set holds plain values only, which its own constructor copies.
        if (value is ISet<int>)
            return Activator.CreateInstance(type, value);
        var copy = Activator.CreateInstance(type)!;
        if (value is IDictionary map)
        {
            foreach (DictionaryEntry entry in map)
                ((IDictionary)copy).Add(entry.Key, Copy(entry.Value));
        }
        else if (value is IList list)
        {
            foreach (var element in list)
                ((IList)copy).Add(Copy(element));
        }
        else
        {
            foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
                field.SetValue(copy, Copy(field.GetValue(value)));
        }
        return copy;
    }
}
