using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>A clip as a <see cref="ClipPlayer"/> plays it. Setting time and speed counts at once, also while it doesn't play.</summary>
public sealed class ClipState
{
    internal readonly int index;
    internal double place;
    private readonly ClipPlayer player;

    internal ClipState(ClipPlayer player, AnimationClip clip, int index)
    {
        this.player = player;
        Name = clip.Name;
        Clip = clip;
        this.index = index;
    }

    public string Name { get; }

    public AnimationClip Clip { get; }

    public float Length => Clip.Length;

    /// <summary>Seconds.</summary>
    public float Time
    {
        get => (float)place * Length;
        set => Lead(Length > 0 ? value / Length : 0);
    }

    /// <summary>1 is the end.</summary>
    public float NormalizedTime
    {
        get => (float)place;
        set => Lead(value);
    }

    /// <summary>Below 0 it runs backwards; to begin at its end, set the time too. At 0 it stands, and whoever sets its time leads it.</summary>
    public float Speed { get; set; } = 1;

    private void Lead(double to)
    {
        if (place == to)
            return;
        place = to;
        player.ShowPlace(this);
    }
}

/// <summary>Plays clips by name, without a controller. A clip that doesn't loop leaves its last pose and is rewound.</summary>
public sealed class ClipPlayer : Behaviour, IStepped, IShownLate, IEnumerable<ClipState>
{
    [Stored] private AnimationClip? clip;
    [Stored] private AnimationClip?[] clips = [];
    [Stored] private bool playAutomatically = true;

    private ClipState[]? states;
    private ClipState? current, next;
    private RigBinding? binding;
    private ClipMixer? mixer;
    private bool changed, isListed;

    int IStepped.StepSlot { get; set; } = -1;

    /// <summary>What <see cref="Play()"/> plays. Setting it, and adding clips, ends what plays now.</summary>
    public AnimationClip? Clip
    {
        get => clip;
        set
        {
            clip = value;
            Forget();
        }
    }

    /// <summary>Begins with <see cref="Clip"/> whenever the object becomes active.</summary>
    public bool PlayAutomatically
    {
        get => playAutomatically;
        set => playAutomatically = value;
    }

    public bool IsPlaying => current is not null;

    /// <summary>null when there is no clip of that name.</summary>
    public ClipState? this[string name] => Array.Find(States, s => s.Name == name);

    private ClipState[] States => states ??=
        [.. clips.Prepend(clip).OfType<AnimationClip>().Where(c => !c.IsDestroyed).Distinct().Select((c, i) => new ClipState(this, c, i))];

    public void AddClip(AnimationClip added)
    {
        clips = [.. clips, added];
        Forget();
    }

    public bool Play() => clip != null && Play(clip.Name);

    /// <summary>Goes on if the clip is playing already.</summary>
    /// <returns>false when there is no clip of that name</returns>
    public bool Play(string name) => CrossFade(name, 0);

    public bool CrossFade(string name, float seconds = 0.3f)
    {
        RequireAlive();
        if (this[name] is not { } wanted)
            return false;
        if (wanted == (next ?? current))
            return true;
        Bind();
        // One that came to its end while it faded out is struck anew.
        var isOver = wanted == current && !wanted.Clip.IsLooping && wanted.place >= 1;
        if (isOver)
            wanted.place = 0;
        if (current is null || seconds <= 0)
        {
            mixer!.Play(wanted == current && !isOver ? mixer.Head : HeadOf(wanted));
            // What is cut off begins anew next time, like what has faded out.
            if (wanted != current)
                current?.place = 0;
            next?.place = 0;
            (current, next) = (wanted, null);
        }
        else if (wanted == current)
        {
            mixer!.FadeBack(seconds, binding!);
            if (isOver)
                mixer.NextHead = HeadOf(wanted);
            (current, next) = (next, current);
        }
        else
        {
            mixer!.Fade(HeadOf(wanted), seconds, binding!);
            next?.place = 0;
            next = wanted;
        }
        MarkChanged();
        return true;
    }

    /// <summary>The pose stays; all clips are rewound.</summary>
    public void Stop()
    {
        current = next = null;
        foreach (var state in States)
            state.place = 0;
    }

    public bool IsPlayingClip(string name) => current?.Name == name || next?.Name == name;

    public IEnumerator<ClipState> GetEnumerator() => ((IEnumerable<ClipState>)States).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Somebody has led a clip to another place.</summary>
    internal void ShowPlace(ClipState state)
    {
        if (state == current || state == next)
            MarkChanged();
    }

    protected internal override void OnSwitchedOn()
    {
        AnimationSystem.Players.Add(this);
        if (playAutomatically)
            Play();
    }

    protected internal override void OnSwitchedOff()
    {
        AnimationSystem.Players.Remove(this);
        Stop();
    }

    void IStepped.Step() => Step(Time.DeltaTime);

    void IShownLate.ShowLate()
    {
        isListed = false;
        if (changed && isOn)
            Step(0);
    }

    private void Step(float seconds)
    {
        if (current is null)
            return;
        // Code may have set them since the last frame.
        Lead(ref mixer!.Head, current);
        if (next is not null)
            Lead(ref mixer.NextHead, next);
        var moved = mixer.Advance(seconds, GameObject) || changed;
        changed = false;
        current.place = mixer.Head.Time;
        if (next is not null)
        {
            next.place = mixer.Running.Time;
            if (!mixer.IsFading)
            {
                current.place = 0;
                (current, next) = (next, null);
            }
        }
        if (moved)
        {
            var pose = AnimationSystem.Scratch[0];
            binding!.StartPose(pose);
            mixer.Sample(pose, AnimationSystem.Scratch[1], binding);
            binding.Write(pose);
        }
        if (next is null && !current.Clip.IsLooping && (current.Speed < 0 ? current.place <= 0 : current.Speed > 0 && current.place >= 1))
            Stop();
    }

    private static void Lead(ref Playhead head, ClipState state)
    {
        head.Speed = state.Speed;
        if (head.Time != state.place)
            head.Seek(state.place);
    }

    private static Playhead HeadOf(ClipState state) => new(state.Clip, state.index, state.place, state.Speed);

    private void Bind()
    {
        if (binding is not null)
            return;
        binding = new RigBinding(Rig.For([.. States.Select(s => s.Clip)]), GameObject);
        mixer = new ClipMixer(binding.Rig);
    }

    private void Forget()
    {
        current = next = null;
        states = null;
        binding = null;
    }

    private void MarkChanged()
    {
        changed = true;
        if (!isListed)
            AnimationSystem.Changed.Add(this);
        isListed = true;
    }
}
