/*
 * Gives a colour for a time from two separate key lists, one for colour and one for alpha. SetKeys
 * copies and sorts both, and AfterLoad runs it again on stored keys, since Evaluate walks each
 * list forward and needs it in order of time. Evaluate takes the colour first, then sets alpha
 * from its own list; the mode applies to both.
 */
using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

[StructLayout(LayoutKind.Sequential)]
public struct ColorKey(Color color, float time)
{
    public Color color = color;
    public float time = time;
}

[StructLayout(LayoutKind.Sequential)]
public struct AlphaKey(float alpha, float time)
{
    public float alpha = alpha;
    public float time = time;
}

public enum GradientMode
{
    /// <summary>Colours run into each other.</summary>
    Blend = 0,
    /// <summary>Each colour fills the way up to its key.</summary>
    Fixed = 1,
}

/// <summary>A colour for each time from 0 to 1. Colour and alpha have keys of their own; without keys it is white.</summary>
public sealed class Gradient : IStoredHooks
{
    [Stored] private ColorKey[] colorKeys = [];
    [Stored] private AlphaKey[] alphaKeys = [];
    [Stored] private GradientMode mode;

    public Gradient() { }

    public Gradient(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas, GradientMode mode = GradientMode.Blend)
    {
        SetKeys(colors, alphas);
        this.mode = mode;
    }

    public GradientMode Mode { get => mode; set => mode = value; }

    /// <summary>In order of time; their alpha is not used.</summary>
    public ReadOnlySpan<ColorKey> ColorKeys => colorKeys;
    /// <summary>In order of time.</summary>
    public ReadOnlySpan<AlphaKey> AlphaKeys => alphaKeys;

    public void SetKeys(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas)
    {
        colorKeys = colors.ToArray();
        alphaKeys = alphas.ToArray();
        // This sort need not keep keys of equal time in the order they were given.
        Array.Sort(colorKeys, static (a, b) => a.time.CompareTo(b.time));
        Array.Sort(alphaKeys, static (a, b) => a.time.CompareTo(b.time));
    }

    void IStoredHooks.BeforeSave()
    {
    }

    void IStoredHooks.AfterLoad() => SetKeys(colorKeys, alphaKeys);

    public Color Evaluate(float time)
    {
        var color = Color.White;
        if (colorKeys.Length > 0)
        {
            // Finds the first key at or after time, else the last. With keys at 0.2 and 0.6, time
            // 0.3 gives Blend a quarter of the way between them, while Fixed takes the key at 0.6
            // whole: a and b are then the same key. The clamp in InverseLerp holds the last colour
            // beyond the last key.
            var next = 0;
            while (next < colorKeys.Length - 1 && colorKeys[next].time < time)
                next++;
            ref var b = ref colorKeys[next];
            ref var a = ref colorKeys[next > 0 && mode == GradientMode.Blend ? next - 1 : next];
            color = Color.Lerp(a.color, b.color, Maths.InverseLerp(a.time, b.time, time));
        }
        // Drops the alpha that came with the colour keys; without alpha keys the result is opaque.
        color.a = 1;
        if (alphaKeys.Length > 0)
        {
            // A search of its own, as alpha keys may differ from colour keys in number and times.
            var next = 0;
            while (next < alphaKeys.Length - 1 && alphaKeys[next].time < time)
                next++;
            ref var b = ref alphaKeys[next];
            ref var a = ref alphaKeys[next > 0 && mode == GradientMode.Blend ? next - 1 : next];
            color.a = Maths.Lerp(a.alpha, b.alpha, Maths.InverseLerp(a.time, b.time, time));
        }
        return color;
    }
}
