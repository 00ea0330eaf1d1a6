using System;
using System.Collections.Generic;
using System.Linq;
using System.Net.NetworkInformation;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>Measures connections with the system's echo requests.</summary>
[JavaName("com.orn.wrapper.sdk.cpd.ORNCommandRunner")]
public sealed class NativeCommandRunner
{
    private static long lastId;

    private readonly CancellationTokenSource end = new();

    /// <param name="timeout">In milliseconds, for one try.</param>
    /// <param name="interval">In milliseconds, between two tries.</param>
    /// <param name="callback">Hears <c>onPingFinish</c> and <c>onPingAnalyzeFinish</c> once, unless the runner is destroyed before.</param>
    public long ping(string host, int tries, int timeout, int interval, JavaProxy callback)
    {
        var id = Interlocked.Increment(ref lastId);
        Task.Run(() => Measure(id, host, tries, timeout, interval, callback));
        return id;
    }

    public void destroy() => end.Cancel();

    private async Task Measure(long id, string host, int tries, int timeout, int interval, JavaProxy callback)
    {
        var times = new List<float>();
        try
        {
            using var echo = new Ping();
            for (var i = 0; i < tries; i++)
            {
                var reply = await echo.SendPingAsync(host, TimeSpan.FromMilliseconds(timeout), cancellationToken: end.Token).ConfigureAwait(false);
                if (reply.Status == IPStatus.Success)
                    times.Add(reply.RoundtripTime);
                await Task.Delay(interval, end.Token).ConfigureAwait(false);
            }
        }
        catch (OperationCanceledException)
        {
            return;
        }
        catch (Exception e)
        {
            // Whatever it is: without an answer about this host the others' would be lost.
            EngineLog.Write($"The connection to {host} can't be measured: {(e.InnerException ?? e).Message}");
        }
        var status = times.Count > 0 ? NativePingStatus.Done : NativePingStatus.Failed;
        var result = times.Count > 0 ? new NativePingResult(host, times, tries) : null;
        callback.InvokeLater("onPingFinish", id, result, status);
        callback.InvokeLater("onPingAnalyzeFinish", id, result, status);
    }
}

public enum NativePingStatus
{
    Failed = 0,
    Done = 5,
}

public sealed class NativePingResult(string host, List<float> times, int tries)
{
    public string getHost() => host;
    public float getRttLast() => times[^1];
    public float getRttAvg() => times.Average();
    public float getRttBest() => times.Min();
    public float getRttWorst() => times.Max();
    public float getRttStDev() => MathF.Sqrt(times.Average(time => (time - times.Average()) * (time - times.Average())));
    public float getLoss() => 1 - (float)times.Count / tries;
}
