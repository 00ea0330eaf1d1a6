using System.Collections.Generic;
using OpenScripts.GameApp.LODMap.Tools;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Areas of kinds that the scripts define, as sets of cells. Scripts load them, read them and take cells out.</summary>
public class CustomAreaInfoMgr : Singleton<CustomAreaInfoMgr>
{
    /// <summary>The loaded areas, under their <see cref="GetNewID"/>.</summary>
    public readonly Dictionary<int, MapEditorAreaExportInfo> _areaTypeList = [];

    public CustomAreaInfoMgr() => GameSession.Ended += Clear;

    /// <summary>Loads the areas in a later frame, unless they are there.</summary>
    public void LoadAreaInfo(int mapID, int customType)
    {
        var key = GetNewID(mapID, customType);
        if (_areaTypeList.ContainsKey(key))
            return;
        var path = $"Assets/Res/LODMap/MapInfo/CustomAreaCells_Map{mapID}_Type{customType}_Bit.bytes";
        MapFiles.Load<MapEditorAreaExportInfo>(path, SerializeClass.GetInstance().Read_MapEditorAreaExportInfo, areas =>
        {
            // The first answer stays: a second one would bring back cells that were taken out meanwhile.
            if (areas != null)
                _areaTypeList.TryAdd(key, areas);
        });
    }

    public int GetNewID(int mapID, int customType) => customType + mapID * 1000000;

    /// <returns>Whether the cell was there.</returns>
    public bool RemoveCellID(int mapID, int customType, short areaID, int cellID) => Find(mapID, customType, areaID)?.cellList.Remove(cellID) ?? false;

    /// <returns>How many cells there were.</returns>
    public int RemoveAll(int mapID, int customType, short areaID)
    {
        if (Find(mapID, customType, areaID) is not { } area)
            return 0;
        var count = area.cellList.Count;
        area.cellList.Clear();
        return count;
    }

    public void Clear() => _areaTypeList.Clear();

    private MapEditorAreaExportAreaInfo? Find(int mapID, int customType, short areaID) =>
        _areaTypeList.GetValueOrDefault(GetNewID(mapID, customType))?.areaList.GetValueOrDefault(areaID);
}

/// <summary>The one place at which the kinds of custom areas are reached.</summary>
public class CustomAreaTypeMgr : Singleton<CustomAreaTypeMgr>;
