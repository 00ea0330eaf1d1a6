using System;
using System.Collections.Generic;
using System.IO;
using ORN.Core.Components.Engine;
using ORN.Core.Components.Journal.Performance;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

public sealed class LogUploadTests : IDisposable, IRunningTimeLogUploadService
{
    private readonly Stage stage = new();
    private readonly List<string> sent = [];
    private bool isAccepted = true;

    public void Dispose() => stage.Dispose();

    void IRunningTimeLogUploadService.Upload(string userId, string file, RunningTimeLogUploadResultDelegate? resultDelegate) =>
        ORNGlobalGameObject.GetInstance().TaskManager.AddRunnable(() =>
        {
            sent.Add(Path.GetFileName(file));
            resultDelegate!(ORNError.NoneError(), isAccepted);
        });

    private sealed class Uploader(Action ended) : RunningTimeLogUploader(ORNGlobalGameObject.GetInstance().TaskManager)
    {
        protected override void OnPostExecute(RunningTimeLogUploaderResult result) => ended();
    }

    private string[] Upload(string user)
    {
        sent.Clear();
        var hasEnded = false;
        var uploader = new Uploader(() => hasEnded = true);
        uploader.SetRunningTimeLogUploadService(this);
        uploader.Execute(new() { CurrentUserId = user, VIPs = ["7"], LogsDirPath = stage.DataFolder + "/logs", TmpDirPath = stage.DataFolder + "/out" }, user);
        stage.Until(() => hasEnded);
        stage.Frame(5);
        sent.Sort();
        return [.. sent];
    }

    [Fact]
    public void OnlyNamedPlayersLogsAreSentOnceADay()
    {
        Directory.CreateDirectory(stage.DataFolder + "/logs");
        foreach (var name in (string[])["a.txt", "b.log", "c.bin"])
            File.WriteAllText($"{stage.DataFolder}/logs/{name}", name);
        ORNGlobalGameObject.GetInstance();
        Assert.Empty(Upload("8"));
        isAccepted = false;
        Assert.Equal(["a.txt.zip", "b.log.zip"], Upload("7"));
        isAccepted = true;
        Assert.Equal(2, Upload("7").Length);
        Assert.Empty(Upload("7"));
        Assert.False(Directory.Exists(stage.DataFolder + "/out"));
        // The clock ran ahead at that time.
        LocalStorage.WriteLong("runningtime_log_last_upload_time_7", DateTimeOffset.UtcNow.AddYears(1).ToUnixTimeSeconds());
        Assert.Equal(2, Upload("7").Length);
    }
}
