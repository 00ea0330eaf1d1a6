using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>Opens bundles with all that they need, each once, and closes those that nobody uses.</summary>
public interface IAssetBundleService
{
    /// <summary>Reads anew which bundle has an asset and which bundles a bundle needs.</summary>
    void ReloadAssetBundleResInfo();

    /// <param name="completeNotifier">Gets the bundle when it and all bundles that it needs are open, or null.</param>
    /// <param name="selfCompleteCallback">Gets the bundle when its own file is open.</param>
    void LoadAssetBundle(
        string assetBundleName,
        LoadABCompleteNotifier? completeNotifier,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad,
        LoadABCompleteNotifier? selfCompleteCallback = null);

    void UnloadAllUnsedPreLoadedAssetBundle();
    void UnloadAllUnsedNormalLoadedAssetBundle();

    /// <summary>Closes the bundle whatever holds it. Its loaded objects equal null from then on.</summary>
    void ForceUnloadSpecificResource(string assetBundleName);

    /// <summary>Has the load asked in every frame whether it is done.</summary>
    void AddRequestToList(AssetRequest request);

    AssetBundleInfo CreateAssetBundleInfo(string assetBundleName, Bundle? bundle);

    /// <summary>Gives the loader to the queue with the least work.</summary>
    void EnqueueLoader(AssetBundleLoader loader);
}
