using System;
using System.Collections.Concurrent;
using System.IO;
using System.Net;
using System.Net.Http;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using System.Threading;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// Leads named hosts elsewhere, for a realm on this machine: the client builds https addresses of the real ones.
/// Addresses, headers and signatures stay as they are; only the connection goes to another place.
/// </summary>
[HiddenFromScripts]
public static class WebHosts
{
    private static readonly ConcurrentDictionary<string, DnsEndPoint> places = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Accepted in addition to what the system trusts, and only from hosts that are led elsewhere.</summary>
    public static X509Certificate2? RealmCertificate { get; set; }

    /// <summary>Connections wait for it, so that a place may be named before anybody listens there.</summary>
    public static Task Opening { get; set; } = Task.CompletedTask;

    /// <summary>For all hosts that nobody has led anywhere; null is where their addresses say. Tests keep to this machine with it.</summary>
    public static DnsEndPoint? Others { get; set; }

    /// <param name="host">A name, <c>*.example.org</c> for all names below one, or <c>*</c> for every host but this machine's own.</param>
    public static void Map(string host, string target, int port) => places[host] = new DnsEndPoint(target, port);

    public static void Clear()
    {
        places.Clear();
        RealmCertificate = null;
        Opening = Task.CompletedTask;
    }

    /// <summary>For code that transfers data by itself, such as threaded downloads and sockets.</summary>
    /// <returns>where to connect for a host; null for where its address says</returns>
    public static DnsEndPoint? Find(string host)
    {
        if (places.TryGetValue(host, out var place))
            return place;
        for (var dot = host.IndexOf('.'); dot >= 0; dot = host.IndexOf('.', dot + 1))
        {
            if (places.TryGetValue("*" + host[dot..], out place))
                return place;
        }
        var here = host.Equals("localhost", StringComparison.OrdinalIgnoreCase) || (IPAddress.TryParse(host, out var ip) && IPAddress.IsLoopback(ip));
        return here ? null : places.TryGetValue("*", out place) ? place : Others;
    }

    /// <summary>A handler of the runtime's HTTP client that follows this setting.</summary>
    public static SocketsHttpHandler NewHandler() => new()
    {
        ConnectCallback = Connect,
        Proxy = new FarProxy(),
        SslOptions = { RemoteCertificateValidationCallback = IsTrusted },
        RequestHeaderEncodingSelector = (_, _) => Encoding.UTF8, // by itself the runtime refuses all but ASCII
        UseCookies = false,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    };

    private static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        await Opening.WaitAsync(cancel).ConfigureAwait(false);
        var place = Find(context.DnsEndPoint.Host) ?? context.DnsEndPoint;
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(place, cancel).ConfigureAwait(false);
            return new NetworkStream(socket, true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    private static bool IsTrusted(object sender, X509Certificate? certificate, X509Chain? chain, SslPolicyErrors errors) =>
        errors == SslPolicyErrors.None
        || (RealmCertificate is { } realm && certificate != null && sender is SslStream stream && Find(stream.TargetHostName) != null
            && certificate.GetRawCertData().AsSpan().SequenceEqual(realm.RawDataMemory.Span));

    /// <summary>The system's proxy, but not on the way to this machine or to hosts that are led elsewhere.</summary>
    private sealed class FarProxy : IWebProxy
    {
        public ICredentials? Credentials { get => HttpClient.DefaultProxy.Credentials; set => HttpClient.DefaultProxy.Credentials = value; }
        public bool IsBypassed(Uri host) => host.IsLoopback || Find(host.Host) != null || HttpClient.DefaultProxy.IsBypassed(host);
        public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : HttpClient.DefaultProxy.GetProxy(destination);
    }
}
