using System;
using System.Collections.Generic;
using System.IO;

namespace Brimhold.Formats;

/// <summary>
/// Writes files as a whole: beside the old one, then renamed over it. After a failure, and also when the process is killed,
/// the path holds the old content or the new, never a part.
/// </summary>
public static class WholeFile
{
    private const string Mark = ".brimhold-", Ending = ".part";

    /// <summary>Folders whose leftovers are gone. What this process writes is never taken for one, since each folder is tidied before.</summary>
    private static readonly HashSet<string> tidied = [];

    private static readonly EnumerationOptions everyFile = new() { AttributesToSkip = 0, IgnoreInaccessible = true };

    public static void Write(string path, Action<FileStream> write)
    {
        var beside = Beside(path);
        FileStream file = new(beside, FileMode.CreateNew, FileAccess.ReadWrite, FileShare.None);
        try
        {
            using (file)
                write(file);
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    /// <summary>A name for who writes and renames by himself, and whose file is cleared away like the others after a kill.</summary>
    public static string Beside(string path)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(path)) ?? "";
        Tidy(folder);
        return Path.Combine(folder, Mark + Path.GetRandomFileName() + Ending);
    }

    public static void Write(string path, byte[] bytes, int count) => Write(path, file => file.Write(bytes, 0, count));

    /// <summary>Costs only the new bytes. After a failure the file is as it was; a kill may leave a part of the new bytes at its end.</summary>
    public static void Append(string path, byte[] bytes, int count)
    {
        if (!File.Exists(path))
        {
            Write(path, bytes, count);
            return;
        }
        using FileStream file = new(path, FileMode.Open, FileAccess.Write, FileShare.Read, bufferSize: 0);
        var end = file.Seek(0, SeekOrigin.End);
        try
        {
            file.Write(bytes, 0, count);
        }
        catch
        {
            file.SetLength(end);
            throw;
        }
    }

    /// <summary>Source and target may be the same file.</summary>
    public static void Copy(string source, string path)
    {
        using var from = File.OpenRead(source); // before anything is touched
        Write(path, from.CopyTo);
    }

    /// <summary>Deletes what a process left that was killed while it wrote here.</summary>
    private static void Tidy(string folder)
    {
        lock (tidied)
        {
            if (!tidied.Add(folder) || !Directory.Exists(folder))
                return;
            foreach (var leftover in Directory.GetFiles(folder, Mark + "*" + Ending, everyFile))
            {
                try
                {
                    new FileStream(leftover, FileMode.Open, FileAccess.ReadWrite, FileShare.None, 1, FileOptions.DeleteOnClose).Dispose();
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    // Another process is writing it right now.
                }
            }
        }
    }
}
