namespace Quarn.Runtime.Util;

// Names in URLs. Slashes and backslashes both separate, and no URL gives the empty text.
public static partial class FileHelper
{
    /// <summary>What follows the last separator.</summary>
    public static string GetURLFullFileName(string? url) => url == null ? "" : url[(url.LastIndexOfAny(['/', '\\']) + 1)..];

    /// <summary>The file name without its last ending.</summary>
    public static string GetURLFileName(string? url)
    {
        var name = GetURLFullFileName(url);
        var dot = name.LastIndexOf('.');
        return dot < 0 ? name : name[..dot];
    }

    /// <summary>The same with "_" for every "." that is left.</summary>
    public static string GetKeyURLFileName(string? url) => GetURLFileName(url).Replace('.', '_');

    /// <summary>The ending of the file name, without its "." and without the query.</summary>
    public static string GetURLFileSuffix(string? url)
    {
        var name = GetURLFullFileName(url?.Split('?')[0]);
        var dot = name.LastIndexOf('.');
        return dot < 0 ? "" : name[(dot + 1)..];
    }
}
