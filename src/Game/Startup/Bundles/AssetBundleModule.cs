/*
 * Registers itself in the IoC repository as the IAssetBundleService when it is initialised and
 * withdraws when it is disposed of, so that other code can depend on the interface and not on this
 * class.
 */
using System;
using Brimhold.Engine;
using Quarn.Modular;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Startup;

/// <summary>Owns every bundle that the client has open.</summary>
public class AssetBundleModule : UpdateModule, IAssetBundleService
{
    protected override void OnInit() => IoCRepository.Instance.Bind<IAssetBundleService>(this);

    /// <summary>
    /// Has to name the same interface as OnInit, or the repository would keep its entry for a
    /// module that is disposed of.
    /// </summary>
    protected override void OnDispose() => IoCRepository.Instance.UnBind<IAssetBundleService>();

    public virtual void ReloadAssetBundleResInfo() => throw new NotImplementedException();

    /// <summary>
    /// Default arguments are filled in by the declared type at the call: one through
    /// IAssetBundleService gets the defaults of the interface, not these.
    /// </summary>
    public virtual void LoadAssetBundle(
        string assetBundleName,
        LoadABCompleteNotifier? completeNotifier,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad,
        LoadABCompleteNotifier? selfCompleteCallback = null) => throw new NotImplementedException();

    public virtual void UnloadAllUnsedPreLoadedAssetBundle() => throw new NotImplementedException();
    public virtual void UnloadAllUnsedNormalLoadedAssetBundle() => throw new NotImplementedException();
    public virtual void ForceUnloadSpecificResource(string assetBundleName) => throw new NotImplementedException();
    public virtual void AddRequestToList(AssetRequest request) => throw new NotImplementedException();
    public virtual AssetBundleInfo CreateAssetBundleInfo(string assetBundleName, Bundle? bundle) => throw new NotImplementedException();
    public virtual void EnqueueLoader(AssetBundleLoader loader) => throw new NotImplementedException();

    /// <summary>Cancels the opening of the asset's bundle if it has not begun.</summary>
    public bool StopLoadAssetBundle(string assetName) => throw new NotImplementedException();
}
