using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// A mask whose mark stays in the stencil buffer after everything below it has been drawn, for effects that are drawn later
/// and test it.
/// </summary>
public class CustomUIMask : Mask
{
    private const int MostMasksAbove = 7;

    private Material? myMaskMaterial;

    public override Material? Modify(Material? material)
    {
        if (!IsActiveAndEnabled || material is null)
            return material;
        var depth = Depth;
        if (depth > MostMasksAbove)
        {
            EngineLog.Error($"Attempting to use a stencil mask with depth > 8 (\"{Name}\")");
            return material;
        }
        var old = myMaskMaterial;
        myMaskMaterial = StencilMaterials.Take(material, MarkFor(depth, ShowGraphic ? 15 : 0));
        StencilMaterials.Return(old);
        return myMaskMaterial;
    }

    /// <param name="masksAbove">Up to 7.</param>
    /// <param name="colors">15 if the mask's own graphic is seen, else 0.</param>
    protected virtual StencilValues MarkFor(int masksAbove, int colors)
    {
        if (masksAbove == 0)
            return new StencilValues(1, StencilOperation.Replace, CompareFunction.Always, 255, 255, colors);
        var bit = 1 << masksAbove;
        return new StencilValues(bit | (bit - 1), StencilOperation.Replace, CompareFunction.Equal, bit - 1, bit | (bit - 1), colors);
    }

    protected override void OnSwitchedOff()
    {
        StencilMaterials.Return(myMaskMaterial);
        myMaskMaterial = null;
        base.OnSwitchedOff();
    }
}
