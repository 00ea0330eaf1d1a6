/*
 * Redraws objects through a RedrawPass with the shadow's material. Create hands the pass a new
 * settings object with only some values copied, so others set on this feature don't reach it.
 * SetParameter and SetColor write to the material itself, not to the settings.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Draws things once more, flat on the ground, as the shadows that they throw.</summary>
public class PlanarShadowFeature : SteeredFeature
{
    public RedrawFeature.Settings settings = new();

    private RedrawPass? pass;

    /// <summary>Depth and stencil are those of the shadow's own material.</summary>
    public override void Create() => pass = new RedrawPass(new RedrawFeature.Settings
    {
        passTag = settings.passTag,
        Event = settings.Event,
        filterSettings = settings.filterSettings,
        overrideMaterial = settings.overrideMaterial,
        overrideMaterialPassIndex = settings.overrideMaterialPassIndex,
        cameraSettings = settings.cameraSettings,
    });

    public override void AddPasses(RenderContext context) => context.AddPass(pass);

    /// <summary>
    /// Without a live material the value is dropped, not kept for a material that is assigned
    /// later.
    /// </summary>
    public override void SetParameter(string propertyName, Vector4 value)
    {
        if (settings.overrideMaterial is { IsDestroyed: false } material)
            material.SetVector(propertyName, value);
    }

    /// <summary>
    /// Gives zeros without a live material, which a caller can't tell from a stored zero vector.
    /// </summary>
    public override Vector4 GetParameter(string propertyName) =>
        settings.overrideMaterial is { IsDestroyed: false } material ? material.GetVector(propertyName) : default;

    public override void SetColor(string propertyName, Color color)
    {
        if (settings.overrideMaterial is { IsDestroyed: false } material)
            material.SetColor(propertyName, color);
    }
}
