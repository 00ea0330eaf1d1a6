using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Game.HexMap;

// The scene's light. Scripts may change it for the map as they like: the recorded one comes back.
public partial class WorldMapManager
{
    private GameObject? m_LightGo;
    private Light? m_Light;
    private Surroundings? recorded;

    /// <summary>What wasn't there when it was recorded is null, and is left alone later.</summary>
    /// <param name="FxaaThreshold">1 stands for a feature that is off.</param>
    private sealed record Surroundings(
        AmbientMode AmbientMode,
        Color Ambient,
        Color Sky,
        Color Side,
        Color Ground,
        ReflectionMode ReflectionMode,
        CubeMap? Reflection,
        bool? SunShines,
        float? FxaaThreshold,
        float? FieldOfView,
        (float DepthBias, float NormalBias, int Msaa)? Pipeline);

    private static FXAAFeature? Fxaa =>
        RenderPipelineMgr.Instance.GetRendererFeature(RendererDataType.UI3D, RendererFeatureType.FXAA) as FXAAFeature;

    /// <returns>The scene's directional light, also while it is off; null when the scene has none.</returns>
    public Light? GetLight()
    {
        if (!m_LightGo)
            m_LightGo = GameObject.Find("/Directional Light");
        if (m_LightGo && !m_Light)
            m_Light = m_LightGo.GetComponent<Light>();
        return m_Light;
    }

    public void ActiveLight(bool active)
    {
        GetLight();
        if (m_LightGo)
            m_LightGo.SetActive(active);
    }

    /// <summary>Remembers light, shadows and smoothing. Only the first call counts.</summary>
    public void GlobalRecord()
    {
        if (recorded is not null)
            return;
        var pipeline = RenderPipelineMgr.Instance.GetCurPipelineAsset();
        var camera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UI3DCamera);
        recorded = new Surroundings(
            RenderSettings.AmbientMode,
            RenderSettings.Ambient,
            RenderSettings.AmbientSky,
            RenderSettings.AmbientSide,
            RenderSettings.AmbientGround,
            RenderSettings.ReflectionMode,
            RenderSettings.CustomReflection,
            RenderSettings.Sun ? RenderSettings.Sun.enabled : null,
            Fxaa is { } fxaa ? fxaa.Active ? Math.Clamp(fxaa.settings.threshold, 0, 1) : 1 : null,
            camera ? camera.FieldOfView : null,
            pipeline ? (pipeline.ShadowDepthBias, pipeline.ShadowNormalBias, pipeline.MsaaSamples) : null);
    }

    /// <summary>Brings back what was recorded.</summary>
    public void ResetGlobal()
    {
        if (recorded is not { } before)
            return;
        RenderSettings.AmbientMode = before.AmbientMode;
        RenderSettings.Ambient = before.Ambient;
        RenderSettings.AmbientSky = before.Sky;
        RenderSettings.AmbientSide = before.Side;
        RenderSettings.AmbientGround = before.Ground;
        RenderSettings.ReflectionMode = before.ReflectionMode;
        RenderSettings.CustomReflection = before.Reflection;
        if (RenderSettings.Sun && before.SunShines is { } shines)
            RenderSettings.Sun.enabled = shines;
        if (Fxaa is { } fxaa && before.FxaaThreshold is { } threshold)
        {
            fxaa.Active = threshold != 1;
            if (fxaa.Active)
                fxaa.settings.threshold = threshold;
        }
        if (CameraMgr.Instance.GetCameraByType(E_Camera_Def.UI3DCamera) is { IsDestroyed: false } camera && before.FieldOfView is { } fieldOfView)
            camera.FieldOfView = fieldOfView;
        if (RenderPipelineMgr.Instance.GetCurPipelineAsset() is { IsDestroyed: false } pipeline && before.Pipeline is { } values)
            (pipeline.ShadowDepthBias, pipeline.ShadowNormalBias, pipeline.MsaaSamples) = values;
    }
}
