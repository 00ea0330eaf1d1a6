/*
 * Checks where log lines go, how they are shaped and how full files are packed, and which
 * implementation is chosen for a platform. Each test gets its own Stage, whose data folder holds
 * the log files. The logging flags and the chosen platform are static, so they are put back after
 * use. Written reads the log file for comparison.
 */
using System;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Sdk.Native;
using ORN.Base.Foundation.Platform;
using ORN.Core;
using ORN.Foundation.Log;
using ORN.Foundation.Log.Wrapper;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation;

public sealed class LogTests : IDisposable
{
    private readonly Stage stage = new();

    private string Folder => stage.DataFolder + "/files/sdk-log";

    public void Dispose()
    {
        // Static flags outlive the test and would change what later ones log.
        ORNSDKRunningTimeConfig.ENABLE_LOG = ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES = false;
        stage.Dispose();
    }

    /// <summary>The lines of the file without their times.</summary>
    private string[] Written() => [.. File.ReadAllLines(Folder + "/log.0.txt").Where(line => line.Length > 24 && line[4] == '-').Select(line => line[24..])];

    [Fact]
    public void TheMainThreadsLinesGoToTheFileThatIsUploaded()
    {
        // Debug is dropped while ENABLE_LOG is off; warnings and errors are written regardless.
        UniformLogger.Debug("T", "not wanted");
        UniformLogger.Warn("T", "");
        UniformLogger.Error("T", "failed", new InvalidOperationException("why"));
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        // 600 characters are split into lines of 250, 250 and 100.
        UniformLogger.Info("T", new string('a', 600));
        ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES = true;
        UniformLogger.Error("T", "once more");
        Assert.Equal(["W/T: warn:message is empty", "E/T: failed ", $"I/T: {new string('a', 250)}", $"I/T: {new string('a', 250)}", $"I/T: {new string('a', 100)}", "W/T: once more"], Written());
        // The exception's text stands on lines without a leading date, which Written leaves out,
        // so the whole file is searched.
        Assert.Contains("Exception Message: why", File.ReadAllText(Folder + "/log.0.txt"));
        Assert.Equal(Folder, LogHelper.LogFilePath("7"));
    }

    [Fact]
    public void OtherThreadsLinesGoToTheConsole()
    {
        using var log = new LogLines();
        var line = Task.Run(() => UniformLogger.Error("T", "failed", new InvalidOperationException("why")), TestContext.Current.CancellationToken);
        // Waits through the stage and not on the task.
        stage.Until(() => line.IsCompleted);
        Assert.Equal(["##T## failed"], log.Lines);
        // Not even the folder may be created from another thread.
        Assert.False(Directory.Exists(Folder));
    }

    [Fact]
    public void AFaultOfTheGameIsThrownOnWhereErrorsAreWarnings()
    {
        var fault = new InvalidOperationException("the game's");
        // With the flag off the fault is swallowed; with it on, the very same object is thrown.
        UniformLogger.GameCallbackError("T", fault);
        ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES = true;
        Assert.Same(fault, Assert.Throws<InvalidOperationException>(() => UniformLogger.GameCallbackError("T", fault)));
    }

    [Fact]
    public void AFullFileIsPackedAndOnlyAFewAreKept()
    {
        string half = new('a', 1 << 19);
        // Thirteen lines of half a mebibyte fill the file more than four times, yet four archives
        // remain.
        for (var i = 0; i < 13; i++)
            JLogUtils.i("T", half);
        Assert.Equal(4, Directory.GetFiles(Folder, "log.*.zip").Length);
        // Two lines with their prefixes would exceed 1 MiB, so the current file must hold exactly
        // one.
        Assert.InRange(new FileInfo(Folder + "/log.0.txt").Length, 1 << 19, 1 << 20);
    }

    private interface IThing;

    private sealed class Thing(string name) : IThing
    {
        public override string ToString() => name;
    }

    [Fact]
    public void ThePlatformChoosesAmongTheCandidates()
    {
        IThing? Choose(ORNPlatform platform, string? android = "android")
        {
            ORNPlatformActivator.Init(platform);
            // The candidates go by position: Android, iOS, Windows, editor, other. Mixing them up
            // would compile without complaint.
            return ORNPlatformActivator.CreateInstance<IThing>(android == null ? null : new Thing(android), new Thing("ios"), new Thing("windows"), new Thing("editor"), new Thing("other"));
        }

        try
        {
            // Has to come before the first Choose, which stores an instance.
            Assert.Null(ORNPlatformActivator.GetInstance<IThing>(null));
            ORNPlatform[] all = [ORNPlatform.Unknown, ORNPlatform.Editor, ORNPlatform.IOS, ORNPlatform.Windows, ORNPlatform.Android];
            Assert.Equal(["other", "editor", "ios", "windows", "android"], all.Select(platform => $"{Choose(platform)}"));
            // A missing candidate gives null, without falling back to "other", and leaves the
            // stored instance as it was, as the next line shows.
            Assert.Null(Choose(ORNPlatform.Android, null));
            Assert.Equal("android", $"{ORNPlatformActivator.GetInstance<IThing>(null)}");
            // Android is still set, so the first function runs; those of other platforms may be
            // null.
            Assert.Equal(5, ORNPlatformActivator.Selector.Invoke(() => 5, () => 6, null, null, null));
        }
        finally
        {
            // The platform is static; it goes back to Android for the tests that follow.
            ORNPlatformActivator.Init(ORNPlatform.Android);
        }
    }
}
