using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Gets all that happens to a widget through one method.</summary>
internal interface IWidgetEvents : IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick, IBeginDrag, IDrag, IEndDrag, IDrop, IScroll,
    IUpdateSelected, ISelect, IDeselect, IMove, ISubmit, ICancel
{
    void Handle(EUIWidgetTriggerType type, EventData e);

    void IPointerEnter.OnPointerEntered(PointerEvent e) => Handle(EUIWidgetTriggerType.Enter, e);

    void IPointerExit.OnPointerLeft(PointerEvent e) => Handle(EUIWidgetTriggerType.Exit, e);

    void IPointerDown.OnPressed(PointerEvent e) => Handle(EUIWidgetTriggerType.Down, e);

    void IPointerUp.OnReleased(PointerEvent e) => Handle(EUIWidgetTriggerType.Up, e);

    void IPointerClick.OnClicked(PointerEvent e) => Handle(EUIWidgetTriggerType.Click, e);

    void IBeginDrag.OnDragBegan(PointerEvent e) => Handle(EUIWidgetTriggerType.BeginDrag, e);

    void IDrag.OnDragged(PointerEvent e) => Handle(EUIWidgetTriggerType.Drag, e);

    void IEndDrag.OnDragEnded(PointerEvent e) => Handle(EUIWidgetTriggerType.EndDrag, e);

    void IDrop.OnDropped(PointerEvent e) => Handle(EUIWidgetTriggerType.Drop, e);

    void IScroll.OnScrolled(PointerEvent e) => Handle(EUIWidgetTriggerType.Scroll, e);

    void IUpdateSelected.OnSelectedUpdate(EventData e) => Handle(EUIWidgetTriggerType.UpdateSelect, e);

    void ISelect.OnSelected(EventData e) => Handle(EUIWidgetTriggerType.Select, e);

    void IDeselect.OnDeselected(EventData e) => Handle(EUIWidgetTriggerType.Deselect, e);

    void IMove.OnMoved(MoveEvent e) => Handle(EUIWidgetTriggerType.Move, e);

    void ISubmit.OnSubmitted(EventData e) => Handle(EUIWidgetTriggerType.Submit, e);

    void ICancel.OnCancelled(EventData e) => Handle(EUIWidgetTriggerType.Cancel, e);
}
