using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Xml;
using Brimhold.Engine;
using ICSharpCode.SharpZipLib.Zip;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Util;

public sealed class FileTests : IDisposable
{
    private readonly string root = Directory.CreateTempSubdirectory().FullName;
    private readonly LogLines log = new();

    public void Dispose()
    {
        log.Dispose();
        Directory.Delete(root, true);
    }

    private string At(string path) => root + "/" + path;

    /// <summary>Makes files that hold their own path.</summary>
    private void Make(params string[] paths)
    {
        foreach (var path in paths)
            FileHelper.SaveTextToFile(path, At(path));
    }

    private string Tree(string folder) => string.Join(' ', Directory.GetFiles(At(folder), "*", SearchOption.AllDirectories)
        .Select(f => Path.GetRelativePath(At(folder), f).Replace('\\', '/')).Order(StringComparer.Ordinal));

    [Theory]
    [InlineData("https://cdn.example.com/a/b.c.png?v=1.5", "b.c.png?v=1.5", "b.c.png?v=1", "b_c_png?v=1", "png")]
    [InlineData(@"C:\a\b.c.png", "b.c.png", "b.c", "b_c", "png")]
    [InlineData("https://cdn.example.com/file", "file", "file", "file", "")]
    [InlineData("", "", "", "", "")]
    [InlineData(null, "", "", "", "")]
    public void NamesInUrls(string? url, string full, string name, string key, string suffix) => Assert.Equal(
        (full, name, key, suffix),
        (FileHelper.GetURLFullFileName(url), FileHelper.GetURLFileName(url), FileHelper.GetKeyURLFileName(url), FileHelper.GetURLFileSuffix(url)));

    [Fact]
    public void Names()
    {
        Assert.Equal(("Hero", "Hero"), (FileHelper.GetPrefabName("Hero(Clone)"), FileHelper.GetPrefabName("Hero")));
        Assert.Equal("a_32 a_64 a", string.Join(' ', new[] { 1, 2, 3 }.Select(arch => FileHelper.ConvertArchName(arch, "a"))));
    }

    [Fact]
    public void ADownloadedFileHidesThePackagedOne()
    {
        using var stage = new Stage();
        const string name = "a/b.txt";
        Assert.False(FileHelper.TryGetFilePath(name, out var updated));
        Assert.Equal(Folders.PackagedContent + "/" + name, FileHelper.GetFilePath(name));
        FileHelper.SaveTextToFile("new", updated);
        Assert.Equal((updated, "file://" + updated), (FileHelper.GetFilePath(name), FileHelper.GetFileUrl(name)));
    }

    [Fact]
    public void FilesAreReplacedAsAWhole()
    {
        Make("a/b.txt", "c.txt");
        Assert.Equal(("a/b.txt", "none"), (FileHelper.ReadTextFromFile(At("a/b.txt")), FileHelper.ReadTextFromFile(At("x"), "none")));
        Assert.Null(FileHelper.ReadBytesFromFile(At("x")));

        FileHelper.CopyFileTo(At("c.txt"), At("a/b.txt"));
        FileHelper.CopyFileTo(At("c.txt"), At("c.txt"));
        Assert.Throws<FileNotFoundException>(() => FileHelper.CopyFileTo(At("missing"), At("c.txt")));
        Assert.Equal(("c.txt", "c.txt"), (File.ReadAllText(At("a/b.txt")), File.ReadAllText(At("c.txt"))));

        FileHelper.SaveTextToFile("x", At("a")); // a folder
        FileHelper.SaveTextToFile("x", At("c.txt/d")); // below a file
        Assert.Equal(2, log.Lines.Count);
        Assert.Equal("a/b.txt c.txt", Tree("."));

        // Whoever reads the old file meanwhile, or finds it after a kill, has all of it.
        using var old = new StreamReader(At("c.txt"));
        FileHelper.SaveTextToFile("new", At("c.txt"));
        Assert.Equal("c.txt", old.ReadToEnd());
    }

    [Fact]
    public void SavingTouchesNoNeighbourAndClearsUpAfterAKill()
    {
        Make("a", "a.part", "a.new", "a.tmp");
        string? beside = null;
        IEnumerable<string> Names()
        {
            yield return "a";
            beside = Directory.GetFiles(root).Select(Path.GetFileName).Single(f => !f!.StartsWith('a'));
        }
        Assert.True(new ZipHelper().ZipFiles(Names(), root, At("a.zip")));
        Assert.Equal("a a.new a.part a.tmp a.zip", Tree("."));

        Directory.CreateDirectory(At("next"));
        File.WriteAllText(At("next/" + beside), "half");
        Make("next/a");
        Assert.Equal("a", Tree("next"));
    }

