using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Threading;
using System.Threading.Channels;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Framework.Util;

namespace Brimhold.Sdk.Native;

internal enum Delivery
{
    Taken,
    Refused,

    /// <summary>Nobody was there, so that others needn't be tried now.</summary>
    Unreachable,
}

/// <summary>
/// Events that wait in a folder until a data stream has taken them, each in a file under a growing number. Only so many bytes may wait: the
/// oldest events go first. Callers only hand over; files and connections are the matter of other threads. Open to all threads.
/// </summary>
internal sealed class EventRecords
{
    private const string Ending = ".json";
    private const int PatienceAtEnd = 1000;

    private static readonly ConcurrentDictionary<string, EventRecords> known = new();

    private readonly string folder;
    private readonly Channel<(string? Text, Func<byte[], Task<Delivery>>? Send)> orders = Channel.CreateUnbounded<(string?, Func<byte[], Task<Delivery>>?)>(new() { SingleReader = true });

    /// <summary>The files' lengths by their numbers; it is its own lock, also for the fields about sending.</summary>
    private readonly SortedDictionary<long, int> waiting = [];
    private readonly HashSet<long> refused = [];
    private Func<byte[], Task<Delivery>>? wanted;
    private DateTime refusedUntil;
    private bool isSending, isMarked, isRetrying, hasFailed;
    private long bytes, last;
    private int open;

    internal EventRecords(string folder)
    {
        this.folder = folder;
        Task.Run(Serve);
    }

    /// <summary>How much may wait.</summary>
    internal long MostBytes { private get; init; } = 8 << 20;

    /// <summary>When it is tried again after nobody was there.</summary>
    internal TimeSpan RetryAfter { private get; init; } = TimeSpan.FromMinutes(1);

    /// <summary>What waits on the disk.</summary>
    public long Bytes => Volatile.Read(ref bytes);

    /// <summary>Several streams may share a folder.</summary>
    public static EventRecords In(string folder) => known.GetOrAdd(folder, static folder => new EventRecords(folder));

    public void Write(string text) => Order(text, null);

    /// <summary>Sends all that was written before. Those that are refused stay for later and hold nobody up.</summary>
    public void Send(Func<byte[], Task<Delivery>> send) => Order(null, send);

    /// <summary>Sends on what a former program was about to send.</summary>
    public void Resume(Func<byte[], Task<Delivery>> send)
    {
        if (File.Exists(Marker))
            Send(send);
    }

    /// <summary>Waits a moment for what was handed over to be on the disk.</summary>
    public void Settle() => SpinWait.SpinUntil(() => Volatile.Read(ref open) == 0, PatienceAtEnd);

    private void Order(string? text, Func<byte[], Task<Delivery>>? send)
    {
        Interlocked.Increment(ref open);
        orders.Writer.TryWrite((text, send));
    }

    private async Task Serve()
    {
        Try(FindOld);
        await foreach ((var text, var send) in orders.Reader.ReadAllAsync().ConfigureAwait(false))
        {
            if (text != null)
                Try(() => Keep(text));
            if (send != null)
                BeginSending(send);
            Interlocked.Decrement(ref open);
        }
    }

    private void FindOld()
    {
        if (!Directory.Exists(folder))
            return;
        lock (waiting)
        {
            foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*" + Ending))
            {
                if (long.TryParse(Path.GetFileNameWithoutExtension(file.Name), out var number))
                    Add(number, (int)file.Length);
            }
        }
    }

    private void Keep(string text)
    {
        var data = Encoding.UTF8.GetBytes(text);
        Directory.CreateDirectory(folder);
        WholeFile.Write(PathOf(last + 1), data, data.Length);
        lock (waiting)
        {
            Add(last + 1, data.Length);
            while (bytes > MostBytes)
                Remove(waiting.Keys.First());
        }
    }

    private void Add(long number, int length)
    {
        waiting[number] = length;
        bytes += length;
        last = Math.Max(last, number);
    }

    private void Remove(long number)
    {
        if (!waiting.Remove(number, out var length))
            return;
        bytes -= length;
        refused.Remove(number);
        File.Delete(PathOf(number));
    }

    private void BeginSending(Func<byte[], Task<Delivery>> send)
    {
        lock (waiting)
        {
            if (waiting.Count == 0)
                return;
            if (!isMarked)
                Try(() => File.WriteAllBytes(Marker, []));
            (wanted, isMarked) = (send, true);
            if (isSending)
                return;
            isSending = true;
        }
        Task.Run(SendWanted);
    }

    private async Task SendWanted()
    {
        var isThere = true;
        while (true)
        {
            Func<byte[], Task<Delivery>>? send;
            lock (waiting)
            {
                (send, wanted) = (wanted, null);
                isSending = send != null;
                if (send == null && isThere)
                {
                    Try(() => File.Delete(Marker));
                    isMarked = false;
                }
            }
            if (send == null)
                return;
            isThere = await SendAll(send).ConfigureAwait(false);
            if (!isThere)
                Retry(send);
        }
    }

    /// <returns>whether somebody was there</returns>
    private async Task<bool> SendAll(Func<byte[], Task<Delivery>> send)
    {
        long[] numbers;
        lock (waiting)
        {
            // A stream that refuses an event for ever isn't asked about it each time.
            if (DateTime.UtcNow > refusedUntil)
                refused.Clear();
            numbers = [.. waiting.Keys.Where(number => !refused.Contains(number))];
        }
        foreach (var number in numbers)
        {
            var data = Read(number);
            var delivery = data switch
            {
                null => Delivery.Refused,
                [] => Delivery.Taken,
                _ => await send(data).ConfigureAwait(false),
            };
            if (delivery == Delivery.Unreachable)
                return false;
            lock (waiting)
            {
                if (delivery == Delivery.Taken)
                    Try(() => Remove(number));
                else if (waiting.ContainsKey(number) && refused.Add(number) && refused.Count == 1)
                    refusedUntil = DateTime.UtcNow.AddMinutes(10);
            }
        }
        return true;
    }

    /// <returns>null when it can't be read now; empty when it had to go meanwhile, or a loss of power has taken its content</returns>
    private byte[]? Read(long number)
    {
        try
        {
            return File.ReadAllBytes(PathOf(number));
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            return [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    private void Retry(Func<byte[], Task<Delivery>> send)
    {
        lock (waiting)
        {
            if (isRetrying)
                return;
            isRetrying = true;
        }
        Task.Delay(RetryAfter).ContinueWith(_ =>
        {
            lock (waiting)
                isRetrying = false;
            Send(send);
        }, TaskScheduler.Default);
    }

    private void Try(Action work)
    {
        try
        {
            work();
            hasFailed = false;
        }
        catch (DirectoryNotFoundException)
        {
            // The system may clear this folder at any time.
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (!hasFailed)
                EngineLog.Warn($"Events can't be kept in {folder}: {e.Message}");
            hasFailed = true;
        }
    }

    /// <summary>Is there while events are to be sent.</summary>
    private string Marker => folder + "/unfinished";

    private string PathOf(long number) => $"{folder}/{number:D12}{Ending}";
}
