/*
 * Takes a snapshot of global render state and another of one camera, and writes them back later.
 * UI3DSceneConfig creates both in Awake before it applies its own values, because the fields read
 * whatever holds at that moment. When its scene ends it calls PutBack, unless a later scene lives
 * on: GoOnFor then brings the older look up to date, and the later scene inherits it. SetFeatures
 * serves both directions, applying a scene's values and putting the noted ones back.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Light, air and quality of everything that is drawn, as they were before a scene within the interface changed them.</summary>
internal sealed class SceneLook
{
    /// <summary>
    /// The initializers run before the constructor's body. The fields stay writable, as
    /// UI3DSceneConfig lets scripts change ShadowSplit, HaloStrength and FlareStrength while a
    /// scene lives, and PutBack then writes the changed value.
    /// </summary>
    public AmbientMode AmbientMode = RenderSettings.AmbientMode;
    public Color Ambient = RenderSettings.Ambient;
    public Color AmbientSky = RenderSettings.AmbientSky, AmbientSide = RenderSettings.AmbientSide, AmbientGround = RenderSettings.AmbientGround;
    public Light? Sun;
    public bool SunShines;
    public Material? Sky = RenderSettings.SkyMaterial;
    public float AmbientIntensity = RenderSettings.AmbientIntensity;
    public ReflectionMode ReflectionMode = RenderSettings.ReflectionMode;
    public CubeMap? Reflection = RenderSettings.CustomReflection;
    public bool Fog = RenderSettings.Fog;
    public Color FogColor = RenderSettings.FogColor;
    public float FogStart = RenderSettings.FogStart, FogEnd = RenderSettings.FogEnd;
    public float FlareFadeSpeed = RenderSettings.FlareFadeSpeed, HaloStrength = RenderSettings.HaloStrength, FlareStrength = RenderSettings.FlareStrength;
    public bool DepthTexture = RenderPipelineMgr.Instance.GetCameraDepthTextureActive();

    /// <summary>
    /// The asset itself is held, so that its shadow and sample values return to the one they came
    /// from even if another has become current since.
    /// </summary>
    public PipelineAsset? Pipeline = RenderPipelineMgr.Instance.GetCurPipelineAsset();
    /// <summary>
    /// Filled in the constructor. Without a pipeline they stay zero, and PutBack doesn't write
    /// them.
    /// </summary>
    public float ShadowDepthBias, ShadowNormalBias, ShadowDistance, ShadowSplit;
    public int MsaaSamples;

    /// <summary>
    /// Stays 1 when the feature is missing or inactive, which SetFeatures takes as off.
    /// </summary>
    public float FxaaThreshold = 1;
    public bool Occlusion = Feature(RendererFeatureType.SSAO) is { Active: true };
    public bool PlanarShadow = Feature(RendererFeatureType.PlanarShadow) is { Active: true };
    /// <summary>
    /// Zero when the feature is missing or can't be steered; SetRendererFeatureParameter skips the
    /// same cases, so that zero is written nowhere.
    /// </summary>
    public Vector4 ShadowOffset = (Feature(RendererFeatureType.PlanarShadow) as SteeredFeature)?.GetParameter(ShadowOffsetName) ?? default;

    private const string ShadowOffsetName = "_ShadowOffset";
    /// <summary>
    /// The number of switches when this look was noted. A different number later means that the
    /// depth texture has been decided about since.
    /// </summary>
    private int depthSwitches = CameraMgr.DepthTextureSwitches;

    /// <summary>Notes how everything is now.</summary>
    /// <param name="below">Of the scene that lives already. It may have switched the sun off, which isn't found by itself then.</param>
    public SceneLook(SceneLook? below)
    {
        // The look below is asked first, then the light named in the settings, then the current
        // sun. A destroyed light is passed over in the first two steps.
        Sun = below is { Sun.IsDestroyed: false } ? below.Sun : RenderSettings.Sun is { IsDestroyed: false } named ? named : Light.CurrentSun;
        // The state at this moment: if the scene below has switched the sun off, this is false,
        // and PutBack returns to what that scene wanted.
        SunShines = Sun is { enabled: true };
        if (Pipeline is not null)
        {
            (ShadowDepthBias, ShadowNormalBias) = (Pipeline.ShadowDepthBias, Pipeline.ShadowNormalBias);
            (ShadowDistance, ShadowSplit, MsaaSamples) = (Pipeline.ShadowDistance, Pipeline.TwoCascadeSplit, Pipeline.MsaaSamples);
        }
        if (Feature(RendererFeatureType.FXAA) is FXAAFeature { Active: true } smooth)
            FxaaThreshold = Maths.Clamp01(smooth.settings.threshold);
    }

    /// <summary>Takes over from a scene that began later and goes on: what the cameras have been switched to in between is part of how everything was.</summary>
    public void GoOnFor(SceneLook later)
    {
        // Noted at 3 switches while the later look has 4: its depth value and the 4 are taken, so
        // PutBack compares with 4. With equal numbers the own value stays, since the later one may
        // only show what this look's scene had set.
        if (later.depthSwitches != depthSwitches)
            (DepthTexture, depthSwitches) = (later.DepthTexture, later.depthSwitches);
    }

    /// <param name="threshold">1: off.</param>
    public static void SetFeatures(float threshold, bool occlusion, bool planarShadow, Vector4 shadowOffset)
    {
        // A threshold of 0.3 switches smoothing on with that contrast, 1 switches it off.
        if (Feature(RendererFeatureType.FXAA) is FXAAFeature smooth)
            (smooth.Active, smooth.settings.threshold) = (threshold != 1, threshold);
        RenderPipelineMgr.Instance.SetRendererFeatureActive(RendererDataType.UI3D, RendererFeatureType.SSAO, occlusion);
        RenderPipelineMgr.Instance.SetRendererFeatureActive(RendererDataType.UI3D, RendererFeatureType.PlanarShadow, planarShadow);
        RenderPipelineMgr.Instance.SetRendererFeatureParameter(RendererDataType.UI3D, RendererFeatureType.PlanarShadow, ShadowOffsetName, shadowOffset);
    }

    public void PutBack()
    {
        RenderSettings.AmbientMode = AmbientMode;
        RenderSettings.Ambient = Ambient;
        (RenderSettings.AmbientSky, RenderSettings.AmbientSide, RenderSettings.AmbientGround) = (AmbientSky, AmbientSide, AmbientGround);
        // The light may have been destroyed while the scene lived.
        if (Sun)
            Sun.enabled = SunShines;
        RenderSettings.SkyMaterial = Sky;
        RenderSettings.AmbientIntensity = AmbientIntensity;
        (RenderSettings.ReflectionMode, RenderSettings.CustomReflection) = (ReflectionMode, Reflection);
        RenderSettings.Fog = Fog;
        (RenderSettings.FogColor, RenderSettings.FogStart, RenderSettings.FogEnd) = (FogColor, FogStart, FogEnd);
        (RenderSettings.FlareFadeSpeed, RenderSettings.HaloStrength, RenderSettings.FlareStrength) = (FlareFadeSpeed, HaloStrength, FlareStrength);
        // Goes to the remembered asset, whereas depth texture and features below go through the
        // manager to whatever pipeline is current.
        if (Pipeline)
        {
            (Pipeline.ShadowDepthBias, Pipeline.ShadowNormalBias) = (ShadowDepthBias, ShadowNormalBias);
            (Pipeline.ShadowDistance, Pipeline.TwoCascadeSplit, Pipeline.MsaaSamples) = (ShadowDistance, ShadowSplit, MsaaSamples);
        }
        // Cameras that have been switched since then, as on the way to another place, have decided about it anew.
        if (depthSwitches == CameraMgr.DepthTextureSwitches)
            RenderPipelineMgr.Instance.SetCameraDepthTextureActive(DepthTexture);
        SetFeatures(FxaaThreshold, Occlusion, PlanarShadow, ShadowOffset);
    }

    /// <summary>
    /// Looks only at the UI3D renderer, so features of the other renderers are neither noted nor
    /// put back here.
    /// </summary>
    private static RenderFeature? Feature(RendererFeatureType type) => RenderPipelineMgr.Instance.GetRendererFeature(RendererDataType.UI3D, type);
}

/// <summary>Place and lens of a camera, as they were before a scene within the interface changed them.</summary>
internal sealed class CameraLook(Camera camera)
{
    public readonly Camera Camera = camera;
    /// <summary>
    /// Unlike the private values below, these two can be rewritten through UI3DSceneConfig while
    /// the scene lives; PutBack then moves the camera to the new place.
    /// </summary>
    public Vector3 LocalPosition = camera.Transform.LocalPosition, LocalEulerAngles = camera.Transform.LocalEulerAngles;

    private readonly bool physical = camera.Physical;
    private readonly Vector2 sensorSize = camera.SensorSize, shift = camera.LensShift;
    private readonly GateFit gateFit = camera.GateFit;
    private readonly float fieldOfView = camera.FieldOfView, far = camera.Far;
    private readonly int volumeMask = camera.VolumeMask;

    /// <summary>
    /// May run after the scene's end has been passed on: UI3DSceneConfig hands this object to a
    /// later scene with the same camera, so that the earliest values win.
    /// </summary>
    public void PutBack()
    {
        if (!Camera)
            return;
        (Camera.Physical, Camera.SensorSize, Camera.LensShift, Camera.GateFit) = (physical, sensorSize, shift, gateFit);
        (Camera.FieldOfView, Camera.Far, Camera.VolumeMask) = (fieldOfView, far, volumeMask);
        (Camera.Transform.LocalPosition, Camera.Transform.LocalEulerAngles) = (LocalPosition, LocalEulerAngles);
    }
}
