/*
 * Connects and disconnects script handlers for the beginning, course and end of a drag. Calls go
 * through Get to the one DragListener of the object, which then invokes the handlers itself.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>How scripts listen to drags. The listener is added to the object when it has none.</summary>
public static class DragListenerHelper
{
    public static void AddBeginDrag(GameObject target, BaseEventDelegate onBeginDrag) => Get(target).onBeginDrag += onBeginDrag;

    public static void AddBeginDrag(Component target, BaseEventDelegate onBeginDrag) => Get(target.GameObject).onBeginDrag += onBeginDrag;

    /// <summary>
    /// Independent of the begin and end handlers: a script that needs the whole drag adds to all
    /// three.
    /// </summary>
    public static void AddDrag(GameObject target, BaseEventDelegate onDrag) => Get(target).onDrag += onDrag;

    public static void AddDrag(Component target, BaseEventDelegate onDrag) => Get(target.GameObject).onDrag += onDrag;

    public static void AddEndDrag(GameObject target, BaseEventDelegate onEndDrag) => Get(target).onEndDrag += onEndDrag;

    public static void AddEndDrag(Component target, BaseEventDelegate onEndDrag) => Get(target.GameObject).onEndDrag += onEndDrag;

    /// <summary>
    /// Needs a delegate equal to the added one; otherwise nothing is taken out.
    /// </summary>
    public static void RemoveBeginDrag(GameObject target, BaseEventDelegate onBeginDrag) => Get(target).onBeginDrag -= onBeginDrag;

    public static void RemoveBeginDrag(Component target, BaseEventDelegate onBeginDrag) => Get(target.GameObject).onBeginDrag -= onBeginDrag;

    public static void RemoveDrag(GameObject target, BaseEventDelegate onDrag) => Get(target).onDrag -= onDrag;

    public static void RemoveDrag(Component target, BaseEventDelegate onDrag) => Get(target.GameObject).onDrag -= onDrag;

    public static void RemoveEndDrag(GameObject target, BaseEventDelegate onEndDrag) => Get(target).onEndDrag -= onEndDrag;

    public static void RemoveEndDrag(Component target, BaseEventDelegate onEndDrag) => Get(target.GameObject).onEndDrag -= onEndDrag;

    /// <summary>
    /// Clears the handlers of other scripts on this object too, so a script that shares it should
    /// remove its own singly.
    /// </summary>
    public static void RemoveAll(GameObject target) => Get(target).RemoveAllListener();

    public static void RemoveAll(Component target) => RemoveAll(target.GameObject);

    /// <summary>
    /// Adds the component if needed, for removals as well.
    /// </summary>
    private static DragListener Get(GameObject target) => CustomEventBase.Get<DragListener>(target);
}
