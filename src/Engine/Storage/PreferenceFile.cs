/*
 * Replays a file's records into a dictionary on loading, then answers lookups from that dictionary
 * alone. A change goes through Apply, which updates the entries and the count of live bytes, and
 * then through Append, which writes it at the end of the file or, without a usable file, has all
 * entries written anew. WriteBeside builds new files under a second name, on a worker or on the
 * calling thread, and Adopt moves them into place. No lock guards the fields: the worker gets a
 * copy of the entries, and callers must make their calls one after another.
 */
using System;
using System.Buffers;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Formats;
using Microsoft.Win32.SafeHandles;

namespace Brimhold.Engine;

/// <summary>
/// Keeps named values in memory and in a file that only grows: each change is one record at its end, so that it costs its own size
/// and is kept even when the process is killed right after it. When old records fill most of the file, a worker writes a new one
/// beside it, which then takes its place.
/// </summary>
internal sealed class PreferenceFile : IDisposable
{
    /// <summary>
    /// A file is renewed once it exceeds twice its live bytes plus this spare. With 1 MiB live,
    /// that is above 10 MiB while running, but already above 2 MiB and 64 KiB on loading.
    /// </summary>
    private const long SpareBytes = 8 << 20, SpareBytesAtStart = 64 << 10;
    private static readonly TimeSpan retryAfter = TimeSpan.FromSeconds(5), flushAfter = TimeSpan.FromSeconds(0.5);
    private static ReadOnlySpan<byte> Mark => "BHPREF1\n"u8;

    private readonly string path, beside;
    private readonly Dictionary<string, PreferenceRecord> entries = [];
    private SafeFileHandle? file;
    /// <summary>
    /// The next record goes to `end`, which moves only after a write has succeeded. `liveBytes`
    /// sums the sizes of the records in `entries`; records of deletions don't count, as a new file
    /// can do without them.
    /// </summary>
    private long end, liveBytes;

    private Task<(SafeFileHandle File, long End)>? renewal;
    private readonly HashSet<string> changedSince = [];     // since the renewal began
    private long renewAbove;

    private bool failing;
    private long failedAt;
    private int flushing;

    public PreferenceFile(string path)
    {
        (this.path, beside) = (path, WholeFile.Beside(path));
        byte[] bytes;
        try
        {
            if (!File.Exists(path))
                return;
            bytes = File.ReadAllBytes(path);
        }
        catch (Exception e) when (IsFileFault(e))
        {
            SetAside(File.Move, e.Message);
            // `file` stays null here, so the first change makes Append write a new file.
            return;
        }
        end = Read(bytes);
        if (end < bytes.Length)
        {
            // What it still holds is nowhere else until the new file is there.
            SetAside(File.Copy, $"{entries.Count} entries could be kept");
            Rewrite();
            return;
        }
        try
        {
            file = File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
            if (end > liveBytes * 2 + SpareBytesAtStart)
                BeginRenewal();
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Fail(e);
        }
    }

    public bool Has(string key) => entries.ContainsKey(key);

    public string[] Keys() => [.. entries.Keys];

    /// <summary>
    /// Kinds are not converted: a key stored as a float or text gives null here, just like a
    /// missing one.
    /// </summary>
    public int? GetInt(string key) => entries.TryGetValue(key, out var e) && e.Kind == PreferenceKind.Int ? e.Bits : null;

    public float? GetFloat(string key) =>
        entries.TryGetValue(key, out var e) && e.Kind == PreferenceKind.Float ? BitConverter.Int32BitsToSingle(e.Bits) : null;

    public string? GetText(string key) => entries.TryGetValue(key, out var e) && e.Kind == PreferenceKind.Text ? e.Text : null;

    public void Set(string key, int value) => Set(key, PreferenceKind.Int, value, null);
    public void Set(string key, float value) => Set(key, PreferenceKind.Float, BitConverter.SingleToInt32Bits(value), null);
    public void Set(string key, string value) => Set(key, PreferenceKind.Text, 0, value);

    private void Set(string key, PreferenceKind kind, int bits, string? text)
    {
        // An equal value costs no record. Floats are compared by their bits, so 0 and -0 differ
        // while a NaN equals the same NaN. The kind counts too, since the int 0 and the float 0
        // have the same bits.
        if (entries.TryGetValue(key, out var old) && old.Kind == kind && old.Bits == bits && old.Text == text)
            return;
        var record = PreferenceRecord.Of(key, kind, bits, text);
        // Must come before Append, which may write out all of `entries` instead of this one
        // record.
        Apply(key, record);
        Append(key, record);
    }

