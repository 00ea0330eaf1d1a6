using System;

namespace Brimhold.Engine;

/// <summary>Which of its sounds an event plays.</summary>
public enum SoundOrder
{
    Random = 0,
    InTurn = 1,
    Together = 2,
}

/// <summary>A sound that an event may play.</summary>
[Serializable]
public sealed class SoundChoice
{
    public SoundClip? clip;
    public float volume = 1;
    /// <summary>A switch or a state. The sound only plays while it has this value.</summary>
    public string group = "";
    public string value = "";

    internal uint GroupId => field == 0 && group.Length > 0 ? field = NameHash.Of(group) : field;

    internal uint ValueId => field == 0 && value.Length > 0 ? field = NameHash.Of(value) : field;
}

public enum SoundProperty
{
    Volume = 0,
    Pitch = 1,
}

/// <summary>Lets a parameter change how an event sounds.</summary>
[Serializable]
public sealed class SoundDrive
{
    public string parameter = "";
    public SoundProperty changes;
    /// <summary>From the parameter's value to a factor. Without keys, 0 to 100 becomes 0 to 1.</summary>
    public Curve curve = new();

    internal uint ParameterId => field == 0 ? field = NameHash.Of(parameter) : field;
}

/// <summary>Something that happens and is heard.</summary>
[Serializable]
public sealed class SoundEvent
{
    public string name = "";
    /// <summary>0: the hash of the name.</summary>
    public uint id;
    public bool loop;
    public float volume = 1;
    public NumberRange pitch = new(1);
    /// <summary>Up to this distance it has its full volume.</summary>
    public float nearest = 2;
    /// <summary>From this distance on it can't be heard. 0: it sounds everywhere alike.</summary>
    public float farthest;
    public SoundOrder order;
    public SoundChoice[] sounds = [];
    public SoundDrive[] drives = [];

    internal uint Id => id != 0 ? id : id = NameHash.Of(name);

    internal int Turn { get; set; }
}

/// <summary>A number that the game sets and events follow.</summary>
[Serializable]
public sealed class SoundParameter
{
    public string name = "";
    /// <summary>What it is until somebody sets it.</summary>
    public float start = 100;
}

/// <summary>One value out of several, of an object (a switch) or of the whole game (a state).</summary>
[Serializable]
public sealed class SoundGroup
{
    public string name = "";
    /// <summary>The first one holds until another is set.</summary>
    public string[] values = [];
}

/// <summary>Events with their sounds, and the parameters, switches and states that change them.</summary>
public sealed class SoundBank : DataAsset
{
    public SoundEvent[] events = [];
    public SoundParameter[] parameters = [];
    public SoundGroup[] switches = [];
    public SoundGroup[] states = [];
}