    [Fact]
    public void FoldersAreCopiedMovedAndEmptied()
    {
        Make("from/a.txt", "from/in/b.TXT", "from/in/c.bin", "from/.git/d.txt");
        FileHelper.CopyDirectory(At("from"), At("from/copy"), ".txt", path => path.EndsWith(".git"));
        Assert.Equal("a.txt in/b.TXT", Tree("from/copy"));
        Assert.Throws<IOException>(() => FileHelper.CopyDirectory(At("from"), At("from/copy")));

        Make("to/a.txt");
        FileHelper.DeleteDirectory(At("from/copy"));
        FileHelper.MoveDirectory(At("from"), At("to"));
        Assert.Equal(("a.txt in/b.TXT in/c.bin", "from/a.txt"), (Tree("to"), File.ReadAllText(At("to/a.txt"))));
        Assert.Equal(FileHelper.GetAllChildFiles(At("to"), ".bin", SearchOption.AllDirectories), FileHelper.GetAllChildFiles(At("to"), "bin", SearchOption.AllDirectories));
        Assert.Equal((10 + 13 + 13, 0), (FileHelper.GetDirectorySize(At("to")), FileHelper.GetDirectorySize(At("x"))));

        Assert.False(FileHelper.RenameDirectory(At("to"), At("from")) || FileHelper.RenameDirectory(At("x"), At("y")));
        Assert.True(FileHelper.RenameDirectory(At("to"), At("renamed")));
        File.SetAttributes(At("renamed/a.txt"), FileAttributes.ReadOnly);
        FileHelper.DeleteFolder(At("renamed"));
        Assert.Empty(Directory.GetFileSystemEntries(At("renamed")));
    }

    [Fact]
    public void SyncDeletesWhatTheSourceDoesNotName()
    {
        Make("from/in/ba.txt", "to/a.txt", "to/in/c.txt", "to/c.bin");
        FileHelper.SyncAllFiles(At("from"), At("to"), "*.txt");
        Assert.Equal("a.txt c.bin", Tree("to"));
        Assert.Equal(["<color=#eb4946>删除文件: </color>" + At("to/in/c.txt")], log.Lines);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("secret")]
    public void AZipComesBackWithItsFolders(string? password)
    {
        Make("from/a.txt", "from/in/ä.txt", "from/in/b.bin", "from/skip/c.txt");
        Directory.CreateDirectory(At("from/in/empty"));
        var zip = At("from/a.zip"); // inside the folder that is packed
        var helper = new ZipHelper();
        Assert.Equal(100, helper.unzipProgress);
        helper.ZipDirectory(At("from"), zip, password, true, @"\.txt$", "^in|^empty");
        Assert.Equal(10 + 14, helper.GetUnZipFileSize(zip, password));
        bool? done = null;
        helper.UnZipFileSync(zip, At("to"), password, ok => done = ok, bDel: true);
        Assert.Equal((true, 1f, false), (done, helper.unzipProgress, File.Exists(zip)));
        Assert.Equal(("a.txt in/ä.txt", "from/in/ä.txt"), (Tree("to"), File.ReadAllText(At("to/in/ä.txt"))));

        Assert.True(helper.ZipFiles(["a.txt", "missing", "in/b.bin"], At("from"), zip, password));
        helper.UnZipFile(zip, At("some"), password, "bin$");
        Assert.Equal("in/b.bin", Tree("some"));
        if (password != null)
            Assert.Throws<IOException>(() => helper.UnZipFile(zip, At("other"), "wrong"));
    }

    [Fact]
    public void ABrokenOffZipLeavesTheOldOne()
    {
        Make("a.txt");
        File.WriteAllText(At("old.zip"), "old");
        IEnumerable<string> Names()
        {
            yield return "a.txt";
            Assert.Equal("old", File.ReadAllText(At("old.zip"))); // what a kill at this moment would leave
            throw new IOException("torn");
        }
        Assert.False(new ZipHelper().ZipFiles(Names(), root, At("old.zip")));
        Assert.Equal(("old", "a.txt old.zip"), (File.ReadAllText(At("old.zip")), Tree(".")));
        Assert.Contains("torn", Assert.Single(log.Lines));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("secret")]
    public void AZipWithOneWrongBitIsNeitherTakenNorDeleted(string? password)
    {
        string text = string.Concat(Enumerable.Range(0, 500)), zip = At("a.zip");
        FileHelper.SaveTextToFile(text, At("a.txt"));
        new ZipHelper().ZipFiles(["a.txt"], root, zip, password);
        var bytes = File.ReadAllBytes(zip);
        for (var at = 60; at < bytes.Length - 150; at += 7) // within the packed text
        {
            byte[] damaged = [.. bytes];
            damaged[at] ^= 4;
            File.WriteAllBytes(zip, damaged);
            Assert.Throws<IOException>(() => new ZipHelper().UnZipFileSync(zip, At("to"), password, bDel: true));
            Assert.True(File.Exists(zip));
        }
        Assert.Empty(Tree("to"));
    }

