namespace Brimhold.Engine;

/// <summary>Lays its children out in one line.</summary>
public abstract class LinearGroup : LayoutGroup
{
    [Stored] private float spacing;
    [Stored] private bool childControlWidth = true;
    [Stored] private bool childControlHeight = true;
    [Stored] private bool childForceExpandWidth = true;
    [Stored] private bool childForceExpandHeight = true;
    [Stored] private bool childScaleWidth;
    [Stored] private bool childScaleHeight;
    [Stored] private bool reverse;

    public float Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>The group sets the children's widths; otherwise it only places them.</summary>
    public bool ChildControlWidth { get => childControlWidth; set => Set(ref childControlWidth, value); }

    public bool ChildControlHeight { get => childControlHeight; set => Set(ref childControlHeight, value); }

    /// <summary>Children share spare width even when none asks for it.</summary>
    public bool ChildForceExpandWidth { get => childForceExpandWidth; set => Set(ref childForceExpandWidth, value); }

    public bool ChildForceExpandHeight { get => childForceExpandHeight; set => Set(ref childForceExpandHeight, value); }

    /// <summary>The children's own scale counts for the room that they take.</summary>
    public bool ChildScaleWidth { get => childScaleWidth; set => Set(ref childScaleWidth, value); }

    public bool ChildScaleHeight { get => childScaleHeight; set => Set(ref childScaleHeight, value); }

    /// <summary>The last child comes first.</summary>
    public bool Reverse { get => reverse; set => Set(ref reverse, value); }
}

public class HorizontalGroup : LinearGroup
{
    public override void CalculateHorizontal()
    {
    }

    public override void CalculateVertical()
    {
    }

    public override void LayoutHorizontal()
    {
    }

    public override void LayoutVertical()
    {
    }
}

public class VerticalGroup : LinearGroup
{
    public override void CalculateHorizontal()
    {
    }

    public override void CalculateVertical()
    {
    }

    public override void LayoutHorizontal()
    {
    }

    public override void LayoutVertical()
    {
    }
}
