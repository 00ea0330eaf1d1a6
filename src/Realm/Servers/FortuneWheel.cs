using System;
using System.Collections.Generic;
using Brimhold.Realm.Messages;

namespace Brimhold.Realm.Servers;

/// <summary>The fair's wheel: what it gives, and how long it rests after each turn.</summary>
internal sealed class FortuneWheel
{
    private static readonly TimeSpan rest = TimeSpan.FromSeconds(12);

    /// <summary>The scripts know the names by the wheel's pictures.</summary>
    private static readonly (string Name, int Count)[] prizes =
    [
        ("coin", 30), ("wood", 25), ("food", 20),
        ("star", 7), ("sword", 1), ("scroll", 12), ("crest", 1), ("key", 3),
    ];

    private readonly Dictionary<string, DateTime> free = [];

    /// <summary>Books the prize.</summary>
    public Prize Spin(Player player)
    {
        var left = free.GetValueOrDefault(player.Name) - DateTime.UtcNow;
        if (left > TimeSpan.Zero)
            return new Prize { Player = player, Rest = (int)Math.Ceiling(left.TotalSeconds) };
        free[player.Name] = DateTime.UtcNow + rest;
        var (name, count) = Random.Shared.GetItems(prizes, 1)[0];
        switch (name)
        {
            case "coin":
                player.Gold += count;
                break;
            case "wood":
                player.Wood += count;
                break;
            case "food":
                player.Food += count;
                break;
            default:
                Estate.Keep(player, name, count);
                break;
        }
        return new Prize { Name = name, Count = count, Player = player, Rest = (int)rest.TotalSeconds };
    }
}
