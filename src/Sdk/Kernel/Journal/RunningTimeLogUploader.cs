/*
 * Sends a player's packed log files in the background. Execute reads the time of the last upload,
 * then DoInBackground asks IsDue, lets Pack copy and zip the logs into the temporary folder, and
 * gives each zip to the upload service. The results arrive later as callbacks, and Finish runs
 * only when all zips have succeeded. Set the service before Execute, and use one uploader for each
 * run, as the time read is kept in a field.
 */
using System;
using System.Collections.Generic;
using System.IO;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Journal.Performance;

public delegate void RunningTimeLogUploadResultDelegate(ORNError error, bool isSuccess);

public interface IRunningTimeLogUploadService
{
    /// <summary>Open to all threads; the result comes on the main thread.</summary>
    void Upload(string userId, string file, RunningTimeLogUploadResultDelegate? resultDelegate);
}

public sealed class RunningTimeLogUploaderParams
{
    public string CurrentUserId { get; set; } = "";
    public List<string> VIPs { get; set; } = [];
    public string LogsDirPath { get; set; } = "";

    /// <summary>Is emptied first, and deleted when all has arrived.</summary>
    public string TmpDirPath { get; set; } = "";
}

public sealed class RunningTimeLogUploaderResult;

/// <summary>Packs a player's log files and sends them in, at most once a day.</summary>
public class RunningTimeLogUploader(ITaskManager taskManager) : AsyncTask<RunningTimeLogUploaderParams, RunningTimeLogUploaderResult>(taskManager)
{
    private const string TAG = "RunningTimeLogUploader", LastUpload = "runningtime_log_last_upload_time_";
    /// <summary>
    /// In seconds: 24 * 60 * 60.
    /// </summary>
    private const int Day = 86400;

    private static readonly string[] patterns = ["*.txt", "*.log"];

    private long lastUploadTimestamp;
    private IRunningTimeLogUploadService? runningTimeLogUploadService;

    public void SetRunningTimeLogUploadService(IRunningTimeLogUploadService? service) => runningTimeLogUploadService = service;

    /// <summary>
    /// currentUserId must equal parameters.CurrentUserId: the time is read under the first and
    /// written under the second.
    /// </summary>
    public void Execute(RunningTimeLogUploaderParams parameters, string currentUserId)
    {
        lastUploadTimestamp = LocalStorage.ReadLong(LastUpload + currentUserId);
        Execute(parameters);
    }

    protected override RunningTimeLogUploaderResult DoInBackground(RunningTimeLogUploaderParams parameters)
    {
        if (IsDue(parameters))
            Upload(parameters, Pack(parameters.LogsDirPath, parameters.TmpDirPath));
        return new();
    }

    /// <summary>
    /// Nothing to do here: the uploads may still be under way when the background work returns, so
    /// the end is handled in Finish.
    /// </summary>
    protected override void OnPostExecute(RunningTimeLogUploaderResult result)
    {
    }

    /// <summary>
    /// Passes only a user who is in the list and whose last upload is at least a day old. With a
    /// last upload at 1000000, 1086399 is too early (86399 seconds) and 1086400 is due.
    /// </summary>
    private bool IsDue(RunningTimeLogUploaderParams parameters)
    {
        if (parameters.CurrentUserId.Length == 0 || parameters.VIPs.Count == 0)
        {
            UniformLogger.DebugX(TAG, "session == null || vips == null");
            return false;
        }
        if (!parameters.VIPs.Contains(parameters.CurrentUserId))
        {
            UniformLogger.DebugX(TAG, "current userId is not vip.userId:" + parameters.CurrentUserId);
            return false;
        }
        // A time in the future was written while the device's clock ran ahead.
        if (DateTimeHelper.GetNowTimeStamp() - lastUploadTimestamp is < 0 or >= Day)
            return true;
        UniformLogger.DebugX(TAG, $"last upload time is {lastUploadTimestamp}, Stop upload.");
        return false;
    }

    private static string[] Pack(string logs, string folder)
    {
        UniformLogger.DebugX(TAG, "start upload task.");
        UniformLogger.DebugX(TAG, "srcPath:" + logs);
        UniformLogger.DebugX(TAG, "destPath:" + folder);
        // Zips left from an earlier run would otherwise be found by the search for *.zip below and
        // sent again.
        if (Directory.Exists(folder))
            Directory.Delete(folder, true);
        Directory.CreateDirectory(folder);
        foreach (var pattern in patterns)
        {
            if (!DirectoryHelper.CopyFolder(logs, folder, pattern))
                UniformLogger.Error(TAG, $"copy {logs} to {folder} failed({pattern})!");
        }
        foreach (var pattern in patterns)
        {
            if (!DirectoryHelper.ContainFiles(folder, pattern))
                UniformLogger.Error(TAG, $"destPath not exist any files{pattern}.");
            foreach (var file in Directory.GetFiles(folder, pattern))
            {
                // The ending is added to the full name, so a.txt and a.log give a.txt.zip and
                // a.log.zip and don't collide. A file that fails is left out and the others still
                // go.
                if (!ZipHelper.CreateZip(file, file + ".zip", null))
                    UniformLogger.DebugX(TAG, $"zip {file} failed");
            }
        }
        var zips = Directory.GetFiles(folder, "*.zip");
        if (zips.Length == 0)
            UniformLogger.Error(TAG, "destDir is not any file exist.");
        return zips;
    }

    private void Upload(RunningTimeLogUploaderParams parameters, string[] zips)
    {
        // Shared by the callbacks of this run. They come on the main thread, so the count needs no
        // lock.
        var successCount = 0;
        foreach (var zip in zips)
        {
            UniformLogger.DebugX(TAG, "UploadZipFiles file:" + Path.GetFileName(zip));
            // Without a service each zip is skipped with a warning, no time is written, and the
            // next run tries again.
            if (runningTimeLogUploadService == null)
            {
                UniformLogger.Warn(TAG, "you do not set runningTimeLogUploadService，so you do not upload log files !!!");
                continue;
            }
            runningTimeLogUploadService.Upload(parameters.CurrentUserId, zip, (_, isSuccess) =>
            {
                // With three zips and one failure the count stops at 2: no time is written, so the
                // next Execute may send all three again. With no zips the loop doesn't run and
                // Finish isn't reached.
                if (isSuccess && ++successCount == zips.Length)
                    Finish(parameters);
            });
        }
    }

    private static void Finish(RunningTimeLogUploaderParams parameters)
    {
        var now = DateTimeHelper.GetNowTimeStamp();
        UniformLogger.DebugX(TAG, $"all log files upload success.time: {now}");
        // Written before the folder is deleted, so a failed deletion doesn't lead to a second
        // upload on the same day; Pack clears what remains.
        LocalStorage.WriteLong(LastUpload + parameters.CurrentUserId, now);
        try
        {
            Directory.Delete(parameters.TmpDirPath, true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Warn(TAG, "The packed logs can't be deleted", e);
        }
    }
}
