using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A mask that marks its shape with a number of its own, which effects that are drawn later can test.</summary>
public class CustomUIMaskAssignStencil : CustomUIMask
{
    /// <summary>1 to 255. After a change the mask's graphic must be drawn anew.</summary>
    public int CustomStencilId = 1;

    private int testedId = 1;

    public override Material? Modify(Material? material)
    {
        if (testedId != CustomStencilId)
        {
            testedId = CustomStencilId;
            foreach (var graphic in GetComponentsInChildren<MaskableGraphic>())
            {
                if (graphic.GameObject != GameObject)
                    graphic.MarkMaterialDirty();
            }
        }
        return base.Modify(material);
    }

    protected override StencilValues MarkFor(int masksAbove, int colors) =>
        new(CustomStencilId, StencilOperation.Replace, CompareFunction.Always, 255, 255, colors);

    protected override StencilValues TestBelow(int masksAbove) => new(CustomStencilId, StencilOperation.Keep, CompareFunction.Equal, 255, 0);
}
