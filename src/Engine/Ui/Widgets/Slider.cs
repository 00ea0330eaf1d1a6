using System;

namespace Brimhold.Engine;

/// <summary>Lets the player choose a number between two others.</summary>
public class Slider : TrackHandle
{
    [Stored] private RectTransform? fill;
    [Stored] private float minValue;
    [Stored] private float maxValue = 1;
    [Stored] private bool wholeNumbers;
    [Stored] private float value;

    /// <summary>Raised inside the set, and only on a real change.</summary>
    public UiEvent<float> ValueChanged { get; } = new();

    /// <summary>Kept between <see cref="MinValue"/> and <see cref="MaxValue"/>.</summary>
    public float Value { get => value; set => Set(value, true); }

    public float MinValue
    {
        get => minValue;
        set
        {
            minValue = value;
            Set(this.value, true);
        }
    }

    public float MaxValue
    {
        get => maxValue;
        set
        {
            maxValue = value;
            Set(this.value, true);
        }
    }

    public bool WholeNumbers
    {
        get => wholeNumbers;
        set
        {
            wholeNumbers = value;
            Set(this.value, true);
        }
    }

    /// <summary>Covers the track from its start up to the value.</summary>
    public RectTransform? Fill
    {
        get => fill;
        set
        {
            fill = value;
            Place();
        }
    }

    protected override float Position
    {
        get => Maths.InverseLerp(minValue, maxValue, value);
        set => Value = Maths.LerpUnclamped(minValue, maxValue, value);
    }

    protected override float Step => wholeNumbers && maxValue > minValue ? Math.Max(1, MathF.Round((maxValue - minValue) / 10)) / (maxValue - minValue) : 0.1f;

    protected override RectTransform? Track => base.Track ?? (fill ? fill.Parent as RectTransform : null);

    /// <summary>Changes the value and what is seen of it, without an event.</summary>
    public void SetSilently(float value) => Set(value, false);

    protected override void Place()
    {
        base.Place();
        if (fill)
            Span(fill, 0, Position);
    }

    private void Set(float wanted, bool tell)
    {
        if (float.IsNaN(wanted))
            return;
        wanted = Maths.Clamp(wanted, minValue, maxValue);
        if (wholeNumbers)
            wanted = MathF.Round(wanted);
        var changed = wanted != value;
        value = wanted;
        Place();
        if (changed && tell)
            ValueChanged.Raise(wanted);
    }
}
