using System;
using System.IO;

namespace Brimhold.Engine;

/// <summary>
/// Where the program's files live. All paths are absolute, with "/" and without one at the end.
/// The data folder is that of the user; the host's options or the environment's <c>BRIMHOLD_DATA</c> move it.
/// </summary>
public static class Folders
{
    private sealed record Places(string Data, string Content);

    private static Places? places;

    private static Places Current => places ??= Find(null, null);

    /// <summary>Holds everything that this user's client writes. What the client itself sees are the folders below it.</summary>
    public static string Data => Current.Data;

    public static string PersistentData => Current.Data + "/files";

    /// <summary>May be emptied between two runs.</summary>
    public static string TemporaryCache => Current.Data + "/cache";

    /// <summary>What the client was delivered with; never written to.</summary>
    public static string PackagedContent => Current.Content;

    /// <summary>The program itself.</summary>
    public static string ApplicationData { get; } = Tidy(AppContext.BaseDirectory);

    /// <summary>
    /// The client reaches into its installed package by paths such as <c>app!assets/file</c> or <c>jar:file://app!/assets/file</c>.
    /// These become paths in the packaged content; all others stay as they are.
    /// </summary>
    public static string Resolve(string path)
    {
        ReadOnlySpan<char> rest = path;
        if (rest.StartsWith("jar:file://", StringComparison.Ordinal))
            rest = rest["jar:file://".Length..];
        if (!rest.StartsWith(ApplicationData, StringComparison.Ordinal))
            return path;
        rest = rest[ApplicationData.Length..];
        foreach (var mark in (ReadOnlySpan<string>)["!/assets", "!assets"])
        {
            if (rest.StartsWith(mark, StringComparison.Ordinal) && (rest.Length == mark.Length || rest[mark.Length] == '/'))
                return string.Concat(PackagedContent, rest[mark.Length..]);
        }
        return path;
    }

    /// <summary>Whether a path stays below a folder. Links count as what they lead to.</summary>
    [HiddenFromScripts]
    public static bool Holds(string folder, string path) =>
        !path.Contains('\0') && FollowLinks(Path.GetFullPath(path)).StartsWith(FollowLinks(folder) + Path.DirectorySeparatorChar, StringComparison.Ordinal);

    private static string FollowLinks(string path, int most = 40)
    {
        if (Path.GetDirectoryName(path) is not { } parent)
            return path;
        var folder = FollowLinks(parent, most);
        var here = Path.Combine(folder, Path.GetFileName(path));
        return most > 0 && new FileInfo(here).LinkTarget is { } target ? FollowLinks(Path.GetFullPath(target, folder), most - 1) : here;
    }

    /// <summary>Chooses the folders of a run and makes those that can be written. Null stands for the usual place.</summary>
    internal static void Use(string? data, string? content)
    {
        Preferences.Close();
        SystemInfo.ForgetDevice();
        places = Find(data, content);
        Make(PersistentData);
        Make(TemporaryCache);
    }

    private static void Make(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The folder {folder} can't be made, so nothing will be kept there: {e.Message}");
        }
    }

    private static Places Find(string? data, string? content)
    {
        if (string.IsNullOrEmpty(data))
            data = Environment.GetEnvironmentVariable("BRIMHOLD_DATA");
        if (string.IsNullOrEmpty(data))
        {
            var user = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
            data = Path.Combine(user.Length > 0 ? user : Path.GetTempPath(), "Brimhold");
        }
        if (string.IsNullOrEmpty(content))
            content = ApplicationData + "/content";
        return new(Tidy(data), Tidy(content));
    }

    private static string Tidy(string path) => Path.TrimEndingDirectorySeparator(Path.GetFullPath(path)).Replace('\\', '/');
}
