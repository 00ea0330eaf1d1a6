using System;

namespace Brimhold.Engine;

/// <summary>Plays one layer of a controller for one animator: its state, and the next one while it fades in.</summary>
internal sealed class LayerPlayer(ControllerLayer layer, Rig rig)
{
    private readonly ClipMixer mixer = new(rig);
    private int state = -1, next = -1;

    public float Weight { get; set; } = layer.Weight;

    public bool[]? Mask { get; } = layer.MaskOf(rig);

    public ControllerLayer Layer => layer;

    public StateInfo Current => InfoOf(state, in mixer.Head);

    /// <summary>What is being faded in; nothing most of the time.</summary>
    public StateInfo Next => InfoOf(next, in mixer.NextHead);

    public AnimationClip? CurrentClip => mixer.Head.Clip;

    public AnimationClip? NextClip => next < 0 ? null : mixer.NextHead.Clip;

    public void Start() => Play(layer.Start, 0);

    public void Play(int wanted, double time)
    {
        state = wanted;
        next = -1;
        mixer.Play(HeadOf(wanted, time));
    }

    /// <param name="time">Where the next state begins, as a part of its length.</param>
    public void Fade(int wanted, float seconds, double time, RigBinding binding)
    {
        if (seconds <= 0 || state < 0)
        {
            Play(wanted, time);
        }
        else if (next == wanted)
        {
            // Callers may lead a state through its time by asking for the same fade in every frame.
            mixer.ContinueFade(HeadOf(wanted, time), seconds);
        }
        else
        {
            next = wanted;
            mixer.Fade(HeadOf(wanted, time), seconds, binding);
        }
    }

    /// <returns>false when the pose stays the same</returns>
    public bool Advance(float seconds, Animator owner)
    {
        if (state < 0)
            return false;
        var before = mixer.Running.Time;
        var moved = mixer.Advance(seconds, owner.GameObject);
        if (next >= 0 && !mixer.IsFading)
            (state, next) = (next, -1);
        return FollowWays(before, owner) || moved;
    }

    public void Sample(Pose pose, Pose scratch, RigBinding binding) => mixer.Sample(pose, scratch, binding);

    /// <summary>Seconds that the state takes at its own speed.</summary>
    public float LengthOf(int index) => HeadOf(index, 0).Length;

    private bool FollowWays(double before, Animator owner)
    {
        var running = next >= 0 ? next : state;
        foreach (var way in layer.Ways)
        {
            // From any state, only a trigger may begin the running one again; a flag would do so in every frame.
            if (way.From >= 0 ? way.From != running : way.To == running && !way.HasTrigger)
                continue;
            if (!HasReached(way.Source, before) || !owner.Meets(way.Conditions))
                continue;
            owner.UseTriggers(way.Conditions);
            Fade(way.To, way.Source.seconds, way.Source.offset, owner.Binding);
            return true;
        }
        return false;
    }

    private bool HasReached(AnimatorTransition way, double before)
    {
        // A way without any condition is taken at the state's end.
        var part = way.exitTime < 0 && way.conditions.Length == 0 ? 1 : way.exitTime;
        if (part < 0)
            return true;
        ref var running = ref mixer.Running;
        // A looping state passes the moment once in each round.
        return running.IsLooping ? Math.Floor(running.Time - part) > Math.Floor(before - part) : running.Time >= part;
    }

    private Playhead HeadOf(int index, double time)
    {
        var wanted = layer.States[index];
        return new Playhead(wanted.clip, rig.IndexOf(wanted.clip), time, wanted.speed);
    }

    private StateInfo InfoOf(int index, in Playhead at) =>
        index < 0 ? default : new StateInfo(layer.HashOf(index), (float)at.Time, at.Length, at.IsLooping);
}

/// <summary>A state as it plays.</summary>
/// <param name="Hash">Of its name, see <see cref="Animator.HashOf"/>; 0 when there is none.</param>
/// <param name="NormalizedTime">In lengths of the state: 1 is its end, and looping states go on from there.</param>
/// <param name="Length">Seconds at speed 1.</param>
public readonly record struct StateInfo(int Hash, float NormalizedTime, float Length, bool IsLooping)
{
    public bool Is(string state) => Hash != 0 && Hash == Animator.HashOf(state);
}
