using System;

namespace Brimhold.Engine;

/// <summary>Shows which part of something larger is seen, and moves it.</summary>
public class ScrollBar : TrackHandle
{
    [Stored] private float value;
    [Stored] private float size = 0.2f;
    [Stored] private int steps;

    /// <summary>Raised inside the set, and only on a real change.</summary>
    public UiEvent<float> ValueChanged { get; } = new();

    /// <summary>0 to 1.</summary>
    public float Value { get => value; set => Set(value, true); }

    /// <summary>The visible share, which is the length of the handle.</summary>
    public float Size
    {
        get => size;
        set
        {
            var wanted = Maths.Clamp01(value);
            if (wanted == size)
                return;
            size = wanted;
            Place();
        }
    }

    /// <summary>How many values there are; fewer than two mean any.</summary>
    public int Steps
    {
        get => steps;
        set
        {
            steps = value;
            Set(this.value, true);
        }
    }

    protected override float Position { get => value; set => Value = value; }

    protected override float Share => size;

    protected override float Step => steps > 1 ? 1f / (steps - 1) : 0.1f;

    /// <summary>Changes the value and what is seen of it, without an event.</summary>
    public void SetSilently(float value) => Set(value, false);

    private void Set(float wanted, bool tell)
    {
        if (float.IsNaN(wanted))
            return;
        wanted = Maths.Clamp01(wanted);
        if (steps > 1)
            wanted = MathF.Round(wanted * (steps - 1)) / (steps - 1);
        if (wanted == value)
            return;
        value = wanted;
        Place();
        if (tell)
            ValueChanged.Raise(wanted);
    }
}
