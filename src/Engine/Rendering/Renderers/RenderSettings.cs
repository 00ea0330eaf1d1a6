namespace Brimhold.Engine;

public enum FogMode
{
    /// <summary>From nothing at <see cref="RenderSettings.FogStart"/> to full at <see cref="RenderSettings.FogEnd"/>.</summary>
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3,
}

/// <summary>Light and air of the scene.</summary>
public static class RenderSettings
{
    private static Material? skyMaterial;

    /// <summary>The light that reaches every surface from all sides.</summary>
    public static Color Ambient { get; set; }

    public static bool Fog { get; set; }

    public static FogMode FogMode { get; set; }

    public static Color FogColor { get; set; }

    public static float FogStart { get; set; }

    public static float FogEnd { get; set; }

    public static float FogDensity { get; set; }

    /// <summary>The light that casts the shadows; null: the first active one.</summary>
    public static Light? Sun { get; set; }

    /// <summary>Drawn behind everything by cameras that clear to the sky.</summary>
    public static Material? SkyMaterial
    {
        get => skyMaterial ??= new Material("Sky/Gradient");
        set => skyMaterial = value;
    }

    static RenderSettings() => Reset();

    internal static void Reset()
    {
        Ambient = new Color(0.45f, 0.5f, 0.6f);
        Fog = false;
        FogMode = FogMode.Linear;
        FogColor = new Color(0.75f, 0.86f, 0.93f);
        FogStart = 20;
        FogEnd = 300;
        FogDensity = 0.01f;
        Sun = null;
        skyMaterial = null;
    }
}
