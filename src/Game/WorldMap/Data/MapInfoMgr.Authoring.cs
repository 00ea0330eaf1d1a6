using System;
using System.IO;
using System.Linq;

namespace Brimhold.Game.WorldMap;

/// <summary>What tools and the map editor do with maps. They write below <see cref="MapFiles.AssetFolder"/>.</summary>
public partial class MapInfoMgr
{
    private const string MapListFile = "/Res/LODMap/MapInfo/LODMapCollection.bytes";

    /// <summary>The file of a map that is held whole.</summary>
    public static string GetFileName(int mapID) => $"/Res/LODMapEditor/MapEditor/EditorRes/MapInfo/LODMapInfo_{mapID}_v2.bytes";

    public int GetNewMapID()
    {
        ReadStoredMapList();
        return Math.Max(0, _mapCollection.mapList.Keys.DefaultIfEmpty().Max()) + 1;
    }

    /// <summary>A map of the same id is replaced.</summary>
    public void AddMapInfo(MapInfo aInfo, bool loadClip)
    {
        var id = aInfo.FileInfo.MapID;
        _mapInfoList[id] = aInfo;
        _mapCollection.mapList[id] = aInfo.FileInfo;
        if (loadClip)
            _clipMapList.Add(id);
        else
            _clipMapList.Remove(id);
    }

    /// <summary>Deletes the map's file, too.</summary>
    public void DeleteMapInfo(int mapID)
    {
        ReadStoredMapList();
        _mapInfoList.Remove(mapID);
        _mapCollection.mapList.Remove(mapID);
        SaveMapCollection();
        var file = MapFiles.AssetFolder + GetFileName(mapID);
        if (File.Exists(file))
            File.Delete(file);
    }

    /// <summary>Refuses when the list was damaged, since the maps that couldn't be read from it would be lost for good.</summary>
    public void SaveMapCollection()
    {
        ReadStoredMapList();
        if (isMapListDamaged)
            throw new InvalidDataException("The list of maps was damaged when it was loaded, and isn't replaced by what is left of it.");
        SerializeClass.GetInstance().Save_MapCollection(MapFiles.AssetFolder + MapListFile, _mapCollection);
    }

    /// <summary>A list that was never loaded would otherwise replace all maps by the ones that were added.</summary>
    private void ReadStoredMapList()
    {
        if (!isMapListLoaded && MapFiles.ReadStored<MapCollection>(MapFiles.AssetFolder + MapListFile, SerializeClass.GetInstance().Read_MapCollection) is { } stored)
            TakeMapList(stored);
    }

    /// <summary>Writes the map whole, and the list of maps.</summary>
    public void SaveMapInfo(int mapID)
    {
        var map = _mapInfoList[mapID];
        SerializeClass.GetInstance().Save_MapInfo(MapFiles.AssetFolder + GetFileName(mapID), map);
        _mapCollection.mapList[mapID] = map.FileInfo;
        SaveMapCollection();
    }

    /// <summary>Takes everything off the first layer of every level.</summary>
    public void Clear(int mapID)
    {
        if (GetMapInfo(mapID) is not { } map)
            return;
        map.GroupInfoIDCache = 1;
        foreach (var level in map.LODList)
        {
            var layer = level.DetailInfo.LayerList[0];
            layer.GroupInfoList.Clear();
            layer.CellInfoList.Clear();
            layer.GroupPosList.Clear();
        }
    }
}
