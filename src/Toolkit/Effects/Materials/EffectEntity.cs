using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Effects;

/// <summary>An effect that can be given another colour as a whole.</summary>
public class EffectEntity : Behaviour
{
    private Renderer[] _renderers = [];

    public void SetColor(Color color)
    {
        foreach (var renderer in _renderers)
        {
            if (!renderer)
                continue;
            MaterialParamKit.SetObjectColor(renderer, "_MainColor", color);
            renderer.Material?.SetColor("_Color", color);
        }
    }

    protected override void Awake() => _renderers = GetComponentsInChildren<Renderer>();
}
