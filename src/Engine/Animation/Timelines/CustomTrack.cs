using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Something that a timeline's behaviour tells the bound object. Subclasses carry what there is to say.</summary>
public class TimelineNotice;

/// <summary>A component that hears the notices of timelines.</summary>
public interface INoticeReceiver
{
    void OnNotice(TimelineNotice notice, Director director);
}

/// <summary>A clip with a behaviour of the client's own. The clip is shared by all directors that play it, the behaviour isn't.</summary>
[Serializable]
public abstract class CustomClip : TimelineClip
{
    public abstract TimelineBehaviour CreateBehaviour();
}

/// <summary>What a custom clip does while a director plays it.</summary>
public abstract class TimelineBehaviour
{
    /// <summary>The director has begun; the clip's own time may be still to come.</summary>
    protected internal virtual void OnGraphStart(TimelineContext context)
    {
    }

    protected internal virtual void OnGraphStop(TimelineContext context)
    {
    }

    /// <summary>The clip begins, or goes on after a pause.</summary>
    protected internal virtual void OnPlay(TimelineContext context)
    {
    }

    /// <summary>The clip is over, or the director pauses or stops within it.</summary>
    protected internal virtual void OnPause(TimelineContext context)
    {
    }

    /// <summary>Each time the clip is shown, also with a time that somebody has set.</summary>
    protected internal virtual void OnFrame(TimelineContext context)
    {
    }
}

/// <summary>Where a custom clip is and what it may use.</summary>
public sealed class TimelineContext
{
    internal TimelineContext(Director director, CustomClip clip)
    {
        Director = director;
        Clip = clip;
    }

    public Director Director { get; }

    public CustomClip Clip { get; }

    /// <summary>The object that is bound to the track, if any.</summary>
    public GameObject? Target { get; internal set; }

    /// <summary>Seconds since the clip's start.</summary>
    public double Time { get; internal set; }

    /// <summary>The object that the director knows by that name; null when it isn't there or is something else.</summary>
    public T? Resolve<T>(string reference) where T : class
    {
        var found = Director.GetReference(reference);
        if (found is null || found.IsDestroyed)
            return null;
        return found as T ?? (found as GameObject)?.GetComponent<T>();
    }

    /// <summary>Tells every receiver on the bound object; without one, on the director's own.</summary>
    public void Push(TimelineNotice notice) => Director.Push(notice, Target);
}

/// <summary>Plays clips of the client's own kinds. A subclass only gives the track a name of its own.</summary>
[Serializable]
public class CustomTrack : TimelineTrack
{
    public CustomClip[] clips = [];

    public override IReadOnlyList<TimelineClip> Clips => clips;

    internal override TrackPlayer Play(Director director) => new Player(this, director);

    private sealed class Player : TrackPlayer
    {
        private readonly (TimelineContext Context, TimelineBehaviour Behaviour)[] entries;
        private readonly bool[] running;
        private bool paused;

        public Player(CustomTrack track, Director director) : base(track, director)
        {
            entries = Array.ConvertAll(track.clips, c => (new TimelineContext(director, c), c.CreateBehaviour()));
            running = new bool[entries.Length];
            foreach (var (context, behaviour) in entries)
            {
                context.Target = Bound;
                behaviour.OnGraphStart(context);
            }
        }

        /// <summary>Clips of the client's own may well do without an object.</summary>
        private GameObject? Bound => Director.GetBinding(Track) is null ? null : Target;

        public override void Show(in TimelineStep step)
        {
            for (var i = 0; i < entries.Length; i++)
            {
                var (context, behaviour) = entries[i];
                var isInside = IsInside(context.Clip, step.To);
                context.Target = Bound;
                context.Time = Math.Clamp(step.To - context.Clip.start, 0, context.Clip.duration);
                Run(i, isInside && !paused);
                if (isInside)
                    behaviour.OnFrame(context);
            }
        }

        public override void SetPaused(bool value)
        {
            paused = value;
            for (var i = 0; i < entries.Length; i++)
                Run(i, !paused && IsInside(entries[i].Context.Clip, Director.Time));
        }

        public override void Stop()
        {
            for (var i = 0; i < entries.Length; i++)
            {
                Run(i, false);
                entries[i].Behaviour.OnGraphStop(entries[i].Context);
            }
        }

        private void Run(int index, bool wanted)
        {
            if (running[index] == wanted)
                return;
            running[index] = wanted;
            var (context, behaviour) = entries[index];
            if (wanted)
                behaviour.OnPlay(context);
            else
                behaviour.OnPause(context);
        }
    }
}
