using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.Scheduler;
using ORN.Bridge.Common;
using ORN.Core;

namespace Brimhold.Sdk.Services;

/// <summary>
/// Sends on what the phone's side leaves as small files: that the device has a new registration for notices, or that the player has opened one.
/// A file goes once it has arrived. One is sent at a time, the newest first.
/// </summary>
internal sealed class ORNPushTaskImpl : ITimerTask
{
    private const string TAG = "ORNPushTask", Damaged = ".damaged";

    /// <summary>In seconds.</summary>
    private const int timerPeriod = 40;

    private readonly ITimer? timer = ORNBridge.ExecuteCommonBridge("ornsdk://timer/create", null, null) as ITimer;
    private readonly HashSet<string> unreadable = [];
    private bool isProcessing;

    private static string Folder => ORNSDKContext.DataPathAppend("task/push");

    public void StartTask() => timer?.Schedule(this, timerPeriod);

    public void Stop() => timer?.Cancel();

    public void Run() => Do();

    public void Do()
    {
        if (isProcessing || FindNewest() is not { } path)
            return;
        ORNBridgeLog.Debug(TAG, "task:" + Path.GetFileName(path));
        isProcessing = true;
        try
        {
            if (!Send(JsonText.ParseObject(File.ReadAllText(path)), isDone => Finish(path, isDone)))
                Finish(path, true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or ArgumentException)
        {
            isProcessing = false;
            ORNBridgeLog.Warn(TAG, Path.GetFileName(path) + " can't be read", e);
            // The first time it may still have been in writing.
            if (!unreadable.Add(path))
                Try(() => File.Move(path, path + Damaged, true));
        }
    }

    /// <summary>Files are named by growing numbers; whatever else lies there isn't meant.</summary>
    private static string? FindNewest()
    {
        try
        {
            return Directory.Exists(Folder) ? Directory.GetFiles(Folder).Where(path => Number(path) != null).MaxBy(Number) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ORNBridgeLog.Warn(TAG, "The tasks can't be listed", e);
            return null;
        }
    }

    private static long? Number(string path) =>
        long.TryParse(Path.GetFileName(path), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <returns>false for what nobody can send: it isn't worth keeping</returns>
    private static bool Send(JObject task, Action<bool> done)
    {
        var data = task["data"] as JObject;
        switch ((string?)task["function"])
        {
            case "register" when data != null && PushService.IsComplete(data):
                PushService.RegisterDevice(data, error => done(error.IsSuccess()));
                return true;
            case "set_open":
                PushService.SetMessageOpened((string?)data?["message_id"], (string?)data?["message_state"], error => done(error.IsSuccess()));
                return true;
            default:
                return false;
        }
    }

    private void Finish(string path, bool isDone)
    {
        isProcessing = false;
        if (isDone)
            Try(() => File.Delete(path));
    }

    private static void Try(Action change)
    {
        try
        {
            change();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ORNBridgeLog.Warn(TAG, "A task can't be removed", e);
        }
    }
}
