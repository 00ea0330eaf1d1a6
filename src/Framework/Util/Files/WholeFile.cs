using System;
using System.IO;

namespace Brimhold.Framework.Util;

/// <summary>
/// Writes files as a whole: beside the old one, then renamed over it. After a failure, and also when the process is killed,
/// the path holds the old content or the new, never a part.
/// </summary>
internal static class WholeFile
{
    private const string BesideSuffix = ".part";

    public static void Write(string path, Action<FileStream> write)
    {
        string beside = path + BesideSuffix;
        FileStream file = new(beside, FileMode.Create, FileAccess.ReadWrite, FileShare.None);
        try
        {
            using (file) write(file);
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    public static void Write(string path, byte[] bytes, int count) => Write(path, file => file.Write(bytes, 0, count));

    public static void Append(string path, byte[] bytes, int count) => Write(path, file =>
    {
        if (File.Exists(path)) CopyTo(file, path);
        file.Write(bytes, 0, count);
    });

    /// <summary>Source and target may be the same file.</summary>
    public static void Copy(string source, string path)
    {
        using FileStream from = File.OpenRead(source); // before anything is touched
        Write(path, from.CopyTo);
    }

    private static void CopyTo(FileStream file, string source)
    {
        using FileStream from = File.OpenRead(source);
        from.CopyTo(file);
    }
}
