namespace Brimhold.Engine;

/// <summary>Tells when it was clicked, or chosen with the enter key.</summary>
public class Button : Selectable, IPointerClick, ISubmit
{
    public UiEvent Clicked { get; } = new();

    public virtual void OnClicked(PointerEvent e)
    {
        if (e.Button == 0)
            Click();
    }

    public virtual void OnSubmitted(EventData e)
    {
        // One that comes from a pointer is followed by its click.
        if (e is not PointerEvent)
            Click();
    }

    private void Click()
    {
        if (enabled && IsInteractable())
            Clicked.Raise();
    }
}
