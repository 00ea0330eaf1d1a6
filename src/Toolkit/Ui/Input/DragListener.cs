/*
 * Forwards the engine's drag events, with its own Transform, to handlers that scripts attach.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Tells the drags that begin on its object; scripts use <see cref="DragListenerHelper"/>.</summary>
public class DragListener : CustomEventBase, IDrag, IBeginDrag, IEndDrag
{
    public BaseEventDelegate? onBeginDrag;
    public BaseEventDelegate? onEndDrag;
    public BaseEventDelegate? onDrag;

    public void OnDragged(PointerEvent e) => onDrag?.Invoke(Transform, e);

    public void OnDragBegan(PointerEvent e) => onBeginDrag?.Invoke(Transform, e);

    public void OnDragEnded(PointerEvent e) => onEndDrag?.Invoke(Transform, e);

    /// <summary>
    /// Null is the empty delegate here: the component stays, its events then call nobody, and
    /// handlers can be added again.
    /// </summary>
    public void RemoveAllListener() => onBeginDrag = onEndDrag = onDrag = null;
}
