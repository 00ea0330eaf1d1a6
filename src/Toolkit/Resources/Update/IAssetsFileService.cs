using System;

namespace Brimhold.Toolkit.Resources;

/// <summary>Tells where the files of bundles lie, fetches those that are still missing, and knows which variant of a bundle is in use.</summary>
public interface IAssetsFileService
{
    /// <returns>the downloaded file, else the packaged one, else empty</returns>
    string GetAssetbundlePath(string assetbundleName);

    /// <returns>the version of the content; empty for an unknown file</returns>
    string GetAssetbundleHash(string assetbundleName);

    /// <summary>Whether the file must be downloaded before it can be used.</summary>
    bool IsNeedUpdateAssetbundle(string assetbundleName);

    /// <summary>Fetches a missing file. The callback gets its name and whether it is there, at once when nothing is missing.</summary>
    void CheckAndCacheAssetbundle(string assetbundleName, Action<string, bool>? callback);

    /// <returns>the file name of the variant in use, or the name itself</returns>
    string CheckAssetbundleName(string assetbundleName);

    /// <summary>Chooses the variants anew, from all enabled packs.</summary>
    void CheckEnablePackAssetVariant();

    /// <summary>Changes to the variants of a pack and unloads the bundles of the variant before.</summary>
    /// <param name="name">The variant before, such as <c>en</c>.</param>
    /// <param name="targetName">The pack.</param>
    void EnablePackAssetVariantByName(string name, string targetName);

    /// <summary>Logs downloaded files that something else has changed.</summary>
    void CheckLocalAssetsFile();
}
