using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>Makes the bound object active while one of its clips lasts, and inactive otherwise.</summary>
[Serializable]
public sealed class ActivationTrack : TimelineTrack
{
    public TimelineClip[] clips = [];

    public override IReadOnlyList<TimelineClip> Clips => clips;

    internal override TrackPlayer Play(Director director) => new Player(this, director);

    private sealed class Player(ActivationTrack track, Director director) : TrackPlayer(track, director)
    {
        public override void Show(in TimelineStep step)
        {
            var isActive = false;
            foreach (var clip in track.clips)
                isActive |= IsInside(clip, step.To);
            Target?.SetActive(isActive);
        }
    }
}

/// <summary>Calls methods of the bound object's components, or of the director's own object when nothing is bound.</summary>
[Serializable]
public sealed class SignalTrack : TimelineTrack
{
    public ClipEvent[] signals = [];

    public override IReadOnlyList<TimelineClip> Clips => [];

    internal override float End => signals.Select(s => s.time).DefaultIfEmpty().Max();

    internal override TrackPlayer Play(Director director) => new Player(this, director);

    private sealed class Player(SignalTrack track, Director director) : TrackPlayer(track, director)
    {
        private readonly ClipEvent[] signals = [.. track.signals.OrderBy(s => s.time)];
        private bool isOver;

        public override void Show(in TimelineStep step)
        {
            foreach (var signal in signals)
            {
                if (!step.Passes(signal.time))
                    continue;
                var target = Director.GetBinding(Track) is null ? Director.GameObject : Target;
                if (target is not null)
                    NamedCall.Send(target, signal, Director.Timeline!);
                // It may have stopped the timeline or led it elsewhere. In a slow frame others would follow that nobody should hear any more.
                if (isOver || Director.Time != step.To)
                    return;
            }
        }

        public override void Stop() => isOver = true;
    }
}

/// <summary>A component that a timeline can lead through its time, in place of the frames' clock.</summary>
internal interface ITimeFollower
{
    void BeginFollowing();

    /// <summary>Moves on from one time to another, in seconds since it began to follow.</summary>
    /// <param name="jump">Somebody has set the time: what lies before it is left out.</param>
    void Follow(double from, double to, bool jump);

    void EndFollowing();
}

/// <summary>A stretch in which an object is active and follows the timeline: its effects, and directors of its own.</summary>
[Serializable]
public sealed class ControlClip : TimelineClip
{
    /// <summary>The name by which the director knows the object, see <see cref="Director.SetReference"/>.</summary>
    public string source = "";
}

[Serializable]
public sealed class ControlTrack : TimelineTrack
{
    public ControlClip[] clips = [];

    public override IReadOnlyList<TimelineClip> Clips => clips;

    internal override TrackPlayer Play(Director director) => new Player(this, director);

    private sealed class Player(ControlTrack track, Director director) : TrackPlayer(track, director)
    {
        /// <summary>By their starts: an object that several of them hold follows the last one.</summary>
        private readonly ControlClip[] clips = [.. track.clips.OrderBy(c => c.start)];
        private readonly GameObject?[] controlled = new GameObject?[track.clips.Length];
        private readonly ITimeFollower[][] followers = new ITimeFollower[track.clips.Length][];
        private readonly bool[] missed = new bool[track.clips.Length];

        public override void Show(in TimelineStep step)
        {
            for (var i = 0; i < clips.Length; i++)
            {
                if (!IsInside(clips[i], step.To))
                    Release(i);
                else if (controlled[i] is null)
                    Take(i, clips[i]);
            }
            for (var i = 0; i < clips.Length; i++)
            {
                if (controlled[i] is not { } target || LastHolder(target) != i)
                    continue;
                foreach (var follower in followers[i])
                {
                    if (follower is Component { destroyed: false })
                        follower.Follow(step.From - clips[i].start, step.To - clips[i].start, step.WithFirst);
                }
            }
        }

        public override void Stop()
        {
            for (var i = 0; i < controlled.Length; i++)
                Release(i);
        }

        /// <returns>-1 when no clip holds it</returns>
        private int LastHolder(GameObject target)
        {
            var index = controlled.Length - 1;
            while (index >= 0 && !ReferenceEquals(controlled[index], target))
                index--;
            return index;
        }

        private void Take(int index, ControlClip clip)
        {
            if (ObjectOf(Director.GetReference(clip.source)) is not { } target)
            {
                if (!missed[index])
                    Director.Timeline!.Report($"has no object for its clip \"{clip.name}\", which wants \"{clip.source}\"");
                missed[index] = true;
                return;
            }
            target.SetActive(true);
            controlled[index] = target;
            followers[index] = Array.FindAll(target.GetComponentsInChildren<ITimeFollower>(), f => !ReferenceEquals(f, Director));
            foreach (var follower in followers[index])
                follower.BeginFollowing();
        }

        private void Release(int index)
        {
            if (controlled[index] is not { } target)
                return;
            controlled[index] = null;
            if (LastHolder(target) >= 0)
                return;
            foreach (var follower in followers[index])
            {
                if (follower is Component { destroyed: false })
                    follower.EndFollowing();
            }
            if (!target.destroyed)
                target.SetActive(false);
        }
    }
}
