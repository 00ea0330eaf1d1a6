using System;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Net;
using System.Net.Http;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Threading;
using System.Threading.Tasks;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class WebRequestTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly IWebProxy systemProxy = HttpClient.DefaultProxy;

    public void Dispose()
    {
        HttpClient.DefaultProxy = systemProxy;
        WebHosts.Clear();
        stage.Dispose();
    }

    private WebRequest Finish(WebRequest request)
    {
        int calls = 0, thread = 0;
        request.completed += _ => (calls, thread) = (calls + 1, Environment.CurrentManagedThreadId);
        request.Send();
        Assert.False(request.IsDone);
        stage.Until(() => request.IsDone);
        stage.Frame(3);
        Assert.Equal((1, Environment.CurrentManagedThreadId), (calls, thread));
        return request;
    }

    [Fact]
    public void HeadersAndAnswersPassUnchanged()
    {
        using var server = new TinyServer("HTTP/1.1 200 OK\r\ncontent-type: text/plain\r\nX-One: 1\r\nContent-Length: 6\r\n\r\nGrün!");
        var request = WebRequest.Get(server.Address + "a?b=c%20d");
        (string Name, string Value)[] headers =
        [
            ("date", "20260101T000000Z"), ("digest", "SHA-256=abc="), ("authorization", "Signature keyId=\"a,b\",headers=\"date digest\""),
            ("user-agent", "orn/1 ((odd)"), ("charset", "UTF-8"), ("accept-language", "German"), ("x-empty", ""), ("x-device", "Tür® 城"),
        ];
        foreach ((var name, var value) in headers)
            request.SetHeader(name, value);
        Assert.Equal("UTF-8", request.GetHeader("Charset"));

        Finish(request);
        var head = System.Text.Encoding.UTF8.GetString(System.Text.Encoding.Latin1.GetBytes(server.Requests.Single().Head));
        Assert.StartsWith("GET /a?b=c%20d HTTP/1.1\r\n", head);
        foreach ((var name, var value) in headers)
            Assert.Contains($"\r\n{name}: {value}\r\n", head, StringComparison.OrdinalIgnoreCase);
        Assert.Equal((200, "Grün!", "", false, false), (request.Status, request.Text, request.Error, request.IsHttpError, request.IsNetworkError));
        Assert.Equal("text/plain", request.ResponseHeaders["Content-Type"]);
        Assert.Contains("Content-Type", request.ResponseHeaders.Keys);
        Assert.Equal("1", request.GetResponseHeader("x-one"));
    }

    [Theory]
    [InlineData("Content-Length", "5")]
    [InlineData("bad name", "x")]
    [InlineData("", "x")]
    [InlineData("x", "a\r\nEvil: 1")]
    public void HeadersThatCannotBeSentRaise(string name, string value) =>
        Assert.Throws<ArgumentException>(() => WebRequest.Get("http://localhost/").SetHeader(name, value));

    [Fact]
    public void FormsAreEncodedAsSignaturesExpectThem()
    {
        using var server = new TinyServer();
        var form = new WebForm();
        form.AddField("b", "1 +/:~()*-_.");
        form.AddField("a", "ü&=");
        Finish(WebRequest.Post(server.Address, form));
        Assert.True(server.Requests.TryDequeue(out var plain));
        Assert.Equal("b=1%20%2b%2f%3a~()*-_.&a=%c3%bc%26%3d", plain.Text);
        Assert.Contains("Content-Type: application/x-www-form-urlencoded\r\n", plain.Head);
        Assert.Equal("a+b%2b", WebText.EscapeUrl("a b+"));
        Assert.Equal("a b+ü", WebText.UnescapeUrl(WebText.EscapeUrl("a b+ü")));

        form.AddFile("file", [1, 13, 10, 0, 255], "pic \"1\".png");
        var request = Finish(WebRequest.Post(server.Address, form));
        Assert.True(server.Requests.TryDequeue(out var parts));
        var boundary = parts.Head.Split("boundary=")[1].Split("\r\n")[0];
        var pieces = System.Text.Encoding.Latin1.GetString(parts.Body).Split("--" + boundary);
        Assert.Equal(5, pieces.Length);
        Assert.Contains("name=\"b\"", pieces[1]);
        Assert.EndsWith("\r\n\r\n1 +/:~()*-_.\r\n", pieces[1]);
        Assert.Contains("name=\"file\"; filename=\"pic %221%22.png\"", pieces[3]);
        Assert.EndsWith("\r\n\r\n\u0001\r\n\0ÿ\r\n", pieces[3]);
        Assert.Equal("--\r\n", pieces[4]);
        Assert.Equal((parts.Body.Length, 1f), (request.UploadedBytes, request.UploadProgress));
    }

    [Fact]
    public void AnHttpErrorKeepsItsBodyAndOtherFaultsAreNetworkErrors()
    {
        using var refusing = new TinyServer("HTTP/1.1 403 Forbidden\r\nContent-Length: 4\r\n\r\nwhy?");
        var refused = Finish(WebRequest.Get(refusing.Address));
        Assert.Equal((403, "why?", true, false), (refused.Status, refused.Text, refused.IsHttpError, refused.IsNetworkError));
        Assert.NotEmpty(refused.Error);

        using var lying = new TinyServer("HTTP/1.1 200 OK\r\nContent-Length: 2000000000\r\n\r\nshort");
        using var confused = new TinyServer("not HTTP at all\r\n\r\n");
        foreach (var address in (string[])[lying.Address, confused.Address, "http://127.0.0.1:1/", "ftp://example.org/a", "nonsense", "file:///no/such/file"])
        {
            var request = Finish(WebRequest.Get(address));
            Assert.True(request is { IsNetworkError: true, IsHttpError: false, Error.Length: > 0, Data.Length: 0 }, address);
        }
    }

    [Theory]
    [InlineData("Content-Length: 70000\r\n", 70_000, true)]
    [InlineData("Content-Length: 70001\r\n", 70_001, false)]
    [InlineData("", 70_000, true)]
    [InlineData("", 70_001, false)]
    public void AnAnswerWithoutEndIsCutOff(string head, int length, bool isTaken)
    {
        using var server = new TinyServer($"HTTP/1.1 200 OK\r\n{head}Connection: close\r\n\r\n" + new string('a', length));
        var request = WebRequest.Get(server.Address);
        request.LongestAnswer = 70_000;
        Finish(request);
        Assert.Equal((isTaken, !isTaken, isTaken ? length : 0), (request.IsSuccess, request.IsNetworkError, request.Data.Length));
    }

    [Fact]
    public void SlowTransfersTimeOutAndCanBeAbortedOrDisposedOf()
    {
        using var silent = new TinyServer((_, _) => Task.Delay(10_000));
        var start = Stopwatch.GetTimestamp();
        var request = WebRequest.Get(silent.Address);
        request.Timeout = 1;
        Assert.Equal("Request timeout", Finish(request).Error);
        Assert.InRange(Stopwatch.GetElapsedTime(start).TotalSeconds, 0.9, 10);

        foreach (var stop in (Action<WebRequest>[])[r => r.Abort(), r => r.Dispose(), r =>
        {
            r.Abort();
            r.Dispose();
        }])
        {
            request = WebRequest.Get(silent.Address);
            var stopped = request;
            MainThread.Post(() => stop(stopped));
            Assert.True(Finish(request) is { IsNetworkError: true, Error: "Request aborted", Status: 0 });
            stop(request);
        }
    }

    [Fact]
    public void ProgressCanBeFollowedWhileDataArrive()
    {
        var goOn = new TaskCompletionSource();
        using var server = new TinyServer(async (_, stream) =>
        {
            await TinyServer.Write(stream, "HTTP/1.1 200 OK\r\nContent-Length: 40000\r\n\r\n" + new string('a', 10000));
            await goOn.Task;
            await TinyServer.Write(stream, new string('b', 30000));
        });
        var request = WebRequest.Get(server.Address).Send();
        Stage.Wait(() => request.DownloadedBytes == 10000);
        Assert.Equal(0.25f, request.DownloadProgress);
        stage.Frame(2);
        Assert.False(request.IsDone);
        goOn.SetResult();
        stage.Until(() => request.IsDone);
        Assert.Equal((40000, 1f), (request.Data.Length, request.DownloadProgress));
    }

    [Fact]
    public void FilesAreReadByTheFormsOfAddressThatClientsBuild()
    {
        var path = Path.Combine(stage.DataFolder, "a b#1.txt");
        File.WriteAllText(path, "here");
        foreach (var address in (string[])[path, "file://" + path, "file:///" + path, new Uri(path).AbsoluteUri])
        {
            var request = Finish(WebRequest.Get(address));
            Assert.True((request.Text, request.Status) == ("here", 200), $"{address}: {request.Error}");
        }
    }

    [Fact]
    public void AnswersBecomeTexturesAndSounds()
    {
        string png = Path.Combine(stage.DataFolder, "a.png"), wav = Path.Combine(stage.DataFolder, "a.wav");
        new Picture(3, 2, new Color32[6]).SavePng(png);
        File.WriteAllBytes(wav, [.. "RIFF\0\0\0\0WAVEfmt "u8, 16, 0, 0, 0, 1, 0, 2, 0, 0x40, 0x1F, 0, 0, 0, 0x7D, 0, 0, 4, 0, 16, 0, .. "data"u8, 8, 0, 0, 0, 0, 0x40, 0, 0x80, 0, 0, 0xFF, 0x7F]);

        var texture = Finish(WebRequest.Get(png)).Texture;
        Assert.Equal((3, 2), (texture?.Width, texture?.Height));
        var sound = Finish(WebRequest.Get(wav));
        Assert.Null(sound.Texture);
        Assert.Equal((2, 8000), (sound.Sound?.Channels, sound.Sound?.Rate));
        Assert.Equal([0.5f, -1, 0, 32767 / 32768f], sound.Sound!.Samples);
    }

    [Fact]
    public void HostsCanBeLedToARealmOfThisMachineWithItsOwnCertificate()
    {
        using var key = RSA.Create(2048);
        var wish = new CertificateRequest("CN=realm", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        using var made = wish.CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));
        using var certificate = X509CertificateLoader.LoadPkcs12(made.Export(X509ContentType.Pfx), null);
        using var realm = new TinyServer((_, s) => TinyServer.Write(s, "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"), certificate);

        HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:1");   // dead, so that nothing may go through it
        WebHosts.Map("*.example.org", "127.0.0.1", realm.Port);
        Assert.True(Finish(WebRequest.Get("https://config.example.org/v1")).IsNetworkError);

        WebHosts.RealmCertificate = certificate;
        Assert.Equal("ok", Finish(WebRequest.Get("https://config.example.org/v1")).Text);
        Assert.Contains("Host: config.example.org\r\n", realm.Requests.Single().Head);
        Assert.True(Finish(WebRequest.Get($"https://127.0.0.1:{realm.Port}/")).IsNetworkError);   // not led there, so not trusted

        WebHosts.Map("*", "127.0.0.1", 5);
        Assert.Equal((5, realm.Port), (WebHosts.Find("other.net")?.Port, WebHosts.Find("a.b.example.org")?.Port));
        Assert.Null(WebHosts.Find("localhost"));
    }
}
