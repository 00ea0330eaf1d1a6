namespace Brimhold.Engine;

/// <summary>A row of an open drop-down list.</summary>
public class DropdownItem : Button
{
    [Stored] private TextGraphic? label;
    [Stored] private Image? image;
    [Stored] private Graphic? mark;

    public TextGraphic? Label { get => label; set => label = value; }

    public Image? Image { get => image; set => image = value; }

    /// <summary>Seen on the chosen option.</summary>
    public Graphic? Mark { get => mark; set => mark = value; }

    /// <summary>Whichever button it is: while nothing in the list is selected, Escape doesn't reach it.</summary>
    public override void OnPressed(PointerEvent e)
    {
        base.OnPressed(e);
        Select();
    }

    internal void Show(DropdownOption option, bool isChosen)
    {
        if (label)
            label.text = option.text;
        if (image)
        {
            image.Sprite = option.image;
            image.enabled = option.image;
        }
        if (mark)
            mark.enabled = isChosen;
    }
}
