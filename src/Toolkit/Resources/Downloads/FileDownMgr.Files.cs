using System;
using System.IO;
using System.Text;
using Brimhold.Engine;
using Brimhold.Formats;
using ICSharpCode.SharpZipLib.Zip.Compression.Streams;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

// Files of the scripts. All paths begin in the player's data folder and stay there: others are refused.
public partial class FileDownMgr
{
    public static string GetFileFullPath(string path)
    {
        var full = PathHelper.Combine(Folders.PersistentData, path);
        var resolved = Path.GetFullPath(full);
        if (resolved.TrimEnd('/') != Folders.PersistentData && !resolved.StartsWith(Folders.PersistentData + "/", StringComparison.Ordinal))
            throw new UnauthorizedAccessException($"\"{path}\" lies outside of the player's data folder");
        return full;
    }

    public static bool CheckFileExists(string path) => File.Exists(GetFileFullPath(path));

    /// <returns>null when there is none</returns>
    public static string? GetFileString(string path) => CheckFileExists(path) ? File.ReadAllText(GetFileFullPath(path)) : null;

    /// <returns>null when there is none</returns>
    public static byte[]? GetFileByte(string path) => CheckFileExists(path) ? File.ReadAllBytes(GetFileFullPath(path)) : null;

    /// <summary>Reads a file that may still be packed. Once unpacked it is kept.</summary>
    /// <param name="zipType">What the packed file's name has at its end.</param>
    public static byte[]? GetFileByteWithZip(string path, string fileName, string? zipType)
    {
        try
        {
            var file = PathHelper.Combine(path, fileName);
            if (GetFileByte(file) is { } unpacked)
                return unpacked;
            return !string.IsNullOrEmpty(zipType) && GetFileByte(file + zipType) is { } packed ? Decompress(packed, file) : null;
        }
        catch (Exception e)
        {
            EngineLog.Error($"The file {path}/{fileName} can't be read: {e.Message}");
            return null;
        }
    }

    /// <param name="data">A zlib stream.</param>
    /// <param name="savePath">Where to keep what it holds; empty for nowhere.</param>
    public static byte[] Decompress(byte[] data, string? savePath)
    {
        using var unpacked = new MemoryStream();
        // The runtime's own stream takes one that was cut off for whole.
        using (var packed = new InflaterInputStream(new MemoryStream(data)))
            packed.CopyTo(unpacked);
        var bytes = unpacked.ToArray();
        if (!string.IsNullOrEmpty(savePath))
            WriteByteFile(savePath, bytes);
        return bytes;
    }

    public static void DeleteFile(string path)
    {
        if (CheckFileExists(path))
            File.Delete(GetFileFullPath(path));
    }

    /// <summary>Fails while there is something in the folder.</summary>
    public static void DeleteDirectory(string path)
    {
        var folder = GetFileFullPath(path);
        if (Directory.Exists(folder))
            Directory.Delete(folder);
    }

    /// <summary>Fails when there is no such folder.</summary>
    public static void WriteTextFile(string path, string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        WholeFile.Write(GetFileFullPath(path), bytes, bytes.Length);
    }

    /// <summary>Makes the folder, too.</summary>
    public static void WriteByteFile(string path, byte[] data)
    {
        var file = GetFileFullPath(path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        WholeFile.Write(file, data, data.Length);
    }
}
