using System;
using System.Collections.Generic;
using System.IO;
using System.Security.Cryptography;
using Newtonsoft.Json;

namespace Brimhold.Rules;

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

/// <summary>All heroes and skills, from the files <c>heroes.json</c> and <c>skills.json</c>.</summary>
public sealed class Rulebook
{
    private static readonly JsonSerializerSettings format = new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        MissingMemberHandling = MissingMemberHandling.Error,
    };

    private readonly Dictionary<int, HeroRule> heroes = [];
    private readonly Dictionary<int, SkillRule> skills = [];

    /// <summary>Changes with the files.</summary>
    public string Signature { get; }

    /// <exception cref="InvalidDataException">A file isn't what it should be.</exception>
    public Rulebook(string folder)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var skill in Read<SkillRule>("skills.json"))
            skills[skill.Id] = skill;
        foreach (var hero in Read<HeroRule>("heroes.json"))
        {
            heroes[hero.Id] = hero;
            foreach (var skill in (int[])[hero.Attack, .. hero.Skills])
            {
                if (!skills.ContainsKey(skill))
                    throw new InvalidDataException($"Hero {hero.Id} has the skill {skill}, which skills.json doesn't know");
            }
        }
        Signature = Convert.ToHexStringLower(hash.GetHashAndReset()[..8]);

        T[] Read<T>(string name) where T : class
        {
            var bytes = File.ReadAllBytes(Path.Combine(folder, name));
            hash.AppendData(bytes);
            try
            {
                var read = JsonConvert.DeserializeObject<T?[]>(System.Text.Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF'), format) ?? [];
                return Array.ConvertAll(read, one => one ?? throw new InvalidDataException($"{name}: an entry is empty"));
            }
            catch (JsonException e)
            {
                throw new InvalidDataException($"{name}: {e.Message}", e);
            }
        }
    }

    public HeroRule? Hero(int id) => heroes.GetValueOrDefault(id);

    public SkillRule Skill(int id) => skills[id];
}
