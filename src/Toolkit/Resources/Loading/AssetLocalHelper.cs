using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

/// <summary>Reads the asset map and the list of dependencies, which are assets themselves. What can't be read stays as it was.</summary>
public class AssetLocalHelper : IInit, IClear, IAssetLocalHelper
{
    private const string dependencyAssetName = "AssetBundleManifest";
    private const string dependencyAssetName_Sbp = "StreamingAssets";
    private const string dependencyFileName = "streamingassets.bundle";

    /// <summary>The ground of the inner city: it is needed all the time, but never for long.</summary>
    private const string AlwaysOpen = "lodmap/node/rock/island_inner_city.bundle";

    private readonly Dictionary<string, string[]> _assetBundleAllDepDict = [];
    private readonly Dictionary<string, AssetDataInfo> _gameBundleDict = [];

    public AssetBundleModule? Content { get; set; }

    public virtual void Init()
    {
    }

    public virtual void Clear()
    {
        _assetBundleAllDepDict.Clear();
        _gameBundleDict.Clear();
        Content = null;
    }

    public virtual Dictionary<string, string[]> GetAssetBundleAllDepDict() => _assetBundleAllDepDict;

    public virtual bool IsAssetBundleModule() => AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle;

    /// <summary>Nothing: both lists are read as a whole.</summary>
    public virtual void LoadAssetBundleWhileInfo()
    {
    }

    public virtual bool IsPerAssetBundleByName(string assetbundleName) => assetbundleName == AlwaysOpen;

    public virtual void LoadAllAssetDependenInfo() =>
        Read(dependencyFileName, AssetBundleConfig.BUseSBP ? dependencyAssetName_Sbp : dependencyAssetName, asset =>
        {
            if (ManifestOf(asset) is not { } manifest)
                return;
            _assetBundleAllDepDict.Clear();
            foreach (var bundle in manifest.bundles)
                _assetBundleAllDepDict[bundle.name] = bundle.dependencies;
        });

    public virtual string[]? GetAssetBundleDepInfo(string assetbundleName) =>
        string.IsNullOrEmpty(assetbundleName) ? null : _assetBundleAllDepDict.GetValueOrDefault(assetbundleName);

    public virtual void LoadGameBundleRes() =>
        Read(UpdateConfig.ASSET_BUNDLE_MAP_FULL_NAME, UpdateConfig.ASSET_BUNDLE_MAP_FILE, asset =>
        {
            if (asset is not TextAsset map)
                return;
            _gameBundleDict.Clear();
            foreach (var entry in TableUtil.ReadContent<AssetDataInfo>(map.Text, AssetDataInfo.ParserLine))
                _gameBundleDict.TryAdd(entry.name, entry);
        });

    public virtual bool CheckAssetRes(string assetName) => CheckAssetRes(assetName, out _);

    public virtual bool CheckAssetRes(string assetName, out AssetDataInfo? info)
    {
        info = null;
        return assetName is not null && _gameBundleDict.TryGetValue(assetName, out info);
    }

    /// <summary>Reads the file as it is now, even if it was read before an update.</summary>
    private void Read(string bundleName, string assetName, Action<EngineObject> take)
    {
        if (!IsAssetBundleModule() || Content is not { } module)
            return;
        module.ForceUnloadSpecificResource(bundleName);
        module.LoadAssetBundle(bundleName, info =>
        {
            if (info?.LoadAssetSync(assetName) is { } asset)
                take(asset);
        }, ResourceLoadMethod.Sync);
    }

    private static BundleManifest? ManifestOf(EngineObject asset)
    {
        if (!AssetBundleConfig.BUseSBP)
            return asset as BundleManifest;
        try
        {
            return asset is TextAsset text ? JsonMap.FromJson<BundleManifest>(text.Text) : null;
        }
        catch (FormatException e)
        {
            EngineLog.Error($"The dependencies of the bundles can't be read: {e.Message}");
            return null;
        }
    }
}
