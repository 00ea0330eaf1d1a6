using System;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Loads assets by name. Every owner of assets has a loader of its own, which keeps their bundles open until it is cleared.
/// What can't be loaded answers null, as does everything that is still under way when the loader is cleared.
/// </summary>
public class ResourceLoader : IInit, IClear
{
    private IAssetLoader? _loader;

    public static ResourceLoader Create()
    {
        var loader = ClassPoolMgr.AutoCreate<ResourceLoader>();
        loader.Init();
        return loader;
    }

    public static void Destroy(ResourceLoader? loader)
    {
        if (loader is null)
            return;
        // By itself, because pools that were reset meanwhile take nothing back and clear nothing.
        loader.Clear();
        ClassPoolMgr.Recycle(loader);
    }

    public virtual void Init()
    {
        _loader ??= new AssetLoader();
        _loader.Init();
    }

    /// <summary>Lets go of all bundles. <see cref="Init"/> makes the loader usable again.</summary>
    public virtual void Clear() => _loader?.Clear();

    /// <param name="resType">The asset must be of this class.</param>
    /// <param name="nPreloadCnt">Not used here; pools count by it.</param>
    public void LoadAsset(
        string name,
        Action<EngineObject?>? callback,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad,
        Type? resType = null,
        int nPreloadCnt = 1) =>
        _loader?.LoadAsset(name, callback, method, resType, loadType, nPreloadCnt);

    /// <summary>Makes an instance of a template, which keeps the bundle open by itself.</summary>
    public void LoadGameObject(
        string name,
        Action<GameObject?>? callback,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad) =>
        _loader?.LoadGameObject(name, callback, method, loadType);

    /// <summary>The bundle stays open while the owner lives.</summary>
    public void LoadAssetByOwner(
        string assetName,
        GameObject? owner,
        Action<EngineObject?>? callback,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad,
        Type? resType = null) =>
        _loader?.LoadAssetByOwner(assetName, owner, callback, method, loadType, resType);

    /// <summary>Opens a bundle by its own name and keeps it open.</summary>
    public void LoadAssetbundle(
        string assetbundleName,
        Action<AbstractResourceInfo?>? callback,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad) =>
        _loader?.LoadAssetbundle(assetbundleName, callback, method, loadType);

    /// <summary>Lets go of the bundle. A request for it that still waits for its turn is dropped without an answer.</summary>
    public void UnLoadAssetbundle(string assetbundleName) => _loader?.UnLoadAssetbundle(assetbundleName);

    /// <summary>Ends one loaded asset: all references to it equal null then. Templates stay.</summary>
    public void UnLoadAsset(EngineObject? asset) => _loader?.UnLoadAsset(asset);
}
