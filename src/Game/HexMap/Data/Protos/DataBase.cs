using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>Finds what the open map's ids and names stand for.</summary>
public class DataBase : TSingleton<DataBase>
{
    public MapResData? m_MapResData;
    public Dictionary<ushort, ResProto>? m_dicResProto;
    public MapLandformData? m_MapLandformData;
    public LandformUnitProtoDictionary? m_dicLandformUnitProto;

    /// <summary>A map without one of the two simply has nothing of that kind. Of two equal ids the first stays.</summary>
    public void Init(MapResData? resData, MapLandformData? surfaceData)
    {
        m_MapResData = resData;
        m_MapLandformData = surfaceData;
        m_dicLandformUnitProto = surfaceData == null ? null : surfaceData.m_Items;
        m_dicResProto = [];
        if (resData == null)
            return;
        foreach (var proto in resData.m_Items)
        {
            if (!m_dicResProto.TryAdd(proto.id, proto))
                EngineLog.Error($"MapResData has the id {proto.id} twice: {proto.assetInfo} is left out");
        }
    }

    public ResProto? GetResProto(int protoId)
    {
        if (m_dicResProto == null)
            return null;
        if (protoId is >= 0 and <= ushort.MaxValue && m_dicResProto.TryGetValue((ushort)protoId, out var proto))
            return proto;
        EngineLog.Warn($"MapResData GetValue {protoId} KeyNotFound");
        return null;
    }

    public LandformItemProto? GetSurfaceItemProto(string key, MapLandformType surfaceType) =>
        m_dicLandformUnitProto?.GetValueOrDefault(key)?.info.GetValueOrDefault((byte)surfaceType);

    public List<ResProto> GetAllTileProto() => m_MapResData == null ? [] : [.. m_MapResData.m_Items];

    public int GetResProtoNewIdx()
    {
        if (m_MapResData != null)
            return m_MapResData.NewIdx;
        EngineLog.Error("GetResProtoNewIdx need init First");
        return 0;
    }

    /// <summary>The new thing is found by its id from the next <see cref="Init(MapResData?, MapLandformData?)"/> on.</summary>
    public void AddResProto(ResProto proto)
    {
        if (m_MapResData == null)
            EngineLog.Error("AddResProto need init First");
        else
            m_MapResData.AddRes(proto);
    }

    public void ModifyResProto(int idProto, string assetInfo, int Range)
    {
        if (m_MapResData == null)
        {
            EngineLog.Error("ModifyResProto need init First");
            return;
        }
        if (GetResProto(idProto) is not { } proto)
        {
            EngineLog.Error($"ModifyResProto can't find idProto{idProto}");
            return;
        }
        (proto.assetInfo, proto.Range) = (assetInfo, Range);
    }

    /// <summary>Takes the registry that all maps share. Ids are not looked up in it yet.</summary>
    public void ParseResProto() => ResLoadManager.Instance.LoadAssetAtPath<MapResData>(
        CommonDefine.PathConfig.Path_MapResData, asset => m_MapResData = asset, ResourceLoadMethod.Sync);

    protected override void OnDispose()
    {
        base.OnDispose();
        m_dicResProto = null;
        m_dicLandformUnitProto = null;
    }
}
