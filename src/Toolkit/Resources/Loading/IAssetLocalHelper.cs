using System.Collections.Generic;

namespace Brimhold.Toolkit.Resources;

/// <summary>Knows which bundle has an asset, and which other bundles a bundle needs.</summary>
public interface IAssetLocalHelper
{
    /// <summary>For each bundle all that it needs, directly or through others.</summary>
    Dictionary<string, string[]> GetAssetBundleAllDepDict();

    /// <summary>Whether assets come from bundles.</summary>
    bool IsAssetBundleModule();
    void LoadAssetBundleWhileInfo();

    /// <summary>Whether the bundle always stays open.</summary>
    bool IsPerAssetBundleByName(string assetbundleName);
    void LoadAllAssetDependenInfo();

    /// <returns>null for a bundle that needs no others or isn't known</returns>
    string[]? GetAssetBundleDepInfo(string assetbundleName);
    void LoadGameBundleRes();
    bool CheckAssetRes(string assetName);
    bool CheckAssetRes(string assetName, out AssetDataInfo? info);
}
