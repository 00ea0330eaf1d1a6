using System;
using System.Net;
using System.Security.Cryptography.X509Certificates;
using System.Threading.Tasks;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Brimhold.Realm;

/// <summary>What a realm is started with.</summary>
public sealed record RealmOptions
{
    /// <summary>Holds what the realm keeps: its certificate and the accounts.</summary>
    public required string DataFolder { get; init; }

    /// <summary>Holds what is published: the application configuration and the releases.</summary>
    public required string FilesFolder { get; init; }

    /// <summary>Of the HTTPS services; 0 takes a free one.</summary>
    public int Port { get; init; }
}

/// <summary>
/// The servers that the client needs, small enough for one machine. They listen on this machine only and answer under any host name.
/// </summary>
public sealed class Realm : IDisposable
{
    private readonly WebApplication web;

    private Realm(RealmOptions options, RealmFaults faults)
    {
        Options = options;
        Faults = faults;
        Certificate = RealmCertificate.Take(options.DataFolder);
        WebApplicationBuilder builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.UseKestrelHttpsConfiguration();
        builder.WebHost.ConfigureKestrel(server => server.Listen(IPAddress.Loopback, options.Port, listen => listen.UseHttps(Certificate)));
        web = builder.Build();
        new FileServer(options.FilesFolder, Faults).AddTo(web);
    }

    public RealmOptions Options { get; }

    /// <summary>Of all HTTPS services. It is worth nothing elsewhere: a client must be told to trust it.</summary>
    public X509Certificate2 Certificate { get; }

    /// <summary>Where the HTTPS services listen.</summary>
    public int Port { get; private set; }

    /// <summary>What goes wrong on purpose.</summary>
    public RealmFaults Faults { get; }

    /// <exception cref="System.IO.IOException">The port is taken.</exception>
    public static Realm Start(RealmOptions options, RealmFaults? faults = null)
    {
        var realm = new Realm(options, faults ?? new RealmFaults());
        Wait(() => realm.web.StartAsync());
        foreach (string address in realm.web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses)
            realm.Port = new Uri(address).Port;
        return realm;
    }

    public void Dispose()
    {
        Wait(() => web.DisposeAsync().AsTask());
        Certificate.Dispose();
    }

    // Away from the caller's thread, which may be the one that continuations would wait for.
    private static void Wait(Func<Task> work) => Task.Run(work).GetAwaiter().GetResult();
}
