using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

// The side that the bundle module sees: where files lie, which are still missing, and which variant of a bundle is in use.
public partial class AssetsFileModule
{
    public string GetAssetbundlePath(string assetbundleName)
    {
        if (_assetCacheDict.ContainsKey(assetbundleName))
            return PathHelper.Combine(UpdateConfig.UPDATE_ASSET_PATH, assetbundleName);
        return _assetApkDict.ContainsKey(assetbundleName) ? PathHelper.Combine(UpdateConfig.STREAMING_ASSET_PATH, assetbundleName) : "";
    }

    public string GetAssetbundleHash(string assetbundleName) =>
        _assetCacheDict.TryGetValue(assetbundleName, out var downloaded) ? downloaded.hash
        : _assetApkDict.TryGetValue(assetbundleName, out var packaged) ? packaged.hash
        : "";

    public bool IsNeedUpdateAssetbundle(string assetbundleName) => _assetUpdatePlayDict.ContainsKey(assetbundleName);

    public void CheckAndCacheAssetbundle(string assetbundleName, Action<string, bool>? callback)
    {
        if (!_assetUpdatePlayDict.TryGetValue(assetbundleName, out var item) && !_assetsInZipDict.TryGetValue(assetbundleName, out item))
        {
            callback?.Invoke(assetbundleName, true);
            return;
        }
        if (callback is not null)
            _assetDowningDict[assetbundleName] = _assetDowningDict.GetValueOrDefault(assetbundleName) + callback;
        DownloadNow(item);
    }

    public string CheckAssetbundleName(string assetbundleName) => _assetVariantMapDict.GetValueOrDefault(assetbundleName, assetbundleName);

    public void CheckEnablePackAssetVariant()
    {
        foreach (var pack in _resPackService.GetEnableResPackInfo())
        {
            if (pack.type.Length > 0)
                ReadVariants(pack, "Check Enable Pack asset variant, ").ForEach(UseVariant);
        }
    }

    public void EnablePackAssetVariantByName(string name, string targetName)
    {
        if (_resPackService.GetEnableResPackInfo().Find(pack => pack.type.Length > 0 && pack.name == targetName) is not { } enabled)
            return;
        var bundles = IoCRepository.Instance.Get<IAssetBundleService>();
        foreach (var file in ReadVariants(enabled, "Enable PackAssetVariant ByName, "))
        {
            UseVariant(file);
            bundles?.ForceUnloadSpecificResource($"{BaseOf(file)}.{name}");
        }
    }

    public void CheckLocalAssetsFile()
    {
        foreach (var file in _assetCacheDict.Values)
        {
            if (_checkLocalFileIsChange(file.name, file.size, file.lastTime))
                _log?.InfoFormat("local assets file is change, file:{0}", file.name);
        }
    }

    private void UseVariant(string file) => _assetVariantMapDict[BaseOf(file)] = file;

    private static string BaseOf(string file) => file[..file.LastIndexOf('.')];

    /// <returns>the files of the pack that have an ending; none, with a logged line, when its list can't be read</returns>
    private List<string> ReadVariants(ResModuleInfo pack, string doing)
    {
        var listName = pack.assetItem?.name ?? "";
        var path = GetAssetbundlePath(listName);
        if (!File.Exists(path) || Bundle.Open(path) is not { } bundle)
        {
            _log?.ErrorFormat("{0} assetbundle load fail, file:{1}", doing, listName);
            return [];
        }
        var list = bundle.Load<TextAsset>(pack.name)?.Text;
        bundle.Unload(withObjects: true);
        if (list is null)
            _log?.ErrorFormat("{0} TextAsset load fail, file:{1}", doing, listName);
        return AssetItemInfo.ParseList(list ?? "").FindAll(item => item.name.Contains('.')).ConvertAll(item => item.name);
    }
}
