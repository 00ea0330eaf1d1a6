using System.Collections.Generic;
using ORN.Bridge.Error;

namespace Brimhold.Sdk.Services;

/// <summary>What a picture of the player is for.</summary>
public enum ORNOPSUploaderScene
{
    AvatarUpload = 0,
    ChatImageUpload = 1,
}

public enum ORNOPSResourceType
{
    Image = 0,
}

public enum ORNOPSResourceStatus
{
    OPSResourceStatusInProgress = 0,

    /// <summary>Somebody looks at it before others see it.</summary>
    OPSResourceStatusUnderReview = 1,
    OPSResourceStatusSuccess = 2,
    OPSResourceStatusDenied = 3,
}

public enum ORNOPSImageSizeType
{
    OPSImageSizeOriginal = 0,
    OPSImageSizeSmall = 1,
    OPSImageSizeMedium = 2,
    OPSImageSizeLarge = 3,
}

/// <summary>An upload or download and how far it is. The path is that of the file on this device.</summary>
public record struct ORNOPSResourceTask(string? id, string? localPath, float progress, ORNOPSResourceType uploadType, ORNOPSResourceStatus status);

/// <summary>A stored picture: whoever knows both its id and its key can get it.</summary>
public record struct ORNOPSResource(ORNOPSResourceType resourceType, string? resourceId, string? downloadKey, string? payload);

/// <param name="PhoneSize">The side of the square picture, in pixels.</param>
public sealed record ORNAvatarUploadConfiguration(int PhoneSize, bool Portrait);

/// <summary>Hears of one upload, on the main thread.</summary>
public interface ORNResourceUploadExListener
{
    void onSelected(List<ORNOPSResourceTask> tasks);
    void onCancel();
    void onProgress(ORNOPSResourceTask task);
    void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource);
    void onFailure(ORNOPSResourceTask task, ORNModuleError error);

    /// <summary>The player may not upload now. What the number means is the service's affair.</summary>
    void onLimited(ORNOPSResourceTask task, ORNModuleError error, long enies, string? reason);
}

/// <summary>Hears of one download, on the main thread.</summary>
public interface ORNResourceDownloadListener
{
    void onProgress(ORNOPSResourceTask task);
    void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource);

    /// <summary>The picture was on this device already.</summary>
    void onDownloadHadCache(ORNOPSResourceTask task, ORNOPSResource resource);
    void onFailure(ORNOPSResourceTask task, ORNModuleError error);
}

/// <summary>Keeps the players' pictures at the publisher's.</summary>
public interface ORNResourceStorage
{
    /// <returns>a new one at each call</returns>
    ORNOPSResourceUploader GetUploader(ORNOPSUploaderScene scene);

    /// <inheritdoc cref="GetUploader"/>
    ORNOPSResourceDownloader GetDownloader();
}

/// <summary>Lets the player choose a picture and uploads it.</summary>
public interface ORNOPSResourceUploader
{
    /// <param name="taskId">Of an upload that is to go on; empty for a new one.</param>
    void Init(ORNOPSUploaderScene scene, string? taskId, string payload);

    /// <summary>Counts for all uploads from now on.</summary>
    void SetAvatarUploadConfiguration(ORNAvatarUploadConfiguration config);

    /// <summary>Nothing happens once its listener has been taken away, not even when the player is still being identified.</summary>
    void Start();
    void SetResourceUploadExListener(ORNResourceUploadExListener? listener);
}

public interface ORNOPSResourceDownloader
{
    void Start(string resourceId, string resourceKey, ORNOPSImageSizeType imageSizeType);
    void SetResourceDownloadListener(ORNResourceDownloadListener? listener);
}

/// <inheritdoc cref="ORNResourceStorage"/>
public sealed class ORNResourceStorageImpl : ORNResourceStorage
{
    public ORNOPSResourceUploader GetUploader(ORNOPSUploaderScene scene)
    {
        var uploader = new OPSResourceUploaderAndroid();
        uploader.Init(scene, null, "");
        return uploader;
    }

    public ORNOPSResourceDownloader GetDownloader() => new OPSResourceDownloaderAndroid();
}
