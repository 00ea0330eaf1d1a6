using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Tests.Net;
using Brimhold.Realm;
using Brimhold.Toolkit.Resources;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public sealed class DownloadTests : IDisposable
{
    private const string Address = "https://files.example";

    private readonly Stage stage = new();
    private readonly Brimhold.Realm.Realm realm;
    private readonly string published, target;

    public DownloadTests()
    {
        (published, target) = (stage.DataFolder + "/published", stage.DataFolder + "/target");
        realm = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = stage.DataFolder + "/realm", FilesFolder = published });
        WebHosts.Map("*", "127.0.0.1", realm.Port);
        WebHosts.RealmCertificate = realm.Certificate;
    }

    public void Dispose()
    {
        realm.Dispose();
        WebHosts.Clear();
        stage.Dispose();
    }

    private DownResInfo Publish(string name, int size, int attempts = 2)
    {
        var bytes = RandomNumberGenerator.GetBytes(size);
        Directory.CreateDirectory(Path.GetDirectoryName($"{published}/{name}")!);
        File.WriteAllBytes($"{published}/{name}", bytes);
        return new DownResInfo { name = name, nFileSize = size, md5 = Convert.ToHexStringLower(MD5.HashData(bytes)), downCount = attempts };
    }

    /// <summary>The names with their results, in the order in which they came.</summary>
    private List<(string, bool)> Download(List<DownResInfo> files, int limit = 0)
    {
        var results = new BlockingCollection<(string, bool)>();
        using var downloader = new HttpThreadRequest((name, success) => results.Add((name, success)), target, Address, 1);
        downloader.AddDownFiles(files, limit);
        downloader.StartDown();
        return [.. files.Select(_ => results.TryTake(out var result, 20_000) ? result : ("nothing", false))];
    }

    [Fact]
    public void FilesComeFromTheLastToTheFirst()
    {
        DownResInfo missing = new() { name = "b/missing", nFileSize = 5, md5 = "", downCount = 1 }, outside = new() { name = "../outside", nFileSize = 5, md5 = "" };
        var results = Download([Publish("a/One #1 100%.bundle", 10_000), missing, outside, Publish("Three", 4096)]);
        Assert.Equal([("Three", true), ("../outside", false), ("b/missing", false), ("a/One #1 100%.bundle", true)], results);
        Assert.Equal(File.ReadAllBytes($"{published}/a/One #1 100%.bundle"), File.ReadAllBytes($"{target}/a/One #1 100%.bundle"));
    }

    [Fact]
    public void AConnectionThatFallsSilentIsGivenUp()
    {
        var usual = UpdateWeb.SilenceTimeout;
        UpdateWeb.SilenceTimeout = 600;
        try
        {
            realm.Faults.Add(RealmFault.Stall, "One", 1);
            Assert.Equal([("One", true)], Download([Publish("One", 100_000)])); // the second attempt goes on behind the half
            realm.Faults.Add(RealmFault.Stall, "One", 1);
            var single = new HttpFileDown($"{Address}/One", $"{target}/Other", false, true);
            Stage.Wait(() => !single.keepWaiting);
            Assert.True(single is { Error.Length: > 0, BytesReceived: 50_000 });
        }
        finally
        {
            UpdateWeb.SilenceTimeout = usual;
        }
    }

    [Fact]
    public void AFileThatWaitsWhileOthersComeIsNotGivenUp()
    {
        var usual = UpdateWeb.SilenceTimeout;
        UpdateWeb.SilenceTimeout = 600;
        try
        {
            realm.Faults.Add(RealmFault.Silent, "One", 3);
            realm.Faults.Add(RealmFault.Slow, "Two");
            var results = new ConcurrentQueue<(string, bool)>();
            using var downloader = new HttpThreadRequest((name, success) => results.Enqueue((name, success)), target, Address, 2);
            downloader.AddDownFile(Publish("Two", 25_000));
            Stage.Wait(() => downloader.GetDownSize() > 0);
            downloader.AddDownFile(Publish("One", 10, attempts: 1));
            Stage.Wait(() => results.Count == 2);
            Assert.Equal([("One", true), ("Two", true)], results.Order());
        }
        finally
        {
            UpdateWeb.SilenceTimeout = usual;
        }
    }

    [Fact]
    public void ASilentServerIsGivenUpAndSpeedCanBeLimited()
    {
        var usual = UpdateWeb.SilenceTimeout;
        UpdateWeb.SilenceTimeout = 300;
        try
        {
            realm.Faults.Add(RealmFault.Silent, "One");
            Assert.Equal([("One", false)], Download([Publish("One", 10, attempts: 1)]));
        }
        finally
        {
            UpdateWeb.SilenceTimeout = usual;
        }

        var start = Stopwatch.StartNew();
        Assert.Equal([("Two", true)], Download([Publish("Two", 300_000)], 200_000));
        Assert.InRange(start.Elapsed.TotalSeconds, 0.9, 60);
    }

    [Fact]
    public void WhatComesTwiceCountsOnce()
    {
        var file = Publish("One", 100_000);
        realm.Faults.Add(RealmFault.Damage, "One", 1);
        bool? result = null;
        using var downloader = new HttpThreadRequest((_, success) => result = success, target, Address, 1);
        downloader.AddDownFiles([file], 0);
        Stage.Wait(() => result == true);
        Assert.Equal(100_000, downloader.GetDownSize());
    }

    [Fact]
    public void WhatAnEarlierRunHasLeftCountsFromTheStart()
    {
        var file = Publish("One", 100_000);
        Directory.CreateDirectory(target);
        File.WriteAllBytes($"{target}/One.down", File.ReadAllBytes($"{published}/One")[..60_000]);
        file.nDownSize = 60_000;
        bool? result = null;
        realm.Faults.Add(RealmFault.Refuse, "One", 1);
        using var downloader = new HttpThreadRequest((_, success) => result = success, target, Address, 1);
        downloader.AddDownFiles([file], 0);
        Assert.InRange(downloader.GetDownSize(), 60_000, 100_000);
        Stage.Wait(() => result == true);
        Assert.Equal(100_000, downloader.GetDownSize());
        Assert.Equal(File.ReadAllBytes($"{published}/One"), File.ReadAllBytes($"{target}/One"));
    }

    [Fact]
    public void AFileThatIsAskedForOnceMoreOnItsWayComesOnce()
    {
        var file = Publish("One", 20_000);
        realm.Faults.Add(RealmFault.Slow, "One");
        var results = new ConcurrentQueue<bool>();
        using var downloader = new HttpThreadRequest((_, success) => results.Enqueue(success), target, Address, 8);
        downloader.AddDownFile(file);
        Stage.Wait(() => downloader.GetDownSize() > 0);
        downloader.AddDownFile(new DownResInfo { name = file.name, nFileSize = file.nFileSize, md5 = file.md5, downCount = 2 });
        Stage.Wait(() => !results.IsEmpty);
        Thread.Sleep(200); // for another one that should not be there
        Assert.Equal([true], results);
        Assert.Equal(20_000, downloader.GetDownSize());
        Assert.Equal(File.ReadAllBytes($"{published}/One"), File.ReadAllBytes($"{target}/One"));
    }

    [Fact]
    public void AServerMaySendTheWholeFileWhenTheRestIsAskedFor()
    {
        var bytes = RandomNumberGenerator.GetBytes(20_000);
        WebHosts.Clear();
        using var server = new BareServer();
        bool? result = null;
        using var downloader = new HttpThreadRequest((_, success) => result = success, target, $"http://127.0.0.1:{server.Port}", 1);
        downloader.AddDownFile(new DownResInfo { name = "One", nFileSize = bytes.Length, md5 = Convert.ToHexStringLower(MD5.HashData(bytes)), downCount = 2 });
        foreach (var length in new[] { 10_000, bytes.Length })
        {
            server.Accept();
            server.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {bytes.Length}\r\n\r\n"));
            server.Client.Send(bytes.AsSpan(0, length));
            if (length < bytes.Length)
                server.Client.Shutdown(System.Net.Sockets.SocketShutdown.Send);
        }
        Stage.Wait(() => result == true);
        Assert.Equal(bytes, File.ReadAllBytes($"{target}/One"));
        Assert.Equal(bytes.Length, downloader.GetDownSize());
    }

    [Fact]
    public void WhatCantBeWrittenIsNotDownloadedToItsEnd()
    {
        File.WriteAllText(target, "no folder");
        bool? result = null;
        using var downloader = new HttpThreadRequest((_, success) => result = success, target, Address, 1);
        downloader.AddDownFiles([Publish("One", 40_000_000, attempts: 1)], 0);
        Stage.Wait(() => result == false);
        Assert.InRange(downloader.GetDownSize(), 1, 10_000_000);
        Assert.Equal(UpdateFault.Storage, downloader.LastFault);
    }

    [Fact]
    public void ADownloaderEndsInTheMiddleOfAFile()
    {
        realm.Faults.Add(RealmFault.Slow);
        var called = false;
        var downloader = new HttpThreadRequest((_, _) => called = true, target, Address, 8);
        downloader.AddDownFiles([Publish("One", 100_000), Publish("Two", 100_000)], 0);
        Stage.Wait(() => downloader.GetDownSize() > 0);
        downloader.Dispose();
        Thread.Sleep(50);
        Assert.False(called);
        Assert.Empty(Directory.Exists(target) ? Directory.GetFiles(target).Where(f => !f.EndsWith(".down", StringComparison.Ordinal)) : []);
    }

    [Fact]
    public void ASingleDownloadCanBeWatchedAndCancelled()
    {
        Publish("One", 50_000);
        Directory.CreateDirectory(target);
        realm.Faults.Add(RealmFault.Slow, "One", 1);
        var slow = new HttpFileDown($"{Address}/One", $"{target}/One", false, true);
        Stage.Wait(() => slow.BytesReceived > 0);
        Assert.True(slow is { Size: 50_000, Progress: > 0 and < 1, keepWaiting: true, Cancelled: false });
        slow.Cancel();
        slow.Cancel();
        Assert.True(slow is { Error: "httpfile _cancelled", keepWaiting: false, IsDone: false, Cancelled: true });

        var whole = new HttpFileDown($"{Address}/One", $"{target}/One", true, false);
        Stage.Wait(() => whole.IsDone);
        whole.Finish();
        Assert.Equal(File.ReadAllBytes($"{published}/One"), File.ReadAllBytes($"{target}/One"));

        Publish("Empty", 0);
        foreach (var (name, error) in new[] { ("none", "httpfile response not ok"), ("Empty", "bytesRead is null") })
        {
            var failed = new HttpFileDown($"{Address}/{name}", $"{target}/{name}", false, true);
            Stage.Wait(() => !failed.keepWaiting);
            Assert.Equal(error, failed.Error);
        }
    }

    [Fact]
    public void ALargeFileIsDoneOnlyWithItsLastByte()
    {
        const int Size = 40_000_000; // without its last byte, its progress still looks like 1
        WebHosts.Clear();
        using var server = new BareServer();
        Directory.CreateDirectory(target);
        var package = new HttpFileDown($"http://127.0.0.1:{server.Port}/One", $"{target}/One", false, true);
        server.Accept();
        server.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {Size}\r\n\r\n"));
        server.Client.Send(new byte[Size - 1]);
        Stage.Wait(() => package.BytesReceived == Size - 1);
        Assert.Equal((1f, false), (package.Progress, package.IsDone));
        server.Client.Send([0]);
        Stage.Wait(() => package.IsDone);
        package.Finish();
    }

    [Fact]
    public void AnAnswerThatEndsEarlyIsNoFile()
    {
        WebHosts.Clear();
        using var server = new BareServer();
        Directory.CreateDirectory(target);
        var half = new HttpFileDown($"http://127.0.0.1:{server.Port}/One", $"{target}/Half", false, true);
        server.Accept();
        server.Client.Send(Encoding.ASCII.GetBytes("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"));
        server.Client.Shutdown(System.Net.Sockets.SocketShutdown.Send);
        Stage.Wait(() => !half.keepWaiting);
        Assert.Equal(("bytesRead is null", 4L), (half.Error, half.BytesReceived));
    }

    [Theory]
    [InlineData("https://files.example", true)]
    [InlineData("http://127.0.0.1:8080", true)]
    [InlineData("http://files.example", false)]
    [InlineData("ftp://files.example", false)]
    [InlineData("/srv/files", false)]
    [InlineData("", false)]
    public void NobodyOnTheWayCanChangeWhatIsDownloaded(string address, bool isSafe) => Assert.Equal(isSafe, UpdateWeb.IsSafe(address));

    [Fact]
    public void RequestsAnswerOnTheMainThread()
    {
        Publish("Empty", 0);
        File.WriteAllText($"{published}/Text", "grüße");
        var answers = new List<string>();
        foreach (var name in new[] { "Text", "none", "Empty" })
        {
            var request = new HttpRequestRes();
            request.AddRequestDataTask($"{Address}/{name}", null, (success, text) => answers.Add($"{success} {text} {request.Error}"), HttpReqType.REQ_TYPE_GET);
            Finish(request);
            request.AddRequestFileTask($"{Address}/{name}", null, (success, bytes) => answers.Add($"{success} {bytes?.Length}"), HttpReqType.REQ_TYPE_GET);
            request.AddRequestResTask($"{Address}/{name}", null, HttpResType.RES_TYPE_TEXTURE, (success, texture) => answers.Add($"{success} {texture is null}"), HttpReqType.REQ_TYPE_GET);
            Finish(request);
            request.Close();
            Assert.True(request is { Error: "", isDone: false, TimeOut: 3 });
        }
        Assert.Equal(["True grüße ", "False True", "False  HTTP status 404", "False ", "False True", "False  down content length 0", "False ", "False True"], answers);
        Assert.Equal("a=1.5&b=x%20y", Encoding.UTF8.GetString(HttpRequestRes.CreatePostData(new() { ["a"] = 1.5f, ["b"] = "x y" }).ToBytes()));
    }

    [Fact]
    public void ASmallFileThatIsHugeIsRefused()
    {
        Publish("Huge", (8 << 20) + 1);
        bool? isThere = null;
        var request = new HttpRequestRes();
        request.AddRequestFileTask($"{Address}/Huge", null, (success, _) => isThere = success, HttpReqType.REQ_TYPE_GET);
        Finish(request);
        Assert.False(isThere);
    }

    private void Finish(HttpRequestRes request) => Stage.Until(() =>
    {
        stage.Frame();
        request.Update(0);
    }, () => request.isDone);
}
