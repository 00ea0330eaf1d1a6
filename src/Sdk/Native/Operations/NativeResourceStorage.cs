using System;
using System.Threading.Tasks;
using Brimhold.Engine;
using ORN.Bridge.Error;

namespace Brimhold.Sdk.Native;

/// <summary>The phone's store of players' pictures: chooses, uploads and downloads them.</summary>
[JavaName("com.orn.resourcestorage.OPSResourceStorage")]
public static class NativeResourceStorage
{
    public static NativeResourceUploader getUploader(Activity? activity, NativeUploadScene scene) => new(scene);

    public static NativeResourceDownloader getDownloader() => new();
}

[JavaName("com.orn.resourcestorage.bean.OPSUploadScene")]
public enum NativeUploadScene
{
    AvatarUpload,
    ChatImageUpload,
}

[JavaName("com.orn.resourcestorage.configuration.OPSGameStorageConfiguration$AvatarUploadConfiguration")]
public static class NativeAvatarConfiguration
{
    /// <summary>The side of a portrait, in pixels.</summary>
    public static int PHOTO_SIZE = 256;
}

[JavaName("com.orn.wrapper.sdk.module.operations.ResourceStorageHelper")]
public static class NativeResourceStorageHelper
{
    public static NativeImageSize getOPSImageSizeType(int number) => (NativeImageSize)number;
}

public enum NativeImageSize
{
    Original,
    Small,
    Medium,
    Large,
}

public enum NativeResourceType
{
    Image,
}

public enum NativeResourceStatus
{
    Uploading,
    UnderReview,
    Success,
    Denied,
}

/// <summary>An upload or download, as it was when somebody was told of it.</summary>
public sealed record NativeResourceTask(string Id, string Path, float Progress, NativeResourceStatus Status)
{
    public string getId() => Id;
    public string getLocalPath() => Path;
    public float getProgress() => Progress;
    public NativeResourceStatus getStatus() => Status;
    public NativeResourceType getType() => NativeResourceType.Image;
}

public sealed class NativeResource(string id, string key)
{
    public string getResourceId() => id;
    public string getDownloadKey() => key;
    public NativeResourceType getType() => NativeResourceType.Image;
}

public sealed class NativeStorageException(string code, NativeStorageException? cause)
{
    public string getCode() => code;
    public NativeStorageException? getUnderlyingException() => cause;

    internal static NativeStorageException Of(ORNModuleError error) =>
        new(error.Code, error.GetBaseError() is { } cause && !cause.IsSuccess() ? new(cause.Code, null) : null);
}

/// <summary>Tells a listener one thing after the other, on worker threads as the phone does.</summary>
internal sealed class PhoneVoice(JavaProxy listener)
{
    private Task last = Task.CompletedTask;

    /// <summary>For the main thread.</summary>
    public void Tell(string what, params object?[] arguments) => last = last.ContinueWith(_ =>
    {
        try
        {
            listener.Invoke(what, arguments);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{what} of a {listener.InterfaceName}");
        }
    }, TaskScheduler.Default);
}
