using System;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Modular.Ioc;
using Quarn.Runtime;

namespace Brimhold.Game.City;

/// <summary>Scene objects that the pools lend to the city.</summary>
internal static class Borrowed
{
    private static IAssetPoolService? Pools => IoCRepository.Instance.Get<IAssetPoolService>();

    /// <param name="take">Isn't called when there is no such template.</param>
    public static void Ask(string name, bool bAsync, Action<GameObject> take) => Pools?.RequestAsset(name, bAsync, asset =>
    {
        if (asset is GameObject { IsDestroyed: false } found)
            take(found);
        else
            Pools?.RecyleAsset(asset);
    });

    public static void Return(GameObject? obj)
    {
        if (!obj)
            return;
        obj.CustomSetActive(false);
        Pools?.RecyleAsset(obj);
    }
}
