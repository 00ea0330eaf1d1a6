using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Services;
using ORN.Bridge.Error;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Knows which of the scripts' items an upload is for, and lends them these items.</summary>
public class OpsStorageHelper : TSingleton<OpsStorageHelper>
{
    private static readonly Dictionary<string, string> faults = new()
    {
        ["700501"] = "）上传失败",
        ["700502"] = "）上传失败- 网络异常",
        ["700503"] = "）上传失败-HTTP 响应码非 200",
        ["700504"] = "）上传失败-业务异常",
        ["700505"] = "）上传失败 - 数据解析异常",
        ["700506"] = "）上传失败 - 文件异常",
        ["700507"] = "）上传失败 - 文件过大",
        ["700201"] = "）下载失败-文件下载失败、网络等问题",
        ["700202"] = "） 下载失败-服务器数据异常",
        ["700203"] = "）下载失败-文件不存在",
    };

    private static readonly List<OpsUploadItem> list = new(3);

    private readonly Dictionary<string, OpsUploadItem> taskItemMap = [];

    /// <summary>To be given back, even while a picture is on its way: its end must not pass for that of the next one.</summary>
    public static OpsUploadItem GetUploadItem()
    {
        if (list.Count == 0)
            return new OpsUploadItem();
        var item = list[0];
        list.RemoveAt(0);
        item.Reset();
        Instance.Forget(item);
        return item;
    }

    public static void ReleaseUploadItem(OpsUploadItem? item)
    {
        if (item != null && !list.Contains(item))
            list.Add(item);
    }

    /// <summary>An upload that has its item keeps it.</summary>
    public void AddTaskId(string? taskId, OpsUploadItem? item)
    {
        if (item != null && !string.IsNullOrEmpty(taskId))
            taskItemMap.TryAdd(taskId, item);
    }

    public bool IsContainKey(string taskId) => taskItemMap.ContainsKey(taskId);

    public void RemoveTaskId(string? taskId)
    {
        if (!string.IsNullOrEmpty(taskId))
            taskItemMap.Remove(taskId);
    }

    public void Clear() => taskItemMap.Clear();

    [HiddenFromScripts]
    public void onProgress(ORNOPSResourceTask task) => Find(task)?.onProgress(task);

    [HiddenFromScripts]
    public void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource) => Find(task)?.onSuccess(task, resource);

    [HiddenFromScripts]
    public void onFailure(ORNOPSResourceTask task, ORNModuleError error)
    {
        if (Find(task) is { } item)
            item.onFailure(task, error);
        else
            Log.Error(GetErrorText(error.Code, null));
    }

    [HiddenFromScripts]
    public void onLimited(ORNOPSResourceTask task, ORNModuleError error, long enies, string? reason)
    {
        if (Find(task) is { } item)
        {
            item.onLimited(task, error, enies, reason);
            return;
        }
        Log.Info($"onLimited {error.Code} {error.GetBaseError().Code}");
        Log.Error(GetErrorText(error.Code, null));
    }

    public string GetErrorText(string code, string? underlying) =>
        "（" + code + (string.IsNullOrEmpty(underlying) ? "" : "-" + underlying) + faults.GetValueOrDefault(code, "）");

    protected override void OnDispose()
    {
        list.Clear();
        taskItemMap.Clear();
    }

    private void Forget(OpsUploadItem item)
    {
        foreach (var (id, lent) in taskItemMap)
        {
            if (lent == item)
                taskItemMap.Remove(id);
        }
    }

    private OpsUploadItem? Find(ORNOPSResourceTask task) => task.id == null ? null : taskItemMap.GetValueOrDefault(task.id);
}
