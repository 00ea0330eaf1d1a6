using System;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Debugger.Utils;
using ORN.Foundation.Log;

namespace ORN.Debugger.ConsoleLog;

/// <summary>Brings what the program writes to the console into the SDK's log, and sends that log in.</summary>
public sealed class DORNConsoleLogService : IDisposable
{
    private const string TAG = "DORNConsoleLogService", Forwarded = "DORNLog";

    /// <summary>The SDK's log may write to the console itself. What it writes there must not come back to it.</summary>
    [ThreadStatic] private static bool isForwarding;

    private readonly ITaskManager taskManager;
    private bool isUploading;

    public DORNConsoleLogService(ITaskManager taskManager)
    {
        this.taskManager = taskManager;
        EngineLog.Logged += OnLogged;
    }

    public void Dispose() => EngineLog.Logged -= OnLogged;

    /// <param name="uploadCompletion">Comes once, also when there was nothing to send.</param>
    public void UploadLog(Action uploadCompletion)
    {
        DORNLogUtils.Debug(TAG, "pre upload log");
        if (isUploading)
        {
            uploadCompletion();
            return;
        }
        DORNConsoleLogUpload upload;
        try
        {
            upload = new DORNConsoleLogUpload(taskManager);
        }
        catch (Exception e) when (e is CryptographicException or FormatException)
        {
            DORNLogUtils.Error(TAG, "The settings of the debug platform can't be read: " + e.Message);
            uploadCompletion();
            return;
        }
        isUploading = true;
        Append(GetDebugLogInfo(), LogKind.Plain);
        DORNLogUtils.Debug(TAG, "start upload log");
        upload.StartUpload(() =>
        {
            DORNLogUtils.Debug(TAG, "StartUpdate over");
            isUploading = false;
            uploadCompletion();
        });
    }

    /// <summary>For the head of the log.</summary>
    public static string GetDebugLogInfo()
    {
        var report = new StringBuilder().Append('-', 46).Append('\n');
        foreach ((var title, var facts) in DORNEnvironment.Describe(forLog: true))
        {
            var dashes = title switch
            {
                "System" => 21,
                "SDK Info" => 19,
                _ => 20,
            };
            report.Append($"---------- {title} ").Append('-', dashes).Append('\n');
            foreach (var fact in facts)
                report.Append($"{fact.Key,-22}: {fact.Value}\n");
        }
        return report.Append('-', 56).Append('\n').ToString();
    }

    /// <summary>On whatever thread the line was written. Only the main thread's lines reach the file that is sent in.</summary>
    private static void OnLogged(string text, string stack, LogKind kind)
    {
        if (isForwarding || text.Length == 0)
            return;
        if (MainThread.IsCurrent)
            Append(text, kind);
        else
            MainThread.Post(() => Append(text, kind));
    }

    private static void Append(string text, LogKind kind)
    {
        isForwarding = true;
        // The game may have written whole addresses.
        text = LogMask.Address(text)!;
        try
        {
            switch (kind)
            {
                case LogKind.Plain:
                    UniformLogger.Debug(Forwarded, text);
                    break;
                case LogKind.Warning:
                    UniformLogger.Warn(Forwarded, text);
                    break;
                default:
                    UniformLogger.Error(Forwarded, text);
                    break;
            }
        }
        finally
        {
            isForwarding = false;
        }
    }
}