    public void Delete(string key)
    {
        if (!entries.ContainsKey(key))
            return;
        var record = PreferenceRecord.Of(key, PreferenceKind.Deleted);
        Apply(key, record);
        Append(key, record);
    }

    public void DeleteAll()
    {
        if (entries.Count == 0)
            return;
        // The worker's copy may still hold these keys. They are noted before Apply clears them, so
        // that EndRenewal can write a deletion for each.
        if (renewal != null)
            changedSince.UnionWith(entries.Keys);
        var record = PreferenceRecord.Of("", PreferenceKind.AllDeleted);
        Apply("", record);
        Append("", record);
    }

    /// <summary>The system already has the data; a worker soon makes it write them to the disk, once for many calls.</summary>
    public void Save()
    {
        if (failing)
            Retry();
        // The exchange lets one flush wait at a time; calls during the delay are covered by it.
        if (file is { } open && Interlocked.Exchange(ref flushing, 1) == 0)
            _ = FlushLater(open);
    }

    private async Task FlushLater(SafeFileHandle open)
    {
        await Task.Delay(flushAfter).ConfigureAwait(false);
        // Reset before the flush, not after: a Save that comes while the flush runs then starts
        // another, for data this one may miss.
        Volatile.Write(ref flushing, 0);
        try
        {
            RandomAccess.FlushToDisk(open);
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            // Closed meanwhile, which has flushed it too; or the next write meets the same fault and tells it.
        }
    }

    public void Dispose()
    {
        // Last chance to store what is only in memory, so this doesn't wait for the pause that
        // Retry keeps.
        if (failing)
            Rewrite();
        if (renewal != null)
            EndRenewal();
        try
        {
            if (file != null)
                RandomAccess.FlushToDisk(file);
        }
        catch (IOException e)
        {
            Fail(e);
        }
        file?.Dispose();
        file = null;
    }

    /// <returns>how many of the bytes hold whole, undamaged records</returns>
    private long Read(ReadOnlySpan<byte> bytes)
    {
        if (!bytes.StartsWith(Mark))
            return 0;
        var at = Mark.Length;
        // Stops at the first record that can't be read. With a mark of 8 bytes, records of 30 and
        // 50 and then 12 damaged bytes, the result is 88 of 100; the constructor sees the
        // difference and rewrites the file from the two records.
        while (PreferenceRecord.TryRead(bytes[at..], out var key, out var record))
        {
            Apply(key, record);
            at += record.Size;
        }
        return at;
    }

    private void Apply(string key, in PreferenceRecord record)
    {
        if (record.Kind == PreferenceKind.AllDeleted)
        {
            entries.Clear();
            liveBytes = 0;
            return;
        }
        if (record.Kind == PreferenceKind.Deleted)
        {
            if (entries.Remove(key, out var gone))
                liveBytes -= gone.Size;
            return;
        }
        // A new key yields an empty record, whose size has to be 0 for the sum to hold. Replacing
        // 40 bytes by 60 adds 20 to the live bytes, though the file grows by 60.
        ref var place = ref CollectionsMarshal.GetValueRefOrAddDefault(entries, key, out _);
        liveBytes += record.Size - place.Size;
        place = record;
    }

    private void Append(string key, in PreferenceRecord record)
    {
        if (failing)
        {
            Retry();
            return;
        }
        if (file == null)
        {
            Rewrite();
            return;
        }
        try
        {
            Write(file, ref end, key, record);
        }
        catch (IOException e)
        {
            Fail(e);
            return;
        }
        // Until the new file is adopted, changes still go to the old one, and their keys are noted
        // for the new one. A finished renewal is picked up here, by the next change, on the
        // caller's thread.
        if (renewal != null)
        {
            changedSince.Add(key);
            if (renewal.IsCompleted)
                EndRenewal();
        }
        else if (end > liveBytes * 2 + SpareBytes && end > renewAbove)
        {
            BeginRenewal();
        }
    }

