using System;
using System.Collections.Generic;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>Gives each character the goods of a gift code, once. Open to all threads.</summary>
/// <param name="games">Where the goods can go.</param>
public sealed class GiftCodes(Deliveries deliveries, Characters characters, RealmFaults faults, IReadOnlyList<GameServer> games)
{
    private const int Unknown = 1001, Used = 1002, WrongSignature = 1003, Nobody = 1004;

    /// <summary>Any name may have its gift, so somebody could fill the disk with them.</summary>
    private readonly Allowance pace = new(50, 0.2);

    /// <summary>What the shop sells, too.</summary>
    private static readonly Dictionary<string, string> codes = new(StringComparer.OrdinalIgnoreCase)
    {
        ["FIRSTLIGHT"] = "1001",
        ["OAKBEAM"] = "1003",
        ["HARVEST"] = "1004",
    };

    /// <summary>The answer's message is one word, for which the game's scripts have a sentence.</summary>
    internal ServiceAnswer Redeem(ServiceRequest request)
    {
        if (request["sign"] != Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(request.SignedFields + SampleGame.RedeemSecret))))
            return ServiceAnswer.Refusal(WrongSignature, "sign");
        if (!codes.TryGetValue(request["code"].Trim(), out var goods) || ShopItem.Find(goods) is not { } item)
            return ServiceAnswer.Refusal(Unknown, "unknown");
        var character = request["char_id"];
        if (games.FirstOrDefault(game => $"{game.Id}" == request["server_id"]) is not { } game || characters.FindReceiver(character, request["user_id"]) != character)
            return ServiceAnswer.Refusal(Nobody, "nobody");
        var number = $"gift {request["code"].Trim().ToUpperInvariant()} {game.Id} {character}";
        if (deliveries.Find(number) is not { } order)
        {
            lock (pace)
            {
                if (!pace.Take())
                    return ServiceAnswer.Refusal(Nobody, "nobody");
            }
            // Without a user it is nothing that anybody has paid for.
            (order, _) = deliveries.Book(new Order
            {
                Number = number,
                Item = item.Id,
                Quantity = 1,
                Server = game.Id,
                Character = character,
                Request = request["sign"],
            });
        }
        // On a bad line the client repeats a request whose answer it hasn't heard. Its time is signed, too, so another one differs.
        if (order.Request != request["sign"])
            return ServiceAnswer.Refusal(Used, "used");
        game.Deliver(character);
        if (faults.TakeOrderFault(request.Path) == RealmFault.Unheard)
            return ServiceAnswer.Break;
        (string Name, int Number)[] parts = [("gold", item.Gold), ("wood", item.Wood), ("food", item.Food)];
        var award = new { name = item.Name, items = parts.Where(part => part.Number > 0).Select(part => new { name = part.Name, num = part.Number }) };
        return ServiceAnswer.Data(new { award }, "granted");
    }
}
