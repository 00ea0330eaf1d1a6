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

    public FitMode HorizontalFit
    {
        get => horizontalFit;
        set
        {
            horizontalFit = value;
            MarkDirty();
        }
    }

    public FitMode VerticalFit
    {
        get => verticalFit;
        set
        {
            verticalFit = value;
            MarkDirty();
        }
    }

    public virtual void LayoutHorizontal() => Fit(RectAxis.Horizontal, horizontalFit);

    public virtual void LayoutVertical() => Fit(RectAxis.Vertical, verticalFit);

    protected internal override void OnSwitchedOn() => LayoutRebuilder.Mark((RectTransform)Transform);

    private void MarkDirty()
    {
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark((RectTransform)Transform);
    }

    private void Fit(RectAxis axis, FitMode mode)
    {
        var rect = (RectTransform)Transform;
        if (mode == FitMode.MinSize)
            rect.SetSize(axis, LayoutSizes.Min(rect, axis));
        else if (mode == FitMode.PreferredSize)
            rect.SetSize(axis, LayoutSizes.Preferred(rect, axis));
    }
}
