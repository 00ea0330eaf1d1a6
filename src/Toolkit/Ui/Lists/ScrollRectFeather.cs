using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

public enum ScrollFeatherType
{
    Horizontal = 0,
    Vertical = 1,
}

/// <summary>What screens say about the soft edges of a scroll view. The view's own mask has the softness that is drawn.</summary>
public class ScrollRectFeather : Behaviour
{
    public RectTransform? refRawImage;
    public Material? mat;
    public ScrollFeatherType featherType = ScrollFeatherType.Vertical;
    public bool Inverse;
}
