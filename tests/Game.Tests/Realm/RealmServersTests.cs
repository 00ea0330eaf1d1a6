using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Wire;
using Brimhold.Game.Tests.Net;
using Brimhold.Realm;
using Brimhold.Realm.Messages;
using Brimhold.Realm.Servers;
using Brimhold.Toolkit.Net;
using Brimhold.Toolkit.Script;
using Google.Protobuf;
using K4os.Compression.LZ4;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Game.Tests.Realm;

/// <summary>The realm's own servers, with a client whose script speaks through the descriptor set that the content holds.</summary>
public sealed class RealmServersTests : IDisposable
{
    private const string Script = """
        local pb = require('pb')
        local commands = {}
        for _, name in ipairs { 'LOGIN', 'SERVERS', 'CHOOSE_SERVER', 'HANDOVER', 'ENTER', 'ENTERED', 'SAY', 'CHAT_LINE', 'HEARTBEAT', 'DELIVERY' } do
            commands[name] = pb.enum('Command', name)
        end

        function send(command, message, fields)
            return RemoteBuilderMgr.SendMessage(commands[command], pb.encode(message, fields))
        end

        function onLogin(command, number, body)
            if command == commands.SERVERS then
                local answer = pb.decode('Servers', body)
                if answer.outcome ~= 0 then return hear('refused') end
                hear(answer.servers[2].name .. ' ' .. answer.servers[2].players)
                send('CHOOSE_SERVER', 'ChooseServer', { id = answer.servers[2].id })
            else
                local answer = pb.decode('Handover', body)
                token = answer.token
                RemoteBuilderMgr.RemoteBuilder(cs.GSRemoteBuilder())
                RemoteBuilderMgr.ConnectServer(answer.host, answer.port, 0)
            end
        end

        function onGame(command, number, body)
            if command == commands.ENTERED then
                local answer = pb.decode('Entered', body)
                if answer.outcome ~= 0 then return hear('refused') end
                hear(answer.player.name .. ' ' .. answer.player.gold .. ' ' .. #answer.chat)
            elseif command == commands.CHAT_LINE then
                local line = pb.decode('ChatLine', body)
                hear(line.speaker .. ': ' .. line.text)
            elseif command == commands.HEARTBEAT then
                local beat = pb.decode('Heartbeat', body)
                hear('beat ' .. beat.sent .. ' ' .. number .. ' ' .. tostring(beat.time > 1e12))
            elseif command == commands.DELIVERY then
                local delivery = pb.decode('Delivery', body)
                hear(table.concat(delivery.items, ' ') .. ': ' .. delivery.player.gold)
            end
        end
        """;

    private readonly ScriptStage stage = new();
    private readonly RealmFaults faults = new();
    private readonly Records records = new(null);
    private readonly Deliveries deliveries;
    private readonly Handovers handovers;
    private readonly GameServer[] games;
    private readonly LoginServer login;
    private readonly List<string> heard = [];

    public RealmServersTests()
    {
        handovers = new Handovers(records);
        deliveries = new Deliveries(records);
        games = [new GameServer(1, "Ashford", 0, handovers, faults, records, deliveries), new GameServer(2, "Ravenmoor", 0, handovers, faults, records, deliveries)];
        login = new LoginServer(0, games, handovers, new Characters(records, []), key => key, faults, () => false);
        var lua = stage.Lua;
        lua.Set<Action<string>>("hear", heard.Add);
        lua.Set("definitions", File.ReadAllBytes(Path.Combine(Checkout.Content, "protocol/ProtocolSet.pb")));
        lua.Run("require('pb').load(definitions) RemoteBuilderMgr = cs.RemoteBuilderMgr", "load");
        lua.Run(Script, "client");
        stage.On(LuaEventDefine.LUA_LoginConnectedDone, "function() send('LOGIN', 'Login', { name = player }) end");
        stage.On(LuaEventDefine.LUA_LSReceiverProcess, "onLogin");
        stage.On(LuaEventDefine.LUA_GSConnectedDone, "function() send('ENTER', 'Enter', { token = token }) end");
        stage.On(LuaEventDefine.LUA_GSReceiverProcess, "onGame");
        stage.On(LuaEventDefine.LUA_GSConnectedFail, "function() hear('lost') end");
    }

    public void Dispose()
    {
        stage.Dispose();
        login.Dispose();
        foreach (var game in games)
            game.Dispose();
    }

    private void Play(string player)
    {
        heard.Clear();
        stage.Lua.Set("player", player);
        RemoteBuilderMgr.RemoteBuilder(new LoginRemoteBuilder());
        RemoteBuilderMgr.ConnectServer("127.0.0.1", login.EndPoint.Port, 0);
    }

    private void Hear(params string[] expected)
    {
        stage.Until(() => heard.Count >= expected.Length);
        Assert.Equal(expected, heard);
        heard.Clear();
    }

