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
using Brimhold.Formats;

namespace Brimhold.Sdk.Native;

internal enum Delivery
{
    Taken,
    Refused,

    /// <summary>Nobody was there, so that others needn't be tried now.</summary>
    Unreachable,
}

/// <returns>how each of the events has fared</returns>
internal delegate Task<Delivery[]> EventSender(byte[][] events);

/// <summary>
/// Events that wait in a folder until a data stream has taken them, in files under growing numbers. Only so many bytes may wait: the
/// oldest events go first. Callers only hand over; files and connections are the matter of other threads. Open to all threads.
/// </summary>
internal sealed class EventRecords
{
    private const string Ending = ".json";
    private const byte LineEnd = (byte)'\n';
    private const int PatienceAtEnd = 1000;

    /// <summary>In milliseconds between two requests for sending. In a burst each event brings one, and now they go together.</summary>
    private const int Pause = 200;

    /// <summary>In milliseconds that events wait for others to be written down with them. A program that is killed meanwhile loses them.</summary>
    private const int Moment = 20;

    /// <summary>
    /// How small a part of all that may wait goes into one file, and so at once when there is too much. A file is sent in one request:
    /// data streams take 500 events in one, and none has less than 300 bytes.
    /// </summary>
    private const int Files = 64;

    private static readonly ConcurrentDictionary<string, EventRecords> known = new();

    private readonly string folder;
    private readonly Channel<(string? Text, EventSender? Send)> orders = Channel.CreateUnbounded<(string?, EventSender?)>(new() { SingleReader = true });

    /// <summary>The files' lengths by their numbers; it is its own lock, also for the fields about sending.</summary>
    private readonly SortedDictionary<long, int> waiting = [];
    private readonly HashSet<long> refused = [];
    private EventSender? wanted;
    private DateTime refusedUntil;
    private bool isSending, isMarked, isRetrying, hasFailed;
    private long bytes, last;

    /// <summary>Who has asked last for sending, and so has the latest settings; null while events only wait. For the next try.</summary>
    private EventSender? latest;

    /// <summary>The file that takes further events; 0 for none.</summary>
    private long growing;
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
    public void Send(EventSender send)
    {
        Volatile.Write(ref latest, send);
        Order(null, send);
    }

    /// <summary>Sends on what a former program was about to send.</summary>
    public void Resume(EventSender send)
    {
        if (File.Exists(Marker))
            Send(send);
    }

    /// <summary>Ends the tries to send what nobody could take.</summary>
    public void Hold() => Volatile.Write(ref latest, null);

    /// <summary>Waits a moment for what was handed over to be on the disk.</summary>
    public void Settle() => SpinWait.SpinUntil(() => Volatile.Read(ref open) == 0, PatienceAtEnd);

    private void Order(string? text, EventSender? send)
    {
        Interlocked.Increment(ref open);
        orders.Writer.TryWrite((text, send));
    }

    private async Task Serve()
    {
        Try(FindOld);
        List<byte[]> events = [];
        while (await orders.Reader.WaitToReadAsync().ConfigureAwait(false))
        {
            await Task.Delay(Moment).ConfigureAwait(false);
            EventSender? last = null;
            var count = 0;
            for (; orders.Reader.TryRead(out var order); count++)
            {
                if (order.Text != null)
                    events.Add(Encoding.UTF8.GetBytes(order.Text));
                last = order.Send ?? last;
            }
            if (events.Count > 0)
                Try(() => Keep(events));
            events.Clear();
            if (last != null)
                BeginSending(last);
            Interlocked.Add(ref open, -count);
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

    /// <summary>
    /// A file's first event is written as a whole, each further one between two line ends: what a killed program has left without its
    /// second one is known for a part. The texts themselves have no line ends.
    /// </summary>
    private void Keep(List<byte[]> events)
    {
        Directory.CreateDirectory(folder);
        lock (waiting)
        {
            for (var next = 0; next < events.Count;)
            {
                using var data = new MemoryStream();
                var length = waiting.GetValueOrDefault(growing);
                if (length == 0 || !HasRoom())
                {
                    (growing, length) = (last + 1, 0);
                    data.Write(events[next++]);
                }
                for (; next < events.Count && HasRoom(); next++)
                {
                    data.WriteByte(LineEnd);
                    data.Write(events[next]);
                    data.WriteByte(LineEnd);
                }
                var added = (int)data.Length;
                if (length == 0)
                    WholeFile.Write(PathOf(growing), data.GetBuffer(), added);
                else
                    WholeFile.Append(PathOf(growing), data.GetBuffer(), added);
                Add(growing, length + added);
                while (bytes > MostBytes)
                    Remove(waiting.Keys.First());

                bool HasRoom() => length + data.Length + events[next].Length <= MostBytes / Files;
            }
        }
    }

    private static byte[][] Split(byte[] data)
    {
        List<byte[]> events = [];
        var start = 0;
        for (int end; (end = Array.IndexOf(data, LineEnd, start)) >= 0; start = end + 1)
        {
            if (end > start)
                events.Add(data[start..end]);
        }
        if (start == 0 && data.Length > 0)
            events.Add(data);
        return [.. events];
    }

    private void Add(long number, int length)
    {
        bytes += length - waiting.GetValueOrDefault(number);
        waiting[number] = length;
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

    private void BeginSending(EventSender send)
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
            EventSender? send;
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
                Retry();
            await Task.Delay(Pause).ConfigureAwait(false);
        }
    }

    /// <returns>whether somebody was there</returns>
    private async Task<bool> SendAll(EventSender send)
    {
        long[] numbers;
        lock (waiting)
        {
            // A stream that refuses an event for ever isn't asked about it each time.
            if (DateTime.UtcNow > refusedUntil)
                refused.Clear();
            growing = 0;
            numbers = [.. waiting.Keys.Where(number => !refused.Contains(number))];
        }
        foreach (var number in numbers)
        {
            var data = Read(number);
            var events = Split(data ?? []);
            var deliveries = events.Length == 0 ? [] : await send(events).ConfigureAwait(false);
            byte[][] left = [.. events.Where((_, i) => deliveries[i] != Delivery.Taken)];
            lock (waiting)
            {
                if (data != null && left.Length == 0)
                    Try(() => Remove(number));
                else if (left.Length < events.Length)
                    Try(() => Replace(number, left));
                if (Array.IndexOf(deliveries, Delivery.Unreachable) >= 0)
                    return false;
                if (waiting.ContainsKey(number) && refused.Add(number) && refused.Count == 1)
                    refusedUntil = DateTime.UtcNow.AddMinutes(10);
            }
        }
        return true;
    }

    private void Replace(long number, byte[][] events)
    {
        // It may have had to go meanwhile.
        if (!waiting.ContainsKey(number))
            return;
        byte[] data = [.. events[0], .. events.Skip(1).SelectMany(one => (byte[])[LineEnd, .. one, LineEnd])];
        WholeFile.Write(PathOf(number), data, data.Length);
        Add(number, data.Length);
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

    private void Retry()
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
            if (Volatile.Read(ref latest) is { } send)
                Order(null, send);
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
