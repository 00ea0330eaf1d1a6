using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The sun: it shines along its forward axis from infinitely far away.</summary>
public sealed class Light : Behaviour
{
    private static readonly List<Light> Active = [];

    [Stored] private Color color = Color.White;
    [Stored] private float intensity = 1;
    [Stored] private bool castShadows = true;
    [Stored] private float shadowStrength = 1;

    /// <summary>The light that <see cref="RenderSettings.Sun"/> names, else the first active one.</summary>
    public static Light? CurrentSun =>
        RenderSettings.Sun is { destroyed: false, IsActiveAndEnabled: true } named ? named : Active.Count > 0 ? Active[0] : null;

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

    protected internal override void OnSwitchedOn() => Active.Add(this);

    protected internal override void OnSwitchedOff() => Active.Remove(this);

    internal static void Reset() => Active.Clear();
}
