using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>A track of a timeline as its players see it: what can be bound to it, by name.</summary>
public readonly record struct TimelineOutput(string Name, TimelineTrack Track);

/// <summary>Tracks that run side by side. A <see cref="Director"/> plays them and knows which objects they mean.</summary>
public sealed class Timeline : DataAsset
{
    [Stored] private TimelineTrack[] tracks = [];
    [Stored] private float length;

    private readonly HashSet<string> reported = [];

    private Timeline()
    {
    }

    /// <param name="length">Seconds; 0 lasts until the last clip or signal is over.</param>
    public Timeline(string name, float length, params TimelineTrack[] tracks)
    {
        Name = name;
        this.length = length;
        this.tracks = tracks;
        OnEnable();
    }

    public IReadOnlyList<TimelineTrack> Tracks => tracks;

    /// <summary>One for each track, in their order. A new array at each call.</summary>
    public TimelineOutput[] Outputs => Array.ConvertAll(tracks, t => new TimelineOutput(t.name, t));

    /// <summary>Seconds.</summary>
    public float Duration => length;

    protected internal override void OnEnable()
    {
        if (length <= 0)
            length = tracks.Select(t => t.End).DefaultIfEmpty().Max();
        if (tracks.GroupBy(t => t.name).FirstOrDefault(g => g.Count() > 1) is { } twice)
            EngineLog.Warn($"The timeline \"{Name}\" has several tracks called \"{twice.Key}\"; only one of them can be bound by its name");
    }

    /// <summary>Tells something that is wrong with the timeline once, however often it is played.</summary>
    internal void Report(string fault)
    {
        if (reported.Add(fault))
            EngineLog.Warn($"The timeline \"{Name}\" {fault}");
    }
}

/// <summary>A stretch of a track.</summary>
[Serializable]
public class TimelineClip
{
    /// <summary>What the clip is shown and found as.</summary>
    public string name = "";

    /// <summary>Seconds from the timeline's start.</summary>
    public float start;

    public float duration = 1;

    public float End => start + duration;

    public bool Contains(double time) => time >= start && time < End;
}

/// <summary>One line of a timeline. Its name is unique there.</summary>
[Serializable]
public abstract class TimelineTrack
{
    public string name = "";
    public bool muted;

    /// <summary>In the order in which they are stored.</summary>
    public abstract IReadOnlyList<TimelineClip> Clips { get; }

    internal virtual float End => Clips.Select(c => c.End).DefaultIfEmpty().Max();

    internal abstract TrackPlayer Play(Director director);
}

/// <summary>Plays one track for one director.</summary>
internal abstract class TrackPlayer(TimelineTrack track, Director director)
{
    protected TimelineTrack Track => track;

    protected Director Director => director;

    private bool missed;

    /// <summary>The object that is bound to the track; none is told once, and the track does nothing.</summary>
    protected GameObject? Target
    {
        get
        {
            if (ObjectOf(director.GetBinding(track)) is { } target)
                return target;
            if (!missed)
                director.Timeline!.Report($"has nothing bound to its track \"{track.name}\"");
            missed = true;
            return null;
        }
    }

    /// <summary>An object may be named by any of its components.</summary>
    protected static GameObject? ObjectOf(EngineObject? link) => link switch
    {
        { destroyed: true } => null,
        Component component => component.GameObject,
        _ => link as GameObject,
    };

    /// <summary>The last moment of a timeline belongs to the clips that end with it.</summary>
    protected bool IsInside(TimelineClip clip, double time) => clip.Contains(time) || time >= director.Duration && time >= clip.start && clip.End >= time;

    /// <summary>Shows the track at the director's time.</summary>
    public abstract void Show(in TimelineStep step);

    /// <summary>The director stands still or goes on again.</summary>
    public virtual void SetPaused(bool paused)
    {
    }

    public virtual void Stop()
    {
    }
}

/// <summary>How far a timeline has moved since it was shown last.</summary>
/// <param name="WithFirst">The moment <paramref name="From"/> itself has not been shown yet.</param>
internal readonly record struct TimelineStep(double From, double To, bool WithFirst)
{
    public bool Passes(float moment) => moment > From && moment <= To || WithFirst && moment == (float)From;
}
