namespace Brimhold.Engine;

/// <summary>Overrides what its object asks of a layout group. Negative values leave the matter to the object's other components.</summary>
public class LayoutElement : Behaviour, ILayoutElement, ILayoutIgnorer
{
    [Stored] private bool ignoreLayout;
    [Stored] private float minWidth = -1;
    [Stored] private float minHeight = -1;
    [Stored] private float preferredWidth = -1;
    [Stored] private float preferredHeight = -1;
    [Stored] private float flexibleWidth = -1;
    [Stored] private float flexibleHeight = -1;
    [Stored] private int layoutPriority = 1;

    public virtual bool IgnoreLayout { get => ignoreLayout; set => Set(ref ignoreLayout, value); }

    public virtual float MinWidth { get => minWidth; set => Set(ref minWidth, value); }

    public virtual float MinHeight { get => minHeight; set => Set(ref minHeight, value); }

    public virtual float PreferredWidth { get => preferredWidth; set => Set(ref preferredWidth, value); }

    public virtual float PreferredHeight { get => preferredHeight; set => Set(ref preferredHeight, value); }

    public virtual float FlexibleWidth { get => flexibleWidth; set => Set(ref flexibleWidth, value); }

    public virtual float FlexibleHeight { get => flexibleHeight; set => Set(ref flexibleHeight, value); }

    public virtual int LayoutPriority { get => layoutPriority; set => Set(ref layoutPriority, value); }

    public virtual void CalculateHorizontal()
    {
    }

    public virtual void CalculateVertical()
    {
    }

    protected internal override void OnSwitchedOn() => LayoutRebuilder.Mark(Transform as RectTransform);

    protected internal override void OnSwitchedOff() => LayoutRebuilder.Mark(Transform as RectTransform);

    private void Set<T>(ref T field, T value)
    {
        if (System.Collections.Generic.EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(Transform as RectTransform);
    }
}
