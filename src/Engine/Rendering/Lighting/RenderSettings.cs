namespace Brimhold.Engine;

public enum FogMode
{
    /// <summary>From nothing at <see cref="RenderSettings.FogStart"/> to full at <see cref="RenderSettings.FogEnd"/>.</summary>
    Linear = 1,
    Exponential = 2,
    ExponentialSquared = 3,
}

/// <summary>Where the light comes from that reaches every surface from all sides.</summary>
public enum AmbientMode
{
    /// <summary>From the colours of the sky material.</summary>
    Sky = 0,
    ThreeColors = 1,
    Flat = 3,
}

public enum ReflectionMode
{
    Sky = 0,
    Custom = 1,
}

/// <summary>Light and air of the scene. All of it can be read, so that a scene within the interface can put it back.</summary>
public static class RenderSettings
{
    private static (Color Sky, Color Side, Color Ground)? environment;
    private static Material? skyMaterial;
    private static bool skyIsGiven;

    static RenderSettings() => Reset();

    public static AmbientMode AmbientMode { get; set; }

    /// <summary>For <see cref="AmbientMode.Flat"/>.</summary>
    public static Color Ambient { get; set; }

    /// <summary>From above, from the sides and from below, for <see cref="AmbientMode.ThreeColors"/>.</summary>
    public static Color AmbientSky { get; set; }

    public static Color AmbientSide { get; set; }

    public static Color AmbientGround { get; set; }

    /// <summary>Counts in the mode <see cref="AmbientMode.Sky"/>.</summary>
    public static float AmbientIntensity { get; set; }

    public static ReflectionMode ReflectionMode { get; set; }

    /// <summary>Shaders find it as the global texture <c>_Reflection</c>.</summary>
    public static CubeMap? CustomReflection { get; set; }

    public static bool Fog { get; set; }

    public static FogMode FogMode { get; set; }

    public static Color FogColor { get; set; }

    public static float FogStart { get; set; }

    public static float FogEnd { get; set; }

    public static float FogDensity { get; set; }

    /// <summary>Kept for scenes that set them; lights have neither flares nor halos.</summary>
    public static float FlareStrength { get; set; }

    public static float FlareFadeSpeed { get; set; }

    public static float HaloStrength { get; set; }

    /// <summary>The light that casts the shadows; null: the first active one.</summary>
    public static Light? Sun { get; set; }

    /// <summary>Drawn behind everything by cameras that clear to the sky; null: their background colour.</summary>
    public static Material? SkyMaterial
    {
        get => skyIsGiven ? skyMaterial : skyMaterial ??= new Material("Sky/Gradient");
        set
        {
            (skyMaterial, skyIsGiven) = (value, true);
            environment = null;
        }
    }

    /// <summary>Takes the ambient light anew from the sky, after the values of its material have changed.</summary>
    public static void UpdateEnvironment() => environment = null;

    internal static (Color Sky, Color Side, Color Ground) CurrentAmbient
    {
        get
        {
            switch (AmbientMode)
            {
                case AmbientMode.Sky:
                    var (sky, side, ground) = environment ??= LookAtSky();
                    return (sky * AmbientIntensity, side * AmbientIntensity, ground * AmbientIntensity);
                case AmbientMode.ThreeColors:
                    return (AmbientSky, AmbientSide, AmbientGround);
                default:
                    return (Ambient, Ambient, Ambient);
            }
        }
    }

    internal static void Reset()
    {
        AmbientMode = AmbientMode.Flat;
        Ambient = new Color(0.45f, 0.5f, 0.6f);
        AmbientSky = new Color(0.5f, 0.58f, 0.7f);
        AmbientSide = new Color(0.42f, 0.46f, 0.5f);
        AmbientGround = new Color(0.3f, 0.3f, 0.26f);
        AmbientIntensity = 1;
        ReflectionMode = ReflectionMode.Sky;
        CustomReflection = null;
        Fog = false;
        FogMode = FogMode.Linear;
        FogColor = new Color(0.75f, 0.86f, 0.93f);
        FogStart = 20;
        FogEnd = 300;
        FogDensity = 0.01f;
        FlareStrength = HaloStrength = 0.5f;
        FlareFadeSpeed = 3;
        Sun = null;
        skyMaterial = null;
        skyIsGiven = false;
        environment = null;
    }

    // A sky of another kind than the gradient tells its light by properties of the same names, or gives the flat colour.
    private static (Color, Color, Color) LookAtSky()
    {
        if (SkyMaterial is not { destroyed: false } sky || !sky.HasProperty("_TopColor"))
            return (Ambient, Ambient, Ambient);
        Color top = sky.GetColor("_TopColor"), side = sky.GetColor("_HorizonColor"), ground = sky.GetColor("_GroundColor");
        // Every direction sees half of the sky.
        return (Color.Lerp(top, side, 0.5f), Color.Lerp(side, ground, 0.4f), Color.Lerp(ground, side, 0.2f));
    }
}
