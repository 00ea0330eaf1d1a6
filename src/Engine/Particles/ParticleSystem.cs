using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Many small things that are born, move and fade; a <see cref="ParticleRenderer"/> on the same object draws them.
/// It moves on in steps of equal length, whatever the frame rate, so that a seed always gives the same picture.
/// </summary>
[Needs(typeof(ParticleRenderer))]
public sealed partial class ParticleSystem : Behaviour, IStepped, ITimeFollower
{
    internal const float StepSeconds = 0.02f;
    private const int LongestLeap = 10_000;

    private static readonly List<ParticleSystem> reached = [];

    private enum Playing
    {
        No,
        Yes,
        Paused,
    }

    private readonly RandomSource random = new(0);
    private ParticleRenderer? shown;
    private ParticleSystem? driver;
    private Playing state;
    /// <summary>Somebody else says what time it is.</summary>
    private bool led;
    /// <summary>What was before its next step doesn't count.</summary>
    private bool isFresh = true;
    private int presentSeed;
    private double clock;
    private long steps;

    int IStepped.StepSlot { get; set; } = -1;

    public bool IsPlaying => IsDriven ? driver!.IsPlaying : state == Playing.Yes;

    public bool IsPaused => state == Playing.Paused;

    public int ParticleCount => Particles.Count;

    /// <summary>Seconds since it began to play.</summary>
    public float Time
    {
        get => (float)clock;
        set => (clock, steps, isFresh) = (Math.Max(0, value), (long)(Math.Max(0, value) / StepSeconds), true);
    }

    internal ParticleSet Particles { get; } = new();

    internal ParticleTracks Tracks { get; } = new();

    internal ParticleTrails TrailForm => trail;

    internal ParticleCourse Course => course ??= new ParticleCourse(sizeOverLife, colorOverLife);

    /// <summary>The particles are computed up to the end of the present step; what shows now lies so many seconds before it.</summary>
    internal float Ahead => (float)(driver is { destroyed: false } ? driver.Ahead : steps * (double)StepSeconds - clock);

    /// <summary>Begins, or goes on after a pause. What still lives from the last time stays.</summary>
    public void Play(bool withChildren = true)
    {
        RequireAlive();
        foreach (var system in Reach(withChildren))
        {
            if (system.state == Playing.No)
                system.Begin();
            (system.state, system.led) = (Playing.Yes, false);
        }
    }

    /// <summary>Nothing new is born; what lives goes on to its end.</summary>
    public void Stop(bool withChildren = true)
    {
        foreach (var system in Reach(withChildren))
            (system.state, system.led) = (Playing.No, false);
    }

    /// <summary>Removes all that lives.</summary>
    public void Clear(bool withChildren = true)
    {
        foreach (var system in Reach(withChildren))
        {
            system.RemoveAll();
            system.isFresh = true;
        }
    }

    public void Pause(bool withChildren = true)
    {
        foreach (var system in Reach(withChildren))
        {
            if (system.state == Playing.Yes)
                system.state = Playing.Paused;
        }
    }

    /// <summary>Whether something lives or may still be born.</summary>
    public bool IsAlive(bool withChildren = true)
    {
        foreach (var system in Reach(withChildren))
        {
            if (system.Particles.Count > 0 || (system.state != Playing.No && !system.IsDriven && system.MayEmit))
                return true;
        }
        return false;
    }

    /// <summary>
    /// Shows how it looks so many seconds after its beginning, or after now, and stays at that time until it is told the next
    /// or <see cref="Play"/> lets it run on. Told growing times, it only computes what is new.
    /// </summary>
    public void Simulate(float seconds, bool withChildren = true, bool restart = true)
    {
        RequireAlive();
        foreach (var system in Reach(withChildren))
            system.GoTo(restart ? seconds * system.speed : system.clock + seconds * system.speed);
    }

    void ITimeFollower.BeginFollowing() => led = true;

    void ITimeFollower.Follow(double from, double to, bool jump) => GoTo(to * speed);

    void ITimeFollower.EndFollowing() => led = false;

    void IStepped.Step()
    {
        if (led || IsDriven || state == Playing.Paused || (state == Playing.No && !LivesOn))
            return;
        Advance(Engine.Time.DeltaTime * (double)speed);
        if (state == Playing.Yes && !MayEmit && !LivesOn)
            state = Playing.No;
    }

    protected internal override void OnSwitchedOn()
    {
        shown = GetComponent<ParticleRenderer>();
        DriveSubSystems();
        EffectSystem.Systems.Add(this);
        // Whoever paused it before it was there holds it back.
        if (playOnEnable && state != Playing.Paused)
            Play(false);
    }

