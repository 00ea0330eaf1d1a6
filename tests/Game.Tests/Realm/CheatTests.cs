using System;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Brimhold.Formats.Wire;
using Brimhold.Realm;
using Brimhold.Realm.Messages;
using Brimhold.Realm.Servers;
using Brimhold.Realm.Services;
using Google.Protobuf;
using K4os.Compression.LZ4;
using Xunit;

namespace Brimhold.Game.Tests.Realm;

/// <summary>Clients that lie, flood or don't listen, at servers on which others play.</summary>
public sealed class CheatTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-records-").FullName;
    private readonly Records records;
    private readonly Handovers handovers;
    private readonly Deliveries deliveries;
    private readonly GameServer game;

    public CheatTests()
    {
        records = new Records(folder);
        records.Write("1.chat", Enumerable.Repeat(new ChatLine { Speaker = "Ben", Text = "Good morning" }, 25));
        (handovers, deliveries) = (new Handovers(records), new Deliveries(records));
        game = new GameServer(1, "Ashford", 0, handovers, new RealmFaults(), records, deliveries);
    }

    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(folder, true);
    }

    private Client Enter(string name)
    {
        var client = new Client(game);
        client.Send(Command.Enter, new Enter { Token = handovers.Make(name, 1) });
        Assert.Equal(name, client.Read(Entered.Parser).Player.Name);
        return client;
    }

    [Fact]
    public void WhoFloodsTheChatIsHeardAFewTimesAndSoAreTheOthers()
    {
        using Client flood = Enter("Mallory"), ann = Enter("Ann");
        var watch = Stopwatch.StartNew();
        flood.Send(Command.Say, new Say { Text = "Cheap\ngold!" }, 20_000);
        Thread.Sleep(500);
        ann.Send(Command.Say, new Say { Text = "Help" });
        var shouts = 0;
        for (string said; (said = ann.Read(ChatLine.Parser).Text) != "Help"; shouts++)
            Assert.Equal("Cheap gold!", said);
        Assert.InRange(shouts, 1, 11 + 3 * watch.Elapsed.TotalSeconds);
        using var carla = new Client(game);
        carla.Send(Command.Enter, new Enter { Token = handovers.Make("Carla", 1) });
        Assert.Equal(30, carla.Read(Entered.Parser).Chat.Count);
    }

    [Fact]
    public void WhoReadsNoneOfHisAnswersIsCutOff()
    {
        var rich = new Player { Name = "Mallory", Seen = { Enumerable.Range(0, 500).Select(_ => Convert.ToBase64String(RandomNumberGenerator.GetBytes(150))) } };
        records.Write($"1.player.{Convert.ToHexStringLower(Encoding.UTF8.GetBytes(rich.Name))}", rich);
        using Client ann = Enter("Ann"), deaf = Enter(rich.Name);
        deaf.Send(Command.Claim, new Claim(), 99);
        Stage.Wait(() => game.PlayerCount == 1);
        ann.Send(Command.Say, new Say { Text = "How quiet" });
        Assert.Equal("How quiet", ann.Read(ChatLine.Parser).Text);
    }

    [Fact]
    public void AThousandConnectionsOfOneShutNeitherTheLoginNorTheLandsForOthers()
    {
        using var login = new LoginServer(0, [game], handovers, new Characters(records, []), key => key, new RealmFaults(), () => false);
        using var ann = Enter("Ann");
        Client[] silent = [.. Enumerable.Range(0, 1100).Select(_ => new Client(game))], logins = [.. Enumerable.Range(0, 1100).Select(_ => LogIn("Mallory"))];
        using Client ben = Enter("Ben"), carla = LogIn("Carla");
        ben.Send(Command.Say, new Say { Text = "Good morning" });
        Assert.Equal("Good morning", ann.Read(ChatLine.Parser).Text);
        foreach (var client in (Client[])[.. silent, .. logins])
            client.Dispose();

        Client LogIn(string name)
        {
            var client = new Client(login);
            client.Send(Command.Login, new Login { Name = name, Key = name });
            Assert.Equal(Outcome.Ok, client.Read(Brimhold.Realm.Messages.Servers.Parser).Outcome);
            return client;
        }
    }

    [Fact]
    public void ANameBelongsToTheAccountThatHasUsedItFirst()
    {
        var characters = new Characters(records, []);
        using var login = new LoginServer(0, [game], handovers, characters, key => key == "another realm's" ? "" : key, new RealmFaults(), () => false);
        foreach (var (name, key, outcome) in new[]
        {
            ("Ann", "7", Outcome.Ok), ("Ann", "8", Outcome.NameTaken), ("Ann", "", Outcome.NameTaken), ("Ann", "7", Outcome.Ok), ("Ann", "another realm's", Outcome.TokenRefused),
            ("Ben", "another realm's", Outcome.TokenRefused), ("Ben", "", Outcome.Ok), ("Ben", "8", Outcome.Ok), ("Ben", "7", Outcome.NameTaken), ("An\nn", "9", Outcome.NameRefused),
        })
        {
            using var client = new Client(login);
            client.Send(Command.Login, new Login { Name = name, Key = key });
            Assert.Equal((name, key, outcome), (name, key, client.Read(Brimhold.Realm.Messages.Servers.Parser).Outcome));
        }
        // What somebody pays for another's character comes to his own.
        Assert.Equal(["Ann", "Ben", "Carla", "9"], [characters.FindReceiver("Ann", "7"), characters.FindReceiver("Ann", "8"), characters.FindReceiver("Carla", "8"), characters.FindReceiver("Ann", "9")]);
        // An account that is lost can't hold names for ever.
        Assert.Equal([true, false], [new Characters(records, ["8"]).Enter("Ann", "9"), new Characters(records, ["8"]).Enter("Ben", "9")]);
    }

    [Fact]
    public void WhoWasLoggedInBeforeTheRealmHadASealStaysSoUntilHeHasANewKey()
    {
        records.Write("members", new Member { Id = "70001" });
        var keys = new SessionKeys(records);
        string old = MakeOldKey("70001"), fresh = keys.MakeSessionKey("70001", 60);
        Assert.Equal(["70001", null], [keys.FindUserOfSession(old), keys.FindUserOfSession(MakeOldKey("70002"))]);
        Assert.Equal("70001", new SessionKeys(records).FindUserOfSession(old)); // the new key may have been lost on its way
        Assert.Equal("70001", keys.FindUserOfSession(fresh));
        Assert.Equal([null, null], [keys.FindUserOfSession(old), new SessionKeys(records).FindUserOfSession(old)]);
        Assert.Equal("70001", new SessionKeys(records).FindUserOfSession(fresh));
        // Once the players are lost, somebody else gets the number.
        records.Write("members");
        Assert.Null(new SessionKeys(records).FindUserOfSession(fresh));

        static string MakeOldKey(string user)
        {
            var text = $"key.{user}.{DateTimeOffset.UtcNow.ToUnixTimeSeconds() + 60}.1";
            return $"{text}.{Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(SampleGame.Key), Encoding.UTF8.GetBytes(text)))}";
        }
    }

    [Theory]
    [InlineData(-5, 1000)]
    [InlineData(int.MaxValue, 50_500)]
    public void AnOrderOfAnImpossibleNumberNeitherTakesNorOverflows(int quantity, long gold)
    {
        deliveries.Book(new Order { Number = "a", Item = "1001", Quantity = quantity, Server = 1, Character = "Ann" });
        using var ann = new Client(game);
        ann.Send(Command.Enter, new Enter { Token = handovers.Make("Ann", 1) });
        Assert.Equal(gold, ann.Read(Entered.Parser).Player.Gold);
    }

    /// <summary>Says what it wants, byte for byte.</summary>
    private sealed class Client : IDisposable
    {
        private const int HeadLength = 8;

        private readonly Socket socket = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { ReceiveBufferSize = 4096, ReceiveTimeout = 10_000 };

        public Client(MessageServer server) => socket.Connect(server.EndPoint);

        public void Dispose() => socket.Dispose();

        public void Send(Command command, IMessage message, int times = 1)
        {
            var body = message.ToByteArray();
            byte[] frame = [.. BitConverter.GetBytes(Frame.LengthOffset + HeadLength + body.Length), .. BitConverter.GetBytes((uint)command), 1, 0, 0, 0, .. body];
            socket.Send([.. Enumerable.Repeat(frame, times).SelectMany(bytes => bytes)]);
        }

        public T Read<T>(MessageParser<T> parser) where T : IMessage<T>
        {
            var length = BitConverter.ToUInt32(Take(Frame.HeaderLength));
            var message = Take((int)(length & ~Frame.CompressBit) - Frame.LengthOffset).AsSpan(HeadLength);
            if ((length & Frame.CompressBit) == 0)
                return parser.ParseFrom(message);
            var unpacked = new byte[1_000_000];
            return parser.ParseFrom(unpacked.AsSpan(0, LZ4Codec.Decode(message, unpacked)));
        }

        private byte[] Take(int length)
        {
            var bytes = new byte[length];
            for (var read = 0; read < length;)
                read += socket.Receive(bytes, read, length - read, SocketFlags.None) is > 0 and var count ? count : throw new IOException("The server has ended the connection");
            return bytes;
        }
    }
}
