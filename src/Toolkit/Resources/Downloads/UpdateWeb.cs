using System;
using System.Linq;
using System.Net.Http;
using System.Threading;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>What all downloads share.</summary>
internal static class UpdateWeb
{
    /// <summary>Ends the names of files that are not complete yet.</summary>
    public const string PartSuffix = ".down";

    /// <summary>Milliseconds without a single byte after which a connection counts as lost.</summary>
    public static int SilenceTimeout { get; set; } = 15_000;

    public static readonly HttpClient Client = NewClient();

    /// <summary>
    /// Downloaded configurations, scripts and data run in the client, so nobody on the way may change them: they come by https.
    /// Only a server on this machine may do without.
    /// </summary>
    public static bool IsSafe(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttps || (uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback));

    /// <summary>Whether a file of that name lies below its folder.</summary>
    public static bool IsFileName(string name)
    {
        if (name.Length == 0 || name[0] is '/' or '\\' || name.Contains(':') || name.Contains('\0'))
            return false;
        return !name.Split('/', '\\').Contains("..");
    }

    /// <summary>The address of a file, whatever characters its name has.</summary>
    public static string AddressOf(string baseUrl, string name) =>
        $"{baseUrl}/{string.Join('/', name.Split('/', '\\').Select(Uri.EscapeDataString))}";

    private static HttpClient NewClient()
    {
        var handler = WebHosts.NewHandler();
        // An answer that is given up closes its connection at once, which also ends a read that waits on another thread.
        handler.MaxResponseDrainSize = 0;
        return new HttpClient(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }
}
