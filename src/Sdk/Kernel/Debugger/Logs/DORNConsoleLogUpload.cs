using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Core;
using ORN.Core.Components;
using ORN.Debugger.Utils;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Debugger.ConsoleLog;

/// <summary>Sends the SDK's log files to the makers, one after another, and tells them in a message where they are.</summary>
public sealed class DORNConsoleLogUpload(ITaskManager taskManager)
{
    private const string TAG = "DORNConsoleLogUpload", Newest = "log.0";

    private readonly DebugModelService service = new(taskManager);
    private readonly string logDirPath = Folders.PersistentData + "/sdk-log";
    private readonly List<string> LogUrlList = [];

    /// <param name="uploadDelegate">Comes once, on the main thread, whatever happens.</param>
    public void StartUpload(Action uploadDelegate) => Task.Run(Collect).ContinueWith(collected => MainThread.Post(() =>
    {
        if (collected.IsCompletedSuccessfully)
            UploadList(collected.Result, 0, uploadDelegate);
        else
        {
            DORNLogUtils.Error(TAG, $"The logs can't be packed: {collected.Exception!.InnerException!.Message}");
            uploadDelegate();
        }
    }), TaskScheduler.Default);

    /// <summary>Copies of the log and of its archives, since writing goes on. All are zip archives, whatever their names say.</summary>
    private string[] Collect()
    {
        string uploadDir = logDirPath + "/upload", current = $"{logDirPath}/{Newest}.txt";
        if (Directory.Exists(uploadDir))
            Directory.Delete(uploadDir, true);
        Directory.CreateDirectory(uploadDir);
        DORNLogUtils.Debug(TAG, "create clean uploadDir : " + uploadDir);
        string copy = $"{uploadDir}/{Newest}.txt", packed = $"{uploadDir}/{Newest}.gz";
        if (!File.Exists(current))
            DORNLogUtils.Debug(TAG, "no find originLogPath : " + current);
        else if (TryCopy(current, copy) && !ZipHelper.CreateZip(copy, packed, null))
            File.Delete(packed);
        foreach (var archive in Directory.GetFiles(logDirPath, "log.*.zip"))
            TryCopy(archive, $"{uploadDir}/{Path.GetFileNameWithoutExtension(archive)}.gz");
        return [.. Directory.GetFiles(uploadDir, "log.*.gz").Order(StringComparer.Ordinal)];
    }

    /// <summary>The log packs itself meanwhile, so that a file may be gone. The others are sent all the same.</summary>
    private static bool TryCopy(string from, string to)
    {
        try
        {
            File.Copy(from, to, true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            DORNLogUtils.Warn(TAG, $"{from} is left out: {e.Message}");
            File.Delete(to);
            return false;
        }
    }

    private void UploadList(string[] files, int index, Action uploadDelegate)
    {
        if (index == files.Length)
        {
            uploadDelegate();
            if (LogUrlList.Count > 0)
                SendMessage();
            return;
        }
        DORNLogUtils.Debug(TAG, "upload gzPath : " + files[index]);
        service.UploadFile(files[index], Next, error =>
        {
            var failure = $"{error.GetCode()} - {error.GetMessage()}";
            DORNLogUtils.Warn(TAG, " error : " + failure);
            Next(failure);
        });

        void Next(string result)
        {
            DORNLogUtils.Debug(TAG, "result url : " + LogMask.Address(result));
            LogUrlList.Add(result);
            UploadList(files, index + 1, uploadDelegate);
        }
    }

    private void SendMessage()
    {
        var lines = new List<string> { "SDK: VEXA " + ORNSDKContext.Version.GenerateProduct() };
        if (ComponentManager.SharedInstance.IsInited())
        {
            var data = ComponentManager.DataCenterCmpt();
            lines.Add("Game ID: " + data.Configuration.GameId);
            lines.Add("User ID: " + ComponentManager.SessionCmpt().GetLastLoginUserId());
            lines.Add("Guest ID: " + data.GetGuestID());
            lines.Add("UDID: " + data.GetUDID());
            lines.Add("LifeCycle ID: " + ComponentManager.SharedInstance.LifeCycleId);
        }
        lines.Add($"Platform: {ORNSDKContext.Platform}\n");
        lines.Add("Game Logs:");
        var text = string.Concat(lines.Concat(LogUrlList).Select(line => line + "\n"));
        service.SendMessage(text, "", null, () => DORNLogUtils.Debug(TAG, "发送成功"), message => DORNLogUtils.Debug(TAG, "发送失败 ：" + message));
    }
}
