using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Security.Cryptography.X509Certificates;
using Brimhold.Toolkit.Resources;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

/// <summary>The program is killed in the middle of updates, again and again. Each time what is there must be whole, and in the end all is.</summary>
public class KilledUpdateTests
{
    private const string Order = "BRIMHOLD_UPDATE_TO_KILL";

    [Fact]
    public void AnUpdateThatIsKilledIsFinishedByTheNextStart()
    {
        var random = new Random(7);
        Dictionary<string, string> Content(string version) =>
            Enumerable.Range(0, 80).ToDictionary(i => $"f{i}/Text{i}.txt", i => $"{version}{Convert.ToBase64String(RandomBytes(random, i % 4 == 0 ? 400_000 : 20_000))}");
        var old = Content("old");
        using var stage = new UpdateStage(old);
        var current = Content("new");
        stage.Release(current);

        // With so many files in the folder for downloads: lists, single files, the archive, what was in it.
        foreach (var files in new[] { 1, 12, 22, 60 })
        {
            Kill(stage, files);
            var client = stage.Restart();
            var isNew = Enumerable.Range(0, 80).Count(i =>
            {
                var text = client.Read($"f{i}.bundle", $"Text{i}");
                Assert.True(text == old[$"f{i}/Text{i}.txt"] || text == current[$"f{i}/Text{i}.txt"]);
                return text == current[$"f{i}/Text{i}.txt"];
            });
            TestContext.Current.SendDiagnosticMessage($"Killed with {files} files in the folder: {isNew} are installed");
        }

        Assert.Equal(UpdateEventType.ASSET_CHECK_FINISH, stage.Restart().Update());
        Assert.All(Enumerable.Range(0, 80), i => Assert.Equal(current[$"f{i}/Text{i}.txt"], stage.Client.Read($"f{i}.bundle", $"Text{i}")));
    }

    private static void Kill(UpdateStage stage, int files)
    {
        stage.Client.Dispose();
        var certificate = stage.Server.Options.DataFolder + "/public.cer";
        File.WriteAllBytes(certificate, stage.Server.Certificate.RawData);
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true };
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            start.ArgumentList.Add(typeof(KilledUpdateTests).Assembly.Location);
        foreach (var argument in new[] { "-method", $"{typeof(KilledUpdateTests).FullName}.{nameof(RunsInTheProgramThatIsKilled)}", "-explicit", "only" })
            start.ArgumentList.Add(argument);
        start.Environment["DOTNET_EnableDiagnostics"] = "0"; // whose files a killed program leaves behind
        start.Environment[Order] = string.Join('|', stage.Packed, stage.Data, stage.Server.Port, certificate);
        using var program = Process.Start(start)!;
        while (Downloads(stage) < files)
            Assert.False(program.HasExited);
        program.Kill();
        program.WaitForExit();
    }

    private static int Downloads(UpdateStage stage)
    {
        try
        {
            return Directory.EnumerateFiles($"{stage.Data}/files/update", "*", SearchOption.AllDirectories).Count();
        }
        catch (DirectoryNotFoundException)
        {
            return 0;
        }
    }

    [Fact(Explicit = true)]
    public void RunsInTheProgramThatIsKilled()
    {
        var order = Environment.GetEnvironmentVariable(Order)!.Split('|');
        using var client = new UpdateClient(order[0], order[1], int.Parse(order[2]), X509CertificateLoader.LoadCertificateFromFile(order[3]));
        client.Update();
    }

    private static byte[] RandomBytes(Random random, int count)
    {
        var bytes = new byte[count];
        random.NextBytes(bytes);
        return bytes;
    }
}
