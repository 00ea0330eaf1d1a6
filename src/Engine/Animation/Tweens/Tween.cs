using System;

namespace Brimhold.Engine;

/// <summary>
/// Changes something over time, from the frame in which it is made. It is over when its end is reached, unless it is kept, and
/// when the object that it changes or is bound to is destroyed.
/// </summary>
public abstract class Tween : IStepped
{
    private readonly EngineObject? changed;
    private EngineObject? bound;
    private Ease ease;
    private Curve? curve;
    private float elapsed, delay;
    private int rounds = 1;
    private bool backAndForth, kept, unscaled, begun;
    private Action? onUpdate, onComplete;

    /// <param name="changed">Ends the tween when it is destroyed, and finds it in <see cref="Tweens.Kill"/>.</param>
    private protected Tween(float seconds, EngineObject? changed)
    {
        Duration = MathF.Max(0, seconds);
        this.changed = changed;
        IsPlaying = IsAlive = true;
        AnimationSystem.Tweens.Add(this);
    }

    int IStepped.StepSlot { get; set; } = -1;

    /// <summary>Seconds of one round, without the delay.</summary>
    public float Duration { get; }

    /// <summary>A tween that is over can't be played again.</summary>
    public bool IsAlive { get; private set; }

    public bool IsPlaying { get; private set; }

    public bool IsComplete { get; private set; }

    public object? Id { get; private set; }

    /// <summary>Besides the object that is changed.</summary>
    public object? Target { get; private set; }

    /// <param name="number">See <see cref="Ease"/>; 0 is the usual one.</param>
    public Tween SetEase(int number) => SetEase((Ease)number);

    public Tween SetEase(Ease kind)
    {
        (ease, curve) = (kind, null);
        return this;
    }

    /// <param name="way">From time 0 to 1; null or one without keys leaves the usual ease.</param>
    public Tween SetEase(Curve? way)
    {
        (ease, curve) = (Ease.Default, way is { KeyCount: > 0 } ? way : null);
        return this;
    }

    public Tween SetDelay(float seconds)
    {
        delay = MathF.Max(0, seconds);
        return this;
    }

    /// <param name="count">How often it runs; below 0 without end.</param>
    /// <param name="thereAndBack">Every second round runs backwards.</param>
    public Tween SetRounds(int count, bool thereAndBack = false)
    {
        rounds = count == 0 ? 1 : count;
        backAndForth = thereAndBack;
        return this;
    }

    public Tween SetId(object? id)
    {
        Id = id;
        return this;
    }

    public Tween SetTarget(object? target)
    {
        Target = target;
        return this;
    }

    /// <summary>Ends the tween when that object is destroyed.</summary>
    public Tween BindTo(EngineObject? owner)
    {
        bound = owner;
        return this;
    }

    /// <summary>Keeps the tween at its end, so that it can be restarted.</summary>
    public Tween Keep()
    {
        kept = true;
        return this;
    }

    /// <summary>Runs on while game time stands still.</summary>
    public Tween IgnoreTimeScale()
    {
        unscaled = true;
        return this;
    }

    /// <summary>Adds a call after each change.</summary>
    public Tween OnUpdate(Action? call)
    {
        onUpdate += call;
        return this;
    }

    /// <summary>Adds a call at the end of the last round.</summary>
    public Tween OnComplete(Action? call)
    {
        onComplete += call;
        return this;
    }

    public void Play() => IsPlaying = IsAlive && !IsComplete;

    public void Pause() => IsPlaying = false;

    /// <summary>Plays from the start.</summary>
    public void Restart(bool withDelay = true)
    {
        Rewind(withDelay);
        Play();
    }

    /// <summary>Lets one that was ended be played again, from where it once began.</summary>
    internal void Revive()
    {
        IsAlive = true;
        AnimationSystem.Tweens.Add(this);
    }

    /// <summary>Goes back to the start and waits there.</summary>
    public void Rewind(bool withDelay = true)
    {
        if (!IsAlive)
            return;
        elapsed = withDelay ? 0 : delay;
        IsPlaying = IsComplete = false;
        if (begun && !IsOrphan)
            Apply(0);
    }

    /// <summary>Jumps to the end. A tween without end stays where it is.</summary>
    public void Complete(bool callBack = true)
    {
        if (!IsAlive || IsComplete || rounds < 0 || IsOrphan)
            return;
        Finish(callBack);
    }

    /// <param name="complete">Jumps to the end first, without the call that belongs to it.</param>
    public void Kill(bool complete = false)
    {
        if (complete)
            Complete(callBack: false);
        IsAlive = IsPlaying = false;
        AnimationSystem.Tweens.Remove(this);
    }

    /// <summary>Remembers where the change starts from.</summary>
    private protected abstract void Begin();

    /// <param name="part">Of the way; may lie beyond 0 and 1.</param>
    private protected abstract void Apply(float part);

    internal bool Is(object key) => ReferenceEquals(this, key) || ReferenceEquals(changed, key) || IsSame(Id, key) || IsSame(Target, key);

    /// <summary>All destroyed objects equal each other, so here only the very same one counts.</summary>
    private static bool IsSame(object? own, object key) => key is EngineObject ? ReferenceEquals(own, key) : Equals(own, key);

    private bool IsOrphan => changed is { destroyed: true } || bound is { destroyed: true };

    void IStepped.Step()
    {
        if (IsOrphan)
        {
            Kill();
            return;
        }
        if (!IsPlaying)
            return;
        elapsed += unscaled ? Time.UnscaledDeltaTime : Time.DeltaTime;
        if (elapsed < delay)
            return;
        try
        {
            Move(elapsed - delay);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"a tween of {changed?.ToString() ?? Id ?? "a value"}, which ends now");
            Kill();
        }
    }

    private void Move(float time)
    {
        var round = Duration > 0 ? Math.Floor(time / Duration) : rounds < 0 ? 0 : rounds;
        if (rounds > 0 && round >= rounds)
        {
            Finish(callBack: true);
            return;
        }
        BeginOnce();
        Apply(PartAt(Duration > 0 ? (float)(time / Duration - round) : 1, round));
        onUpdate?.Invoke();
    }

    private void Finish(bool callBack)
    {
        BeginOnce();
        Apply(PartAt(1, rounds - 1));
        IsComplete = true;
        IsPlaying = false;
        if (callBack)
            onUpdate?.Invoke();
        if (callBack)
            onComplete?.Invoke();
        // The call may have started it again.
        if (!kept && IsComplete)
            Kill();
    }

    private void BeginOnce()
    {
        if (begun)
            return;
        begun = true;
        Begin();
    }

    private float PartAt(float time, double round)
    {
        if (backAndForth && round % 2 == 1)
            time = 1 - time;
        return curve?.Evaluate(time) ?? Easing.Apply(ease, time);
    }
}

/// <summary>Changes one value evenly from what it is at the start, or from a given one.</summary>
internal sealed class ValueTween<T>(float seconds, EngineObject? changed, Func<T>? read, Action<T> write, T to, Func<T, T, float, T> blend) : Tween(seconds, changed)
{
    public T From { get; set; } = default!;

    private protected override void Begin()
    {
        if (read is not null)
            From = read();
    }

    private protected override void Apply(float part) => write(blend(From, to, part));
}
