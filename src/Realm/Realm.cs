using System;
using System.Security.Cryptography.X509Certificates;

namespace Brimhold.Realm;

/// <summary>What a realm is started with.</summary>
public sealed record RealmOptions
{
    /// <summary>Holds what the realm keeps: its certificate and the accounts.</summary>
    public required string DataFolder { get; init; }

    /// <summary>Holds what is published: the application configuration and the releases.</summary>
    public required string FilesFolder { get; init; }

    /// <summary>Of the HTTP services; 0 takes a free one.</summary>
    public int Port { get; init; }
}

/// <summary>The servers that the client needs, small enough for one machine: HTTP services, login server and game server.</summary>
public sealed class Realm : IDisposable
{
    private Realm(RealmOptions options, X509Certificate2 certificate, int port)
    {
        Options = options;
        Certificate = certificate;
        Port = port;
    }

    public RealmOptions Options { get; }

    /// <summary>Of all its HTTPS services. Clients that are to reach this realm must be told to trust it.</summary>
    public X509Certificate2 Certificate { get; }

    /// <summary>Where the HTTPS services listen on this machine.</summary>
    public int Port { get; }

    public static Realm Start(RealmOptions options) => throw new NotImplementedException(options.DataFolder);

    public void Dispose() => Certificate.Dispose();
}
