using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Formats.Wire;
using Brimhold.Realm.Messages;

namespace Brimhold.Realm.Servers;

/// <summary>Knows its players while it runs and passes on what they say to each other.</summary>
public sealed class GameServer(int id, string title, int port, Handovers handovers, RealmFaults faults)
    : MessageServer("game", port, faults)
{
    private const int LongestText = 200;
    private const int LinesKept = 30;

    private readonly Dictionary<string, Player> players = [];
    private readonly Dictionary<string, Peer> present = [];
    private readonly Queue<ChatLine> chat = new();

    public int Id => id;

    /// <summary>As it stands in the list of servers.</summary>
    public string Title => title;

    /// <summary>Of those who are connected.</summary>
    public int PlayerCount
    {
        get
        {
            lock (Gate)
                return present.Count;
        }
    }

    internal override bool PacksBodies => true;

    internal override void WriteHead(Span<byte> head, Command command, ushort answered, ushort number) =>
        MemoryMarshal.Write(head, new MsgDefine.GSMsgHead { iCmd = (uint)command, idSeq = answered, lastIDSeq = number });

    internal override void Handle(Peer peer, MsgDefine.GSMsgHead head, ReadOnlySpan<byte> body)
    {
        lock (Gate)
        {
            switch ((Command)head.iCmd)
            {
                case Command.Enter when peer.Player is null:
                    peer.Send(Command.Entered, LetIn(peer, Enter.Parser.ParseFrom(body)), head.idSeq);
                    break;
                case Command.Say when peer.Player is { } speaker:
                    PassOn(speaker, Say.Parser.ParseFrom(body).Text.Trim());
                    break;
                case Command.Heartbeat:
                    var beat = Heartbeat.Parser.ParseFrom(body);
                    beat.Time = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
                    peer.Send(Command.Heartbeat, beat, head.idSeq);
                    break;
                default:
                    throw new InvalidDataException($"The command {head.iCmd} is not expected.");
            }
        }
    }

    private Entered LetIn(Peer peer, Enter enter)
    {
        if (handovers.Find(enter.Token, id) is not { } name)
            return new Entered { Outcome = Outcome.TokenRefused };
        // The older connection may be one that the client has lost without the server's noticing.
        if (present.TryGetValue(name, out var older))
            older.End();
        present[name] = peer;
        peer.Player = name;
        if (!players.TryGetValue(name, out var player))
            players.Add(name, player = new Player { Name = name, Level = 1, Gold = 500, Wood = 300, Food = 200 });
        return new Entered { Player = player, Chat = { chat } };
    }

    private void PassOn(string speaker, string text)
    {
        if (text.Length is 0 or > LongestText)
            return;
        var line = new ChatLine { Speaker = speaker, Text = text, Time = DateTimeOffset.UtcNow.ToUnixTimeSeconds() };
        chat.Enqueue(line);
        if (chat.Count > LinesKept)
            chat.Dequeue();
        foreach (var peer in present.Values)
            peer.Send(Command.ChatLine, line);
    }

    protected override void Leave(Peer peer)
    {
        if (peer.Player is { } name && present.TryGetValue(name, out var current) && current == peer)
            present.Remove(name);
    }
}
