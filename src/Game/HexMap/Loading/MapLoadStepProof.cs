using Quarn.Base;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>The steps in which a map loads, in this order.</summary>
public enum LoadStepType
{
    None = 0,
    Prepare = 1,
    Create = 2,
    Show = 3,

    /// <summary>Stands in the place of <see cref="Show"/> until the map knows where to show itself.</summary>
    Wait_Show = 4,
    Terrain = 5,
    SceneUnit_RiverNet = 6,
    Grid = 7,
    ResObject_Mountain = 8,
    ResObject_Res = 9,
    SceneUnit_Plant = 10,
    ViewFog = 11,
    End = 12,
}

/// <summary>Stands for an asset that a load step waits for.</summary>
public class MapLoadStepProof : IClear
{
    private const int LastTicket = 99999999;

    public static int ASSET_TICKET = 1;

    public string m_AssetPath = "";
    public LoadStepType stepType;
    public int IdTicket;

    public static MapLoadStepProof Create(LoadStepType type, string assetPath)
    {
        var proof = ClassPoolMgr.AutoCreate<MapLoadStepProof>();
        proof.Init();
        (proof.stepType, proof.m_AssetPath) = (type, assetPath);
        return proof;
    }

    /// <summary>Has the map's loading wait for an asset. What it stood for before counts as loaded.</summary>
    public static void Announce(ref MapLoadStepProof? proof, LoadStepType type, string assetPath)
    {
        Settle(ref proof);
        proof = Create(type, assetPath);
        MapLoadingManager.Instance.RegisterLoadAsset(proof, 1);
    }

    /// <summary>The asset has come, or nobody waits for it any more.</summary>
    public static void Settle(ref MapLoadStepProof? proof)
    {
        if (proof is null)
            return;
        MapLoadingManager.Instance.LoadAssetFinish(proof, 1);
        Destroy(proof);
        proof = null;
    }

    public static void Destroy(MapLoadStepProof? proof)
    {
        if (proof != null)
            ClassPoolMgr.Recycle(proof);
    }

    public void Init()
    {
        Clear();
        IdTicket = ASSET_TICKET;
        ASSET_TICKET = ASSET_TICKET < LastTicket ? ASSET_TICKET + 1 : 1;
    }

    public void Clear() => (stepType, IdTicket, m_AssetPath) = (LoadStepType.None, 0, "");

    public override string ToString() => $"--资源凭证(type={stepType} id={IdTicket} path={m_AssetPath})";
}
