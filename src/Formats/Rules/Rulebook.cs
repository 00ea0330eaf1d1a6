using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using Brimhold.Formats.Content;

namespace Brimhold.Formats.Rules;

/// <summary>Whom a skill meets once it lands.</summary>
public enum SkillShape
{
    /// <summary>The one it was aimed at, wherever he is by then.</summary>
    One,

    /// <summary>All within <see cref="SkillRule.Radius"/> of the aim.</summary>
    Circle,

    /// <summary>All within <see cref="SkillRule.Range"/> who stand less than half of <see cref="SkillRule.Angle"/> off the aim.</summary>
    Sector,

    /// <summary>All on a strip of <see cref="SkillRule.Range"/> cells towards the aim.</summary>
    Ray,
}

/// <summary>What one skill does. Times are in milliseconds, distances in cells.</summary>
public sealed record SkillRule
{
    public int Id { get; init; }
    public SkillShape Shape { get; init; }
    public int Range { get; init; } = 1;
    public int Radius { get; init; }

    /// <summary>Degrees.</summary>
    public int Angle { get; init; } = 90;

    /// <summary>Below 0 it heals friends instead.</summary>
    public int Damage { get; init; }

    /// <summary>Damage of each of <see cref="BurnTimes"/> moments, half a second apart.</summary>
    public int Burn { get; init; }
    public int BurnTimes { get; init; }
    public int Stun { get; init; }

    /// <summary>From the beginning to the blow or the shot.</summary>
    public int Windup { get; init; } = 300;

    /// <summary>How long a shot needs for each cell.</summary>
    public int Flight { get; init; }

    /// <summary>How long the hero does nothing else.</summary>
    public int Length { get; init; } = 900;
    public int Cooldown { get; init; }
}

public sealed record HeroRule
{
    public int Id { get; init; }
    public int Health { get; init; } = 100;

    /// <summary>Milliseconds from cell to cell.</summary>
    public int Step { get; init; } = 700;

    /// <summary>What he does by himself.</summary>
    public int Attack { get; init; }

    /// <summary>What his player tells him to do; the computer's heroes use theirs as soon as they can.</summary>
    public int[] Skills { get; init; } = [];
}

/// <summary>All heroes and skills, from the files <see cref="HeroFile"/> and <see cref="SkillFile"/>.</summary>
public sealed class Rulebook
{
    public const string HeroFile = "heroes.json", SkillFile = "skills.json";

    private readonly Dictionary<int, HeroRule> heroes = [];
    private readonly Dictionary<int, SkillRule> skills = [];

    /// <summary>Changes with the files.</summary>
    public string Signature { get; }

    /// <exception cref="InvalidDataException">A file isn't what it should be.</exception>
    public Rulebook(string folder)
        : this(name => File.ReadAllBytes(Path.Combine(folder, name)), static fault => throw new InvalidDataException(fault.ToString()))
    {
    }

    /// <param name="open">Gives each file by its name.</param>
    /// <param name="tell">Is told all that is wrong.</param>
    public Rulebook(Func<string, byte[]> open, Action<ContentFault> tell)
    {
        var (skillFile, heroFile) = (open(SkillFile), open(HeroFile));
        Signature = Convert.ToHexStringLower(SHA256.HashData([.. skillFile, .. heroFile])[..8]);
        var known = RuleReader.Read<SkillRule>(skillFile, (line, message) => tell(new ContentFault(SkillFile, line, message)));
        foreach (var (skill, _) in known ?? [])
            skills[skill.Id] = skill;
        foreach (var (hero, line) in RuleReader.Read<HeroRule>(heroFile, (line, message) => tell(new ContentFault(HeroFile, line, message))) ?? [])
        {
            heroes[hero.Id] = hero;
            foreach (var id in (int[])[hero.Attack, .. hero.Skills])
            {
                if (known is not null && !skills.ContainsKey(id))
                    tell(new ContentFault(HeroFile, line, $"hero {hero.Id}: there is no skill {id}{NearNames.After($"{id}", skills.Keys.Select(static k => $"{k}"))}"));
            }
        }
    }

    public HeroRule? Hero(int id) => heroes.GetValueOrDefault(id);

    public SkillRule Skill(int id) => skills[id];
}
