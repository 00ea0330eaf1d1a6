using System;

namespace Brimhold.Engine;

/// <summary>One clip as it runs: where it is, how fast, and which events it passes.</summary>
internal struct Playhead
{
    // A clip that is a single pose must end at some time too.
    private const float ShortestLength = 1f / 60;

    private bool hasMoved;

    public Playhead(AnimationClip? clip, int index, double time, float speed = 1)
    {
        Clip = clip;
        Index = index;
        Time = time;
        Speed = speed;
    }

    public readonly AnimationClip? Clip;

    /// <summary>The clip's place in the rig; -1 without one.</summary>
    public readonly int Index;

    public float Speed;

    /// <summary>In lengths of the clip. Runs on after the end, so that a looping clip's whole part counts its rounds.</summary>
    public double Time { get; private set; }

    /// <summary>Seconds. Nothing at all takes a second.</summary>
    public readonly float Length => Clip is null ? 1 : LengthOf(Clip);

    public void Seek(double time) => Time = time;

    public readonly bool IsLooping => Clip is { IsLooping: true };

    /// <summary>Where in the clip its values are taken from.</summary>
    public readonly float Seconds
    {
        get
        {
            if (!IsLooping)
                return (float)Math.Clamp(Time, 0, 1) * Length;
            return (float)(Time - Math.Floor(Time)) * Length;
        }
    }

    /// <summary>Lets time pass and notes the events that lie on the way, in their order.</summary>
    /// <returns>false when the pose stays the same: the clip stands, or is over</returns>
    public bool Advance(float seconds, GameObject target)
    {
        var from = Time;
        var to = from + (double)seconds * Speed / Length;
        Time = to;
        if (Clip is { EventSpan.Length: > 0 } && (from != to || !hasMoved))
            PassEvents(Clip, from, to, !hasMoved, target);
        var first = !hasMoved;
        hasMoved = true;
        return first || from != to && (IsLooping || Math.Clamp(from, 0, 1) != Math.Clamp(to, 0, 1));
    }

    /// <summary>Notes the events between two moments of a clip, both in lengths. Each moment belongs to the step that reaches it.</summary>
    /// <param name="withFirst">The first moment counts too.</param>
    public static void PassEvents(AnimationClip clip, double from, double to, bool withFirst, GameObject target)
    {
        var events = clip.EventSpan;
        var forward = to >= from;
        double first = 0, last = 0;
        if (clip.IsLooping)
            (first, last) = (Math.Floor(from), Math.Floor(to));
        for (var round = first; forward ? round <= last : round >= last; round += forward ? 1 : -1)
        {
            for (var i = 0; i < events.Length; i++)
            {
                var passed = events[forward ? i : events.Length - 1 - i];
                var at = round + Math.Clamp(passed.time / LengthOf(clip), 0, 1);
                var isOnWay = forward ? at > from && at <= to : at < from && at >= to;
                if (isOnWay || withFirst && at == from)
                    AnimationSystem.Queue(target, clip, passed);
            }
        }
    }

    public static float LengthOf(AnimationClip clip) => MathF.Max(clip.Length, ShortestLength);
}
