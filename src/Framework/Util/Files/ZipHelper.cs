using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using Brimhold.Formats;
using ICSharpCode.SharpZipLib.Checksum;
using ICSharpCode.SharpZipLib.Zip;

namespace Quarn.Runtime.Util;

/// <summary>
/// Creates and extracts zip archives. One instance serves one job at a time; its progress may be read from another thread.
/// Archives and extracted files appear under their names only when they are complete.
/// </summary>
[HiddenFromScripts]
public class ZipHelper
{
    private const int _buff_len = 4096;

    private readonly byte[] data = new byte[_buff_len];
    private long _file_size;
    private long _unzip_size;

    /// <summary>From 0 to 1 during an extraction; 100 when there is nothing to extract.</summary>
    public float unzipProgress => _file_size < 0 ? 0 : _file_size == 0 ? 100 : (float)((double)_unzip_size / _file_size);

    public static bool IsDirectory(string path) => path.EndsWith('/');

    /// <summary>Packs a folder. A failure reaches the caller and leaves an older archive as it was.</summary>
    /// <param name="fileRegexFilter">Names of the files to pack; empty for all.</param>
    /// <param name="directoryRegexFilter">Names of the sub-folders to descend into; empty for all.</param>
    public void ZipDirectory(
        string folderToZip, string zipedFileName, string? password = null, bool isRecurse = true,
        string? fileRegexFilter = null, string? directoryRegexFilter = null, bool isCreateEmptyDirectories = true)
    {
        // Listed first: the archive may lie inside the folder.
        var names = new List<string>();
        List(new DirectoryInfo(folderToZip), "");
        Write(zipedFileName, password, names, name => Path.Combine(folderToZip, name));

        void List(DirectoryInfo folder, string prefix)
        {
            var entries = folder.GetFileSystemInfos();
            if (entries.Length == 0 && prefix.Length > 0 && isCreateEmptyDirectories)
                names.Add(prefix);
            foreach (var entry in entries.OrderBy(e => e.Name, StringComparer.Ordinal))
            {
                if (entry is DirectoryInfo inner)
                {
                    if (isRecurse && Regex.IsMatch(entry.Name, directoryRegexFilter ?? ""))
                        List(inner, prefix + entry.Name + "/");
                }
                else if (Regex.IsMatch(entry.Name, fileRegexFilter ?? ""))
                {
                    names.Add(prefix + entry.Name);
                }
            }
        }
    }

    /// <summary>Packs the named files below a folder; names without a file are left out.</summary>
    /// <returns>Whether the archive was written. If not, the reason is logged and an older archive stays.</returns>
    public bool ZipFiles(IEnumerable<string>? files, string srcBaseDir, string zipFile, string? password = null)
    {
        if (files == null)
            return false;
        try
        {
            Write(zipFile, password, files.Where(name => File.Exists(Source(name))), Source);
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Error($"The archive {zipFile} can't be written: {e.Message}");
            return false;
        }

        string Source(string name) => PathHelper.Combine(srcBaseDir, name);
    }

    private static void Write(string zipFile, string? password, IEnumerable<string> names, Func<string, string> sourceOf) => WholeFile.Write(zipFile, file =>
    {
        using var zip = new ZipOutputStream(file) { IsStreamOwner = false };
        if (!string.IsNullOrEmpty(password))
            zip.Password = password;
        foreach (var name in names)
        {
            var entry = new ZipEntry(name);
            if (IsDirectory(name))
            {
                zip.PutNextEntry(entry);
                continue;
            }
            using var source = File.OpenRead(sourceOf(name));
            entry.Size = source.Length;
            entry.DateTime = File.GetLastWriteTime(source.SafeFileHandle);
            if (zip.Password != null)
                entry.AESKeySize = 256;
            zip.PutNextEntry(entry);
            source.CopyTo(zip);
            zip.CloseEntry();
        }
    });

    /// <summary>Extracts the files whose names match. Failures reach the caller.</summary>
    /// <param name="fileFilter">A regular expression; empty for all files.</param>
    public void UnZipFile(string zipedFileName, string targetDirectory, string? password = null, string? fileFilter = null) =>
        Extract(zipedFileName, targetDirectory, password, fileFilter);

    /// <summary>
    /// Extracts all files before it returns. The callback tells whether it could begin; failures on the way reach the caller.
    /// </summary>
    /// <param name="bDel">Deletes the archive in the end.</param>
    public void UnZipFileSync(string? file, string? targetDirectory, string? password = null, Action<bool>? finshFunc = null, bool bDel = false)
    {
        if (string.IsNullOrEmpty(file) || string.IsNullOrEmpty(targetDirectory))
        {
            finshFunc?.Invoke(false);
            return;
        }
        _unzip_size = 0;
        _file_size = GetUnZipFileSize(file, password);
        Extract(file, targetDirectory, password, null);
        finshFunc?.Invoke(true);
        if (bDel)
            File.Delete(file);
    }

    /// <summary>The size of all files in the archive once they are extracted.</summary>
    public long GetUnZipFileSize(string zipFile, string? passWord = null)
    {
        using var zip = Open(zipFile, passWord);
        return zip.Cast<ZipEntry>().Where(entry => !IsDirectory(entry.Name)).Sum(entry => entry.Size);
    }

    private static ZipFile Open(string path, string? password)
    {
        var zip = new ZipFile(path);
        if (!string.IsNullOrEmpty(password))
            zip.Password = password;
        return zip;
    }

    private void Extract(string path, string targetDirectory, string? password, string? filter)
    {
        using var zip = Open(path, password);
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(targetDirectory)) + Path.DirectorySeparatorChar;
        foreach (ZipEntry entry in zip)
        {
            var name = PathHelper.ReplaceESC(entry.Name);
            if (name.Length == 0 || IsDirectory(name) || !Regex.IsMatch(name, filter ?? ""))
                continue;
            var target = Path.GetFullPath(Path.Combine(root, name));
            if (!target.StartsWith(root, StringComparison.Ordinal))
            {
                EngineLog.Warn($"The archive {path} would write outside its target folder: {name} is left out");
                continue;
            }
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                using var source = zip.GetInputStream(entry);
                WholeFile.Write(target, file =>
                {
                    var checksum = Copy(source, file, entry.Size);
                    // Encrypted entries carry a code of their own, which reading them to the end has compared.
                    if (entry.AESKeySize == 0 && checksum != entry.Crc)
                        throw new InvalidDataException("its checksum is wrong");
                });
            }
            catch (Exception e)
            {
                throw new IOException($"{name} can't be extracted from {path}: {e.Message}", e);
            }
        }
    }

    /// <returns>The checksum of what was copied.</returns>
    private long Copy(Stream source, FileStream target, long size)
    {
        var checksum = new Crc32();
        for (int count; (count = source.Read(data)) > 0; _unzip_size += count)
        {
            // What unpacks to more than it announces would fill the disk for nothing.
            if (target.Position + count > size)
                throw new InvalidDataException("it is longer than announced");
            checksum.Update(new ArraySegment<byte>(data, 0, count));
            target.Write(data, 0, count);
        }
        return checksum.Value;
    }
}
