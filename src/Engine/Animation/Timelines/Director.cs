using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

public enum DirectorState
{
    Stopped,
    Playing,
    Paused,
}

/// <summary>What a timeline does when it has reached its end.</summary>
public enum TimelineEnd
{
    Stop,
    Repeat,
    /// <summary>The last moment stays until somebody stops the director.</summary>
    Hold,
}

/// <summary>Something that a timeline refers to by a name: the object of a track, or one that a clip works with.</summary>
[Serializable]
public struct DirectorLink(string name, EngineObject? target)
{
    public string name = name;
    public EngineObject? target = target;
}

/// <summary>
/// Plays a timeline with the objects of its scene. Between the updates and the late updates of a frame it moves on; setting the
/// time and calling <see cref="Evaluate"/> shows a moment at once.
/// </summary>
public sealed class Director : Behaviour, IStepped, ITimeFollower
{
    [Stored] private Timeline? timeline;
    [Stored] private bool playOnEnable = true;
    [Stored] private TimelineEnd atEnd;
    [Stored] private DirectorLink[] bindings = [];
    [Stored] private DirectorLink[] references = [];

    private readonly Dictionary<TimelineTrack, EngineObject?> bound = [];
    private TrackPlayer[]? players;
    private double time, shown;
    private bool jumped = true, showing, playWanted;

    /// <summary>Raised by <see cref="Play()"/> and <see cref="Resume"/>.</summary>
    public event Action<Director>? Played;

    public event Action<Director>? Paused;

    /// <summary>Raised once for each playing, when it is stopped or has reached its end.</summary>
    public event Action<Director>? Stopped;

    int IStepped.StepSlot { get; set; } = -1;

    public DirectorState State { get; private set; }

    /// <summary>Setting another one stops what plays.</summary>
    public Timeline? Timeline
    {
        get => timeline;
        set
        {
            if (ReferenceEquals(timeline, value))
                return;
            Stop();
            timeline = value;
        }
    }

    public bool PlayOnEnable
    {
        get => playOnEnable;
        set => playOnEnable = value;
    }

    public TimelineEnd AtEnd
    {
        get => atEnd;
        set => atEnd = value;
    }

    /// <summary>Seconds. Signals that lie between the old and the new time are left out.</summary>
    public double Time
    {
        get => time;
        set => JumpTo(Math.Clamp(value, 0, Duration));
    }

    /// <summary>Seconds.</summary>
    public double Duration => timeline is { } known ? known.Duration : 0;

    /// <summary>Begins at the present time, or goes on after a pause.</summary>
    public void Play()
    {
        RequireAlive();
        if (!isOn)
        {
            // It begins when it is shown, or has come to life: other components of a new object may ask sooner.
            playWanted = true;
            return;
        }
        if (!timeline || State == DirectorState.Playing)
            return;
        Prepare();
        if (State == DirectorState.Paused)
            SetPaused(false);
        State = DirectorState.Playing;
        AnimationSystem.Directors.Add(this);
        Raise(Played);
    }

    public void Play(Timeline next)
    {
        Stop();
        timeline = next;
        Play();
    }

    public void Pause()
    {
        if (State != DirectorState.Playing)
            return;
        State = DirectorState.Paused;
        SetPaused(true);
        Raise(Paused);
    }

    public void Resume()
    {
        if (State == DirectorState.Paused)
            Play();
    }

    /// <summary>What the timeline has done stays; it begins anew next time.</summary>
    public void Stop()
    {
        var ending = players;
        players = null;
        playWanted = false;
        JumpTo(0);
        foreach (var player in ending ?? [])
            Guarded(player, static (p, _) => p.Stop(), default);
        if (State == DirectorState.Stopped)
            return;
        State = DirectorState.Stopped;
        AnimationSystem.Directors.Remove(this);
        Raise(Stopped);
    }

    /// <summary>Shows the present time now, also when nothing plays. A playing or paused director that is at its end stops.</summary>
    public void Evaluate()
    {
        RequireAlive();
        // A timeline's own clips may ask for it; they are being shown already.
        if (!timeline || showing)
            return;
        Prepare();
        if (Show() && State != DirectorState.Stopped && time >= Duration && atEnd == TimelineEnd.Stop)
            Stop();
    }

