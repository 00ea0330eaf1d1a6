using System;
using System.IO;
using System.Net.Http;
using System.Threading.Tasks;
using Brimhold.Desktop;
using Brimhold.Engine;
using Brimhold.Game.Tests.Net;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Xunit;

namespace Brimhold.Game.Tests.Desktop;

/// <summary>How the program finds a realm that another one has opened on this machine.</summary>
public sealed class RealmLinkTests : IDisposable
{
    private readonly string data = Directory.CreateTempSubdirectory("brimhold-link-").FullName;

    public void Dispose()
    {
        WebHosts.Clear();
        Directory.Delete(data, true);
    }

    [Fact]
    public async Task ARealmOfThisMachineIsTrustedWhereverItKeepsItsData()
    {
        using var realm = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = $"{data}/realm", FilesFolder = $"{data}/files" });
        using var link = RealmLink.Open(Options.Parse(["--realm", $"https://127.0.0.1:{realm.Port}"]));
        using var client = new HttpClient(WebHosts.NewHandler());
        Assert.Contains("Ashford", await client.GetStringAsync($"https://conf.brimhold.example/appconf/{SampleGame.Id}/server_config", TestContext.Current.CancellationToken));
    }

    [Fact]
    public void ARealmThatNeverEndsItsFirstAnswerFillsNoMemory()
    {
        long sent = 0;
        var hasEnded = false;
        using var certificate = RealmCertificate.Take(data);
        using var server = new TinyServer(async (_, stream) =>
        {
            await TinyServer.Write(stream, "HTTP/1.1 200 OK\r\n\r\n");
            try
            {
                for (var more = new byte[1 << 16]; sent < 100 << 20; sent += more.Length)
                    await stream.WriteAsync(more);
            }
            finally
            {
                hasEnded = true;
            }
        }, certificate);
        using var link = RealmLink.Open(Options.Parse(["--realm", $"https://127.0.0.1:{server.Port}"]));
        Stage.Wait(() => hasEnded);
        Assert.InRange(sent, 0, 20 << 20); // most of it lies between the two
    }

    [Fact]
    public void ARealmThatIsSilentAtFirstKeepsNobodyWaiting()
    {
        var usual = RealmLink.Patience;
        RealmLink.Patience = 300;
        try
        {
            using var server = new BareServer();
            using var link = RealmLink.Open(Options.Parse(["--realm", $"https://127.0.0.1:{server.Port}"]));
            Assert.False(WebHosts.Opening.IsCompleted);
            Stage.Wait(() => WebHosts.Opening.IsCompleted);
        }
        finally
        {
            RealmLink.Patience = usual;
        }
    }

    [Theory]
    [InlineData("--port", "65533")] // three more follow it
    [InlineData("--notice", "winter")]
    [InlineData("--notice", "oldclient:5")]
    [InlineData("--notice", "maintenance:soon")]
    [InlineData("--realm", "http://127.0.0.1:80")]
    [InlineData("--age", "old")]
    [InlineData("--age", "minor:25:00-26:00")]
    public void WhatNoRealmCanDoIsRefused(string option, string value) =>
        Assert.Contains(value, Assert.Throws<FormatException>(() => Options.Parse([option, value])).Message);
}
