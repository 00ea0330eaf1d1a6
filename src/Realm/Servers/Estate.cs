using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Realm.Messages;

namespace Brimhold.Realm.Servers;

/// <summary>What a player has in the land and may do there. It decides costs, times and results; whatever it refuses changes nothing.</summary>
public sealed class Estate(TimeProvider clock)
{
    /// <summary>What a province costs, in food.</summary>
    public const int ExploringCost = 30;

    private const int LongestName = 200;
    private const int MostSeen = 500;
    private const int MostTaken = 1000;
    private const int MostProvinces = 1000;
    private const int CityWidth = 32, CityDepth = 48; // around the middle

    /// <summary>How wide and deep the kinds of buildings are.</summary>
    private static readonly Dictionary<string, (int Width, int Depth)> sizes = new()
    {
        ["cottage"] = (6, 6), ["weavers"] = (6, 6), ["farmhouse"] = (6, 6), ["inn"] = (10, 8),
    };

    /// <summary>What can be built.</summary>
    public static IReadOnlyList<Plan> Plans { get; } =
    [
        new Plan { Kind = "cottage", Gold = 60, Wood = 80 },
        new Plan { Kind = "farmhouse", Gold = 90, Wood = 110 },
        new Plan { Kind = "weavers", Gold = 140, Wood = 90 },
    ];

    /// <summary>What comes with the first time that a player sees something: gold, wood and food, and a thing to keep.</summary>
    private static readonly Dictionary<string, (int Gold, int Wood, int Food, string Keepsake)> gifts = new()
    {
        ["gift"] = (500, 300, 200, ""), ["crown"] = (200, 0, 0, "crown"), ["lock"] = (100, 0, 0, ""),
    };

    private long Now => clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Gives a player who has none the first houses, and ends what is done by now.</summary>
    public void Update(Player player)
    {
        if (player.Buildings.Count == 0)
        {
            player.Buildings.Add(new Building { Id = 1, Kind = "cottage", X = -7, Z = -5 });
            player.Buildings.Add(new Building { Id = 2, Kind = "weavers", X = 9, Z = -7 });
            player.Buildings.Add(new Building { Id = 3, Kind = "farmhouse", X = 7, Z = -15 });
            player.Buildings.Add(new Building { Id = 4, Kind = "inn", X = 11, Z = 2 });
        }
        foreach (var building in player.Buildings.Where(b => b.Ready <= Now))
            building.Ready = 0;
    }

    public Refusal Build(Player player, Build wish)
    {
        Update(player);
        if (Plans.FirstOrDefault(p => p.Kind == wish.Kind) is not { } plan)
            return Refusal.Impossible;
        if (player.Buildings.Any(b => b.Ready > 0))
            return Refusal.Busy;
        var building = new Building { Id = player.Buildings.Max(b => b.Id) + 1, Kind = wish.Kind, X = wish.X, Z = wish.Z };
        if (!HasRoom(player, building))
            return Refusal.NoRoom;
        if (player.Gold < plan.Gold || player.Wood < plan.Wood)
            return Refusal.TooPoor;
        player.Gold -= plan.Gold;
        player.Wood -= plan.Wood;
        // Nobody waits long for his first house.
        building.Ready = Now + (player.HasBuilt ? 30 : 8);
        player.HasBuilt = true;
        player.Buildings.Add(building);
        return Refusal.None;
    }

    public Refusal Move(Player player, MoveBuilding wish)
    {
        if (player.Buildings.FirstOrDefault(b => b.Id == wish.Id) is not { } building)
            return Refusal.Impossible;
        if (!HasRoom(player, new Building { Id = wish.Id, Kind = building.Kind, X = wish.X, Z = wish.Z }))
            return Refusal.NoRoom;
        (building.X, building.Z) = (wish.X, wish.Z);
        return Refusal.None;
    }

    /// <summary>Sends the troop to a camp, wherever it is now.</summary>
    public Refusal Send(Player player, March wish)
    {
        if (player.Taken.Contains(wish.Camp))
            return Refusal.Known;
        player.Troop = new Troop { Camp = wish.Camp, Arrival = Now + Math.Clamp(wish.Steps, 4, 18) };
        return Refusal.None;
    }

    /// <summary>
    /// Ends the troop's errand: with the loot of the camp that it has reached, once, unless the fight was lost. Whoever leads a fight may lose it, so he
    /// finds half as much again.
    /// </summary>
    public Refusal Claim(Player player, Claim wish)
    {
        if (player.Troop is not { } troop)
            return Refusal.Impossible;
        if (wish.Lost)
        {
            player.Troop = null;
            return Refusal.None;
        }
        // Clients round their times.
        if (troop.Arrival > Now + 1)
            return Refusal.TooEarly;
        // Bandits come back where they haven't been disturbed for long.
        if (player.Taken.Count >= MostTaken)
            player.Taken.RemoveAt(0);
        player.Taken.Add(troop.Camp);
        player.Troop = null;
        var share = wish.Led ? 3 : 2;
        player.Gold += 90 * share;
        player.Wood += 60 * share;
        player.Food += 30 * share;
        return Refusal.None;
    }

    public Refusal Explore(Player player, Explore wish)
    {
        if (player.Explored.Contains(wish.Province))
            return Refusal.Known;
        if (wish.Province is < 0 or >= MostProvinces)
            return Refusal.Impossible;
        if (player.Food < ExploringCost)
            return Refusal.TooPoor;
        player.Food -= ExploringCost;
        player.Explored.Add(wish.Province);
        return Refusal.None;
    }

    public static Refusal Wear(Player player, Wear wish)
    {
        if (wish.Portrait is not { Id.Length: > 0 and <= LongestName, Key.Length: <= LongestName })
            return Refusal.Impossible;
        player.Portrait = wish.Portrait;
        return Refusal.None;
    }

    /// <summary>Notes what is shown to the player only once. With some of it comes a gift.</summary>
    public Refusal Remember(Player player, Remember wish)
    {
        if (player.Seen.Contains(wish.What))
            return Refusal.None;
        if (wish.What.Length is 0 or > LongestName || player.Seen.Count >= MostSeen)
            return Refusal.Impossible;
        player.Seen.Add(wish.What);
        if (gifts.TryGetValue(wish.What, out var gift))
        {
            player.Gold += gift.Gold;
            player.Wood += gift.Wood;
            player.Food += gift.Food;
            if (gift.Keepsake.Length > 0)
                Keep(player, gift.Keepsake, 1);
        }
        return Refusal.None;
    }

    internal static void Keep(Player player, string name, int count)
    {
        if (player.Keepsakes.FirstOrDefault(k => k.Name == name) is not { } kept)
            player.Keepsakes.Add(kept = new Keepsake { Name = name });
        kept.Count += count;
    }

    /// <summary>Another version of the realm may have built what this one doesn't know.</summary>
    private static (int Width, int Depth) SizeOf(Building building) => sizes.GetValueOrDefault(building.Kind, (6, 6));

    private static bool HasRoom(Player player, Building building)
    {
        var (width, depth) = SizeOf(building);
        return Math.Abs((long)building.X) * 2 + width <= CityWidth && Math.Abs((long)building.Z) * 2 + depth <= CityDepth
            && !player.Buildings.Any(other => other.Id != building.Id
                && Math.Abs(other.X - building.X) * 2 < width + SizeOf(other).Width
                && Math.Abs(other.Z - building.Z) * 2 < depth + SizeOf(other).Depth);
    }
}
