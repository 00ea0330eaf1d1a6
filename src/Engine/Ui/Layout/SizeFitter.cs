namespace Brimhold.Engine;

public enum FitMode
{
    Unchanged,
    MinSize,
    PreferredSize,
}

/// <summary>Gives its own rectangle the size that the components beside it ask for.</summary>
[Needs(typeof(RectTransform))]
public class SizeFitter : Behaviour, ISelfLayoutController
{
    [Stored] private FitMode horizontalFit;
    [Stored] private FitMode verticalFit;

    public FitMode HorizontalFit { get => horizontalFit; set => horizontalFit = value; }

    public FitMode VerticalFit { get => verticalFit; set => verticalFit = value; }

    public virtual void LayoutHorizontal()
    {
    }

    public virtual void LayoutVertical()
    {
    }
}
