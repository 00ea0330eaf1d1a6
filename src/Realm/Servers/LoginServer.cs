using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using Brimhold.Formats.Wire;
using Brimhold.Realm.Messages;

namespace Brimhold.Realm.Servers;

/// <summary>Takes players by their names, shows them the game servers and sends them on to one.</summary>
/// <param name="findUser">Whose key it is with which a client comes; empty for none that is good.</param>
/// <param name="isClosed">Whether the realm lets nobody in at the moment.</param>
public sealed class LoginServer(
    int port, IReadOnlyList<GameServer> games, Handovers handovers, Characters characters, Func<string, string> findUser, RealmFaults faults, Func<bool> isClosed)
    : MessageServer("login", port, faults)
{
    internal const int LongestName = 16;

    internal override void WriteHead(Span<byte> head, Command command, ushort answered, ushort number) =>
        MemoryMarshal.Write(head, new MsgDefine.LSMsgHead { iCmd = (uint)command, idSeq = number, lastIDSeq = answered });

    internal override void Handle(Peer peer, MsgDefine.GSMsgHead head, ReadOnlySpan<byte> body)
    {
        switch ((Command)head.iCmd)
        {
            case Command.Login:
                peer.Send(Command.Servers, LogIn(peer, Login.Parser.ParseFrom(body)), head.idSeq);
                break;
            case Command.ChooseServer:
                peer.Send(Command.Handover, SendOn(peer, ChooseServer.Parser.ParseFrom(body)), head.idSeq);
                break;
            default:
                throw new InvalidDataException($"There is no command {head.iCmd}.");
        }
    }

    private Messages.Servers LogIn(Peer peer, Login login)
    {
        if (isClosed())
            return new Messages.Servers { Outcome = Outcome.Closed };
        var name = login.Name.Trim();
        if (name.Length == 0)
            return new Messages.Servers { Outcome = Outcome.NameRefused, Name = characters.FindLatest(findUser(login.Key)) ?? "" };
        if (name.Length > LongestName || name.Any(char.IsControl))
            return new Messages.Servers { Outcome = Outcome.NameRefused };
        var user = findUser(login.Key);
        // Whoever comes with another realm's key, or an old one, logs in anew. Let in without an account, he would soon lose his name to one who has one.
        if (user.Length == 0 && login.Key.Length > 0)
            return new Messages.Servers { Outcome = Outcome.TokenRefused };
        if (!characters.Enter(name, user))
            return new Messages.Servers { Outcome = Outcome.NameTaken };
        Recognise(peer, name);
        return new Messages.Servers { Servers_ = { games.Select(g => new Server { Id = g.Id, Name = g.Title, Players = g.PlayerCount, HasCity = g.Knows(name) }) } };
    }

    private Handover SendOn(Peer peer, ChooseServer choice)
    {
        if (peer.Player is not { } player)
            return new Handover { Outcome = Outcome.NotLoggedIn };
        if (games.FirstOrDefault(g => g.Id == choice.Id) is not { } game)
            return new Handover { Outcome = Outcome.ServerUnknown };
        return new Handover { Host = game.EndPoint.Address.ToString(), Port = game.EndPoint.Port, Token = handovers.Make(player, game.Id) };
    }
}