    void ITimeFollower.BeginFollowing() => Stop();

    void ITimeFollower.EndFollowing() => Stop();

    void ITimeFollower.Follow(double from, double to, bool jump)
    {
        if (!timeline)
            return;
        Prepare();
        from = Math.Clamp(from, 0, Duration);
        // Another clip may have led it meanwhile.
        if (jump || from != shown)
            JumpTo(from);
        time = Math.Clamp(to, 0, Duration);
        Show();
    }

    /// <param name="target">An object or one of its components.</param>
    public void SetBinding(TimelineTrack track, EngineObject? target) => bound[track] = target;

    public EngineObject? GetBinding(TimelineTrack track) => bound.TryGetValue(track, out var target) ? target : Find(bindings, track.name);

    /// <summary>Sets what clips mean by that name.</summary>
    public void SetReference(string name, EngineObject? target)
    {
        var index = Array.FindIndex(references, r => r.name == name);
        if (index < 0)
            references = [.. references, new DirectorLink(name, target)];
        else
            references[index].target = target;
    }

    public EngineObject? GetReference(string name) => Find(references, name);

    /// <summary>Tells every receiver on the object, or on the director's own.</summary>
    public void Push(TimelineNotice notice, GameObject? target = null)
    {
        foreach (var receiver in (target ?? GameObject).GetComponents<INoticeReceiver>())
        {
            try
            {
                receiver.OnNotice(notice, this);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"{receiver.GetType().Name}, which got a notice of the timeline \"{timeline?.Name}\"");
            }
        }
    }

    protected internal override void OnSwitchedOn()
    {
        if (playOnEnable || playWanted)
            Play();
    }

    protected internal override void OnSwitchedOff() => Stop();

    void IStepped.Step()
    {
        if (State != DirectorState.Playing)
            return;
        time += Engine.Time.DeltaTime;
        if (time < Duration)
        {
            Show();
            return;
        }
        var over = time - Duration;
        time = Duration;
        if (!Show() || State != DirectorState.Playing)
            return;
        if (atEnd == TimelineEnd.Stop)
        {
            Stop();
        }
        else if (atEnd == TimelineEnd.Repeat)
        {
            JumpTo(0);
            time = Math.Min(over, Duration);
            Show();
        }
    }

    private static EngineObject? Find(DirectorLink[] links, string name)
    {
        foreach (ref readonly var link in links.AsSpan())
        {
            if (link.name == name)
                return link.target;
        }
        return null;
    }

    private void Prepare()
    {
        if (players is not null)
            return;
        // Behaviours that start with the timeline may already ask the director for things.
        players = [];
        var made = new List<TrackPlayer>();
        foreach (var track in timeline!.Tracks)
        {
            if (track.muted)
                continue;
            try
            {
                made.Add(track.Play(this));
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"starting the track \"{track.name}\" of the timeline \"{timeline.Name}\"");
            }
        }
        players = [.. made];
    }

    private void JumpTo(double moment) => (time, shown, jumped) = (moment, moment, true);

    /// <returns>false when a signal has stopped the director, led it elsewhere or given it another timeline</returns>
    private bool Show()
    {
        var step = new TimelineStep(shown, time, jumped);
        (shown, jumped, showing) = (time, false, true);
        var showed = players;
        foreach (var player in showed!)
        {
            if (ReferenceEquals(players, showed) && time == step.To)
                Guarded(player, static (p, s) => p.Show(s), step);
        }
        showing = false;
        return ReferenceEquals(players, showed) && time == step.To;
    }

    private void SetPaused(bool paused)
    {
        foreach (var player in players!)
            Guarded(player, paused ? static (p, _) => p.SetPaused(true) : static (p, _) => p.SetPaused(false), default);
    }

    private void Guarded(TrackPlayer player, Action<TrackPlayer, TimelineStep> work, TimelineStep step)
    {
        try
        {
            work(player, step);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"a track of the timeline \"{timeline?.Name}\" on \"{Name}\"");
        }
    }

    private void Raise(Action<Director>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(this);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"a listener of the director on \"{Name}\"");
            }
        }
    }
}
