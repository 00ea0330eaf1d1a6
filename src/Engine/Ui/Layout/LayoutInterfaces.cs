namespace Brimhold.Engine;

/// <summary>Tells a layout group how large an element wants to be. A negative value means "no opinion".</summary>
public interface ILayoutElement
{
    float MinWidth { get; }
    float PreferredWidth { get; }
    /// <summary>The share of spare width that it takes.</summary>
    float FlexibleWidth { get; }
    float MinHeight { get; }
    float PreferredHeight { get; }
    float FlexibleHeight { get; }
    /// <summary>Of several components on one object the highest priority counts.</summary>
    int LayoutPriority { get; }

    /// <summary>Brings the widths up to date; children have already done so.</summary>
    void CalculateHorizontal();

    /// <summary>Brings the heights up to date, with all widths already applied.</summary>
    void CalculateVertical();
}

/// <summary>Places rectangles: those below it, or its own when it is an <see cref="ISelfLayoutController"/>.</summary>
public interface ILayoutController
{
    void LayoutHorizontal();
    void LayoutVertical();
}

/// <summary>Sizes its own rectangle.</summary>
public interface ISelfLayoutController : ILayoutController;

/// <summary>Lets a layout group pass over its object.</summary>
public interface ILayoutIgnorer
{
    bool IgnoreLayout { get; }
}