    private static void Write(SafeFileHandle file, ref long end, string key, in PreferenceRecord record)
    {
        const int usual = 256;
        var rented = record.Size > usual ? ArrayPool<byte>.Shared.Rent(record.Size) : null;
        try
        {
            // A rented array can be longer than asked for, hence the cut to the record's size.
            var bytes = (rented ?? stackalloc byte[usual])[..record.Size];
            record.Write(key, bytes);
            RandomAccess.Write(file, bytes, end);
            end += record.Size;
        }
        finally
        {
            if (rented != null)
                ArrayPool<byte>.Shared.Return(rented);
        }
    }

    private void BeginRenewal()
    {
        // Copied on this thread, because the dictionary may change while the worker writes.
        var all = entries.ToArray();
        renewal = Task.Run(() => WriteBeside(all));
    }

    private void EndRenewal()
    {
        try
        {
            (var next, var length) = renewal!.GetAwaiter().GetResult();
            try
            {
                // Brings the worker's copy up to date. A key changed three times needs one record,
                // its present value; one that is gone needs a deletion, as the copy may contain
                // it.
                foreach (var key in changedSince)
                    Write(next, ref length, key, entries.TryGetValue(key, out var now) ? now : PreferenceRecord.Of(key, PreferenceKind.Deleted));
                Adopt(next, length);
            }
            catch
            {
                next.Dispose();
                throw;
            }
        }
        catch (Exception e) when (IsFileFault(e))
        {
            // The old file is whole. It goes on growing for a while before the next attempt.
            renewAbove = end + SpareBytes;
        }
        renewal = null;
        changedSince.Clear();
    }

    /// <summary>All at once on this thread: for a new file, and after a fault.</summary>
    private void Rewrite()
    {
        // The worker writes to the same second file, so it has to be done before that is created
        // again.
        if (renewal != null)
            EndRenewal();
        try
        {
            (var next, var length) = WriteBeside(entries);
            try
            {
                Adopt(next, length);
            }
            catch
            {
                next.Dispose();
                throw;
            }
            if (failing)
                EngineLog.Warn($"The preferences are stored in {path} again");
            failing = false;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Fail(e);
        }
    }

    private (SafeFileHandle File, long End) WriteBeside(IEnumerable<KeyValuePair<string, PreferenceRecord>> all)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var next = File.OpenHandle(beside, FileMode.Create, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
        try
        {
            RandomAccess.Write(next, Mark, 0);
            long length = Mark.Length;
            foreach ((var key, var record) in all)
                Write(next, ref length, key, record);
            // On the disk before Adopt renames it, lest a power failure leave the real name on a
            // file without its contents.
            RandomAccess.FlushToDisk(next);
            return (next, length);
        }
        catch
        {
            next.Dispose();
            throw;
        }
    }

    private void Adopt(SafeFileHandle next, long length)
    {
        // Moved first: if that throws, `file` and `end` still describe the old file, and the
        // caller disposes the new handle.
        File.Move(beside, path, true);
        file?.Dispose();
        (file, end) = (next, length);
    }

    /// <summary>Everything since a fault is still in memory, so one full write makes up for it.</summary>
    private void Retry()
    {
        if (Environment.TickCount64 - failedAt >= retryAfter.TotalMilliseconds)
            Rewrite();
    }

    private void Fail(Exception e)
    {
        failedAt = Environment.TickCount64;
        // Told once per run of faults; Rewrite clears the flag when storing works again.
        if (!failing)
            EngineLog.Error($"The preferences can't be stored in {path}; they stay in memory until they can: {e.Message}");
        failing = true;
        try
        {
            // `end` still lies behind the last whole record. Left in place, a torn one would make
            // the next loading take the file for damaged.
            if (file != null)
                RandomAccess.SetLength(file, end);   // takes back the half of a record
            File.Delete(beside);
        }
        catch (Exception again) when (IsFileFault(again))
        {
            // Already told.
        }
    }

    private void SetAside(Action<string, string, bool> put, string outcome)
    {
        var aside = $"{path}.damaged";
        try
        {
            // The `true` replaces a copy set aside earlier, so just the latest is kept.
            put(path, aside, true);
            EngineLog.Error($"The preferences in {path} are damaged and set aside as {aside}: {outcome}");
        }
        catch (Exception e) when (IsFileFault(e))
        {
            EngineLog.Error($"The preferences in {path} are damaged ({outcome}) and can't be set aside: {e.Message}");
        }
    }

    private static bool IsFileFault(Exception e) => e is IOException or UnauthorizedAccessException;
}
