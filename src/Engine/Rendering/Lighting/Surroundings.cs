namespace Brimhold.Engine;

/// <summary>Gives a scene its light and air: while it is active, <see cref="RenderSettings"/> has these values.</summary>
public sealed class Surroundings : Behaviour
{
    [Stored] private Color ambient = new(0.45f, 0.5f, 0.6f);
    [Stored] private bool fog;
    [Stored] private FogMode fogMode = FogMode.Linear;
    [Stored] private Color fogColor = new(0.75f, 0.86f, 0.93f);
    [Stored] private float fogStart = 20;
    [Stored] private float fogEnd = 300;
    [Stored] private float fogDensity = 0.01f;
    [Stored] private Material? sky;

    private Material? skyBefore;

    protected internal override void OnEnable()
    {
        RenderSettings.Ambient = ambient;
        RenderSettings.Fog = fog;
        RenderSettings.FogMode = fogMode;
        RenderSettings.FogColor = fogColor;
        RenderSettings.FogStart = fogStart;
        RenderSettings.FogEnd = fogEnd;
        RenderSettings.FogDensity = fogDensity;
        if (!sky)
            return;
        skyBefore = RenderSettings.SkyMaterial;
        RenderSettings.SkyMaterial = sky;
    }

    /// <summary>All else is set by each scene; a sky only by those that have one of their own, so it mustn't stay for the others.</summary>
    protected internal override void OnDisable()
    {
        if (sky && RenderSettings.SkyMaterial == sky)
            RenderSettings.SkyMaterial = skyBefore;
    }
}
