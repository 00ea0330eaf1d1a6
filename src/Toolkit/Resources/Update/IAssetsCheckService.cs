using System;

namespace Brimhold.Toolkit.Resources;

/// <summary>Brings the content up to date.</summary>
public interface IAssetsCheckService
{
    UpdateEventType GetAssetsFileState();

    /// <summary>The reason of the last error step.</summary>
    UpdateFault GetAssetsFileFault();

    /// <summary>In bytes.</summary>
    long GetNeedUpdateAssetSize(AssetFileDownType type);

    /// <summary>Bytes that have arrived of the running download.</summary>
    long GetUpdateAssetDownSize();

    /// <summary>
    /// Compares the content with the current release. The callback gets each step on the main thread, the last one being
    /// <see cref="UpdateEventType.ASSET_CHECK_FINISH"/>, after which it is forgotten, or an error, after which the check can be run again.
    /// </summary>
    /// <param name="initResVersion">The version of the content that the client was delivered with.</param>
    void RunAssetsFileCheck(string initResVersion, Action<UpdateEventType>? callback, AssetFileDownType type);

    /// <summary>Downloads what the check has found, after the player has agreed.</summary>
    void RunAssetsFileUpdate(AssetFileDownType type);

    /// <summary>The player goes on without what the check has found. Nothing of that release is fetched any more.</summary>
    void SkipAssetsFileUpdate();

    /// <inheritdoc cref="IAssetsFileService.CheckLocalAssetsFile"/>
    void CheckLocalAssetsFile();

    /// <inheritdoc cref="IAssetsFileService.CheckEnablePackAssetVariant"/>
    void CheckEnablePackAssetVariant();

    /// <inheritdoc cref="IAssetsFileService.EnablePackAssetVariantByName"/>
    void EnablePackAssetVariantByName(string name, string targetName);
}
