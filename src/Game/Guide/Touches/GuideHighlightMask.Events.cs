using Brimhold.Engine;

namespace Framework.Guide;

public partial class GuideHighlightMask : IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick, IBeginDrag, IDrag, IEndDrag, IDrop,
    IScroll, IUpdateSelected, ISelect, IDeselect, IMove, ISubmit, ICancel
{
    public void OnPointerEntered(PointerEvent e) => Handle(EUIWidgetTriggerType.Enter, e);

    public void OnPointerLeft(PointerEvent e) => Handle(EUIWidgetTriggerType.Exit, e);

    public void OnPressed(PointerEvent e) => Handle(EUIWidgetTriggerType.Down, e);

    public void OnReleased(PointerEvent e) => Handle(EUIWidgetTriggerType.Up, e);

    public void OnClicked(PointerEvent e) => Handle(EUIWidgetTriggerType.Click, e);

    public void OnDragBegan(PointerEvent e) => Handle(EUIWidgetTriggerType.BeginDrag, e);

    public void OnDragged(PointerEvent e) => Handle(EUIWidgetTriggerType.Drag, e);

    public void OnDragEnded(PointerEvent e) => Handle(EUIWidgetTriggerType.EndDrag, e);

    public void OnDropped(PointerEvent e) => Handle(EUIWidgetTriggerType.Drop, e);

    public void OnScrolled(PointerEvent e) => Handle(EUIWidgetTriggerType.Scroll, e);

    public void OnSelectedUpdate(EventData e) => Handle(EUIWidgetTriggerType.UpdateSelect, e);

    public void OnSelected(EventData e) => Handle(EUIWidgetTriggerType.Select, e);

    public void OnDeselected(EventData e) => Handle(EUIWidgetTriggerType.Deselect, e);

    public void OnMoved(MoveEvent e) => Handle(EUIWidgetTriggerType.Move, e);

    public void OnSubmitted(EventData e) => Handle(EUIWidgetTriggerType.Submit, e);

    public void OnCancelled(EventData e) => Handle(EUIWidgetTriggerType.Cancel, e);
}
