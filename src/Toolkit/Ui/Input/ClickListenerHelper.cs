/*
 * Connects and disconnects script handlers for clicks, double clicks, presses, releases and long
 * presses. Calls with a target reach that object's ClickListener through Get, and a Component
 * merely stands for its GameObject. Removals take the same path, so they also give an object
 * without a listener a new one. The handlers of one object share its listener and its settings
 * PassClickEvent, TimeBetween2Click and IsPlayPointerDownSound: the last call that writes a
 * setting decides for them all.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>How scripts listen to clicks and presses. The listener is added to the object when it has none.</summary>
public static class ClickListenerHelper
{
    /// <summary>Seconds after which a press is a long one.</summary>
    public const float LongPressTime = 0.6f;

    /// <summary>Seconds between the reports of a long press that lasts.</summary>
    public const float LongPressHoldInterval = 0.1f;

    /// <param name="passClickEvent">Whether the element below gets the click as well; holds for all handlers of the object.</param>
    /// <param name="timeBetween2Click">Seconds within which a further click is a double click.</param>
    public static void AddClick(GameObject target, BaseEventDelegate onClick, bool passClickEvent, float timeBetween2Click)
    {
        var listener = Get(target);
        // Appends to the delegate, so earlier handlers stay and run first. A handler that is added
        // twice runs twice for one event and needs two removals.
        listener.onClick += onClick;
        // Overwrites the value for the whole object. After one call with true and a second with
        // false, the listener holds false, for the first handler as well.
        listener.PassClickEvent = passClickEvent;
        // Shared in the same way: adding with 0.3 and then with 0.5 leaves 0.5 seconds for both
        // handlers.
        listener.TimeBetween2Click = timeBetween2Click;
    }

    /// <inheritdoc cref="AddClick(GameObject, BaseEventDelegate, bool, float)"/>
    public static void AddClick(Component target, BaseEventDelegate onClick, bool passClickEvent, float timeBetween2Click) =>
        AddClick(target.GameObject, onClick, passClickEvent, timeBetween2Click);

    /// <summary>
    /// Takes no time span and leaves TimeBetween2Click alone, so the value from an earlier AddClick
    /// on the same object, or else the listener's own, stays in force.
    /// </summary>
    public static void AddDoubleClick(GameObject target, BaseEventDelegate onDoubleClick, bool passClickEvent)
    {
        var listener = Get(target);
        listener.onDoubleClick += onDoubleClick;
        // This is the same property that AddClick and AddPointerDown write, so a double click
        // handler also changes what holds for plain clicks on the object.
        listener.PassClickEvent = passClickEvent;
    }

    public static void AddDoubleClick(Component target, BaseEventDelegate onDoubleClick, bool passClickEvent) =>
        AddDoubleClick(target.GameObject, onDoubleClick, passClickEvent);

    public static void AddPointerDown(GameObject target, BaseEventDelegate onPointerDown, bool passClickEvent, bool isPlayPointerDownSound)
    {
        var listener = Get(target);
        listener.onPointerDown += onPointerDown;
        listener.PassClickEvent = passClickEvent;
        // Belongs to the listener, not to this handler: a later AddPointerDown on the object
        // replaces it, and RemovePointerDown leaves it as it is.
        listener.IsPlayPointerDownSound = isPlayPointerDownSound;
    }

    public static void AddPointerDown(Component target, BaseEventDelegate onPointerDown, bool passClickEvent, bool isPlayPointerDownSound) =>
        AddPointerDown(target.GameObject, onPointerDown, passClickEvent, isPlayPointerDownSound);

    /// <summary>
    /// Only subscribes. Unlike AddPointerDown it writes no setting, so it can be added in any order
    /// without changing what other calls have set.
    /// </summary>
    public static void AddPointerUp(GameObject target, BaseEventDelegate onPointerUp) => Get(target).onPointerUp += onPointerUp;

    public static void AddPointerUp(Component target, BaseEventDelegate onPointerUp) => Get(target.GameObject).onPointerUp += onPointerUp;

    /// <summary>
    /// Long press handlers get a time in seconds besides the transform, hence their own delegate
    /// type. Adding one leaves PassClickEvent unchanged.
    /// </summary>
    public static void AddLongPressDown(GameObject target, LongPressDelegate onLongPressDown) => Get(target).onLongPressDown += onLongPressDown;

    public static void AddLongPressDown(Component target, LongPressDelegate onLongPressDown) => Get(target.GameObject).onLongPressDown += onLongPressDown;

    public static void AddLongPressUp(GameObject target, LongPressDelegate onLongPressUp) => Get(target).onLongPressUp += onLongPressUp;

    public static void AddLongPressUp(Component target, LongPressDelegate onLongPressUp) => Get(target.GameObject).onLongPressUp += onLongPressUp;

    /// <summary>
    /// Takes the same delegate type as the down and up variants, so one method can serve all three,
    /// but it must be removed from each separately.
    /// </summary>
    public static void AddLongPressHold(GameObject target, LongPressDelegate onLongPressHold) => Get(target).onLongPressHold += onLongPressHold;

    public static void AddLongPressHold(Component target, LongPressDelegate onLongPressHold) => Get(target.GameObject).onLongPressHold += onLongPressHold;

    /// <summary>Also ends the passing on of clicks, whatever the flag says.</summary>
    public static void RemoveClick(GameObject target, BaseEventDelegate onClick, bool passClickEvent)
    {
        // The argument passClickEvent is not read here; the result is the same for true and false.
        var listener = Get(target);
        // Finds the handler by equality, that is the same method on the same instance. A lambda
        // written out again at the removal is normally another delegate and removes nothing, so
        // callers should keep the one they added.
        listener.onClick -= onClick;
        // Written even if the handler was not found. Handlers that remain on the object share the
        // value until another add call sets it again.
        listener.PassClickEvent = false;
    }

    /// <summary>Also ends the passing on of clicks.</summary>
    public static void RemoveClick(Component target, BaseEventDelegate onClick) => RemoveClick(target.GameObject, onClick, false);

    /// <summary>Also ends the passing on of clicks, whatever the flag says.</summary>
    public static void RemoveDoubleClick(Component target, BaseEventDelegate onDoubleClick, bool canPassEvent)
    {
        var listener = Get(target.GameObject);
        // The handler must equal the one that was added; otherwise the list stays as it was, while
        // the property below is still written.
        listener.onDoubleClick -= onDoubleClick;
        listener.PassClickEvent = false;
    }

    /// <summary>Also ends the passing on of clicks.</summary>
    public static void RemovePointerDown(GameObject target, BaseEventDelegate onPointerDown)
    {
        var listener = Get(target);
        listener.onPointerDown -= onPointerDown;
        // Affects the click and double click handlers still on the object too, as they use the
        // same listener.
        listener.PassClickEvent = false;
    }

    /// <inheritdoc cref="RemovePointerDown(GameObject, BaseEventDelegate)"/>
    public static void RemovePointerDown(Component target, BaseEventDelegate onPointerDown) => RemovePointerDown(target.GameObject, onPointerDown);

    /// <summary>
    /// Takes out the handler only. Unlike RemovePointerDown it leaves PassClickEvent as it is,
    /// matching AddPointerUp, which doesn't set it either.
    /// </summary>
    public static void RemovePointerUp(GameObject target, BaseEventDelegate onPointerUp) => Get(target).onPointerUp -= onPointerUp;

    public static void RemovePointerUp(Component target, BaseEventDelegate onPointerUp) => Get(target.GameObject).onPointerUp -= onPointerUp;

    /// <summary>
    /// Undoes AddLongPressDown alone; handlers for the hold and the release of a long press stay
    /// and have their own removals.
    /// </summary>
    public static void RemoveLongPressDown(GameObject target, LongPressDelegate onLongPressDown) => Get(target).onLongPressDown -= onLongPressDown;

    public static void RemoveLongPressDown(Component target, LongPressDelegate onLongPressDown) => Get(target.GameObject).onLongPressDown -= onLongPressDown;

    public static void RemoveLongPressUp(GameObject target, LongPressDelegate onLongPressUp) => Get(target).onLongPressUp -= onLongPressUp;

    public static void RemoveLongPressUp(Component target, LongPressDelegate onLongPressUp) => Get(target.GameObject).onLongPressUp -= onLongPressUp;

    public static void RemoveLongPressHold(GameObject target, LongPressDelegate onLongPressHold) => Get(target).onLongPressHold -= onLongPressHold;

    public static void RemoveLongPressHold(Component target, LongPressDelegate onLongPressHold) => Get(target.GameObject).onLongPressHold -= onLongPressHold;

    public static void RemoveAll(GameObject target) => Get(target).RemoveAllListener();

    public static void RemoveAll(Component target) => RemoveAll(target.GameObject);

    /// <summary>Whether <see cref="ClickListener.debugClickUIEvent"/> is raised.</summary>
    public static void SetClickDebugActive(bool isDebugClickUI) => ClickListener.isDebugClickUI = isDebugClickUI;

    /// <summary>Does nothing; scripts of developers call it.</summary>
    public static void AddDebugListener(Action<GameObject?> callback)
    {
    }

    /// <inheritdoc cref="AddDebugListener"/>
    public static void RemoveDebugListener(Action<GameObject?> callback)
    {
    }

    /// <summary>
    /// The one place where the listener is looked up or created. Calls for the same object
    /// therefore meet in one component, which is what makes the settings shared.
    /// </summary>
    private static ClickListener Get(GameObject target) => CustomEventBase.Get<ClickListener>(target);
}
