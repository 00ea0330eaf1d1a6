using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Lies over a widget and hands it all events, also while the widget is hidden.</summary>
public class UIPenetrate : EventTriggerListener
{
    /// <summary>The name of the object below the widget that takes the events; empty for the first that has a listener.</summary>
    public string? SearchListenName;

    /// <summary>What each finger has come down on. By the time it leaves, the guide may point at something else.</summary>
    private readonly Dictionary<PointerEvent, (GameObject? Widget, EventTriggerListener? Listener)> presses = [];
    private GameObject? m_TriggerGo;
    private EventTriggerListener? m_Listener;

    /// <summary>The widget.</summary>
    public GameObject? TriggerGo
    {
        get => m_TriggerGo;
        set
        {
            if (ReferenceEquals(m_TriggerGo, value))
                return;
            m_TriggerGo = value;
            m_Listener = null;
            CheckTargetListen();
        }
    }

    public void CheckTargetListen()
    {
        if (m_Listener || !m_TriggerGo)
            return;
        m_Listener = m_TriggerGo.GetComponent<EventTriggerListener>();
        if (m_Listener)
            return;
        var below = m_TriggerGo.GetComponentsInChildren<EventTriggerListener>(true);
        m_Listener = string.IsNullOrWhiteSpace(SearchListenName) ? below.Length > 0 ? below[0] : null : Array.Find(below, l => l.Name == SearchListenName);
    }

    /// <summary>The widget itself has the listener.</summary>
    public bool bCommonListener() => m_Listener && m_Listener.GameObject == m_TriggerGo;

    protected override void Handle(EUIWidgetTriggerType type, EventData e)
    {
        if (type == EUIWidgetTriggerType.None)
        {
            base.Handle(type, e);
            return;
        }
        if (type == EUIWidgetTriggerType.Down)
            CheckTargetListen();
        var (widget, listener) = TargetOf(type, e as PointerEvent);
        // Its components get ready for a click when they are switched on.
        if (type == EUIWidgetTriggerType.Click && widget && !widget.ActiveSelf)
        {
            widget.SetActive(true);
            widget.SetActive(false);
        }
        if (listener && (GuideEvents.Send(type, listener.GameObject, e) | listener.GameObject == widget))
            return;
        GuideEvents.Send(type, widget, e);
    }

    private (GameObject? Widget, EventTriggerListener? Listener) TargetOf(EUIWidgetTriggerType type, PointerEvent? finger)
    {
        if (finger is not null && type == EUIWidgetTriggerType.Down)
            presses[finger] = (m_TriggerGo, m_Listener);
        return finger is not null && GuideEvents.FollowsPress(type) && presses.TryGetValue(finger, out var pressed) ? pressed : (m_TriggerGo, m_Listener);
    }
}
