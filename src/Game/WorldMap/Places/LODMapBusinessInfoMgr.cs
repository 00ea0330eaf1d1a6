using System;
using System.Collections.Generic;
using System.IO;

namespace Brimhold.Game.WorldMap;

/// <summary>Loads and saves the places that scripts show on each map by themselves.</summary>
public class LODMapBusinessInfoMgr : IInfoMgr
{
    private readonly Dictionary<int, LODMapBusinessInfo> _mapList = [];

    public static string GetFileName(int mapID) => $"/Res/LODMap/Business/Business_{mapID}.bytes";

    public void Init()
    {
    }

    /// <param name="callback">
    /// Gets an empty list when the file is missing or damaged. Comes before this returns when the list is there.
    /// </param>
    public void LoadBusinessInfo(int mapID, Action<LODMapBusinessInfo>? callback)
    {
        if (_mapList.TryGetValue(mapID, out var known))
        {
            callback?.Invoke(known);
            return;
        }
        MapFiles.Load<LODMapBusinessInfo>("Assets" + GetFileName(mapID), SerializeClass.GetInstance().Read_LODMapBusinessInfo, info =>
        {
            // Another request may have been answered meanwhile.
            _mapList.TryAdd(mapID, info ?? new());
            callback?.Invoke(_mapList[mapID]);
        });
    }

    /// <returns>The file.</returns>
    /// <exception cref="InvalidDataException">The stored list is damaged. It isn't replaced by one that began empty for that reason.</exception>
    public string SaveBusinessInfo(int mapID, LODMapBusinessInfo info)
    {
        var file = MapFiles.AssetFolder + GetFileName(mapID);
        MapFiles.ReadStored<LODMapBusinessInfo>(file, SerializeClass.GetInstance().Read_LODMapBusinessInfo);
        SerializeClass.GetInstance().Save_LODMapBusinessInfo(file, info);
        return file;
    }

    public void Clear() => _mapList.Clear();
}
