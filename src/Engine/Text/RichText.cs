using System;

namespace Brimhold.Engine;

/// <summary>A label with links, inline sprites and a colour for each corner of its glyphs.</summary>
public class RichText : MaskableGraphic, ILayoutElement
{
    [Stored] private string content = "";

    public event Action<RichText>? TextChanged;

    public virtual string text
    {
        get => content;
        set
        {
            content = value ?? "";
            TextChanged?.Invoke(this);
        }
    }

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => 0;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;
    public virtual float PreferredHeight => 0;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    public virtual void CalculateHorizontal()
    {
    }

    public virtual void CalculateVertical()
    {
    }
}
