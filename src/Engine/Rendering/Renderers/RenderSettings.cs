namespace Brimhold.Engine;

public enum FogMode
{
    /// <summary>From nothing at <see cref="RenderSettings.FogStart"/> to full at <see cref="RenderSettings.FogEnd"/>.</summary>
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3,
}

/// <summary>Light and air of the active scene.</summary>
public static class RenderSettings
{
    /// <summary>The light that reaches every surface from all sides.</summary>
    public static Color Ambient { get; set; } = new(0.45f, 0.5f, 0.6f, 1);

    public static bool Fog { get; set; }

    public static FogMode FogMode { get; set; } = FogMode.Linear;

    public static Color FogColor { get; set; } = new(0.7f, 0.8f, 0.9f, 1);

    public static float FogStart { get; set; } = 20;

    public static float FogEnd { get; set; } = 300;

    public static float FogDensity { get; set; } = 0.01f;

    /// <summary>The light that casts the shadows; null: the first active one.</summary>
    public static Light? Sun { get; set; }
}
