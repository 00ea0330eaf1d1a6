/*
 * Holds the current Profiling, sets up LogHelper from it and starts the upload of a player's logs.
 * OnInit puts defaults in place, OnMetaLoaded replaces them with what the configuration tells, and
 * a change of user then checks them through NotifyUploadLogIfNeed. The user ids are known only
 * after the meta data, so a change of user before that uploads nothing.
 */
using ORN.Core.Components.Journal;
using ORN.Core.Components.Journal.Performance;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;
using ORN.Foundation.Log.Wrapper;
using ORN.Framework.Internal;

namespace ORN.Core.Components;

/// <summary>Keeps what the publisher wants to hear, and sends in the log files of the players that it names.</summary>
public sealed class LogComponent : IComponent
{
    private const string TAG = "LogComponent";

    public LogComponent() => LogHelper.Init("0", "");

    public Profiling Profiling { get; private set; } = new();

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        UniformLogger.Info(TAG, "LogComponent Init");
        // Only switches debug mode on; with both flags false it stays as it was.
        if (ORNSDKRunningTimeConfig.ENABLE_LOG || ORNSDKRunningTimeConfig.DEBUG_MODE)
            LogHelper.SetDebugMode(true);
        Profiling = new Profiling();
    }

    public void OnMetaLoaded(string metaData)
    {
        if (string.IsNullOrEmpty(metaData))
            return;
        // Must come before the calls below, which read it. Unreadable text doesn't throw but gives
        // the defaults: log open, no user ids.
        Profiling = Profiling.ParseFromJson(metaData);
        LogHelper.Init(FlowLogIsOpen(), FlowLogVIPs());
        LogHelper.AddLogAdapter(Profiling.GetFlowLog().IsOpen());
    }

    public void OnUserIdChanged(string oldOne, string newOne) => NotifyUploadLogIfNeed(newOne);

    /// <returns>"1" when it is off, as <see cref="LogHelper.Init"/> expects</returns>
    public string FlowLogIsOpen()
    {
        var isOpen = Profiling.GetFlowLog().IsOpen();
        UniformLogger.Debug(TAG, "FlowLogIsOpen:" + (isOpen ? "true" : "false"));
        return isOpen ? "0" : "1";
    }

    /// <summary>
    /// Ids 12 and 34 become "12;34"; no list gives empty text.
    /// </summary>
    public string FlowLogVIPs()
    {
        var ids = string.Join(';', Profiling.GetFlowLog().GetVips() ?? []);
        UniformLogger.Debug(TAG, "FlowLogVIPs:" + ids);
        return ids;
    }

    public void NotifyUploadLogIfNeed(string userId)
    {
        UniformLogger.Debug(TAG, "NotifyUploadLogIfNeed");
        var flowLog = Profiling.GetFlowLog();
        // An empty list passes here and is turned down later by the uploader's IsDue.
        if (!flowLog.IsOpen() || flowLog.GetVips() is not { } vips)
            return;
        UniformLogger.Debug(TAG, "FlowLog Is Open");
        var uploader = new RunningTimeLogUploader(ComponentManager.EngineCmpt().TaskManager);
        uploader.SetRunningTimeLogUploadService(new RunningTimeLogUploadService());
        uploader.Execute(new RunningTimeLogUploaderParams
        {
            CurrentUserId = userId,
            VIPs = vips,
            LogsDirPath = LogHelper.LogFilePath(userId),
            TmpDirPath = LogHelper.LogFileTmpPath(userId),
        }, userId);
    }
}
