using System.Collections.Generic;
using Brimhold.Framework.Serialize;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>What stands in one region and on which of its tiles: the content of a region's file, which it both reads and writes.</summary>
public class SceneRegionCfg : IInit, IClear, ISerializable
{
    /// <summary>The templates, by the numbers that units name them with.</summary>
    public Dictionary<short, string> PrefabNameDict = [];

    /// <summary>By <see cref="Utils.MakeBitInt(int, int)"/> of the tile's column and row.</summary>
    public Dictionary<int, NewSceneTileProto> SceneTileProtoDict = [];

    // By create id, which tells the kind, see SceneUnit.GetSceneUnitType.
    public Dictionary<int, NewSceneUnitProto> SceneUnitProtoDict = [];
    public Dictionary<int, NewRoadUnitProto> RoadUnitProtoDict = [];
    public Dictionary<int, NewBankUnitProto> BankUnitProtoDict = [];
    public Dictionary<int, NewHoleSplineUnitProto> HoleSplineUnitProtoDict = [];
    public Dictionary<int, NewHolePolygonUnitProto> HolePolygonUnitProtoDict = [];

    public static SceneRegionCfg Create() => ClassPoolMgr.AutoCreate<SceneRegionCfg>();

    public static void Destroy(SceneRegionCfg? cfg)
    {
        if (cfg != null)
            ClassPoolMgr.Recycle(cfg);
    }

    public void Init() => Clear();

    public void Clear()
    {
        PrefabNameDict.Clear();
        SceneTileProtoDict.Clear();
        SceneUnitProtoDict.Clear();
        RoadUnitProtoDict.Clear();
        BankUnitProtoDict.Clear();
        HoleSplineUnitProtoDict.Clear();
        HolePolygonUnitProtoDict.Clear();
    }

    public void Serialize(CSerialize archive)
    {
        archive.SerializeDictionary(ref PrefabNameDict!, CSerializeHelper.Name);
        archive.SerializeDictionary(ref SceneTileProtoDict!, CSerializeHelper.Record);
        archive.SerializeDictionary(ref SceneUnitProtoDict!, CSerializeHelper.Record);
        archive.SerializeDictionary(ref RoadUnitProtoDict!, CSerializeHelper.Record);
        archive.SerializeDictionary(ref BankUnitProtoDict!, CSerializeHelper.Record);
        archive.SerializeDictionary(ref HoleSplineUnitProtoDict!, CSerializeHelper.Record);
        archive.SerializeDictionary(ref HolePolygonUnitProtoDict!, CSerializeHelper.Record);
    }
}
