/*
 * Keeps the registry of things that can stand on cells, and another of named groups. MapResData is
 * a plain list searched by id from the front, so its ids stay unique only while entries come in
 * through Add or AddRes, which log and drop a repeated id. MapResGroupData does the same by name
 * with a dictionary.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace HexTiles;

public enum EObjectType
{
    None = 0,
    Res = 1,
    OutLine = 2,
    SelectTile = 3,
    Mountain = 4,
    WaterArea = 5,
}

/// <summary>Something that can stand on a cell.</summary>
[Serializable]
public class ResProto
{
    public ushort id;
    public EObjectType objectType;

    /// <summary>The template to show.</summary>
    public string assetInfo = "";
    public int Range;
}

/// <summary>All that can stand on cells, each under an id of its own.</summary>
public class MapResData : DataAsset
{
    /// <summary>The next free id.</summary>
    public int NewIdx = 1;
    public List<ResProto> m_Items = [];

    public void AddRes(ResProto proto)
    {
        // Raised before the duplicate check and never lowered here: from 1, id 7 makes it 8, and
        // id 3 then leaves it at 8.
        NewIdx = Math.Max(NewIdx, proto.id + 1);
        Add(proto);
    }

    /// <summary>
    /// Leaves NewIdx as it is; only AddRes moves it past the new id.
    /// </summary>
    public void Add(ResProto proto)
    {
        if (IsKeyExist(proto.id))
            EngineLog.Error($"MapResData add {proto.id},{proto} duplicate");
        else
            m_Items.Add(proto);
    }

    public bool IsKeyExist(int key) => m_Items.Exists(item => item.id == key);

    public ResProto? GetValue(int key)
    {
        // A miss is logged and gives null, while IsKeyExist asks the same without a log.
        var found = m_Items.Find(item => item.id == key);
        if (found == null)
            EngineLog.Error($"MapResData GetValue {key}  KeyNotFound");
        return found;
    }
}

[Serializable]
public class ResItemProto
{
    public bool animation;
    public string shortName = "";
    public Vector3 localPosition;
    public Vector3 localScale;
    public Quaternion localRotation;
    public string assetInfo = "";
}

[Serializable]
public class ResGroupProto
{
    public string coreName = "";
    public List<ResItemProto> lstResItemProto = [];
}

public class ResGroupAsset : DataAsset
{
    public string keyName = "";
    public string coreName = "";
    public List<ResItemProto> lstResItemProto = [];
}

public class ResGroupProtoDictionary : SerializableDictionary<string, ResGroupProto>;

/// <summary>Groups of things that are placed together, by name.</summary>
public class MapResGroupData : DataAsset
{
    public ResGroupProtoDictionary m_Items = [];

    public void AddItem(string keyName, ResGroupProto proto)
    {
        if (!m_Items.TryAdd(keyName, proto))
            EngineLog.Error("MapResGroupData add " + keyName + " duplicate");
    }

    /// <summary>
    /// An unknown name gives null without a log.
    /// </summary>
    public ResGroupProto? GetItemProto(string keyName) => m_Items.GetValueOrDefault(keyName);
}
