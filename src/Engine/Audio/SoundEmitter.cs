using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>How the sounds of an object are heard, and its switches. Objects that sound need none unless they differ from the usual.</summary>
public sealed class SoundEmitter : Behaviour
{
    [Stored] private float volume = 1;
    /// <summary>Lets its sounds be heard farther away.</summary>
    [Stored] private float reach = 1;

    private readonly Dictionary<uint, uint> switches = [];

    public float Volume { get => volume; set => volume = value; }

    public float Reach { get => reach; set => reach = value; }

    internal uint Switch(uint group) => switches.GetValueOrDefault(group);

    internal void SetSwitch(uint group, uint value) => switches[group] = value;
}

/// <summary>Plays an event as long as its object is active.</summary>
public sealed class AmbientSound : Behaviour
{
    [Stored, NamesSound] private string eventName = "";
    /// <summary>Loaded with the component, when it is named.</summary>
    [Stored] private string bank = "";
    [Stored] private int fadeOut = 500;
    private uint playing;
    private bool holdsBank;

    public string EventName { get => eventName; set => eventName = value; }

    protected internal override void OnEnable()
    {
        holdsBank = bank.Length > 0 && SoundBanks.Load(bank);
        if (eventName.Length > 0)
            playing = SoundEngine.Post(eventName, GameObject);
    }

    protected internal override void OnDisable()
    {
        SoundEngine.StopPlaying(playing, fadeOut);
        if (holdsBank)
            SoundBanks.Unload(bank);
    }
}

/// <summary>The place from which the world is heard; without one it is the main camera.</summary>
public sealed class SoundListener : Behaviour
{
    private static readonly List<SoundListener> active = [];

    /// <summary>The listener that was switched on last.</summary>
    internal static Transform? Place => active.Count > 0 ? active[^1].Transform : Camera.Main?.Transform;

    protected internal override void OnSwitchedOn() => active.Add(this);

    protected internal override void OnSwitchedOff() => active.Remove(this);

    internal static void Reset() => active.Clear();
}
