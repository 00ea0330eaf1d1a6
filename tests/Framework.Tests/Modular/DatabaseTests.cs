using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using LiteDB;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Framework.Tests.Modular;

public sealed class DatabaseTests : IDisposable
{
    public class Pack
    {
        public string Id { get; set; } = "";
        public int Version { get; set; }
        public string Notes { get; set; } = "";
    }

    private readonly Stage stage = new();
    private readonly DatabaseModule database = new();

    public void Dispose()
    {
        database.Dispose();
        stage.Dispose();
    }

    private static string StoreFile => Folders.PersistentData + "/database.db";

    [Fact]
    public void DocumentsAreStoredFoundChangedAndDeletedByBlock()
    {
        database.Init();
        database.Start();
        var service = IoCRepository.Instance.Get<IDatabaseService>()!;
        service.InsertData("base", new Pack { Version = 1 }, null);
        Assert.True(service.InsertData(new Pack { Id = "map", Version = 2 }, ""));
        Assert.Equal(2, service.InsertData(new List<Pack> { new() { Id = "a", Version = 3 }, new() { Id = "b", Version = 4 } }, "packs"));

        Assert.Equal(["base", "map"], service.FindAllData<Pack>("customers").Select(p => p.Id));
        Assert.Equal(4, service.FindData<Pack>(Query.EQ("_id", "b"), "packs")!.Version);
        Assert.Null(service.FindData<Pack>(Query.EQ("_id", "c"), "packs"));
        Assert.Equal(["a"], service.FindData<Pack>(Query.GT("Version", 0), 1, "packs").Select(p => p.Id));

        Assert.True(service.UpdateData("base", new Pack { Version = 5 }, null));
        Assert.False(service.UpdateData("none", new Pack(), null));
        Assert.Equal(1, service.UpdateData([new Pack { Id = "a", Version = 6 }, new Pack { Id = "none" }], "packs"));
        Assert.Equal((1, 0, 0), (service.Count<Pack>(Query.EQ("Version", 6), "packs"), service.Count<Pack>(Query.EQ("Version", 3), "packs"), service.Count<Pack>("new")));

        service.StoreData([KeyValuePair.Create("a", new Pack { Version = 8 }), KeyValuePair.Create("new", new Pack { Version = 9 })], "packs");
        Assert.Throws<IOException>(() => service.StoreData(Enumerable.Range(0, 2).Select(i =>
            i == 0 ? KeyValuePair.Create("a", new Pack()) : throw new IOException()), "packs"));
        Assert.Equal([8, 4, 9], service.FindAllData<Pack>("packs").Select(p => p.Version));

        service.ReplaceData([new Pack { Id = "old" }], "list");
        Assert.Throws<LiteException>(() => service.ReplaceData([new Pack { Id = "x" }, new Pack { Id = "x" }], "list"));
        Assert.Equal(["old"], service.FindAllData<Pack>("list").Select(p => p.Id));
        service.ReplaceData([new Pack { Id = "x" }, new Pack { Id = "y" }], "list");
        Assert.Equal(["x", "y"], service.FindAllData<Pack>("list").Select(p => p.Id));
        service.ReplaceData<Pack>([], "list");
        Assert.Equal(0, service.Count<Pack>("list"));

        Assert.True(service.DeleteData<Pack>("a", "packs"));
        Assert.Equal(1, service.DeleteData<Pack>(Query.EQ("Version", 4), "packs"));
        service.ClearData("");
        Assert.Equal(2, service.Count<Pack>(null));
        service.ClearData();
        Assert.Equal(0, service.Count<Pack>(null));
    }

    [Fact]
    public void AnOperationOpensAClosedStoreAndTheNextRunFindsEverything()
    {
        database.Start();
        database.End(); // the game is paused
        database.InsertData("late", new Pack { Version = 7 }, null);
        database.Start();
        database.End();
        database.ClearData(); // closed: does nothing

        var next = new DatabaseModule();
        next.Start();
        Assert.Equal(7, next.FindAllData<Pack>(null).Single().Version);
        next.End();
    }

    [Theory]
    [InlineData(0)]       // the very first page: the store can't even be opened
    [InlineData(2)]       // a page that only some operations read
    public void ADamagedStoreIsSetAsideAndANewOneServes(int keptPages)
    {
        database.Start();
        database.InsertData(Enumerable.Range(0, 500).Select(i => new Pack { Id = $"{i}", Notes = new string('n', 200) }).ToList(), null);
        database.End();
        var bytes = File.ReadAllBytes(StoreFile);
        Array.Clear(bytes, keptPages * 8192, bytes.Length - keptPages * 8192);
        File.WriteAllBytes(StoreFile, bytes);

        database.Start();
        database.InsertData("new", new Pack { Version = 1 }, null);
        Assert.Equal(1, database.FindAllData<Pack>(null).Single().Version);
        Assert.Equal(bytes.Length, new FileInfo(StoreFile + ".damaged").Length);
        Assert.Throws<LiteException>(() => database.InsertData("new", new Pack(), null)); // the caller's own fault
        Assert.Equal(1, database.Count<Pack>(null));
    }

    [Fact]
    public void DocumentsSurviveAKill()
    {
        var progress = Path.Combine(stage.DataFolder, "progress");
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true, RedirectStandardError = true };
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            start.ArgumentList.Add(typeof(DatabaseTests).Assembly.Location);
        foreach (var argument in (string[])["-explicit", "only", "-method", $"*.{nameof(WriteUntilKilled)}"])
            start.ArgumentList.Add(argument);
        start.Environment[FolderOfTheKilled] = stage.DataFolder;
        start.Environment["DOTNET_EnableDiagnostics"] = "0"; // whose files a killed program leaves behind
        using (var child = Process.Start(start)!)
        {
            child.BeginOutputReadLine();
            child.BeginErrorReadLine();
            Stage.Wait(() => File.Exists(progress) && new FileInfo(progress).Length >= 200 || child.HasExited);
            child.Kill();
            child.WaitForExit();
        }
        var stored = (int)new FileInfo(progress).Length;
        Assert.True(stored >= 200);
        database.Start();
        Assert.InRange(database.Count<Pack>("run"), stored, stored + 1);
        Assert.Equal(stored - 1, database.FindData<Pack>(Query.EQ("_id", $"{stored - 1}"), "run")!.Version);
        Assert.False(File.Exists(StoreFile + ".damaged"));
    }

    private const string FolderOfTheKilled = "BRIMHOLD_TEST_KILL";

    /// <summary>What the child process of <see cref="DocumentsSurviveAKill"/> does; one byte of progress for each stored document.</summary>
    [Fact(Explicit = true)]
    public void WriteUntilKilled()
    {
        var folder = Environment.GetEnvironmentVariable(FolderOfTheKilled);
        if (folder == null)
            return;
        stage.Dispose();
        using var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = folder });
        using var progress = new FileStream(Path.Combine(folder, "progress"), FileMode.Create, FileAccess.Write, FileShare.Read, 0);
        database.Start();
        for (var i = 0; i < 1_000_000; i++)
        {
            database.InsertData($"{i}", new Pack { Version = i, Notes = new string('n', i % 1000) }, "run");
            progress.WriteByte(1);
        }
    }
}