    [Fact]
    public void APlayerLogsInMovesOnToAGameServerAndTalks()
    {
        using var other = new Neighbour(games[1], handovers.Make("Ben", 2));
        other.Hear("Ben");
        Play("Ann");
        Hear("Ravenmoor 1", "Ann 500 0");
        string[] lines = [.. Enumerable.Range(0, 10).Select(i => $"The bridge of Ravenmoor has lost stone {i}")];
        foreach (var line in lines)
            stage.Lua.Run($"send('SAY', 'Say', {{ text = '{line}' }})", "say");
        Hear([.. lines.Select(line => "Ann: " + line)]);
        other.Hear(lines);

        var number = stage.Lua.Run("return send('HEARTBEAT', 'Heartbeat', { sent = 77 })", "beat")[0];
        Hear($"beat 77 {number} true");

        // The latest lines come packed.
        RemoteBuilderMgr.ReConnectServer();
        Hear("Ann 500 10");

        // The first connection gives way to the second, and doesn't take its place again.
        using var elsewhere = new Neighbour(games[1], handovers.Make("Ann", 2));
        elsewhere.Hear("Ann");
        Hear("lost");
        RemoteBuilderMgr.ReConnectServer();
        Hear("refused");
    }

    [Fact]
    public void NobodyGetsInWithoutANameOrWithAnotherServersToken()
    {
        Play(" ");
        Hear("refused");
        stage.Lua.Set("token", handovers.Make("Ann", 1));
        RemoteBuilderMgr.RemoteBuilder(new GSRemoteBuilder());
        RemoteBuilderMgr.ConnectServer("127.0.0.1", games[1].EndPoint.Port, 0);
        Hear("refused");
        stage.Lua.Run("send('SAY', 'Say', { text = 'Hello' })", "say");
        Hear("lost");
    }

    [Theory]
    [InlineData(RealmFault.Cut)]
    [InlineData(RealmFault.Refuse)]
    public void AConnectionThatAServerCutsCanBeTakenUpAgain(RealmFault fault)
    {
        faults.Add(fault, "game/Entered", 1);
        Play("Ann");
        Hear("Ravenmoor 0", "lost");
        RemoteBuilderMgr.ReConnectServer();
        Hear("Ann 500 0");
    }

    [Fact]
    public void GoodsThatWerePaidForComeAtOnceOrWhenThePlayerComes()
    {
        deliveries.Book(Pouch("a"));
        Play("Ann");
        Hear("Ravenmoor 0", "Ann 1000 0");
        deliveries.Book(Pouch("a"));
        games[1].Deliver("Ann");
        deliveries.Book(Pouch("b"));
        deliveries.Book(Pouch("c"));
        games[1].Deliver("Ann");
        games[1].Deliver("Ann");
        Hear("1001 1001: 2000");
    }

    /// <summary>An order says that its goods are out before the player has them.</summary>
    [Fact]
    public void ARealmThatIsKilledDuringADeliveryEndsItLaterAndBringsNothingTwice()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-records-").FullName;
        Assert.Equal(1000, Deliver("a"));
        var before = Directory.GetFiles(folder, "2.player.*").ToDictionary(file => file, File.ReadAllBytes);
        Assert.Equal(1500, Deliver("b"));
        foreach ((var file, var bytes) in before)
            File.WriteAllBytes(file, bytes);
        Assert.Equal(1500, Deliver("a"));
        Assert.Equal(2000, Deliver("c"));
        Directory.Delete(folder, true);

        long Deliver(string number)
        {
            var kept = new Records(folder);
            var booked = new Deliveries(kept);
            booked.Book(Pouch(number));
            using var game = new GameServer(2, "Ravenmoor", 0, handovers, faults, kept, booked);
            game.Deliver("Ann");
            return kept.Read<Player>(Path.GetFileName(Directory.GetFiles(folder, "2.player.*")[0]))[0].Gold;
        }
    }

    private static Order Pouch(string number) => new() { Number = number, Item = "1001", Quantity = 1, Server = 2, Character = "Ann" };

    /// <summary>Another player, who only listens.</summary>
    private sealed class Neighbour : IDisposable
    {
        private readonly TcpConnection connection = new("neighbour", Frame.HeaderLength, Frame.LengthOffset, null);
        private readonly List<string> heard = [];

        public Neighbour(GameServer game, string token)
        {
            connection.NetworkOnReceivedEvent += packet =>
            {
                var data = (ReceiveData)packet;
                var body = data.Data.AsSpan(8, data.Length - 8);
                if (data.PackType == PackHeadType.Compress)
                {
                    var unpacked = new byte[10_000];
                    body = unpacked.AsSpan(0, LZ4Codec.Decode(body, unpacked));
                }
                heard.Add((Command)data.Data![0] == Command.Entered ? Entered.Parser.ParseFrom(body).Player.Name : ChatLine.Parser.ParseFrom(body).Text);
                ClassPoolMgr.Recycle(data);
            };
            connection.Connect("127.0.0.1", game.EndPoint.Port);
            byte[] enter = [(byte)Command.Enter, 0, 0, 0, 1, 0, 0, 0, .. new Enter { Token = token }.ToByteArray()];
            connection.Send(enter, 0, enter.Length, false);
        }

        public void Hear(params string[] expected)
        {
            Stage.Until(() => connection.Update(0), () => heard.Count >= expected.Length);
            Assert.Equal(expected, heard);
            heard.Clear();
        }

        public void Dispose() => connection.Shutdown();
    }
}
