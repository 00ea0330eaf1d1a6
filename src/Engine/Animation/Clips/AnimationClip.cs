using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// A piece of motion: values over time for an object and those below it, found by path. It comes from a model file or is
/// authored as data. Its events are shared by everything that plays it.
/// </summary>
public sealed class AnimationClip : EngineObject
{
    [Stored] private float length;
    [Stored] private bool loop;
    [Stored] private ClipTrack[] tracks = [];
    [Stored] private KeyTable[] keyTables = [];
    [Stored] private ClipEvent[] events = [];

    private AnimationClip()
    {
    }

    /// <param name="length">Seconds; 0 takes the time of the last key.</param>
    public AnimationClip(string name, float length, bool loop, params ClipTrack[] tracks)
    {
        Name = name;
        this.length = length;
        this.loop = loop;
        this.tracks = tracks;
        Complete();
    }

    /// <summary>Seconds.</summary>
    public float Length => length;

    /// <summary>Begins anew at its end, unless the player says otherwise.</summary>
    public bool IsLooping => loop;

    /// <summary>How fast the figure's topmost moving object travels over the ground, in units per second.</summary>
    public float ApparentSpeed
    {
        get
        {
            foreach (var table in keyTables)
            {
                if (table.Positions.Length > 0 && length > 0)
                    return table.Travel(0) / length;
            }
            return 0;
        }
    }

    /// <summary>In order of time. Setting it, adding and removing change the clip for all that play it.</summary>
    public ClipEvent[] Events
    {
        get => [.. events];
        // Sorting by key keeps the order of events that have the same time.
        set => events = [.. value.OrderBy(e => e.time)];
    }

    internal ReadOnlySpan<ClipEvent> EventSpan => events;

    internal ClipTrack[] Tracks => tracks;

    internal KeyTable[] KeyTables => keyTables;

    /// <summary>The rigs of all sets of clips that begin with this one.</summary>
    internal List<Rig> Rigs { get; } = [];

    public void AddEvent(ClipEvent added) => Events = [.. events, added];

    /// <returns>false when the clip doesn't have that event</returns>
    public bool RemoveEvent(ClipEvent removed)
    {
        var index = Array.IndexOf(events, removed);
        if (index < 0)
            return false;
        events = [.. events.AsSpan(0, index), .. events.AsSpan(index + 1)];
        return true;
    }

    /// <summary>Puts an object into the clip's pose at that time, without a player. Looping clips repeat.</summary>
    public void Sample(GameObject target, float time)
    {
        RequireAlive();
        ClipSampler.Sample(this, target, loop && length > 0 ? Maths.Repeat(time, length) : time);
    }

    internal static AnimationClip Load(AssetSlot slot, byte[] data)
    {
        var clip = new AnimationClip();
        slot.Publish(clip);
        slot.Reader().Object(clip, data);
        // The keys of model files follow the record as plain numbers.
        var input = new PackedInput(data);
        input.Skip(input.Tag(), slot.Bundle.File.Names);
        foreach (var table in clip.keyTables)
            table.Read(ref input);
        clip.Complete();
        return clip;
    }

    private void Complete()
    {
        if (length <= 0)
        {
            foreach (var table in keyTables)
                length = Math.Max(length, table.End);
            foreach (var track in tracks)
                length = Math.Max(length, track.End);
        }
        Events = events;
    }
}
