using System.Collections.Generic;
using Brimhold.Formats.Rules;

namespace Brimhold.Rules;

/// <summary>A hero in a fight.</summary>
internal sealed class Unit(int id, ulong role, HeroRule hero, Cell cell)
{
    public readonly int Id = id;

    /// <summary>The player who leads him, or 0 for the computer.</summary>
    public readonly ulong Role = role;
    public readonly HeroRule Hero = hero;

    /// <summary>When each skill may be used again.</summary>
    public readonly Dictionary<int, long> Ready = [];

    /// <summary>Where he stands, or will once his step is done.</summary>
    public Cell Cell = cell;
    public int Health = hero.Health;

    /// <summary>Until then he walks, acts or is stunned.</summary>
    public long BusyUntil;

    public int Burn, BurnTimes;
    public long NextBurn;

    /// <summary>What his player wants of him.</summary>
    public Order? Order;

    public bool Lives => Health > 0;

    public bool IsFoeOf(Unit other) => Role != other.Role;
}
