using System.Collections.Generic;

namespace Brimhold.Rules;

/// <summary>What players are told, each with the record below that bears its name.</summary>
public enum MessageKind : uint
{
    Began = 1,
    Walks = 2,
    Acts = 3,
    Hurt = 4,
    Burns = 5,
    Fell = 6,
}

// What goes in and out as JSON. Times are in milliseconds; a unit is a hero of this fight.

public sealed record FieldSetup
{
    /// <summary>Cells in a row.</summary>
    public int Width { get; init; } = 7;
    public int Height { get; init; } = 9;

    /// <summary>After which the computer has won.</summary>
    public int Seconds { get; init; } = 120;
    public int Seed { get; init; } = 1;
    public PlacedHero?[] Enemies { get; init; } = [];
}

/// <param name="Unit">The number that he has in this fight.</param>
public sealed record PlacedHero(int Unit, int Hero, int Q, int R);

public sealed record Placement(PlacedHero?[]? Heroes);

/// <param name="Begin">Everybody has taken his place.</param>
/// <param name="Target">A unit, for skills that are aimed at one.</param>
public sealed record Order(bool Begin, int Unit, int Skill, int Target, int Q, int R);

public sealed record Began(long Field, IReadOnlyList<Standing> Units);

public sealed record Standing(int Unit, int Hero, ulong Role, int Q, int R, int Health);

public sealed record Walks(int Unit, int Q, int R, int Time);

/// <param name="Windup">Until the blow or the shot.</param>
/// <param name="Lands">Until somebody is hurt.</param>
public sealed record Acts(int Unit, int Skill, int Target, int Q, int R, int Windup, int Lands, int Cooldown);

/// <param name="Amount">Below 0 he has been healed.</param>
/// <param name="By">The skill.</param>
public sealed record Hurt(int Unit, int Amount, int Health, int By, int Stun);

/// <param name="Time">0 when it is over.</param>
public sealed record Burns(int Unit, int Time);

public sealed record Fell(int Unit);

/// <param name="Winner">The player, or 0 for the computer.</param>
public sealed record Result(long Field, ulong Winner, int Time);
