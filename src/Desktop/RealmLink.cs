using System;
using System.IO;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Desktop;

/// <summary>
/// Leads the client to a realm, whatever hosts it asks for: to one that runs in this program, or to another one.
/// A realm that is absent may come later; until then the client behaves as without a network. The own one opens beside the client.
/// </summary>
internal sealed class RealmLink : IDisposable
{
    /// <summary>Milliseconds for each attempt to reach a realm. All requests wait for the first one.</summary>
    internal static int Patience { get; set; } = 10_000;

    private readonly CancellationTokenSource end = new();
    private Task opening = Task.CompletedTask;
    private Realm.Realm? own;

    public static RealmLink Open(Options options)
    {
        var link = new RealmLink();
        if (options.Realm is not { } address)
        {
            WebHosts.Map("*", "127.0.0.1", 0); // the port follows
            _ = Global.DeviceLangType; // what the realm asks for is known from now on
            WebHosts.Opening = link.opening = Task.Run(() => link.StartOwn(options));
            return link;
        }
        WebHosts.Map("*", address.Host, address.Port);
        var first = link.Trust(address);
        WebHosts.Opening = first;
        _ = link.TrustLater(address, first);
        return link;
    }

    public void Dispose()
    {
        end.Cancel();
        opening.Wait();
        own?.Dispose();
    }

    private void StartOwn(Options options)
    {
        try
        {
            // Whoever comes from elsewhere may speak another language.
            own = Realm.Realm.Start(options.OwnRealm.Port == 0 ? options.OwnRealm with { Language = GetLanguage } : options.OwnRealm);
            WebHosts.RealmCertificate = own.Certificate;
            WebHosts.Map("*", "127.0.0.1", own.Port);
            Console.WriteLine($"The realm is open at https://127.0.0.1:{own.Port}");
            Greet();
        }
        catch (Exception e)
        {
            EngineLog.Error($"The realm can't start, so the game will find no servers: {e.Message}");
        }
    }

    private static string GetLanguage() => Global.LastLangType switch
    {
        LangType.CN or LangType.ZN => "cn",
        LangType.TH => "th",
        _ => "en",
    };

    private async Task TrustLater(Uri address, Task<bool> attempt)
    {
        while (!await attempt.ConfigureAwait(false) && !end.IsCancellationRequested)
        {
            await Task.Delay(TimeSpan.FromSeconds(5), end.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            attempt = Trust(address);
        }
    }

    /// <summary>The certificate of the realm's own address counts for all hosts that are led there.</summary>
    private async Task<bool> Trust(Uri address)
    {
        try
        {
            WebHosts.RealmCertificate = await Ask(address, end.Token).ConfigureAwait(false);
            Greet();
            return true;
        }
        catch (Exception e) when (e is IOException or SocketException or CryptographicException or OperationCanceledException
            or System.Security.Authentication.AuthenticationException)
        {
            if (!end.IsCancellationRequested)
                EngineLog.Warn($"The realm at {address} can't be reached safely: {e.Message}");
            return false;
        }
    }

    /// <summary>
    /// The first exchange loads so much code, here and in a realm that has just started, that the login would wait for it. Nobody needs
    /// this one's answer.
    /// </summary>
    private static void Greet() =>
        new WebRequest($"https://realm/appconf/{SampleGame.Id}/{ApplicationConfiguration.Name}?hello=1") { LongestAnswer = 8192 }.Send();

    private static async Task<X509Certificate2> Ask(Uri address, CancellationToken cancel)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        limit.CancelAfter(Patience);
        using var connection = new TcpClient();
        await connection.ConnectAsync(address.Host, address.Port, limit.Token).ConfigureAwait(false);
        // What never leaves this machine needs nobody's signature. Every other address needs one that the system trusts.
        using var secure = new SslStream(connection.GetStream(), false, (_, _, _, errors) => errors == SslPolicyErrors.None || address.IsLoopback);
        await secure.AuthenticateAsClientAsync(new SslClientAuthenticationOptions { TargetHost = address.Host }, limit.Token).ConfigureAwait(false);
        return new X509Certificate2(secure.RemoteCertificate!);
    }
}
