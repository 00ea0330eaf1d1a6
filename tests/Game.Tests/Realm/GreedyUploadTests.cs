using System;
using System.IO;
using System.Linq;
using System.Net;
using System.Net.Http;
using System.Net.Security;
using System.Net.Sockets;
using System.Text;
using System.Threading.Tasks;
using Brimhold.Realm;
using Xunit;

namespace Brimhold.Game.Tests.Realm;

/// <summary>Uploads, for which nobody has to log in, at a realm that others use.</summary>
public sealed class GreedyUploadTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-realm-").FullName;
    private readonly Brimhold.Realm.Realm realm;
    private readonly HttpClient client = new(new HttpClientHandler { ServerCertificateCustomValidationCallback = (_, _, _, _) => true });

    public GreedyUploadTests() => realm = Brimhold.Realm.Realm.Start(new RealmOptions { DataFolder = folder, FilesFolder = folder + "/files" });

    public void Dispose()
    {
        client.Dispose();
        realm.Dispose();
        Directory.Delete(folder, true);
    }

    private Task<HttpResponseMessage> Put(string name, int length) =>
        client.PutAsync($"https://127.0.0.1:{realm.Port}/api/v1/upload?token=1&filename={name}", new ByteArrayContent(new byte[length]));

    [Fact]
    public async Task WhoSendsDropByDropLosesHisTurn()
    {
        realm.Services.UploadPatience = TimeSpan.FromSeconds(2);
        Task[] slow = [Drip(), Drip(), Drip()];
        while (realm.Services.FreeUploads > 0)
            await Task.Delay(5, TestContext.Current.CancellationToken);
        using var answer = await Put("portrait", 300_000).WaitAsync(TimeSpan.FromSeconds(60), TestContext.Current.CancellationToken);
        Assert.Equal(HttpStatusCode.OK, answer.StatusCode);
        await Task.WhenAll(slow).WaitAsync(TimeSpan.FromSeconds(60), TestContext.Current.CancellationToken);
    }

    /// <summary>Ends when the realm ends the connection.</summary>
    private async Task Drip()
    {
        using var connection = new TcpClient("127.0.0.1", realm.Port);
        await using var secure = new SslStream(connection.GetStream(), false, (_, _, _, _) => true);
        await secure.AuthenticateAsClientAsync("realm");
        await secure.WriteAsync(Encoding.ASCII.GetBytes("PUT /api/v1/upload?token=1&filename=slow HTTP/1.1\r\nHost: realm\r\nContent-Length: 30000000\r\n\r\n"));
        try
        {
            for (var drop = new byte[100]; ; await Task.Delay(50))
                await secure.WriteAsync(drop);
        }
        catch (IOException)
        {
            // as it should be
        }
    }

    [Fact]
    public async Task FilesCountWithTheirNames()
    {
        realm.Services.Storage.MostBytes = 20_000;
        foreach (var letter in "abcdef")
            (await Put(new string(letter, 3000), 0)).Dispose();
        Assert.Equal("def", string.Concat(realm.Services.Storage.Files.Keys.Select(name => name[0]).Order()));
    }
}
