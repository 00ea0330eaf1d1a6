using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Draws nothing. Renderers may list it to keep the places of those after it.</summary>
public class OverdrawRendererFeature : SteeredFeature
{
    public override void Create()
    {
    }

    public override void AddPasses(RenderContext context)
    {
    }
}
