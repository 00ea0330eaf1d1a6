using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Threading;
using Brimhold.Toolkit.Net;
using Quarn.Runtime.Collections;

namespace Brimhold.Game.Tests.Net;

/// <summary>A connection that writes down what its listeners hear.</summary>
internal sealed class TestClient : IDisposable
{
    public TestClient()
    {
        Connection.NetworkConnected += () => News.Add("connected");
        Connection.NetworkOnErrorEvent += (error, _) => News.Add(error.ToString());
        Connection.NetworkOnReceivedEvent += packet =>
        {
            var data = (ReceiveData)packet;
            News.Add($"{data.PackType} {Convert.ToHexString(data.Data.AsSpan(0, Math.Min(data.Length, 8)))} {data.Length}");
            ClassPoolMgr.Recycle(data);
        };
    }

    public TcpConnection Connection { get; } = new("test", 4, 4, null);

    public List<string> News { get; } = [];

    public static uint Clock => (uint)DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    public void ConnectTo(BareServer server)
    {
        Connection.Connect("127.0.0.1", server.Port);
        server.Accept();
        Until(() => News.Contains("connected"));
    }

    /// <summary>Runs frames until something has happened.</summary>
    public void Until(Func<bool> done)
    {
        for (var watch = Stopwatch.StartNew(); !done(); Thread.Sleep(1))
        {
            if (watch.Elapsed.TotalSeconds > 60)
                throw new TimeoutException($"Only this has happened: {string.Join(", ", News)}");
            Connection.Update(0);
        }
    }

    public void Frames(int count)
    {
        for (; count > 0; count--)
        {
            Connection.Update(0);
            Thread.Sleep(1);
        }
    }

    public void Dispose() => Connection.Shutdown();
}
