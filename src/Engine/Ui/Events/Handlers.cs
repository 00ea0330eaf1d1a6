namespace Brimhold.Engine;

// A component takes part in the events of its object by implementing any of these.

public interface IPointerEnter { void OnPointerEntered(PointerEvent e); }

public interface IPointerExit { void OnPointerLeft(PointerEvent e); }

public interface IPointerDown { void OnPressed(PointerEvent e); }

/// <summary>Goes to the object that took the press, wherever the pointer is by then.</summary>
public interface IPointerUp { void OnReleased(PointerEvent e); }

/// <summary>A press and a release over the same object, however long it was held.</summary>
public interface IPointerClick { void OnClicked(PointerEvent e); }

/// <summary>The press happened on something that can be dragged; it may never come to that.</summary>
public interface IPrepareDrag { void OnDragPrepared(PointerEvent e); }

public interface IBeginDrag { void OnDragBegan(PointerEvent e); }

public interface IDrag { void OnDragged(PointerEvent e); }

public interface IEndDrag { void OnDragEnded(PointerEvent e); }

/// <summary>Something else was dragged here and let go.</summary>
public interface IDrop { void OnDropped(PointerEvent e); }

public interface IScroll { void OnScrolled(PointerEvent e); }

/// <summary>Each frame while the object is selected.</summary>
public interface IUpdateSelected { void OnSelectedUpdate(EventData e); }

public interface ISelect { void OnSelected(EventData e); }

public interface IDeselect { void OnDeselected(EventData e); }

public interface IMove { void OnMoved(MoveEvent e); }

public interface ISubmit { void OnSubmitted(EventData e); }

public interface ICancel { void OnCancelled(EventData e); }

/// <summary>
/// Has a say in whether a pointer meets its object or anything below it. Asked for each hit, by game code's raycasts, too.
/// </summary>
public interface IRaycastFilter
{
    /// <param name="screenPoint">Pixels from the lower left.</param>
    /// <param name="camera">null for a screen overlay.</param>
    bool Accepts(Vector2 screenPoint, Camera? camera);
}

/// <summary>Lies over all and hands on what is done to one element, which the player reaches through it.</summary>
public interface IEventRelay
{
    /// <returns>Whether what happens at this point reaches the element, or what belongs to it.</returns>
    bool LeadsTo(Transform element, Vector2 screenPoint);
}