    [Fact]
    public void AHostileOrDamagedZipWritesNothingOutside()
    {
        using (var zip = new ZipOutputStream(File.Create(At("evil.zip"))))
        {
            foreach (var name in new[] { "../out.txt", "/etc/out.txt", "../target-2/out.txt", "in/../fine.txt" })
            {
                zip.PutNextEntry(new ZipEntry(name));
                zip.Write("x"u8);
                zip.CloseEntry();
            }
        }
        new ZipHelper().UnZipFileSync(At("evil.zip"), At("target"));
        new ZipHelper().UnZipFile(At("evil.zip"), At("target"));
        Assert.DoesNotContain("out.txt", Tree(".").Replace("target/etc/out.txt", ""));
        Assert.True(File.Exists(At("target/fine.txt")));

        // Packed as one byte, unpacked for ever.
        File.WriteAllBytes(At("zeros"), new byte[1 << 20]);
        Assert.True(new ZipHelper().ZipFiles(["zeros"], root, At("bomb.zip")));
        var bomb = File.ReadAllBytes(At("bomb.zip"));
        for (int at; (at = bomb.AsSpan().IndexOf(BitConverter.GetBytes(1 << 20))) >= 0;)
            BitConverter.TryWriteBytes(bomb.AsSpan(at), 1);
        File.WriteAllBytes(At("bomb.zip"), bomb);
        Assert.Throws<IOException>(() => new ZipHelper().UnZipFile(At("bomb.zip"), At("bomb")));

        var bytes = File.ReadAllBytes(At("evil.zip"));
        File.WriteAllBytes(At("cut.zip"), bytes[..^30]);
        Assert.ThrowsAny<Exception>(() => new ZipHelper().UnZipFileSync(At("cut.zip"), At("cut")));
        bool? done = null;
        new ZipHelper().UnZipFileSync(At("cut.zip"), "", null, ok => done = ok);
        Assert.False(done);
    }

    public sealed class Settings
    {
        public string Name = "";
        public List<int> Levels = [];
    }

    [Theory]
    [InlineData(null, "<Settings")]
    [InlineData("options", "<options")]
    public void ObjectsSurviveXml(string? rootName, string start)
    {
        XmlTools.SaveToXml(At("a.xml"), new Settings { Name = "<ä>", Levels = [1, 2] }, rootName);
        Assert.Contains(start, File.ReadAllText(At("a.xml")));
        var loaded = XmlTools.LoadFromXml<Settings>(At("a.xml"));
        Assert.Equal("<ä> 1 2", $"{loaded.Name} {string.Join(' ', loaded.Levels)}");
    }

    [Fact]
    public void XmlFilesAreMadeOnceAndNeverSpoilt()
    {
        XmlTools.CreateXml(root, "a");
        XmlTools.UpdateXML(At("a.xml"), "root");
        Assert.Contains("<root", File.ReadAllText(At("a.xml")));
        File.WriteAllText(At("a.xml"), "<a><b> 1 </b>");
        XmlTools.CreateXml(At("a.xml"));
        XmlTools.UpdateXML(At("a.xml"), "a");
        Assert.Equal("<a><b> 1 </b>", File.ReadAllText(At("a.xml")));
        File.WriteAllText(At("b.xml"), "<!DOCTYPE r [<!ENTITY e SYSTEM \"file:///etc/passwd\">]><Settings><Name>&e;</Name></Settings>");
        Assert.Throws<XmlException>(() => XmlTools.LoadFromXml<Settings>(At("b.xml")));
    }

    [Fact]
    public void AFetchedFileIsNeverAnErrorPage()
    {
        using var stage = new Stage();
        using var server = new TinyServer((request, stream) =>
            TinyServer.Write(stream, $"HTTP/1.1 {(request.Head.StartsWith("GET /there ") ? "200 OK" : "404 Not Found")}\r\nContent-Length: 4\r\n\r\ntext"));
        Assert.Equal("text"u8, Fetch(server.Address + "there")!);
        Assert.Null(Fetch(server.Address + "missing"));

        byte[]? Fetch(string url)
        {
            byte[]? bytes = null;
            var done = false;
            FileHelper.LoadFileAsync(url, b => (bytes, done) = (b, true));
            stage.Until(() => done);
            return bytes;
        }
    }

    [Fact]
    public void CommandsTellHowTheyEnded()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "uses the shell of a Unix system");
        ShellHelper.ProcessCommandEx("sh", "-c \"echo fine\"");
        Assert.Equal("Process Failed:\nbad\n", Assert.Throws<InvalidOperationException>(() => ShellHelper.ProcessCommandEx("sh", "-c \"echo bad >&2\"")).Message);
        Assert.Contains("exit code 3", Assert.Throws<InvalidOperationException>(() => ShellHelper.ProcessCommandEx("sh", "-c \"exit 3\"")).Message);
        // More than a pipe holds, on both pipes.
        Assert.Equal(7, CmdProcesser.processCommand("sh", "-c \"cat; head -c 300000 /dev/zero; head -c 300000 /dev/zero >&2; exit 7\""));
    }
}
