using System;
using System.Linq;
using Brimhold.Realm.Messages;
using Brimhold.Realm.Servers;
using Xunit;

namespace Brimhold.Game.Tests.Realm;

/// <summary>What the realm lets a player do with what he has.</summary>
public sealed class EstateTests
{
    private readonly Clock clock = new();
    private readonly Estate estate;
    private readonly Player player = new() { Gold = 500, Wood = 300, Food = 200 };

    public EstateTests()
    {
        estate = new Estate(clock);
        estate.Update(player);
    }

    private (long Gold, long Wood, long Food) Goods => (player.Gold, player.Wood, player.Food);

    [Fact]
    public void AHouseCostsGoodsAndTimeAndIsBuiltOnlyWhereThereIsRoom()
    {
        var plan = Estate.Plans[0];
        var houses = player.Buildings.Count;
        Assert.Equal(Refusal.Impossible, estate.Build(player, new Build { Kind = "palace" }));
        Assert.Equal(Refusal.NoRoom, estate.Build(player, new Build { Kind = plan.Kind, X = -3, Z = -7 }));
        Assert.Equal(Refusal.NoRoom, estate.Build(player, new Build { Kind = plan.Kind, X = int.MinValue, Z = 0 }));
        Assert.Equal(((500, 300, 200), houses), (Goods, player.Buildings.Count));

        Assert.Equal(Refusal.None, estate.Build(player, new Build { Kind = plan.Kind, X = -13, Z = -5 }));
        Assert.Equal((500 - plan.Gold, 300 - plan.Wood, 200), Goods);
        Assert.Equal(Refusal.Busy, estate.Build(player, new Build { Kind = plan.Kind, X = 13, Z = -15 }));
        clock.Seconds += 8;
        estate.Update(player);
        Assert.Equal(0, player.Buildings.Last().Ready);
        Assert.Equal(Refusal.None, estate.Build(player, new Build { Kind = plan.Kind, X = 13, Z = -15 }));
        clock.Seconds += 8;
        Assert.Equal(Refusal.Busy, estate.Build(player, new Build { Kind = plan.Kind, X = 9, Z = -21 }));

        player.Wood = plan.Wood - 1;
        clock.Seconds += 30;
        Assert.Equal(Refusal.TooPoor, estate.Build(player, new Build { Kind = plan.Kind, X = 9, Z = -21 }));
    }

    [Fact]
    public void AHouseMovesOnlyToWhereNoOtherStands()
    {
        var (house, other) = (player.Buildings[0], player.Buildings[1]);
        Assert.Equal(Refusal.NoRoom, estate.Move(player, new MoveBuilding { Id = house.Id, X = other.X + 4, Z = other.Z }));
        Assert.Equal(Refusal.None, estate.Move(player, new MoveBuilding { Id = house.Id, X = house.X + 2, Z = house.Z }));
        Assert.Equal(-5, house.X);
    }

    [Fact]
    public void ACampGivesItsLootOnceAndNotBeforeTheTroopIsThere()
    {
        Assert.Equal(Refusal.Impossible, estate.Claim(player, new Claim()));
        estate.Send(player, new March { Camp = 77, Steps = 10 });
        Assert.Equal(Refusal.TooEarly, estate.Claim(player, new Claim()));
        // Whoever comes home without a victory gets nothing, and may try again.
        Assert.Equal(Refusal.None, estate.Claim(player, new Claim { Lost = true }));
        Assert.Equal(Refusal.Impossible, estate.Claim(player, new Claim()));
        Assert.Equal((500, 300, 200), Goods);
        Assert.Equal(Refusal.None, estate.Send(player, new March { Camp = 77, Steps = 10 }));
        clock.Seconds += 10;
        Assert.Equal(Refusal.None, estate.Claim(player, new Claim()));
        var rich = Goods;
        Assert.Equal((680, 420, 260), rich);
        Assert.Equal(Refusal.Impossible, estate.Claim(player, new Claim()));
        Assert.Equal(Refusal.Known, estate.Send(player, new March { Camp = 77, Steps = 10 }));
        Assert.Equal(rich, Goods);
        // A fight that one has led oneself brings more.
        estate.Send(player, new March { Camp = 78, Steps = 10 });
        clock.Seconds += 10;
        estate.Claim(player, new Claim { Led = true });
        Assert.Equal((rich.Gold + 270, rich.Wood + 180, rich.Food + 90), Goods);
    }

    /// <summary>Whoever makes up camps gets no more than time allows, and doesn't fill the realm with them.</summary>
    [Fact]
    public void OfManyCampsTheLatestAreRemembered()
    {
        for (var camp = 1; camp <= 1001; camp++)
        {
            estate.Send(player, new March { Camp = camp, Steps = int.MinValue });
            Assert.Equal(Refusal.TooEarly, estate.Claim(player, new Claim()));
            clock.Seconds += 4;
            Assert.Equal(Refusal.None, estate.Claim(player, new Claim()));
        }
        Assert.Equal((1000, Refusal.None, Refusal.Known), (player.Taken.Count, estate.Send(player, new March { Camp = 1 }), estate.Send(player, new March { Camp = 2 })));
    }

    [Fact]
    public void AProvinceIsPaidForOnceAndAGiftComesOnce()
    {
        Assert.Equal(Refusal.None, estate.Explore(player, new Explore { Province = 5 }));
        Assert.Equal(Refusal.Known, estate.Explore(player, new Explore { Province = 5 }));
        Assert.Equal(170, player.Food);
        for (var i = 0; i < 2; i++)
            estate.Remember(player, new Remember { What = "gift" });
        Assert.Equal(370, player.Food);
        player.Food = 0;
        Assert.Equal(Refusal.TooPoor, estate.Explore(player, new Explore { Province = 6 }));
        player.Food = 60;
        foreach (var nowhere in (int[])[-1, int.MaxValue])
            Assert.Equal(Refusal.Impossible, estate.Explore(player, new Explore { Province = nowhere }));
    }

    /// <summary>Of another version of the realm.</summary>
    [Fact]
    public void AHouseOfAnUnknownKindTakesItsRoomAndHindersNothingElse()
    {
        player.Buildings.Add(new Building { Id = 9, Kind = "observatory", X = -13, Z = -5 });
        Assert.Equal(Refusal.NoRoom, estate.Build(player, new Build { Kind = "cottage", X = -13, Z = -5 }));
        Assert.Equal(Refusal.None, estate.Build(player, new Build { Kind = "cottage", X = 13, Z = -15 }));
    }

    private sealed class Clock : TimeProvider
    {
        public int Seconds { get; set; }

        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddSeconds(1_800_000_000 + Seconds);
    }
}
