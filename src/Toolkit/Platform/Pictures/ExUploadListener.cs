using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Services;
using ORN.Bridge.Error;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Gives each selection of pictures to the next one of the scripts' items.</summary>
[HiddenFromScripts]
public sealed class ExUploadListener(List<OpsUploadItem>? list) : ORNResourceUploadExListener
{
    private const int MaxCount = 5;

    private readonly int limitCount = list is { Count: > 0 } ? list.Count : 1;
    private int selectedCount;

    public void onSelected(List<ORNOPSResourceTask> tasks)
    {
        if (list == null || selectedCount >= MaxCount || selectedCount >= limitCount || selectedCount >= list.Count)
            return;
        var item = list[selectedCount++];
        foreach (var task in tasks)
            OpsStorageHelper.Instance.AddTaskId(task.id, item);
    }

    public void onCancel() => Log.Info("onCancel 图像选择已经取消");

    public void onProgress(ORNOPSResourceTask task)
    {
        Log.Info("onProgress " + VisibleId(task));
        OpsStorageHelper.Instance.onProgress(task);
    }

    public void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource)
    {
        Log.Info("onSuccess " + VisibleId(task));
        OpsStorageHelper.Instance.onSuccess(task, resource);
    }

    public void onFailure(ORNOPSResourceTask task, ORNModuleError error)
    {
        Log.Info($"onFailure {error.Code} {error.GetBaseError().Code}");
        OpsStorageHelper.Instance.onFailure(task, error);
    }

    public void onLimited(ORNOPSResourceTask task, ORNModuleError error, long enies, string? reason)
    {
        Log.Info($"onLimited {error.Code} {error.GetBaseError().Code}");
        OpsStorageHelper.Instance.onLimited(task, error, enies, reason);
    }

    private static string VisibleId(ORNOPSResourceTask task) =>
        string.IsNullOrEmpty(task.id) ? "UNKNOWN TASK ID" : task.id.Length > 8 ? task.id[..8] : task.id;
}
