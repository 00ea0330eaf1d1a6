using System.Collections.Generic;
using System.IO;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Framework.Internal;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public class IncidentTests
{
    /// <summary>Only then is the player's log left alone for a day.</summary>
    [Fact]
    public void APlayersLogCountsAsSentWhenItHasArrived()
    {
        using var stage = new KernelStage();
        stage.Initialize();
        var path = stage.Stage.DataFolder + "/player.zip";
        File.WriteAllText(path, "what has happened");
        var answers = new List<bool>();
        var service = new RunningTimeLogUploadService();
        service.Upload("7", path, (_, isSuccess) => answers.Add(isSuccess));
        stage.Stage.Until(() => answers.Count == 1);
        Assert.Equal("what has happened"u8.ToArray(), stage.Realm.Services.Storage.Files["player.zip"]);
        service.Upload("7", path + ".gone", (_, isSuccess) => answers.Add(isSuccess));
        stage.Stage.Until(() => answers.Count == 2);
        KernelStage.Kill("*");
        stage.Realm.Dispose();
        service.Upload("7", path, (_, isSuccess) => answers.Add(isSuccess));
        stage.Stage.Until(() => answers.Count == 3);
        Assert.Equal([true, false, false], answers);
    }
}
