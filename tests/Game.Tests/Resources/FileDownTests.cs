using System;
using System.Collections.Generic;
using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Toolkit.Resources;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Resources;

/// <summary>The files that scripts download, read and write.</summary>
public sealed class FileDownTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly LogLines log = new();
    private readonly TinyServer server;
    private readonly SemaphoreSlim goOn = new(0);
    private readonly List<(int Uid, int Result)> told = [];
    private readonly FileDownMgr files;

    public FileDownTests()
    {
        server = new TinyServer(Answer);
        files = FileDownMgr.Instance;
        files.BindFileComplete((uid, result) => told.Add((uid, result)));
    }

    public void Dispose()
    {
        server.Dispose();
        log.Dispose();
        stage.Dispose();
    }

    private async Task Answer(TinyServer.Received request, Stream stream)
    {
        if (request.Head.Contains("/missing"))
        {
            await TinyServer.Write(stream, "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\nnone");
            return;
        }
        await TinyServer.Write(stream, "HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\nhalf");
        if (request.Head.Contains("/slow"))
            await goOn.WaitAsync(TimeSpan.FromSeconds(30));
        await TinyServer.Write(stream, "half");
    }

    private int Request(string name) => files.RequestFileDown(server.Address + name, "maps", name);

    [Fact]
    public void TheLatestComesFirstAndAFailureDoesntHoldUpTheOthers()
    {
        var (first, missing, last) = (Request("first"), Request("missing"), Request("last"));
        Assert.Equal((1, 2, 3, -1f, -3f), (first, missing, last, files.GetDownState(first), files.GetDownState(9)));
        stage.Until(() => told.Count == 3);
        Assert.Equal([(3, 1), (2, 0), (1, 1)], told);
        Assert.Equal((100f, -1f, 100f), (files.GetDownState(first), files.GetDownState(missing), files.GetDownState(last)));
        Assert.Equal("halfhalf", FileDownMgr.GetFileString("maps/first"));
        Assert.Equal(["first", "last"], Directory.GetFiles(FileDownMgr.GetFileFullPath("maps")).Select(Path.GetFileName).Order());
        Assert.Equal(0, Request("first"));
        Assert.Single(log.Errors);
        // It may be there the next time.
        Assert.Equal(4, Request("missing"));
    }

    [Fact]
    public void AFileIsThereOnlyWhenItIsComplete()
    {
        var uid = Request("slow");
        stage.Until(() => files.GetDownState(uid) == 0.5f);
        Assert.False(FileDownMgr.CheckFileExists("maps/slow"));
        files.ClearAllTask();
        goOn.Release();
        stage.Frame(10);
        Assert.Equal((-3f, 0), (files.GetDownState(uid), told.Count));
        Assert.Empty(Directory.GetFiles(FileDownMgr.GetFileFullPath("maps")));

        // What a killed client has left doesn't count, and is written over.
        File.WriteAllText(FileDownMgr.GetFileFullPath("maps/slow.down"), "a long part of something else");
        goOn.Release();
        uid = Request("slow");
        stage.Frame();
        // All of it has come, but nobody has seen to it yet.
        SpinWait.SpinUntil(() => files.GetDownState(uid) >= 1, 10_000);
        Assert.Equal((1, false), (files.GetDownState(uid), FileDownMgr.CheckFileExists("maps/slow")));
        stage.Until(() => files.GetDownState(uid) == 100);
        Assert.True(FileDownMgr.CheckFileExists("maps/slow"));
        stage.Until(() => told.Count == 1);
        Assert.Equal((uid, 1), told[0]);
        Assert.Equal("halfhalf", FileDownMgr.GetFileString("maps/slow"));
        Assert.Single(Directory.GetFiles(FileDownMgr.GetFileFullPath("maps")));
    }

    [Fact]
    public void ScriptsStayInThePlayersFolder()
    {
        var outside = Path.Combine(stage.DataFolder, "files-of-others");
        File.WriteAllText(outside, "precious");
        foreach (var path in (string[])["../files-of-others", "/../files-of-others", "a/../../files-of-others", "..\\files-of-others"])
        {
            Assert.Throws<UnauthorizedAccessException>(() => FileDownMgr.WriteTextFile(path, ""));
            Assert.Throws<UnauthorizedAccessException>(() => FileDownMgr.WriteByteFile(path, []));
            Assert.Throws<UnauthorizedAccessException>(() => FileDownMgr.DeleteFile(path));
            Assert.Throws<UnauthorizedAccessException>(() => files.RequestFileDown(server.Address, "", path));
        }
        Assert.Throws<UnauthorizedAccessException>(() => files.RequestFileDown(server.Address, "../new", "file"));
        Assert.Equal("precious", File.ReadAllText(outside));
        Assert.False(Directory.Exists(Path.Combine(stage.DataFolder, "new")));

        FileDownMgr.WriteByteFile("/notes/a.txt", "old"u8.ToArray());
        FileDownMgr.WriteTextFile("notes//a.txt", "schön");
        Assert.Equal("schön", FileDownMgr.GetFileString("notes/a.txt"));
        Assert.Equal(6, FileDownMgr.GetFileByte("notes/a.txt")!.Length);
        Assert.Throws<DirectoryNotFoundException>(() => FileDownMgr.WriteTextFile("nowhere/a.txt", ""));
        Assert.Throws<IOException>(() => FileDownMgr.DeleteDirectory("notes"));
        FileDownMgr.DeleteFile("notes/a.txt");
        FileDownMgr.DeleteDirectory("notes");
        Assert.Equal((null, false), (FileDownMgr.GetFileByte("notes/a.txt"), Directory.Exists(FileDownMgr.GetFileFullPath("notes"))));
    }

    [Fact]
    public void APackedFileIsUnpackedOnceAndOnlyWhole()
    {
        var text = string.Join(' ', Enumerable.Range(0, 5000));
        using var packed = new MemoryStream();
        using (var zip = new ZLibStream(packed, CompressionMode.Compress, true))
            zip.Write(System.Text.Encoding.UTF8.GetBytes(text));
        var bytes = packed.ToArray();

        Assert.Null(FileDownMgr.GetFileByteWithZip("tables", "units", ".z"));
        FileDownMgr.WriteByteFile("tables/units.z", bytes[..^200]);
        Assert.Null(FileDownMgr.GetFileByteWithZip("tables", "units", ".z"));
        Assert.False(FileDownMgr.CheckFileExists("tables/units"));
        Assert.Single(log.Errors);

        FileDownMgr.WriteByteFile("tables/units.z", bytes);
        Assert.Null(FileDownMgr.GetFileByteWithZip("tables", "units", ""));
        Assert.Equal(text.Length, FileDownMgr.GetFileByteWithZip("tables", "units", ".z")!.Length);
        FileDownMgr.DeleteFile("tables/units.z");
        Assert.Equal(text, FileDownMgr.GetFileString("tables/units"));
        Assert.Equal(text.Length, FileDownMgr.GetFileByteWithZip("tables", "units", ".z")!.Length);
    }
}
