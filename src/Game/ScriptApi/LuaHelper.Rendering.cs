using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Game.ScriptApi;

// How the picture is made: passes, the light of the day, and that of equipment shown in the interface.
public static partial class LuaHelper
{
    /// <summary>The state of the sky in which <c>_DayNightTransition</c> is 1.</summary>
    private const int Night = 2;

    public static void SetCameraDepthTextureActive(bool active) => RenderPipelineMgr.Instance.SetCameraDepthTextureActive(active);

    public static void SetCameraOpaqueTextureActive(bool active) => RenderPipelineMgr.Instance.SetCameraOpaqueTextureActive(active);

    /// <param name="rendererDataType">A <see cref="RendererDataType"/>, here and below.</param>
    /// <param name="RendererFeatureType">A <see cref="Toolkit.Render.RendererFeatureType"/>, here and below.</param>
    public static void SetRendererFeatureActive(int rendererDataType, int RendererFeatureType, bool active) =>
        RenderPipelineMgr.Instance.SetRendererFeatureActive((RendererDataType)rendererDataType, (RendererFeatureType)RendererFeatureType, active);

    public static void SetAllRendererFeatureActive(int rendererDataType, bool active) =>
        RenderPipelineMgr.Instance.SetAllRendererFeatureActive((RendererDataType)rendererDataType, active);

    /// <summary>Lets a feature draw at another moment of the frame.</summary>
    public static void ChangeRendererFeatureRenderPassEvent(int rendererDataType, int RendererFeatureType, int passEvent) =>
        RenderPipelineMgr.Instance.ChangeRendererFeatureRenderPassEvent((RendererDataType)rendererDataType, (RendererFeatureType)RendererFeatureType, passEvent);

    public static int GetRendererFeatureRenderPassEvent(int rendererDataType, int RendererFeatureType) =>
        RenderPipelineMgr.Instance.GetRendererFeatureRenderPassEvent((RendererDataType)rendererDataType, (RendererFeatureType)RendererFeatureType);

    public static void SetRendererFeatureParameter(int rendererDataType, int RendererFeatureType, string propertyName, Vector4 param) =>
        RenderPipelineMgr.Instance.SetRendererFeatureParameter(rendererDataType, RendererFeatureType, propertyName, param);

    public static void SetRendererFeatureParameter(
        RendererDataType rendererDataType, RendererFeatureType rendererFeatureType, string propertyName, Vector4 param) =>
        RenderPipelineMgr.Instance.SetRendererFeatureParameter(rendererDataType, rendererFeatureType, propertyName, param);

    public static void SetRenderScale(float renderScale) => RenderPipelineMgr.Instance.SetRenderScale(renderScale);

    public static void SetMsaaSampleCount(int sampleCount) => RenderPipelineMgr.Instance.SetMsaaSampleCount(sampleCount);

    public static void SetShaderKeyActive(string key, bool active)
    {
        if (active)
            Shader.EnableGlobalKeyword(key);
        else
            Shader.DisableGlobalKeyword(key);
    }

    /// <summary>Colours the world as the sky is.</summary>
    /// <param name="value">The state of the sky.</param>
    public static void SetGlobalShaderParam(int value, bool isInnerCity)
    {
        SetDayColor(GameConfig.Instance.GetSkyColor(value, isInnerCity));
        SetTransition(value == Night ? 1 : 0);
    }

    /// <summary>The same between two states.</summary>
    /// <param name="t">From 0 to 1. Only the colour keeps within that.</param>
    public static void SetGlobalShaderParam(int startValue, int endValue, float t, bool isInnerCity)
    {
        var (start, end) = (GameConfig.Instance.GetSkyColor(startValue, isInnerCity), GameConfig.Instance.GetSkyColor(endValue, isInnerCity));
        SetDayColor(start + (end - start) * Maths.Clamp01(t));
        if (endValue == Night)
            SetTransition(t);
        else if (startValue == Night)
            SetTransition(1 - t);
    }

    /// <summary>Lights equipment in the interface by a light of its own, in place of the map's.</summary>
    public static void ChangeSkyBoxByEquipment(Light? customLight)
    {
        RenderSettings.ReflectionMode = ReflectionMode.Custom;
        CameraMgr.Instance.SetRenderShadows(E_Camera_Def.UICamera, true);
        RenderSettings.Sun = customLight;
        CurrentMap.ActiveLight(false);
    }

    /// <summary>The map has its light again.</summary>
    public static void ResetSkyBoxByEquipment()
    {
        RenderSettings.ReflectionMode = ReflectionMode.Sky;
        CameraMgr.Instance.SetRenderShadows(E_Camera_Def.UICamera, false);
        RenderSettings.Sun = CurrentMap.GetLight();
        CurrentMap.ActiveLight(true);
    }

    private static void SetDayColor(Color color) => Shader.SetGlobalVector("_DayColor", new Vector4(color.r, color.g, color.b, color.a));

    private static void SetTransition(float value) => Shader.SetGlobalFloat("_DayNightTransition", value);
}
