using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Engine;
using Brimhold.Formats;

namespace Quarn.Runtime.Util;

/// <summary>
/// Where the application's files live, and reading, writing, copying and deleting files and folders. Files are replaced as a whole.
/// Unless a member says otherwise, failures of the file system reach the caller.
/// </summary>
[HiddenFromScripts]
public static partial class FileHelper
{
    /// <returns>true when this file or folder is to be left out.</returns>
    public delegate bool CopyFilter(string path);

    /// <summary>The packaged content folder.</summary>
    public static string WorkPath => Folders.PackagedContent;

    /// <summary>The persistent data folder, which also holds downloaded updates.</summary>
    public static string UpdatePath
    {
        get
        {
            var path = Folders.PersistentData;
            try
            {
                Directory.CreateDirectory(path);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Error($"FileUtil.PersistentDataPath - Error creating {path}. Exception={e.Message}");
            }
            return path;
        }
    }

    public static string CurrentDirectory => Environment.CurrentDirectory;

    /// <param name="path">The path of the downloaded copy, also when there is none.</param>
    public static bool TryGetFilePath(string fileName, out string path)
    {
        path = PathHelper.Combine(UpdatePath, fileName);
        return File.Exists(path);
    }

    /// <summary>The downloaded copy when there is one, else the packaged file.</summary>
    public static string GetFilePath(string fileName) =>
        TryGetFilePath(fileName, out var path) ? path : PathHelper.Combine(Folders.PackagedContent, fileName);

    /// <inheritdoc cref="GetFilePath"/>
    public static string GetFileUrl(string fileName) => "file://" + GetFilePath(fileName);

    public static string GetWWWPath(string path) =>
        path.Contains(Folders.PackagedContent, StringComparison.Ordinal) ? path : "file:///" + path;

    /// <param name="arch">1 for 32 bits, 2 for 64.</param>
    public static string ConvertArchName(int arch, string name) => arch switch
    {
        1 => name + "_32",
        2 => name + "_64",
        _ => name,
    };

    /// <summary>The name without what a copy adds to it in brackets.</summary>
    public static string GetPrefabName(string name)
    {
        var bracket = name.IndexOf('(');
        return bracket < 0 ? name : name[..bracket];
    }

    public static bool CheckDirectory(string path) => Directory.Exists(path);

    public static void CreateDirectory(string path) => Directory.CreateDirectory(path);

    /// <summary>Creates the folder that the file is to lie in.</summary>
    public static void CreateDirectoryFromFile(string path)
    {
        path = PathHelper.ReplaceESC(path);
        var slash = path.LastIndexOf('/');
        if (slash > 0)
            Directory.CreateDirectory(path[..slash]);
    }

    /// <summary>With all its contents. Failures are logged.</summary>
    public static void DeleteDirectory(string path) => Try(() =>
    {
        if (Directory.Exists(path))
            Directory.Delete(path, true);
    });

