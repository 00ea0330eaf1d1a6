using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Lies on effects that bend the picture: the scene's distortion is drawn as long as one of them is there.</summary>
public class EffectDistort : Behaviour
{
    private static int shown;

    protected override void OnEnable()
    {
        shown++;
        Switch(true);
    }

    protected override void OnDisable()
    {
        // At the end of a game the pipeline has been put back already.
        if (--shown == 0 && RenderPipelineMgr.HasInstance())
            Switch(false);
    }

    private static void Switch(bool active) =>
        RenderPipelineMgr.Instance.SetRendererFeatureActive(RendererDataType.Main, RendererFeatureType.SceneDistort, active);
}
