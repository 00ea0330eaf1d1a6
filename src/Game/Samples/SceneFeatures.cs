using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Game.Samples;

/// <summary>While it is active, the scene's camera draws with these features of its renderer.</summary>
public sealed class SceneFeatures : Behaviour
{
    [Stored] private RendererFeatureType[] features = [];

    /// <summary>What the features draw in another way needs not be drawn in the usual one meanwhile.</summary>
    [Stored] private Material? drawn;

    protected override void OnEnable() => Switch(true);

    protected override void OnDisable() => Switch(false);

    private void Switch(bool on)
    {
        if (drawn)
            drawn.SetPassEnabled("UniversalForward", !on);
        // At the end of a game the pipeline has been put back already.
        if (!on && !RenderPipelineMgr.HasInstance())
            return;
        foreach (var feature in features)
            RenderPipelineMgr.Instance.SetRendererFeatureActive(RendererDataType.Main, feature, on);
    }
}
