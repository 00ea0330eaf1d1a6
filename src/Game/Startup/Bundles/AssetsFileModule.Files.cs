using System;

namespace Brimhold.Game.Startup;

// The side that the bundle module sees: where files lie, which are still missing, and which variant of a bundle is in use.
public partial class AssetsFileModule
{
    public string GetAssetbundlePath(string assetbundleName) => "";
    public string GetAssetbundleHash(string assetbundleName) => "";
    public bool IsNeedUpdateAssetbundle(string assetbundleName) => false;
    public void CheckAndCacheAssetbundle(string assetbundleName, Action<string, bool>? callback) { }
    public string CheckAssetbundleName(string assetbundleName) => assetbundleName;
    public void CheckEnablePackAssetVariant() { }
    public void EnablePackAssetVariantByName(string name, string targetName) { }
    public void CheckLocalAssetsFile() { }
}
