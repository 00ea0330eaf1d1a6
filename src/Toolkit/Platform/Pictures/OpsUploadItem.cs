using Brimhold.Engine;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using ORN.Bridge.Error;
using Quarn.Runtime;

namespace Plateform;

/// <summary>One upload, as the scripts know it by a number of theirs. They hear its end as event 38, or 40 when the player may not upload now.</summary>
public class OpsUploadItem
{
    private ORNOPSResource _resource;
    private ORNOPSResourceTask _task;
    private ORNModuleError _error = ORNModuleError.NoneError();
    private int _seqId;

    /// <summary>Why the player may not upload now, in the service's own terms.</summary>
    public long enies { get; private set; }
    public string reason { get; private set; } = "null";

    public void Reset()
    {
        _error = ORNModuleError.NoneError();
        (_seqId, _resource, _task) = (0, default, default);
    }

    public int GetSeqID() => _seqId;

    public void SetSeqID(int seqId)
    {
        _seqId = seqId;
        Log.Info($"---SeqSeqID={seqId}");
    }

    public string GetTaskId() => _task.id ?? "";

    /// <summary>0 under way, 1 under review, 2 there for all, 3 refused.</summary>
    public int GetStauts() => (int)_task.status;

    /// <summary>The error's code; "0" after a success.</summary>
    public string GetErrorCode() => _error.Code;

    [HiddenFromScripts]
    public void onProgress(ORNOPSResourceTask task) => _task = task;

    [HiddenFromScripts]
    public void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource)
    {
        (_task, _resource, _error) = (task, resource, ORNModuleError.NoneError());
        Log.Info($"-----OnSucc {_seqId}");
        TellEnd(false);
    }

    [HiddenFromScripts]
    public void onFailure(ORNOPSResourceTask task, ORNModuleError error)
    {
        (_task, _error) = (task, error);
        Log.Info($"onFailure {error.Code} {error.Message}");
        TellEnd(true);
    }

    [HiddenFromScripts]
    public void onLimited(ORNOPSResourceTask task, ORNModuleError error, long enies, string? reason)
    {
        (_task, _error, this.enies, this.reason) = (task, error, enies, reason ?? "");
        Log.Info($"onLimited {error.Code} {error.Message}");
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_OpsStorageLimit, _seqId, enies, this.reason);
    }

    private void TellEnd(bool hasFailed) => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_OpsStorageUpload,
        _seqId, hasFailed, _resource.resourceId ?? "", _resource.downloadKey ?? "", _task.localPath ?? "", GetStauts());
}
