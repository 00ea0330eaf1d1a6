using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.ResourceStorage;

namespace Brimhold.Sdk.Services;

// The phone's threads call these. What they bring is read at once, and told on the main thread.

/// <summary>What uploads and downloads have in common.</summary>
internal abstract class ResourceTaskProxy(string interfaceName, Action<ORNOPSResourceTask> progress,
    Action<ORNOPSResourceTask, ORNOPSResource> success, Action<ORNOPSResourceTask, ORNModuleError> failure) : JavaProxy(interfaceName)
{
    public void onProgress(JavaObject? task)
    {
        var read = PhoneResources.ReadRunningTask(task);
        ORNBridge.AddRunnable(() => progress(read));
    }

    public void onSuccess(JavaObject? task, JavaObject resource)
    {
        (var read, var stored) = (PhoneResources.ReadTask(task), PhoneResources.ReadResource(resource));
        ORNBridge.AddRunnable(() => success(read, stored));
    }

    public void onFailure(JavaObject? task, JavaObject exception)
    {
        (var read, var error) = (PhoneResources.ReadTask(task), PhoneResources.ReadError(exception));
        ORNBridge.AddRunnable(() => failure(read, error));
    }
}

internal sealed class ExResourceUploadListenerAndroidImpl(ORNResourceUploadExListener? listener)
    : ResourceTaskProxy("com.orn.resourcestorage.listener.ResourceUploadExtListener", task => listener?.onProgress(task),
        (task, stored) => listener?.onSuccess(task, stored), (task, error) => listener?.onFailure(task, error))
{
    public void onSelected(JavaObject? taskList)
    {
        if (taskList == null)
            ORNBridgeLog.Warn("ResourceStorage", "Received null task list.", subThread: true);
        var tasks = Enumerable.Range(0, taskList?.Call<int>("size") ?? 0).Select(i => PhoneResources.ReadTask(taskList!.Call<JavaObject?>("get", i))).ToList();
        ORNBridge.AddRunnable(() => listener?.onSelected(tasks));
    }

    public void onCancel() => ORNBridge.AddRunnable(() => listener?.onCancel());

    public void onLimited(JavaObject? task, JavaObject exception, long enies, string? reason)
    {
        (var read, var error) = (PhoneResources.ReadTask(task), PhoneResources.ReadError(exception));
        ORNBridge.AddRunnable(() => listener?.onLimited(read, error, enies, reason));
    }
}

internal sealed class ResourceDownloadListenerAndroidImpl(ORNResourceDownloadListener? listener)
    : ResourceTaskProxy("com.orn.resourcestorage.listener.ResourceDownloadHadCacheExListener", task => listener?.onProgress(task),
        (task, stored) => listener?.onSuccess(task, stored), (task, error) => listener?.onFailure(task, error))
{
    public void onDownloadHadCache(JavaObject? task, JavaObject resource)
    {
        (var read, var stored) = (PhoneResources.ReadTask(task), PhoneResources.ReadResource(resource));
        ORNBridge.AddRunnable(() => listener?.onDownloadHadCache(read, stored));
    }
}

/// <summary>Reads the phone's objects.</summary>
internal static class PhoneResources
{
    private enum AndroidResourceStatus
    {
        Uploading = 0,
        UnderReview = 1,
        Success = 2,
        Denied = 3,
    }

    public static ORNOPSResourceTask ReadTask(JavaObject? task) => task == null ? default : new(
        task.Call<string?>("getId"), task.Call<string?>("getLocalPath"), task.Call<float>("getProgress"),
        ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(task.Call<JavaObject?>("getType"), ORNOPSResourceType.Image),
        // Both count alike.
        (ORNOPSResourceStatus)ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(task.Call<JavaObject?>("getStatus"), AndroidResourceStatus.Uploading));

    public static ORNOPSResourceTask ReadRunningTask(JavaObject? task) => ReadTask(task) with { status = ORNOPSResourceStatus.OPSResourceStatusInProgress };

    public static ORNOPSResource ReadResource(JavaObject resource) => new(
        ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(resource.Call<JavaObject?>("getType"), ORNOPSResourceType.Image),
        resource.Call<string?>("getResourceId"), resource.Call<string?>("getDownloadKey"), null);

    public static ORNModuleError ReadError(JavaObject exception)
    {
        var cause = exception.Call<JavaObject?>("getUnderlyingException");
        return ORNModuleError.Error(exception.Call<string?>("getCode"), null, cause == null ? null : ReadError(cause));
    }
}
