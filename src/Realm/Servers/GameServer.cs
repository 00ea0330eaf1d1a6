using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using System.Text;
using Brimhold.Formats.Wire;
using Brimhold.Realm.Messages;

namespace Brimhold.Realm.Servers;

/// <summary>Keeps its players and what they have said to each other last, and passes on what they say.</summary>
public sealed class GameServer(int id, string title, int port, Handovers handovers, RealmFaults faults, Records records, Deliveries deliveries)
    : MessageServer("game", port, faults)
{
    private const int LongestText = 200;
    private const int LinesKept = 30;

    /// <summary>Who are kept in memory, with those who have left.</summary>
    private const int MostPlayers = 5000;

    /// <summary>How much each player may say.</summary>
    private readonly Dictionary<string, Allowance> words = [];
    private readonly FortuneWheel wheel = new();
    private readonly Estate estate = new(TimeProvider.System);
    private readonly Dictionary<string, Player> players = [];
    private readonly Dictionary<string, Peer> present = [];
    private readonly Queue<ChatLine> chat = new(records.Read<ChatLine>($"{id}.chat"));

    public int Id => id;

    /// <summary>As it stands in the list of servers.</summary>
    public string Title => title;

    /// <summary>Whether a player may show himself with a picture. Else everybody may use each.</summary>
    internal Func<string, Portrait, bool> MayWear { private get; init; } = (_, _) => true;

    /// <summary>Hears in which language a player wants to be written to.</summary>
    internal Action<string, string> Speaks { private get; init; } = (_, _) => { };

    /// <summary>Of those who are connected.</summary>
    public int PlayerCount
    {
        get
        {
            lock (Gate)
                return present.Count;
        }
    }

    /// <summary>Whether the player has a city here.</summary>
    internal bool Knows(string name)
    {
        lock (Gate)
            return players.ContainsKey(name) || records.Has(FileOf(name));
    }

    /// <summary>Goods may have come for this player. He hears of it at once when he is there.</summary>
    internal void Deliver(string name)
    {
        lock (Gate)
        {
            // Goods may be on their way for a minute.
            if (HasEnded)
                return;
            var delivery = Receive(name);
            if (delivery.Items.Count > 0 && present.TryGetValue(name, out var peer))
                peer.Send(Command.Delivery, delivery);
        }
    }

    internal override bool PacksBodies => true;

    internal override void WriteHead(Span<byte> head, Command command, ushort answered, ushort number) =>
        MemoryMarshal.Write(head, new MsgDefine.GSMsgHead { iCmd = (uint)command, idSeq = answered, lastIDSeq = number });

    internal override void Handle(Peer peer, MsgDefine.GSMsgHead head, ReadOnlySpan<byte> body)
    {
        lock (Gate)
        {
            // He has come anew while this was waiting. What he is told there of himself stays true.
            if (peer.Player is { } owner && present.GetValueOrDefault(owner) != peer)
                return;
            switch ((Command)head.iCmd)
            {
                case Command.Enter when peer.Player is null:
                    peer.Send(Command.Entered, LetIn(peer, Enter.Parser.ParseFrom(body)), head.idSeq);
                    break;
                case Command.Say when peer.Player is { } speaker:
                    if (!words.TryGetValue(speaker, out var allowance))
                        words.Add(speaker, allowance = new Allowance(10, 3));
                    if (allowance.Take())
                        PassOn(speaker, Say.Parser.ParseFrom(body).Text);
                    break;
                case Command.Spin when peer.Player is { } name:
                    var prize = wheel.Spin(players[name]);
                    if (prize.Name.Length > 0)
                        records.Write(FileOf(name), players[name]);
                    peer.Send(Command.Prize, prize, head.idSeq);
                    break;
                case Command.Remember or Command.Build or Command.MoveBuilding or Command.March or Command.Claim or Command.Explore or Command.Wear
                    when peer.Player is { } name:
                    peer.Send(Command.Decision, Decide(players[name], (Command)head.iCmd, body), head.idSeq);
                    break;
                case Command.Speak when peer.Player is { } name:
                    Speaks(name, Speak.Parser.ParseFrom(body).Language);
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
        var (name, outcome) = handovers.Find(enter.Token, id);
        if (outcome != Outcome.Ok)
            return new Entered { Outcome = outcome };
        // The older connection may be one that the client has lost without the server's noticing.
        if (present.TryGetValue(name, out var older))
            older.End();
        present[name] = peer;
        Recognise(peer, name);
        Receive(name);
        return new Entered { Player = Find(name), Chat = { chat }, Plans = { Estate.Plans }, Exploring = Estate.ExploringCost };
    }

    private Player Find(string name)
    {
        if (!players.TryGetValue(name, out var player))
        {
            if (players.Count >= MostPlayers)
                ForgetAbsent();
            player = records.Read<Player>(FileOf(name)).FirstOrDefault() ?? new Player { Name = name, Level = 1, Gold = 500, Wood = 300, Food = 200 };
            players.Add(name, player);
        }
        estate.Update(player);
        return player;
    }

    private void ForgetAbsent()
    {
        foreach (var name in players.Keys.Where(name => !present.ContainsKey(name)).ToArray())
        {
            players.Remove(name);
            words.Remove(name);
        }
    }

    /// <summary>Gives the player what he has paid for and not got yet.</summary>
    private Delivery Receive(string name)
    {
        var player = Find(name);
        player.Favoured = deliveries.FavouredUntil(id, name);
        var delivery = new Delivery { Player = player };
        foreach (var order in deliveries.Take(id, name, player.Deliveries))
        {
            delivery.Items.Add(order.Item);
            player.Deliveries = order.Delivery;
            if (ShopItem.Find(order.Item) is not { } item)
                continue;
            // Orders that an earlier realm has taken may hold any number.
            long count = Math.Clamp(order.Quantity, 1, Deliveries.MostPieces);
            player.Gold += item.Gold * count;
            player.Wood += item.Wood * count;
            player.Food += item.Food * count;
        }
        if (delivery.Items.Count > 0)
            records.Write(FileOf(name), player);
        return delivery;
    }

    private Decision Decide(Player player, Command wish, ReadOnlySpan<byte> body)
    {
        var refusal = wish switch
        {
            Command.Build => estate.Build(player, Build.Parser.ParseFrom(body)),
            Command.MoveBuilding => estate.Move(player, MoveBuilding.Parser.ParseFrom(body)),
            Command.March => estate.Send(player, March.Parser.ParseFrom(body)),
            Command.Claim => estate.Claim(player, Claim.Parser.ParseFrom(body)),
            Command.Explore => estate.Explore(player, Explore.Parser.ParseFrom(body)),
            Command.Wear => Dress(player, Wear.Parser.ParseFrom(body)),
            _ => estate.Remember(player, Remember.Parser.ParseFrom(body)),
        };
        if (refusal == Refusal.None)
            records.Write(FileOf(player.Name), player);
        return new Decision { Refusal = refusal, Player = player };
    }

    private Refusal Dress(Player player, Wear wish) =>
        wish.Portrait is { } portrait && !MayWear(player.Name, portrait) ? Refusal.Impossible : Estate.Wear(player, wish);

    private void PassOn(string speaker, string text)
    {
        // One line, so that nobody pushes away what others say.
        text = string.Concat(text.Select(letter => char.IsControl(letter) ? ' ' : letter)).Trim();
        if (text.Length is 0 or > LongestText)
            return;
        var line = new ChatLine { Speaker = speaker, Text = text, Time = DateTimeOffset.UtcNow.ToUnixTimeSeconds(), Portrait = players[speaker].Portrait };
        chat.Enqueue(line);
        if (chat.Count > LinesKept)
            chat.Dequeue();
        records.Write($"{id}.chat", chat);
        foreach (var peer in present.Values)
            peer.Send(Command.ChatLine, line);
    }

    protected override void Leave(Peer peer)
    {
        if (peer.Player is { } name && present.TryGetValue(name, out var current) && current == peer)
            present.Remove(name);
    }

    // Names are any text, and some file systems take two that differ only in case for one.
    private string FileOf(string player) => $"{id}.player.{Convert.ToHexStringLower(Encoding.UTF8.GetBytes(player))}";
}
