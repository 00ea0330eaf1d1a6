using System;

namespace Brimhold.Engine;

/// <summary>How a tween gets from its start to its end. Content and scripts use the numbers.</summary>
public enum Ease
{
    /// <summary>The same as <see cref="OutQuad"/>.</summary>
    Default = 0,
    Linear = 1,
    InSine = 2,
    OutSine = 3,
    InOutSine = 4,
    InQuad = 5,
    OutQuad = 6,
    InOutQuad = 7,
    InCubic = 8,
    OutCubic = 9,
    InOutCubic = 10,
    InQuart = 11,
    OutQuart = 12,
    InOutQuart = 13,
    InQuint = 14,
    OutQuint = 15,
    InOutQuint = 16,
    InExpo = 17,
    OutExpo = 18,
    InOutExpo = 19,
    InCirc = 20,
    OutCirc = 21,
    InOutCirc = 22,
    InElastic = 23,
    OutElastic = 24,
    InOutElastic = 25,
    InBack = 26,
    OutBack = 27,
    InOutBack = 28,
    InBounce = 29,
    OutBounce = 30,
    InOutBounce = 31,
}

public static class Easing
{
    // How far "back" swings beyond its start: a tenth of the way.
    private const float Swing = 1.70158f;

    /// <param name="part">Of the time, 0 to 1.</param>
    /// <returns>the part of the way; some kinds swing beyond 0 and 1 on their way</returns>
    public static float Apply(Ease ease, float part)
    {
        if (part <= 0 || part >= 1)
            return part <= 0 ? 0 : 1;
        if (ease == Ease.Linear)
            return part;
        if (ease is < Ease.Linear or > Ease.InOutBounce)
            ease = Ease.OutQuad;
        // From the second number on, the kinds come in threes: in, out, both.
        var kind = ((int)ease - 2) / 3;
        return (((int)ease - 2) % 3) switch
        {
            0 => In(kind, part),
            1 => 1 - In(kind, 1 - part),
            _ => part < 0.5f ? In(kind, part * 2) / 2 : 1 - In(kind, (1 - part) * 2) / 2,
        };
    }

    private static float In(int kind, float t) => kind switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / 0.3f),
        8 => t * t * ((Swing + 1) * t - Swing),
        _ => 1 - Bounce(1 - t),
    };

    /// <summary>Four arcs of a ball that falls: each half as high and long as the one before.</summary>
    private static float Bounce(float t)
    {
        const float strength = 7.5625f, step = 1 / 2.75f;
        if (t < step)
            return strength * t * t;
        if (t < 2 * step)
            return strength * (t -= 1.5f * step) * t + 0.75f;
        return t < 2.5f * step ? strength * (t -= 2.25f * step) * t + 0.9375f : strength * (t -= 2.625f * step) * t + 0.984375f;
    }
}
