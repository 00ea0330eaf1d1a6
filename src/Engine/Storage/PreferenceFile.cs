using System;
using System.Buffers;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.IO;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Threading;
using System.Threading.Tasks;
using Microsoft.Win32.SafeHandles;

namespace Brimhold.Engine;

/// <summary>
/// Keeps named values in memory and in a file that only grows: each change is one record at its end, so that a change costs its
/// own size and is kept even when the process is killed right after it. The file is written anew when old records fill most of it.
/// </summary>
/// <remarks>
/// After the mark come records: length and checksum of the body, then the body with kind, length of the key, key and value.
/// Texts are stored as the 16-bit units that they are, since not every text that the client stores is valid Unicode.
/// </remarks>
internal sealed class PreferenceFile : IDisposable
{
    private enum Kind : byte { Deleted, Int, Float, Text, AllDeleted }

    /// <param name="Size">Bytes in the file.</param>
    private readonly record struct Entry(Kind Kind, int Bits, string? Text, int Size);

    private const int HeadSize = 8, BodyStart = 5;
    private const long SpareBytes = 8 << 20;
    private static readonly TimeSpan RetryAfter = TimeSpan.FromSeconds(5);
    private static ReadOnlySpan<byte> Mark => "BHPREF1\n"u8;

    private readonly string path;
    private readonly Dictionary<string, Entry> entries = [];
    private SafeFileHandle? file;
    private long end, liveBytes, failedAt;
    private bool failing;
    private int unsynced;

    public PreferenceFile(string path)
    {
        this.path = path;
        byte[] bytes;
        try
        {
            if (!File.Exists(path)) return;
            bytes = File.ReadAllBytes(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The preferences in {path} can't be read: {e.Message}");
            SetAside();
            return;
        }
        end = Read(bytes);
        if (end < bytes.Length) SetAside();
        if (end < bytes.Length || end > liveBytes * 2 + (64 << 10)) Rewrite();
        else Open();
    }

    public bool Has(string key) => entries.ContainsKey(key);

    public int? GetInt(string key) => entries.TryGetValue(key, out Entry e) && e.Kind == Kind.Int ? e.Bits : null;

    public float? GetFloat(string key) =>
        entries.TryGetValue(key, out Entry e) && e.Kind == Kind.Float ? BitConverter.Int32BitsToSingle(e.Bits) : null;

    public string? GetText(string key) => entries.TryGetValue(key, out Entry e) && e.Kind == Kind.Text ? e.Text : null;

    public void Set(string key, int value) => Set(key, Kind.Int, value, null);
    public void Set(string key, float value) => Set(key, Kind.Float, BitConverter.SingleToInt32Bits(value), null);
    public void Set(string key, string value) => Set(key, Kind.Text, 0, value);

    private void Set(string key, Kind kind, int bits, string? text)
    {
        if (entries.TryGetValue(key, out Entry old) && old.Kind == kind && old.Bits == bits && old.Text == text) return;
        var entry = new Entry(kind, bits, text, SizeOf(key, kind, text));
        Keep(key, entry);
        Append(key, entry);
    }

    public void Delete(string key)
    {
        if (Drop(key)) Append(key, new Entry(Kind.Deleted, 0, null, SizeOf(key, Kind.Deleted, null)));
    }

    public void DeleteAll()
    {
        if (entries.Count == 0) return;
        DropAll();
        Append("", new Entry(Kind.AllDeleted, 0, null, SizeOf("", Kind.AllDeleted, null)));
    }

    /// <summary>The system already has the data; a worker makes it write them to the disk.</summary>
    public void Save()
    {
        if (failing) Append("", default);
        if (file is not { } open || Interlocked.Exchange(ref unsynced, 0) == 0) return;
        Task.Run(() =>
        {
            try
            {
                RandomAccess.FlushToDisk(open);
            }
            catch (Exception e) when (e is IOException or ObjectDisposedException)
            {
                // Closed meanwhile, which has flushed it too; or the next write meets the same fault and tells it.
            }
        });
    }

    public void Dispose()
    {
        if (failing) Rewrite();
        try
        {
            if (file != null && unsynced != 0) RandomAccess.FlushToDisk(file);
        }
        catch (IOException e)
        {
            Fail(e);
        }
        file?.Dispose();
        file = null;
    }

    private void Keep(string key, in Entry entry)
    {
        Drop(key);
        entries[key] = entry;
        liveBytes += entry.Size;
    }

    private bool Drop(string key)
    {
        if (!entries.Remove(key, out Entry old)) return false;
        liveBytes -= old.Size;
        return true;
    }

    private void DropAll()
    {
        entries.Clear();
        liveBytes = 0;
    }

    private void Append(string key, in Entry entry)
    {
        if (failing)
        {
            // Everything since the fault is still in memory, so one full write makes up for it.
            if (Environment.TickCount64 - failedAt >= RetryAfter.TotalMilliseconds) Rewrite();
            return;
        }
        if (file == null || end + entry.Size > liveBytes * 2 + SpareBytes)
        {
            Rewrite();
            return;
        }
        byte[] record = ArrayPool<byte>.Shared.Rent(entry.Size);
        try
        {
            Encode(key, entry, record);
            RandomAccess.Write(file, record.AsSpan(0, entry.Size), end);
            end += entry.Size;
            Volatile.Write(ref unsynced, 1);
        }
        catch (IOException e)
        {
            Fail(e);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(record);
        }
    }

    private void Open()
    {
        try
        {
            file = File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Fail(e);
        }
    }

    /// <summary>Writes all entries beside the old file and puts the new one in its place.</summary>
    private void Rewrite()
    {
        string beside = path + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            long length = 0;
            SafeFileHandle next = File.OpenHandle(beside, FileMode.Create, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete);
            try
            {
                byte[] all = ArrayPool<byte>.Shared.Rent(checked((int)(Mark.Length + liveBytes)));
                try
                {
                    Mark.CopyTo(all);
                    length = Mark.Length;
                    foreach ((string key, Entry entry) in entries)
                    {
                        Encode(key, entry, all.AsSpan((int)length));
                        length += entry.Size;
                    }
                    RandomAccess.Write(next, all.AsSpan(0, (int)length), 0);
                }
                finally
                {
                    ArrayPool<byte>.Shared.Return(all);
                }
                RandomAccess.FlushToDisk(next);
                File.Move(beside, path, true);
            }
            catch
            {
                next.Dispose();
                throw;
            }
            file?.Dispose();
            file = next;
            end = length;
            unsynced = 0;
            if (failing) EngineLog.Write($"The preferences are stored in {path} again");
            failing = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Fail(e);
        }
    }

