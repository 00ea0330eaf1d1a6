using System;
using System.Net.Http;
using System.Threading;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>What all downloads share.</summary>
internal static class UpdateWeb
{
    /// <summary>Milliseconds without a single byte after which a connection counts as lost.</summary>
    public const int SilenceTimeout = 15_000;

    public static readonly HttpClient Client = new(WebHosts.NewHandler()) { Timeout = Timeout.InfiniteTimeSpan };

    /// <summary>
    /// Downloaded configurations, scripts and data run in the client, so nobody on the way may change them: they come by https.
    /// Only a server on this machine may do without.
    /// </summary>
    public static bool IsSafe(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttps || (uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback));
}
