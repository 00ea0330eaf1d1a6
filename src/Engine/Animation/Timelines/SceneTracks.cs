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

        public override void Show(in TimelineStep step)
        {
            foreach (var signal in signals)
            {
                if (!step.Passes(signal.time))
                    continue;
                var target = Director.GetBinding(Track) is null ? Director.GameObject : Target;
                if (target is not null)
                    NamedCall.Send(target, signal, Director.Timeline!);
            }
        }
    }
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
        private readonly GameObject?[] controlled = new GameObject?[track.clips.Length];
        private readonly Director[][] directors = new Director[track.clips.Length][];

        public override void Show(in TimelineStep step)
        {
            for (var i = 0; i < controlled.Length; i++)
            {
                var clip = track.clips[i];
                if (!IsInside(clip, step.To))
                {
                    Release(i);
                    continue;
                }
                if (controlled[i] is null && !Take(i, clip))
                    continue;
                foreach (var inner in directors[i])
                    inner.Follow(step.From - clip.start, step.To - clip.start, step.WithFirst);
            }
        }

        public override void Stop()
        {
            for (var i = 0; i < controlled.Length; i++)
                Release(i);
        }

        private bool Take(int index, ControlClip clip)
        {
            var target = Director.GetReference(clip.source) switch
            {
                GameObject item => item,
                Component component => component.GameObject,
                _ => null,
            };
            if (!target)
            {
                Director.Timeline!.Report($"has no object for its clip \"{clip.name}\", which wants \"{clip.source}\"");
                return false;
            }
            target.SetActive(true);
            controlled[index] = target;
            directors[index] = Array.FindAll(target.GetComponentsInChildren<Director>(), d => !ReferenceEquals(d, Director));
            foreach (var inner in directors[index])
                inner.Stop();
            return true;
        }

        private void Release(int index)
        {
            if (controlled[index] is { destroyed: false } target)
                target.SetActive(false);
            controlled[index] = null;
        }
    }
}