    /// <summary>Failures are logged.</summary>
    public static void DeleteFile(string path) => Try(() =>
    {
        if (File.Exists(path))
            File.Delete(path);
    });

    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            EngineLog.Error(e.Message);
        }
    }

    /// <summary>Empties the folder, read-only files included, and leaves it in place.</summary>
    public static void DeleteFolder(string dir)
    {
        foreach (var file in Directory.GetFiles(dir))
        {
            var attributes = File.GetAttributes(file);
            if ((attributes & FileAttributes.ReadOnly) != 0)
                File.SetAttributes(file, attributes & ~FileAttributes.ReadOnly);
            File.Delete(file);
        }
        foreach (var folder in Directory.GetDirectories(dir))
            Directory.Delete(folder, true);
    }

    /// <param name="suffix">An ending, with or without its ".".</param>
    public static string[] GetAllChildFiles(string path, string? suffix, SearchOption option) =>
        Directory.GetFiles(path, string.IsNullOrEmpty(suffix) || suffix.StartsWith('.') ? "*" + suffix : "*." + suffix, option);

    public static string? ReadTextFromFile(string path, string? defaultValue = null) =>
        File.Exists(path) ? File.ReadAllText(path, Encoding.UTF8) : defaultValue;

    /// <inheritdoc cref="SaveBytesToFile"/>
    public static void SaveTextToFile(string text, string path) => SaveBytesToFile(Encoding.UTF8.GetBytes(text), path);

    /// <returns>null when there is no such file.</returns>
    public static byte[]? ReadBytesFromFile(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    /// <summary>Makes the folder too. A failure is logged and leaves the old file as it was.</summary>
    public static void SaveBytesToFile(byte[] bytes, string path) => Try(() =>
    {
        CreateDirectoryFromFile(path);
        WholeFile.Write(path, bytes, bytes.Length);
    });

    /// <summary>Replaces the target, whose folder is made when it is missing.</summary>
    public static void CopyFileTo(string pathSource, string pathDest)
    {
        CreateDirectoryFromFile(pathDest);
        WholeFile.Copy(pathSource, pathDest);
    }

    /// <summary>Copies a folder with its sub-folders. A file that exists already in the target is an error.</summary>
    /// <param name="suffix">The ending of the files to copy; empty for all.</param>
    public static void CopyDirectory(string sourcePath, string destinationPath, string? suffix = null, CopyFilter? onFilter = null)
    {
        if (onFilter != null && onFilter(sourcePath))
            return;
        // Listed before the target is made, which may lie inside the source.
        var entries = Directory.GetFileSystemEntries(sourcePath);
        Directory.CreateDirectory(destinationPath);
        foreach (var entry in entries)
        {
            var target = PathHelper.Combine(destinationPath, Path.GetFileName(entry));
            if (Directory.Exists(entry))
                CopyDirectory(entry, target, suffix, onFilter);
            else if (entry.EndsWith(suffix ?? "", StringComparison.OrdinalIgnoreCase) && (onFilter == null || !onFilter(entry)))
                File.Copy(entry, target);
        }
    }

    /// <summary>Copies a folder with its sub-folders over another one; the source stays. Version control folders are left out.</summary>
    /// <param name="suffix">As for <see cref="GetAllChildFiles"/>.</param>
    public static void MoveDirectory(string sourcePath, string destinationPath, string? suffix = null)
    {
        if (sourcePath.Contains(".git", StringComparison.Ordinal))
            return;
        var files = GetAllChildFiles(sourcePath, suffix, SearchOption.TopDirectoryOnly);
        var folders = Directory.GetDirectories(sourcePath);
        Directory.CreateDirectory(destinationPath);
        foreach (var file in files)
            WholeFile.Copy(file, destinationPath + "/" + Path.GetFileName(file));
        foreach (var folder in folders)
            MoveDirectory(folder, destinationPath + "/" + Path.GetFileName(folder), suffix);
    }

    /// <returns>false when there is no such folder or the new name is taken.</returns>
    public static bool RenameDirectory(string pathSrc, string pathDst)
    {
        if (!Directory.Exists(pathSrc) || Directory.Exists(pathDst))
            return false;
        Directory.Move(pathSrc, pathDst);
        return true;
    }

    public static long GetFileSize(string path) => new FileInfo(path).Length;

    /// <summary>The bytes of all files in the folder and below; 0 for a missing one.</summary>
    public static long GetDirectorySize(string path) => Directory.Exists(path)
        ? new DirectoryInfo(path).EnumerateFiles("*", SearchOption.AllDirectories).Sum(file => file.Length)
        : 0;

    /// <summary>Deletes the files of the target whose names are not part of any file name in the source.</summary>
    /// <param name="suffix">A search pattern such as "*.txt", used in both trees.</param>
    public static void SyncAllFiles(string sourcePath, string destinationPath, string suffix)
    {
        HashSet<string> names = [.. Directory.EnumerateFiles(sourcePath, suffix, SearchOption.AllDirectories).Select(f => Path.GetFileName(f))];
        foreach (var file in Directory.GetFiles(destinationPath, suffix, SearchOption.AllDirectories))
        {
            var name = Path.GetFileName(file);
            if (names.Contains(name) || names.Any(n => n.Contains(name, StringComparison.Ordinal)))
                continue;
            File.Delete(file);
            EngineLog.Write("<color=#eb4946>删除文件: </color>" + PathHelper.ReplaceESC(file));
        }
    }

    /// <summary>Fetches an address. The callback comes on the main thread, with null when the request failed.</summary>
    public static void LoadFileAsync(string path, Action<byte[]?>? completed)
    {
        var request = WebRequest.Get(path);
        request.completed += _ =>
        {
            var bytes = request.IsSuccess ? request.Data : null;
            request.Dispose();
            completed?.Invoke(bytes);
        };
        request.Send();
    }
}
