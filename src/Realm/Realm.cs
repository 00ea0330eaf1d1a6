using System;
using System.IO;
using System.Net;
using System.Security.Cryptography.X509Certificates;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Realm.Servers;
using Brimhold.Realm.Services;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Brimhold.Realm;

/// <summary>What a realm is started with.</summary>
public sealed record RealmOptions
{
    /// <summary>Holds what the realm keeps: its certificate, its players and what they have said.</summary>
    public required string DataFolder { get; init; }

    /// <summary>Holds what is published: the application configuration and the releases.</summary>
    public required string FilesFolder { get; init; }

    /// <summary>Of the HTTPS services; 0 takes a free one.</summary>
    public int Port { get; init; }

    /// <summary>Of the login server, with the game servers on the next ones; 0 takes free ones. Clients look for a lost server where it was.</summary>
    public int MessagePort { get; init; }

    public RealmNotices Notices { get; init; } = new();

    /// <summary>Says what players have to sign.</summary>
    public RealmRegion Region { get; init; }

    /// <summary>Says how old players are where the law asks for it.</summary>
    public RealmAge Age { get; init; } = new();

    /// <summary>
    /// The language of the game in which the realm runs: en, cn or th. Without it a client's edition tells how to write to players who haven't chosen
    /// one. It is asked for on any thread.
    /// </summary>
    public Func<string>? Language { get; init; }

    /// <summary>Whether a command line can set this.</summary>
    public static bool Has(string name) => name is "--port" or "--notice" or "--region" or "--age";

    /// <summary>Takes a setting from a command line, be it the realm's own or that of a game with a realm in it.</summary>
    /// <exception cref="FormatException">The value can't be understood; the message says why.</exception>
    public RealmOptions With(string name, string value)
    {
        switch (name)
        {
            case "--port":
                if (!int.TryParse(value, out var port) || port is < 1 or > ushort.MaxValue - 3)
                    throw new FormatException($"--port takes a number up to {ushort.MaxValue - 3}, not {value}");
                return this with { Port = port, MessagePort = port + 1 };
            case "--notice":
                return this with { Notices = Notices.With(value) };
            case "--region":
                if (!Enum.TryParse(value, true, out RealmRegion region) || !Enum.IsDefined(region))
                    throw new FormatException($"--region takes {string.Join(", ", Enum.GetNames<RealmRegion>())}, not {value}");
                return this with { Region = region };
            case "--age":
                return this with { Age = RealmAge.Parse(value) };
            default:
                throw new ArgumentException($"There is no setting {name}", nameof(name));
        }
    }
}

/// <summary>
/// The servers that the client needs, small enough for one machine. They listen on this machine only and answer under any host name.
/// </summary>
public sealed class Realm : IDisposable
{
    private readonly WebApplication web;
    private readonly GameServer[] games;
    private readonly LoginServer login;
    private TimeServer? clock;

    private Realm(RealmOptions options, RealmFaults faults)
    {
        Options = options;
        Faults = faults;
        Certificate = RealmCertificate.Take(options.DataFolder);
        // Otherwise every folder below the one from which the program was started is watched for settings that change.
        var builder = WebApplication.CreateSlimBuilder(["--hostBuilder:reloadConfigOnChange=false"]);
        builder.Logging.ClearProviders();
        builder.Services.AddSingleton<IHostLifetime, ProgramLifetime>();
        builder.WebHost.UseKestrelHttpsConfiguration();
        builder.WebHost.ConfigureKestrel(server => server.Listen(IPAddress.Loopback, options.Port, listen => listen.UseHttps(Certificate)));
        web = builder.Build();
        Notices = options.Notices;
        var records = new Records(Path.Combine(options.DataFolder, "records"));
        var sessions = new SessionKeys(records);
        var members = new MemberService(records, sessions);
        var characters = new Characters(records, members.Users);
        var languages = new PlayerLanguages(options.Language);
        var handovers = new Handovers(records);
        var deliveries = new Deliveries(records);
        var port = options.MessagePort;
        games = [NewGame(1, "Ashford"), NewGame(2, "Ravenmoor")];
        login = new LoginServer(port, games, handovers, characters, members.FindUser, Faults, () => Notices.IsClosed);
        Services = new PublisherServices(sessions)
        {
            Configuration = { Document = request => PlatformConfiguration.Write(request, login, games, Notices) },
            Members = members,
            Characters = characters,
            Agreements = new AgreementService(records) { Region = options.Region },
            Ages = { Age = options.Age },
            Notices = new NoticeService(records),
            Languages = languages,
            Pictures = new PictureStore(Path.Combine(options.DataFolder, "pictures")),
            PaymentHub = new PaymentHub(deliveries),
            PaymentGateway = new PaymentGateway(deliveries, characters, Faults, games),
            GiftCodes = new GiftCodes(deliveries, characters, Faults, games),
        };
        Services.PaymentGateway.Resume();
        new FileServer(options.FilesFolder, Faults, () => Notices).AddTo(web);
        Services.AddTo(web);

        GameServer NewGame(int id, string title) => new(id, title, port == 0 ? 0 : port + id, handovers, Faults, records, deliveries)
        {
            MayWear = (player, portrait) => PictureStore.IsOf(characters.FindUser(player), portrait.Id, portrait.Key),
            Speaks = (player, language) => languages.Choose(characters.FindUser(player), language),
        };
    }

    public RealmOptions Options { get; }

    /// <summary>Of all HTTPS services. It is worth nothing elsewhere: a client must be told to trust it.</summary>
    public X509Certificate2 Certificate { get; }

    /// <summary>Where the HTTPS services listen.</summary>
    public int Port { get; private set; }

    /// <summary>What clients are told from now on.</summary>
    public RealmNotices Notices { get; set; }

    /// <summary>What goes wrong on purpose.</summary>
    public RealmFaults Faults { get; }

    /// <summary>What the publisher's services would answer.</summary>
    public PublisherServices Services { get; }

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
        foreach (var address in realm.web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses)
            realm.Port = new Uri(address).Port;
        realm.clock = TimeServer.Open(realm.Port);
        return realm;
    }

    public void Dispose()
    {
        clock?.Dispose();
        login.Dispose();
        foreach (var game in games)
            game.Dispose();
        Wait(() => web.DisposeAsync().AsTask());
        Certificate.Dispose();
    }

    /// <summary>Leaves the signals that end a program to the program. The usual one would take them and end only the web services.</summary>
    private sealed class ProgramLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }

    // Away from the caller's thread, which may be the one that continuations would wait for.
    private static void Wait(Func<Task> work) => Task.Run(work).GetAwaiter().GetResult();
}
