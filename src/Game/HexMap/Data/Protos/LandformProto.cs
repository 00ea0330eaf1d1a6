/*
 * Maps a thing's name, and then the kind of ground cast to byte, to the asset and short name it
 * has there, two dictionaries deep, with MapLandformData as the way in.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace HexTiles;

[Serializable]
public class LandformItemProto
{
    public bool animation;
    public string shortName = "";
    public string assetInfo = "";
}

/// <summary>By <see cref="MapLandformType"/>.</summary>
public class LandformItemProtoDictionary : SerializableDictionary<byte, LandformItemProto>;

/// <summary>One thing that looks different on each kind of ground.</summary>
[Serializable]
public class LandformUnitProto
{
    public LandformItemProtoDictionary info = [];
}

public class LandformUnitProtoDictionary : SerializableDictionary<string, LandformUnitProto>;

public class MapLandformData : DataAsset
{
    public LandformUnitProtoDictionary m_Items = [];

    public void AddItem(string keyName, LandformUnitProto proto)
    {
        // The first entry under a name stays; a repeated one is logged and dropped.
        if (!m_Items.TryAdd(keyName, proto))
            EngineLog.Error("MapLandformData add " + keyName + " duplicate");
    }

    /// <summary>
    /// An unknown name and a ground without an entry both give null, without a log.
    /// </summary>
    public LandformItemProto? GetItemProto(string keyName, MapLandformType surfaceType) =>
        m_Items.GetValueOrDefault(keyName)?.info.GetValueOrDefault((byte)surfaceType);
}
