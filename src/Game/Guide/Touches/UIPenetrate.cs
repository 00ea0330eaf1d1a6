using System;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Lies over a widget and hands it all events, also while the widget is hidden.</summary>
public class UIPenetrate : EventTriggerListener
{
    /// <summary>The name of the object below the widget that takes the events; empty for the first that has a listener.</summary>
    public string? SearchListenName;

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
        // Its components get ready for a click when they are switched on.
        if (type == EUIWidgetTriggerType.Click && m_TriggerGo && !m_TriggerGo.ActiveSelf)
        {
            m_TriggerGo.SetActive(true);
            m_TriggerGo.SetActive(false);
        }
        if (m_Listener && (GuideEvents.Send(type, m_Listener.GameObject, e) | bCommonListener()))
            return;
        GuideEvents.Send(type, m_TriggerGo, e);
    }
}
