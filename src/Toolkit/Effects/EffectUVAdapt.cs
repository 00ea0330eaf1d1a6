using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Repeats an effect's texture more often the longer the effect is. All that share its material see the change.</summary>
public class EffectUVAdapt : Behaviour
{
    public float OriginalUvTiling = 1;
    public List<Renderer?> renders = [];

    public void UpdateEffectUVTiling(float scale)
    {
        foreach (var renderer in renders)
        {
            if (renderer && renderer.SharedMaterial is { } material)
                material.SetTextureScale("_MainTex", new Vector2(1, OriginalUvTiling * scale));
        }
    }
}

/// <inheritdoc/>
public class OpenEffectUVAdapt : EffectUVAdapt;
