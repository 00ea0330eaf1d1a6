using System;
using Brimhold.Engine;
using Quarn.Modular.Ioc;

namespace Brimhold.Toolkit.Resources;

/// <summary>Scene objects that the pools lend to the city, to fights and to dungeons.</summary>
internal static class Borrowed
{
    private static IAssetPoolService? Pools => IoCRepository.Instance.Get<IAssetPoolService>();

    /// <param name="missing">Is called instead of <paramref name="take"/> when there is no such template.</param>
    public static void Ask(string name, bool bAsync, Action<GameObject> take, Action? missing = null)
    {
        if (Pools is not { } pools)
        {
            missing?.Invoke();
            return;
        }
        pools.RequestAsset(name, bAsync, asset =>
        {
            if (asset is GameObject { IsDestroyed: false } found)
            {
                take(found);
                return;
            }
            Pools?.RecyleAsset(asset);
            MissingNames.Tell("asset", name);
            missing?.Invoke();
        });
    }

    /// <summary>Puts it at its new parent's origin, on the parent's layer.</summary>
    public static void Hang(GameObject obj, Transform parent)
    {
        obj.GetComponentEx<AssetItem>();
        obj.Transform.SetParentEX(parent);
        obj.SetLayerRecursively(parent.GameObject.Layer);
    }

    /// <summary>Gives it back, or ends it when the pools have ended.</summary>
    public static void Return(GameObject? obj)
    {
        if (!obj)
            return;
        obj.CustomSetActive(false);
        if (Pools is { } pools)
            pools.RecyleAsset(obj);
        else
            EngineObject.DestroyNow(obj);
    }
}
