using System;
using System.Collections;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Memory;

namespace Brimhold.Game.ScriptApi;

// Objects that are lent by the pools, and what takes memory.
public static partial class LuaHelper
{
    private static IAssetPoolService Pools => IoCRepository.Instance.Get<IAssetPoolService>() ?? throw new InvalidOperationException("The pools don't run yet");

    /// <summary>Lends an active instance of a template. Without a callback it goes back at once.</summary>
    /// <param name="objId">Written onto the object's <see cref="AssetItem"/>.</param>
    public static void RequestGameObject(string name, bool bAsync, Action<GameObject?>? callback, int objId) =>
        Pools.RequestAsset(name, bAsync, asset => HandOut(asset, callback, objId), null, ResourceLoadType.NormalLoad, 1);

    /// <summary>The same, but only a few of these are served in a frame.</summary>
    public static void RequestGameObjectAcrossFrames(string name, bool bAsync, Action<GameObject?>? callback, int objId) =>
        Pools.RequestAssetAcrossFrames(name, bAsync, asset => HandOut(asset, callback, objId));

    /// <summary>Fills a pool with idle instances.</summary>
    public static void PreloadGameObject(string name, bool bAsync, Action<GameObject?>? callback, int nPreloadCnt) =>
        Pools.RequestAsset(name, bAsync, asset =>
        {
            var obj = asset ? asset as GameObject : null;
            obj.CustomSetActive(false);
            callback?.Invoke(obj);
        }, null, ResourceLoadType.PreLoad, nPreloadCnt);

    /// <summary>Gives a lent object back.</summary>
    public static void RecyleGameObject(GameObject? obj)
    {
        if (!obj)
            return;
        obj.CustomSetActive(false);
        Pools.RecyleAsset(obj);
    }

    /// <summary>Tells the pool that the script ends the lent object itself.</summary>
    public static void DeleteByOutSide(EngineObject? obj)
    {
        if (obj)
            Pools.DeleteByOutSide(obj);
    }

    /// <summary>Seconds after which an idle object may end.</summary>
    public static void SetPoolDestroyTime(float time) => AssetPoolModule.assetPoolModule?.SetPoolDestroyTime(time);

    public static void ResetPoolDestroyTime() => AssetPoolModule.assetPoolModule?.ResetPoolDestroyTime();

    /// <summary>Loads one of the films that come with the program; null when there is none of that name.</summary>
    public static void LoadVideoClip(string name, Action<VideoClip?>? callback) => callback?.Invoke(BuiltIn.Load<VideoClip>(name));

    /// <param name="bLogin">Not used.</param>
    /// <returns>Whether the pack is in use now.</returns>
    public static bool ChangeResPackByName(string packName, bool bLogin) =>
        IoCRepository.Instance.Get<IResPackService>()?.EnableResPack(packName) == true;

    public static void DoAllTableFiles() => ScriptLuaModule.LuaModule?.DoAllTableFiles();

    /// <summary>Frees what nobody uses, in the scripts and in the client.</summary>
    public static void CleanUnuseAssets()
    {
        ScriptLuaModule.LuaModule?.Env?.CollectGarbage();
        GC.Collect();
        GameMain.BeginRoutine(UnloadUnused());
    }

    public static void ShowDetailMemory() => MemoryMonitor.PrintMemoryInfo();

    /// <summary>What can be bound to the timeline's tracks, in their order.</summary>
    public static TimelineOutput[] GetTimelineBuildings(Timeline timeline) => timeline.Outputs;

    private static void HandOut(EngineObject? asset, Action<GameObject?>? callback, int objId)
    {
        if (!asset || asset is not GameObject obj)
        {
            callback?.Invoke(null);
            return;
        }
        obj.CustomSetActive(true);
        (obj.GetComponent<AssetItem>() ?? obj.AddComponent<AssetItem>()).itemId = objId;
        if (callback != null)
            callback(obj);
        else
            RecyleGameObject(obj);
    }

    private static IEnumerator UnloadUnused()
    {
        yield return EngineMemory.UnloadUnused();
        GC.Collect();
    }
}
