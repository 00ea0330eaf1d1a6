using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The loaded banks. Each is counted: it goes when it has been unloaded as often as it was loaded.</summary>
public static class SoundBanks
{
    /// <summary>Seconds.</summary>
    private const float FadeAway = 0.3f;

    private static readonly Dictionary<string, Holding> held = [];

    /// <summary>How often banks are held that can't be heard for now.</summary>
    private static readonly Dictionary<string, int> silenced = [];
    private static readonly Dictionary<uint, SoundEvent> events = [];
    private static readonly Dictionary<uint, float> firstParameters = [];
    private static readonly Dictionary<uint, uint> firstValues = [];
    private static readonly HashSet<string> openedPackages = [];
    private static readonly HashSet<string> missing = [];

    private sealed class Holding
    {
        public required SoundBank Bank { get; init; }
        public int Count { get; set; }
    }

    /// <summary>Bundles that may hold banks, by their paths. They are opened when a bank isn't found in those that are open.</summary>
    [HiddenFromScripts]
    public static IReadOnlyList<string> Packages
    {
        get;
        set
        {
            field = value;
            openedPackages.Clear();
            missing.Clear();
        }
    } = [];

    /// <summary>For packages that have other names than paths: makes the assets of one known.</summary>
    [HiddenFromScripts]
    public static Action<string>? OpenPackage { get; set; }

    /// <returns>false, with one logged line, when there is no such bank</returns>
    public static bool Load(string name)
    {
        if (!held.ContainsKey(name) && !Open(name))
            return false;
        held[name].Count++;
        return true;
    }

    /// <summary>What still plays from it plays to its end.</summary>
    public static void Unload(string name)
    {
        if (held.TryGetValue(name, out var holding))
        {
            if (--holding.Count == 0)
                Remove(name);
        }
        else if (silenced.TryGetValue(name, out var count))
        {
            if (count > 1)
                silenced[name] = count - 1;
            else
                silenced.Remove(name);
        }
    }

    /// <summary>Ends all that plays from them. They come back with <see cref="ReloadAll"/>, or one by one when they are loaded again.</summary>
    public static void SilenceAll()
    {
        foreach (var holding in held.Values)
            SoundEngine.StopAll(holding.Bank.events);
        PutAside();
    }

    /// <summary>Reads all of them anew, as after a change of the downloaded content.</summary>
    public static void ReloadAll()
    {
        missing.Clear();
        PutAside();
        foreach (var name in (string[])[.. silenced.Keys])
            Open(name);
        silenced.Clear();
    }

    /// <summary>Whoever holds them. All that plays fades away, and its end isn't told any more.</summary>
    public static void UnloadAll()
    {
        SoundEngine.LetAllGo(FadeAway);
        PutAside();
        silenced.Clear();
    }

    internal static SoundEvent? Event(uint id) => events.GetValueOrDefault(id);

    internal static float FirstParameter(uint id) => firstParameters.GetValueOrDefault(id);

    /// <returns>0 when no bank knows the group</returns>
    internal static uint FirstValue(uint group) => firstValues.GetValueOrDefault(group);

    internal static void Reset()
    {
        held.Clear();
        silenced.Clear();
        Forget();
        Packages = [];
        OpenPackage = null;
    }

    private static bool Open(string name)
    {
        if (Find(name) is not { } bank)
        {
            if (missing.Add(name))
                EngineLog.Error($"There is no sound bank \"{name}\" in the open bundles and sound packages");
            return false;
        }
        silenced.Remove(name, out var count);
        held.Add(name, new Holding { Bank = bank, Count = count });
        Add(bank);
        return true;
    }

    private static void PutAside()
    {
        foreach (var (name, holding) in held)
            silenced[name] = holding.Count;
        held.Clear();
        Forget();
    }

    private static SoundBank? Find(string name)
    {
        if (Assets.Find(name, typeof(SoundBank), first: null) is SoundBank open)
            return open;
        foreach (var package in Packages)
        {
            if (!openedPackages.Add(package))
                continue;
            if (OpenPackage is null)
                Bundle.Open(package);
            else
                OpenPackage(package);
            if (Assets.Find(name, typeof(SoundBank), first: null) is SoundBank found)
                return found;
        }
        return null;
    }

    private static void Remove(string name)
    {
        held.Remove(name);
        // Banks may share names; what the others say holds again.
        Forget();
        foreach (var holding in held.Values)
            Add(holding.Bank);
    }

    private static void Forget()
    {
        events.Clear();
        firstParameters.Clear();
        firstValues.Clear();
    }

    private static void Add(SoundBank bank)
    {
        foreach (var sound in bank.events)
        {
            if (sound.sounds.Length == 0)
                EngineLog.Warn($"The event \"{sound.name}\" of the sound bank \"{bank.Name}\" has no sound");
            if (!events.TryAdd(sound.Id, sound))
                EngineLog.Warn($"Two sound events have the id {sound.Id}: \"{events[sound.Id].name}\" is heard, \"{sound.name}\" of the bank \"{bank.Name}\" is not");
        }
        foreach (var parameter in bank.parameters)
            firstParameters[NameHash.Of(parameter.name)] = parameter.start;
        foreach (var group in (ReadOnlySpan<SoundGroup>)[.. bank.switches, .. bank.states])
        {
            if (group.values.Length > 0)
                firstValues[NameHash.Of(group.name)] = NameHash.Of(group.values[0]);
        }
    }
}
