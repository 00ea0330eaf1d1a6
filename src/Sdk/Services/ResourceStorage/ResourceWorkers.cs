using System;
using Brimhold.Engine;
using ORN.Base.Foundation;
using ORN.Bridge.Common;
using ORN.ResourceStorage;

namespace Brimhold.Sdk.Services;

internal sealed class OPSResourceUploaderAndroid : ORNOPSResourceUploader
{
    private const string Configuration = "com.orn.resourcestorage.configuration.OPSGameStorageConfiguration$AvatarUploadConfiguration";

    private ORNResourceUploadExListener? exResourceUploadListener;
    private ORNOPSUploaderScene _scene;
    private string? _taskId;

    public void Init(ORNOPSUploaderScene scene, string? taskId, string payload) => (_scene, _taskId) = (scene, taskId);

    public void SetResourceUploadExListener(ORNResourceUploadExListener? listener) => exResourceUploadListener = listener;

    public void SetAvatarUploadConfiguration(ORNAvatarUploadConfiguration config) =>
        ResourceStorageCalls.Try("SetAvatarUploadConfiguration", () => new JavaClass(Configuration).SetStatic("PHOTO_SIZE", config.PhoneSize));

    public void Start()
    {
        var hadListener = exResourceUploadListener != null;
        PlayerIdentity.Refresh(() =>
        {
            // The player has left the window: a picker would open above another one, and nobody would hear of the picture.
            if (hadListener && exResourceUploadListener == null)
                return;
            ResourceStorageCalls.Try("Upload", Open);
        });
    }

    private void Open()
    {
        var scene = ResourceStorageAndroidHelper.AndroidEnumObjectFromEnumType("com.orn.resourcestorage.bean.OPSUploadScene", _scene);
        object?[] arguments = string.IsNullOrEmpty(_taskId)
            ? [UnityAndroidUtils.CurrentActivity(), scene] : [UnityAndroidUtils.CurrentActivity(), scene, _taskId];
        using var uploader = ResourceStorageCalls.Storage.CallStatic<JavaObject>("getUploader", arguments);
        uploader.Call("setShouldUploadOnceSelected", true);
        uploader.Call("setResourceUploadListener", new ExResourceUploadListenerAndroidImpl(exResourceUploadListener));
        uploader.Call("start");
    }
}

internal sealed class OPSResourceDownloaderAndroid : ORNOPSResourceDownloader
{
    private ORNResourceDownloadListener? _listener;

    public void SetResourceDownloadListener(ORNResourceDownloadListener? listener) => _listener = listener;

    public void Start(string resourceId, string resourceKey, ORNOPSImageSizeType imageSizeType) => PlayerIdentity.Refresh(() => ResourceStorageCalls.Try("Download", () =>
    {
        using var downloader = ResourceStorageCalls.Storage.CallStatic<JavaObject>("getDownloader");
        downloader.Call("setResourceDownloadListener", new ResourceDownloadListenerAndroidImpl(_listener));
        using var size = new JavaClass("com.orn.wrapper.sdk.module.operations.ResourceStorageHelper")
            .CallStatic<JavaObject>("getOPSImageSizeType", (int)imageSizeType);
        downloader.Call("start", resourceId, resourceKey, size);
    }));
}

file static class ResourceStorageCalls
{
    public static JavaClass Storage => new("com.orn.resourcestorage.OPSResourceStorage");

    public static void Try(string what, Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error("ResourceStorage", what + " failed", e);
        }
    }
}
