using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The sun: it shines along its forward axis from infinitely far away.</summary>
public sealed class Light : Behaviour
{
    private static readonly List<Light> active = [];

    [Stored] private Color color = Color.White;
    [Stored] private float intensity = 1;
    [Stored] private bool castShadows = true;
    [Stored] private float shadowStrength = 1;

    /// <summary>The light that <see cref="RenderSettings.Sun"/> names, else the first active one.</summary>
    public static Light? CurrentSun =>
        RenderSettings.Sun is { destroyed: false, IsActiveAndEnabled: true } named ? named : active.Count > 0 ? active[0] : null;

    public Color Color
    {
        get => color;
        set => color = value;
    }

    public float Intensity
    {
        get => intensity;
        set => intensity = value;
    }

    public bool CastShadows
    {
        get => castShadows;
        set => castShadows = value;
    }

    /// <summary>How much of the sun a shadow takes away: 0 to 1.</summary>
    public float ShadowStrength
    {
        get => shadowStrength;
        set => shadowStrength = Maths.Clamp01(value);
    }

    protected internal override void OnSwitchedOn() => active.Add(this);

    protected internal override void OnSwitchedOff() => active.Remove(this);

    internal static void Reset() => active.Clear();
}
