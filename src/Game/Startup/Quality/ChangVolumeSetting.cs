using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Game.Startup;

/// <summary>Leaves of its volume's effects only those that the quality level draws.</summary>
public class ChangVolumeSetting : Behaviour
{
    protected override void OnEnable()
    {
        GraphicQualitySetting.Applied += Apply;
        Apply();
        OnInnerEnable();
    }

    protected override void OnDisable() => GraphicQualitySetting.Applied -= Apply;

    protected virtual void OnInnerEnable()
    {
    }

    private void Apply()
    {
        if (GetComponent<Volume>()?.Profile is { } profile)
        {
            Switch<Bloom>(profile, GraphicQualitySetting.UseBloom);
            Switch<Vignette>(profile, GraphicQualitySetting.UseVignette);
            Switch<ColorAdjustments>(profile, GraphicQualitySetting.UseColorAdjustments);
            Switch<ShadowsMidtonesHighlights>(profile, GraphicQualitySetting.UseShadowsMidtonesHighlights);
        }
    }

    private static void Switch<T>(VolumeProfile profile, bool active) where T : VolumeComponent
    {
        if (profile.Find<T>() is { } effect)
            effect.active = active;
    }
}

/// <summary>Also brings the exposure of the scene that it stands in.</summary>
public class OpenChangeVolumeSetting : ChangVolumeSetting
{
    protected override void OnInnerEnable()
    {
        ExposureAdjustVolume.Reset();
        GetComponent<Volume>()?.Profile?.Find<ExposureAdjustVolume>()?.EditorReresh();
    }
}
