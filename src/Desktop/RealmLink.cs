using System;
using System.IO;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Realm;

namespace Brimhold.Desktop;

/// <summary>
/// Leads the client to a realm, whatever hosts it asks for: to one that runs in this program, or to another one.
/// A realm that is absent may come later; until then the client behaves as without a network. The own one opens beside the client.
/// </summary>
internal sealed class RealmLink : IDisposable
{
    private readonly CancellationTokenSource end = new();
    private Task opening = Task.CompletedTask;
    private Realm.Realm? own;

    /// <param name="address">null starts a realm of its own.</param>
    public static RealmLink Open(Uri? address)
    {
        var link = new RealmLink();
        if (address is null)
        {
            WebHosts.Map("*", "127.0.0.1", 0); // the port follows
            WebHosts.Opening = link.opening = Task.Run(link.StartOwn);
            return link;
        }
        WebHosts.Map("*", address.Host, address.Port);
        _ = link.Trust(address);
        return link;
    }

    public void Dispose()
    {
        end.Cancel();
        opening.Wait();
        own?.Dispose();
    }

    private void StartOwn()
    {
        try
        {
            own = Realm.Realm.Start(new RealmOptions { DataFolder = Folders.Data + "/realm", FilesFolder = Folders.ApplicationData + "/realm" });
            WebHosts.RealmCertificate = own.Certificate;
            WebHosts.Map("*", "127.0.0.1", own.Port);
            EngineLog.Write("The realm is open");
        }
        catch (Exception e)
        {
            EngineLog.Error($"The realm can't start, so the game will find no servers: {e.Message}");
        }
    }

    /// <summary>The certificate of the realm's own address counts for all hosts that are led there.</summary>
    private async Task Trust(Uri address)
    {
        while (!end.IsCancellationRequested)
        {
            try
            {
                WebHosts.RealmCertificate = address.IsLoopback ? OfThisMachine() : await Ask(address).ConfigureAwait(false);
                return;
            }
            catch (Exception e) when (e is IOException or SocketException or UnauthorizedAccessException or CryptographicException
                or System.Security.Authentication.AuthenticationException)
            {
                EngineLog.Warn($"The realm at {address} can't be reached safely: {e.Message}");
                await Task.Delay(TimeSpan.FromSeconds(5), end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            }
        }
    }

    // A realm on this machine keeps it where the same user's client finds it.
    private static X509Certificate2 OfThisMachine() => X509CertificateLoader.LoadCertificateFromFile($"{Folders.Data}/realm/{RealmCertificate.PublicFile}");

    private static async Task<X509Certificate2> Ask(Uri address)
    {
        using var connection = new TcpClient();
        await connection.ConnectAsync(address.Host, address.Port).ConfigureAwait(false);
        using var secure = new SslStream(connection.GetStream());
        await secure.AuthenticateAsClientAsync(address.Host).ConfigureAwait(false);
        return new X509Certificate2(secure.RemoteCertificate!);
    }
}
