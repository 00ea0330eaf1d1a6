using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;

namespace Brimhold.Toolkit.Ui;

/// <summary>Tells clicks, double clicks, presses and long presses of its object; scripts use <see cref="ClickListenerHelper"/>.</summary>
public class ClickListener : CustomEventBase, IPointerClick, IPointerDown, IPointerUp, ISubmit
{
    internal static bool isDebugClickUI = true;

    public BaseEventDelegate? onClick;
    public BaseEventDelegate? onDoubleClick;
    public BaseEventDelegate? onPointerDown;
    public BaseEventDelegate? onPointerUp;
    public LongPressDelegate? onLongPressHold;
    public LongPressDelegate? onLongPressDown;
    public LongPressDelegate? onLongPressUp;
    public bool IsPlayPointerDownSound = true;

    private bool m_bIsPointerDown;
    private bool m_bIsLongPress;
    private double m_fDownTime;
    private double m_fLastDownTime;
    private float m_timeBetween2Click = 0.1f;
    private double laseClickTime;
    private bool passing;

    /// <summary>Hears the object under the pointer of every single click.</summary>
    public static event Action<GameObject?>? debugClickUIEvent;

    /// <summary>Seconds within which a further click is a double click.</summary>
    public float TimeBetween2Click
    {
        set => m_timeBetween2Click = value;
    }

    /// <summary>Whether the element below gets the click as well.</summary>
    public bool PassClickEvent { get; set; }

    // Stands still while the program does, so that a tap in a long frame does not become a long press.
    private static double Now => Time.UnscaledTime;

    private float HeldTime => (float)(Now - m_fDownTime);

    public void OnClicked(PointerEvent e)
    {
        // Passed on to an ancestor, the click can come back to its sender.
        if (passing)
            return;
        if (Now - laseClickTime < m_timeBetween2Click)
        {
            onDoubleClick?.Invoke(Transform, e);
            PassOn(e);
            return;
        }
        if (isDebugClickUI)
            debugClickUIEvent?.Invoke(e.Hit.GameObject);
        if (onClick != null)
        {
            if (GameObject.Tag != "MuteClickSound")
                PlayClickSound();
            onClick(Transform, e);
        }
        PassOn(e);
        laseClickTime = Now;
    }

    /// <summary>Reached with the arrow keys, as an object with a <see cref="Selectable"/> is, it is clicked with the enter key.</summary>
    public void OnSubmitted(EventData e)
    {
        if (e is PointerEvent || Transform is not RectTransform place)
            return;
        // In its middle, so that a click that is passed on meets what lies below.
        var middle = place.TransformPoint(new Vector3(place.Rect.Center.x, place.Rect.Center.y, 0));
        OnClicked(new PointerEvent { Position = RectTools.WorldToScreen(GetComponentInParent<Canvas>()?.EventCamera, middle) });
    }

    public void OnPressed(PointerEvent e)
    {
        m_bIsPointerDown = true;
        m_bIsLongPress = false;
        m_fDownTime = Now;
        if (onPointerDown == null)
            return;
        if (IsPlayPointerDownSound)
            PlayClickSound();
        onPointerDown(Transform, e);
    }

    public void OnReleased(PointerEvent e)
    {
        if (m_bIsLongPress)
            onLongPressUp?.Invoke(Transform, HeldTime);
        m_bIsPointerDown = false;
        onPointerUp?.Invoke(Transform, e);
    }

    /// <summary>Ends the press as if the finger had gone.</summary>
    public void StopLongPressHold()
    {
        m_bIsPointerDown = m_bIsLongPress = false;
        onLongPressUp?.Invoke(Transform, HeldTime);
    }

    public void RemoveAllListener()
    {
        onClick = onDoubleClick = onPointerDown = onPointerUp = null;
        onLongPressHold = onLongPressDown = onLongPressUp = null;
        PassClickEvent = m_bIsPointerDown = m_bIsLongPress = false;
        IsPlayPointerDownSound = true;
        m_fDownTime = m_fLastDownTime = laseClickTime = 0;
    }

    protected override void Update()
    {
        if (!m_bIsPointerDown)
            return;
        if (!m_bIsLongPress && HeldTime >= ClickListenerHelper.LongPressTime)
        {
            m_bIsLongPress = true;
            m_fLastDownTime = m_fDownTime;
            onLongPressDown?.Invoke(Transform, HeldTime);
        }
        var sinceLast = (float)(Now - m_fLastDownTime);
        if (m_bIsLongPress && onLongPressHold != null && sinceLast >= ClickListenerHelper.LongPressHoldInterval)
        {
            onLongPressHold(Transform, sinceLast);
            m_fLastDownTime = Now;
        }
    }

    protected override void OnDestroy() => RemoveAllListener();

    private static void PlayClickSound() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.CommonButtonClick);

    private void PassOn(PointerEvent e)
    {
        if (!PassClickEvent)
            return;
        passing = true;
        try
        {
            PassEvent(e, EventKinds.Click);
        }
        finally
        {
            passing = false;
        }
    }

    /// <summary>Gives the event to what lies right below this object; to the topmost element when the pointer is not over this one.</summary>
    private void PassEvent<T>(PointerEvent e, EventKind<T, PointerEvent> kind) where T : class
    {
        var hits = new List<PointerHit>();
        EventSystem.Current?.Raycast(e, hits);
        var own = hits.FindIndex(h => h.GameObject == GameObject);
        if (own >= 0 && own + 1 < hits.Count)
            kind.Send(hits[own + 1].GameObject, e);
        else if (own < 0 && hits.Count > 0)
            kind.SendUp(hits[0].GameObject, e);
    }
}
