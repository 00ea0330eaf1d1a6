using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>A joint of a flat figure. Places are in units of the user interface, relative to the parent.</summary>
[Serializable]
public sealed class FlatBone
{
    public string name = "";

    /// <summary>Stands earlier in the list; empty for one that hangs in the graphic itself.</summary>
    public string parent = "";

    public Vector2 position;

    /// <summary>Degrees, against the clock.</summary>
    public float rotation;

    public Vector2 scale = Vector2.One;
}

/// <summary>A picture on a bone. Later parts are drawn over earlier ones.</summary>
[Serializable]
public sealed class FlatPart
{
    public string name = "";
    public string bone = "";
    public Sprite? sprite;
    public Vector2 position;
    public float rotation;
    public Vector2 scale = Vector2.One;
    public Color color = Color.White;
}

/// <summary>Moves one bone or changes one part; each curve adds to what the skeleton has at rest, but scales and alpha multiply.</summary>
[Serializable]
public sealed class FlatTrack
{
    public string bone = "";
    public string part = "";
    public Curve? x, y, rotation, scaleX, scaleY, alpha;

    /// <summary>The pictures that the part shows one after the other.</summary>
    public SpriteKey[] sprites = [];
}

[Serializable]
public sealed class FlatAnimation
{
    public string name = "";

    /// <summary>Seconds.</summary>
    public float length = 1;

    public FlatTrack[] tracks = [];
}

/// <summary>A flat figure of pictures on bones, with its animations. <see cref="SkeletonGraphic"/> shows it.</summary>
public sealed class SkeletonData : DataAsset
{
    [Stored] private FlatBone[] bones = [];
    [Stored] private FlatPart[] parts = [];
    [Stored] private FlatAnimation[] animations = [];

    public IReadOnlyList<FlatAnimation> Animations => animations;

    internal FlatBone[] Bones => bones;

    internal FlatPart[] Parts => parts;

    /// <summary>For each bone its parent's place in the list, for each part that of its bone; -1 is the graphic itself.</summary>
    internal int[] Parents { get; private set; } = [];

    internal int[] Holders { get; private set; } = [];

    /// <summary>For each animation's tracks the bone and the part that they change; -1 for none.</summary>
    internal (int Bone, int Part)[][] Targets { get; private set; } = [];

    internal int IndexOf(string animation) => Array.FindIndex(animations, a => a.name == animation);

    protected internal override void OnEnable()
    {
        Parents = [.. bones.Select((b, i) => Find(b.parent, bones.AsSpan(0, i), $"the bone \"{b.name}\" hangs on"))];
        Holders = Array.ConvertAll(parts, p => Find(p.bone, bones, $"the part \"{p.name}\" sits on"));
        Targets = Array.ConvertAll(animations, a => Array.ConvertAll(a.tracks, t => (Find(t.bone, bones, $"\"{a.name}\" moves"), FindPart(t.part, a.name))));
    }

    private int Find(string wanted, ReadOnlySpan<FlatBone> among, string who)
    {
        if (wanted.Length == 0)
            return -1;
        for (var i = 0; i < among.Length; i++)
        {
            if (among[i].name == wanted)
                return i;
        }
        EngineLog.Warn($"In the skeleton \"{Name}\" {who} the bone \"{wanted}\", which isn't there before it");
        return -1;
    }

    private int FindPart(string wanted, string animation)
    {
        var index = wanted.Length == 0 ? -1 : Array.FindIndex(parts, p => p.name == wanted);
        if (index < 0 && wanted.Length > 0)
            EngineLog.Warn($"In the skeleton \"{Name}\" \"{animation}\" changes the part \"{wanted}\", which isn't there");
        return index;
    }
}
