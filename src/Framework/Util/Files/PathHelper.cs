using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>Joins and normalises paths with "/" as the separator. Safe from any thread.</summary>
[HiddenFromScripts]
public static class PathHelper
{
    public static string ReplaceESC(string path) => path.Replace('\\', '/');

    /// <summary>
    /// Joins the parts with "/". Backslashes are replaced in the further parts only, and the caller's array
    /// receives the replaced parts; no separator is removed, so "a/" and "b" give "a//b".
    /// </summary>
    public static string Combine(string path, params string[] paths)
    {
        for (var i = 0; i < paths.Length; i++)
            paths[i] = ReplaceESC(paths[i]);
        return paths.Length switch
        {
            0 => path,
            1 => string.Concat(path, "/", paths[0]),
            _ => string.Concat(path, "/", string.Join('/', paths)),
        };
    }

    /// <summary>
    /// The absolute path of a file below the application data folder. What stands before "Assets/" in the path, and that itself, is left out.
    /// </summary>
    public static string GetFullPath(string path)
    {
        path = ReplaceESC(path);
        var assets = path.IndexOf("Assets/", StringComparison.Ordinal);
        if (assets >= 0)
            path = path[(assets + "Assets/".Length)..];
        return ReplaceESC(Path.GetFullPath(Combine(Folders.ApplicationData, path)));
    }

    /// <summary>"Assets/" and the part of the path below the application data folder.</summary>
    public static string GetAssetPath(string path)
    {
        var root = Folders.ApplicationData + "/";
        return "Assets/" + (path.StartsWith(root, StringComparison.Ordinal) ? path[root.Length..] : path);
    }

    public static void EnsuerFolder(string systemPath) => Directory.CreateDirectory(systemPath);

    /// <summary>The text before the last "/"; for a path without one, the parent folder as the file system resolves it.</summary>
    public static string GetParentDir(string path)
    {
        path = ReplaceESC(path);
        var slash = path.LastIndexOf('/');
        return slash >= 0 ? path[..slash].Trim() : Directory.GetParent(path)?.FullName ?? "";
    }

    public static string GetFileNameWithoutExtension(string path) => Path.GetFileNameWithoutExtension(ReplaceESC(path));

    /// <summary>
    /// Appends every folder at or below <paramref name="dir"/> that has no sub-folders of its own.
    /// The two flags let system and hidden folders in directly below <paramref name="dir"/>; deeper down they are always skipped.
    /// </summary>
    public static void GetEndDirectories(string dir, IList<string> list, bool system = false, bool hidden = false)
    {
        var children = Directory.GetDirectories(dir);
        if (children.Length == 0)
        {
            list.Add(dir);
            return;
        }
        foreach (var child in children)
        {
            var attributes = File.GetAttributes(child);
            if (!system && (attributes & FileAttributes.System) != 0)
                continue;
            if (!hidden && (attributes & FileAttributes.Hidden) != 0)
                continue;
            GetEndDirectories(child, list);
        }
    }
}
