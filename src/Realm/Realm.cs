using System;
using System.Globalization;
using System.Net;
using System.Security.Cryptography.X509Certificates;
using System.Text.Json;
using System.Threading.Tasks;
using Brimhold.Realm.Servers;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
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
    private readonly GameServer[] games;
    private readonly LoginServer login;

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
        var handovers = new Handovers();
        games = [new GameServer(1, "Ashford", 0, handovers, Faults), new GameServer(2, "Ravenmoor", 0, handovers, Faults)];
        login = new LoginServer(0, games, handovers, Faults);
        string configuration = PlatformConfiguration();
        web.MapGet("/server_config", () => Results.Text(configuration, "application/json"));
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
        try
        {
            Wait(() => realm.web.StartAsync());
        }
        catch
        {
            realm.Dispose();
            throw;
        }
        foreach (string address in realm.web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses)
            realm.Port = new Uri(address).Port;
        return realm;
    }

    /// <summary>Where the platform sends its players.</summary>
    private string PlatformConfiguration() => JsonSerializer.Serialize(new
    {
        LoginServer = new[] { new { host = login.EndPoint.Address.ToString(), port = login.EndPoint.Port.ToString(CultureInfo.InvariantCulture) } },
        LaunchPanel = new { silentHotUpdateSize = "0" }, // every update is offered, however small
        ServerList = Array.ConvertAll(games, game => new { srvId = game.Id.ToString(CultureInfo.InvariantCulture), srvName = game.Title }),
    });

    public void Dispose()
    {
        login.Dispose();
        foreach (GameServer game in games) game.Dispose();
        Wait(() => web.DisposeAsync().AsTask());
        Certificate.Dispose();
    }

    // Away from the caller's thread, which may be the one that continuations would wait for.
    private static void Wait(Func<Task> work) => Task.Run(work).GetAwaiter().GetResult();
}