    private void Fail(Exception e)
    {
        failedAt = Environment.TickCount64;
        if (!failing) EngineLog.Error($"The preferences can't be stored in {path}; they stay in memory until they can: {e.Message}");
        failing = true;
        try
        {
            if (file != null) RandomAccess.SetLength(file, end);   // takes back the half of a record
            File.Delete(path + ".new");
        }
        catch (Exception again) when (again is IOException or UnauthorizedAccessException)
        {
            // Already told.
        }
    }

    private void SetAside()
    {
        string aside = $"{path}.damaged";
        try
        {
            File.Move(path, aside, true);
            EngineLog.Error($"The preferences in {path} are damaged; {entries.Count} entries could be kept, the file is set aside as {aside}");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The preferences in {path} are damaged and can't be set aside: {e.Message}");
        }
    }

    private static int SizeOf(string key, Kind kind, string? text) =>
        checked(HeadSize + BodyStart + key.Length * 2 + (text?.Length * 2 ?? (kind is Kind.Int or Kind.Float ? 4 : 0)));

    private static void Encode(string key, in Entry entry, Span<byte> record)
    {
        Span<byte> body = record[HeadSize..entry.Size];
        body[0] = (byte)entry.Kind;
        BinaryPrimitives.WriteInt32LittleEndian(body[1..], key.Length);
        MemoryMarshal.AsBytes(key.AsSpan()).CopyTo(body[BodyStart..]);
        Span<byte> value = body[(BodyStart + key.Length * 2)..];
        if (entry.Text != null) MemoryMarshal.AsBytes(entry.Text.AsSpan()).CopyTo(value);
        else if (value.Length == 4) BinaryPrimitives.WriteInt32LittleEndian(value, entry.Bits);
        BinaryPrimitives.WriteInt32LittleEndian(record, body.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(record[4..], Checksum(body));
    }

    /// <returns>how many of the bytes hold whole, undamaged records</returns>
    private long Read(ReadOnlySpan<byte> bytes)
    {
        if (!bytes.StartsWith(Mark)) return 0;
        int at = Mark.Length;
        while (bytes.Length - at >= HeadSize)
        {
            int length = BinaryPrimitives.ReadInt32LittleEndian(bytes[at..]);
            if (length < BodyStart || length > bytes.Length - at - HeadSize) break;
            ReadOnlySpan<byte> body = bytes.Slice(at + HeadSize, length);
            if (Checksum(body) != BinaryPrimitives.ReadUInt32LittleEndian(bytes[(at + 4)..]) || !Apply(body)) break;
            at += HeadSize + length;
        }
        return at;
    }

    private bool Apply(ReadOnlySpan<byte> body)
    {
        int keyLength = BinaryPrimitives.ReadInt32LittleEndian(body[1..]);
        if (keyLength < 0 || keyLength > (body.Length - BodyStart) / 2) return false;
        string key = TextOf(body.Slice(BodyStart, keyLength * 2));
        ReadOnlySpan<byte> value = body[(BodyStart + keyLength * 2)..];
        var kind = (Kind)body[0];
        switch (kind)
        {
            case Kind.Deleted:
                Drop(key);
                return true;
            case Kind.AllDeleted:
                DropAll();
                return true;
            case Kind.Int or Kind.Float when value.Length == 4:
                Keep(key, new Entry(kind, BinaryPrimitives.ReadInt32LittleEndian(value), null, HeadSize + body.Length));
                return true;
            case Kind.Text when value.Length % 2 == 0:
                Keep(key, new Entry(kind, 0, TextOf(value), HeadSize + body.Length));
                return true;
            default:
                return false;
        }
    }

    private static string TextOf(ReadOnlySpan<byte> units)
    {
        return string.Create(units.Length / 2, units, static (text, units) => units.CopyTo(MemoryMarshal.AsBytes(text)));
    }

    private static uint Checksum(ReadOnlySpan<byte> bytes)
    {
        uint sum = uint.MaxValue;
        foreach (ulong eight in MemoryMarshal.Cast<byte, ulong>(bytes)) sum = BitOperations.Crc32C(sum, eight);
        foreach (byte one in bytes[(bytes.Length & ~7)..]) sum = BitOperations.Crc32C(sum, one);
        return ~sum;
    }
}
