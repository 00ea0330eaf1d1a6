using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>A stretch of an animation track: a clip, or a part of one.</summary>
[Serializable]
public sealed class AnimationPart : TimelineClip
{
    public AnimationClip? clip;

    /// <summary>Seconds into the clip at which the part begins.</summary>
    public float offset;

    public float speed = 1;

    /// <summary>Seconds over which the part fades in from the object's own pose. Over an earlier part it fades as long as both last.</summary>
    public float fadeIn;

    /// <summary>Seconds over which it fades out to the object's own pose.</summary>
    public float fadeOut;

    internal double TimeAt(double time) => (Math.Min(time, End) - start) * speed + offset;

    internal float WeightAt(double time, float fadeIn)
    {
        var weight = fadeIn > 0 ? (float)((time - start) / fadeIn) : 1;
        return fadeOut > 0 && time > End - fadeOut ? Math.Min(weight, (float)((End - time) / fadeOut)) : Math.Min(weight, 1);
    }
}

/// <summary>
/// Animates the bound object with clips. Later parts cover earlier ones; in a gap the last one keeps its end pose. Where the
/// object has an animator, the timeline wins.
/// </summary>
[Serializable]
public sealed class AnimationTrack : TimelineTrack
{
    public AnimationPart[] clips = [];

    public override IReadOnlyList<TimelineClip> Clips => clips;

    internal override TrackPlayer Play(Director director) => new Player(this, director);

    private sealed class Player : TrackPlayer
    {
        private readonly AnimationPart[] parts;
        private readonly float[] fadeIns;
        private GameObject? figure;
        private RigBinding? binding;

        public Player(AnimationTrack track, Director director) : base(track, director)
        {
            parts = [.. track.clips.Where(p => p.clip is { IsDestroyed: false }).OrderBy(p => p.start)];
            fadeIns = Array.ConvertAll(parts, p => p.fadeIn);
            for (var i = 1; i < parts.Length; i++)
                fadeIns[i] = Math.Max(fadeIns[i], Math.Min(parts[i - 1].End, parts[i].End) - parts[i].start);
        }

        public override void Show(in TimelineStep step)
        {
            if (parts.Length == 0 || Target is not { } target)
                return;
            if (!ReferenceEquals(figure, target))
            {
                figure = target;
                binding = new RigBinding(Rig.For(Array.ConvertAll(parts, p => p.clip!)), target);
            }
            var pose = AnimationSystem.Scratch[3];
            Begin(step.To, pose);
            for (var i = 0; i < parts.Length; i++)
            {
                if (IsShown(i, step.To))
                    Cover(pose, i, step.To);
                PassEvents(parts[i], step);
            }
            binding!.Write(pose);
        }

        public override void Stop()
        {
            if (figure is { destroyed: false } && figure.GetComponent<Animator>() is { IsActiveAndEnabled: true } animator)
                animator.ShowAgain();
        }

        /// <summary>Whoever blends with the object's own pose must see that of its animator, not the one written here before.</summary>
        private void Begin(double time, Pose pose)
        {
            var blends = false;
            for (var i = 0; i < parts.Length; i++)
                blends |= IsShown(i, time) && parts[i].WeightAt(time, fadeIns[i]) < 1;
            if (blends && figure!.GetComponent<Animator>() is { IsActiveAndEnabled: true, IsInitialised: true } animator)
            {
                animator.ShowAgain();
                binding!.StartFromPresent(pose);
            }
            else
            {
                binding!.StartPose(pose);
            }
        }

        private void Cover(Pose pose, int index, double time)
        {
            var part = parts[index];
            var cover = AnimationSystem.Scratch[0];
            binding!.StartPose(cover);
            binding.Rig.Sample(index, SecondsOf(part.clip!, part.TimeAt(time)), cover);
            pose.Cover(cover, part.WeightAt(time, fadeIns[index]), binding.Rig, null);
        }

        /// <summary>A part counts while it lasts, and after it until another one begins.</summary>
        private bool IsShown(int index, double time)
        {
            var part = parts[index];
            if (time < part.start || part.Contains(time))
                return time >= part.start;
            if (part.fadeOut > 0)
                return false;
            foreach (var other in parts)
            {
                if (other.start <= time && other.End > part.End)
                    return false;
            }
            return true;
        }

        private void PassEvents(AnimationPart part, in TimelineStep step)
        {
            var clip = part.clip!;
            if (clip.EventSpan.Length == 0 || step.To < part.start || step.From > part.End || step.To < step.From)
                return;
            var from = Math.Max(step.From, part.start);
            var length = Playhead.LengthOf(clip);
            Playhead.PassEvents(clip, part.TimeAt(from) / length, part.TimeAt(step.To) / length, step.WithFirst || step.From < part.start, figure!);
        }

        private static float SecondsOf(AnimationClip clip, double time) =>
            clip.IsLooping && clip.Length > 0 ? (float)(time - Math.Floor(time / clip.Length) * clip.Length) : (float)time;
    }
}
