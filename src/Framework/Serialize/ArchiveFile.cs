using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Framework.Util;

namespace Brimhold.Framework.Serialize;

/// <summary>Loads and saves the files of both archives. Failures are logged; the archives go on without the file.</summary>
internal static class ArchiveFile
{
    /// <summary>Collections with more entries than this are damaged.</summary>
    public const uint MaxCount = 1 << 20;

    public static byte[] Load(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllBytes(path) : [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The archive {path} can't be read: {e.Message}");
            return [];
        }
    }

    /// <param name="created">Whether this archive has written the file before. Only then, or when appending, the old content stays.</param>
    /// <returns>Whether the file now holds the bytes.</returns>
    public static bool Save(string path, SerializeType mode, ref bool created, byte[] bytes, int count)
    {
        bool replace = mode == SerializeType.write && !created;
        if (!replace && count == 0) return true;
        try
        {
            if (replace) WholeFile.Write(path, bytes, count);
            else WholeFile.Append(path, bytes, count);
            created |= replace;
            return true;
        }
        catch (Exception e) // also from the finaliser's thread, where it would end the process
        {
            EngineLog.Error($"The archive {path} can't be written: {e.Message}");
            return false;
        }
    }
}
