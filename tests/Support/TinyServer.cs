using System;
using System.Collections.Concurrent;
using System.IO;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using System.Text.RegularExpressions;
using System.Threading.Tasks;

namespace Brimhold.Engine.Tests;

/// <summary>Answers HTTP requests on this machine and keeps them as they came over the wire.</summary>
internal sealed class TinyServer : IDisposable
{
    public sealed record Received(string Head, byte[] Body)
    {
        public string Text => Encoding.UTF8.GetString(Body);
    }

    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly X509Certificate2? certificate;
    private readonly Func<Received, Stream, Task> answer;

    public TinyServer(Func<Received, Stream, Task> answer, X509Certificate2? certificate = null)
    {
        (this.answer, this.certificate) = (answer, certificate);
        listener.Start();
        Task.Run(Accept);
    }

    public TinyServer(string answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok") : this((_, s) => Write(s, answer)) { }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;
    public string Address => $"http://127.0.0.1:{Port}/";
    public ConcurrentQueue<Received> Requests { get; } = new();

    /// <summary>An answer says that the connection ends with it, or a client that hears of the end late sends its next request there.</summary>
    public static async Task Write(Stream stream, string text)
    {
        var end = text.StartsWith("HTTP/1.1", StringComparison.Ordinal) ? text.IndexOf("\r\n", StringComparison.Ordinal) : -1;
        await stream.WriteAsync(Encoding.UTF8.GetBytes(end < 0 ? text : text.Insert(end, "\r\nConnection: close")));
    }

    private async Task Accept()
    {
        while (true)
        {
            TcpClient client;
            try
            {
                client = await listener.AcceptTcpClientAsync();
            }
            catch (Exception e) when (e is SocketException or ObjectDisposedException)
            {
                return;
            }
            _ = Task.Run(() => Serve(client));
        }
    }

    private async Task Serve(TcpClient client)
    {
        using var closing = client;
        Stream stream = client.GetStream();
        try
        {
            if (certificate != null)
            {
                var secure = new SslStream(stream);
                await secure.AuthenticateAsServerAsync(certificate);
                stream = secure;
            }
            var head = new StringBuilder();
            var one = new byte[1];
            while (!head.ToString().EndsWith("\r\n\r\n"))
            {
                if (await stream.ReadAsync(one) == 0)
                    return;
                head.Append((char)one[0]);
            }
            var length = Regex.Match(head.ToString(), @"Content-Length: (\d+)");
            var body = new byte[length.Success ? int.Parse(length.Groups[1].Value) : 0];
            await stream.ReadExactlyAsync(body);
            var request = new Received(head.ToString(), body);
            Requests.Enqueue(request);
            await answer(request, stream);
        }
        catch (Exception e) when (e is IOException or System.Security.Authentication.AuthenticationException)
        {
            // The client went away, as some tests want it to.
        }
    }

    public void Dispose() => listener.Stop();
}