    protected internal override void OnSwitchedOff()
    {
        EffectSystem.Systems.Remove(this);
        (state, led) = (Playing.No, false);
        RemoveAll();
    }

    /// <summary>Another system tells it when and where to emit, and moves it on.</summary>
    private bool IsDriven => driver is { destroyed: false, isOn: true };

    private bool LivesOn
    {
        get
        {
            if (Particles.Count > 0)
                return true;
            foreach (var sub in subSystems)
            {
                if (sub.system is { destroyed: false, LivesOn: true })
                    return true;
            }
            return false;
        }
    }

    /// <summary>Seconds until nothing is left of a new particle, nor of what the systems below emit for it.</summary>
    private float LongestLife
    {
        get
        {
            var after = 0f;
            foreach (var sub in subSystems)
            {
                if (sub.system is { destroyed: false } system)
                    after = Math.Max(after, system.LongestLife);
            }
            return lifetime.max + after;
        }
    }

    private void DriveSubSystems()
    {
        foreach (var sub in subSystems)
        {
            if (sub.system is { destroyed: false } system)
                system.driver = this;
        }
    }

    /// <summary>The system itself, and those on active objects below it.</summary>
    private List<ParticleSystem> Reach(bool withChildren)
    {
        reached.Clear();
        reached.Add(this);
        if (withChildren)
            ReachBelow(Transform);
        return reached;
    }

    private static void ReachBelow(Transform above)
    {
        for (var i = 0; i < above.ChildCount; i++)
        {
            var child = above.GetChild(i);
            if (!child.GameObject.ActiveSelf)
                continue;
            if (child.GetComponent<ParticleSystem>() is { } system)
                reached.Add(system);
            ReachBelow(child);
        }
    }

    private void Begin()
    {
        presentSeed = autoSeed ? Random.Shared.Next() : seed;
        Rewind();
    }

    private void Rewind()
    {
        random.Seed(presentSeed);
        (clock, steps, owed, owedByWay, isFresh) = (0, 0, 0, 0, true);
        foreach (var sub in subSystems)
        {
            if (sub.system is { destroyed: false } system)
            {
                system.presentSeed = presentSeed;
                system.Rewind();
            }
        }
    }

    private void RemoveAll()
    {
        foreach (var track in Particles.Tracks)
        {
            if (track >= 0)
                Tracks.Release(track);
        }
        Particles.Clear();
        shown?.ParticlesMoved();
    }

    private void GoTo(double time)
    {
        if (IsDriven)
            return;
        if (state == Playing.No)
        {
            RemoveAll();
            Begin();
        }
        // Within the last step it only looks back a little farther.
        else if (time < (steps - 1) * (double)StepSeconds)
        {
            ClearWithSubSystems();
            Rewind();
        }
        (state, led) = (Playing.Yes, true);
        Advance(time - clock);
    }

    private void ClearWithSubSystems()
    {
        RemoveAll();
        foreach (var sub in subSystems)
        {
            if (sub.system is { destroyed: false } system)
                system.ClearWithSubSystems();
        }
    }

    private void Advance(double seconds)
    {
        var before = clock;
        var place = Transform.Position;
        clock = Math.Clamp(clock + seconds, 0, int.MaxValue); // beyond, steps can't be counted
        // After a leap of minutes nobody can tell how they began.
        steps = Math.Max(steps, (long)(clock / StepSeconds) - LongestLeap);
        if (isFresh)
        {
            isFresh = false;
            // Whoever makes an effect puts it where it belongs afterwards, and it hasn't flown there.
            lastPlace = emittedFrom = place;
            if (IsWarm && state != Playing.No)
                steps -= (long)Math.Clamp(LongestLife / StepSeconds, 0, LongestLeap);
        }
        for (; steps * (double)StepSeconds <= clock; steps++)
        {
            // The object has moved evenly since the last frame; the step's end may lie a little ahead of now.
            var part = seconds > 0 ? (float)(((steps + 1) * (double)StepSeconds - before) / seconds) : 1;
            Run(Vector3.LerpUnclamped(lastPlace, place, Math.Clamp(part, 0, 2)));
        }
        lastPlace = place;
        Show();
    }

    private void Show()
    {
        shown?.ParticlesMoved();
        foreach (var sub in subSystems)
        {
            if (sub.system is { destroyed: false } system)
                system.Show();
        }
    }
}
