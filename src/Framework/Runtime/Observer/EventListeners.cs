using System;
using System.Collections.Generic;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace Quarn.Runtime.Observer;

public interface IEventHandler
{
    void OnEvent(int eventID, object? param);
}

public interface IEventListener
{
    void AddListener(int eventID, IEventHandler listener);
    void RemoveListener(int eventID, IEventHandler listener);
}

// All three tables walk their live lists by index: a listener added during a walk is called in the same one, and after a listener
// that removes itself the next one is left out.

/// <summary>Raises numbered events to handler objects.</summary>
public class EventHandlerListener : IEventListener, IDisposable
{
    private readonly Dictionary<int, TBetterList<IEventHandler>> m_dicEventListeners = [];

    /// <summary>A listener that is added twice is called twice.</summary>
    public void AddListener(int eventID, IEventHandler listener)
    {
        if (!m_dicEventListeners.TryGetValue(eventID, out var listeners))
            m_dicEventListeners[eventID] = listeners = new TBetterList<IEventHandler>();
        listeners.Add(listener);
    }

    public void RemoveListener(int eventID, IEventHandler listener)
    {
        if (m_dicEventListeners.TryGetValue(eventID, out var listeners))
            listeners.Remove(listener);
    }

    public void Raise(int eventID, object? param)
    {
        if (!m_dicEventListeners.TryGetValue(eventID, out var listeners))
            return;
        for (var i = 0; i < listeners.Count; i++)
            listeners[i]?.OnEvent(eventID, param);
    }

    public void Dispose() => m_dicEventListeners.Clear();
}

/// <summary>Raises numbered events to callbacks, and reports an event that is raised again while it is being raised.</summary>
public class EventListenerUnityAction : IClear, IDisposable
{
    private readonly Dictionary<int, TBetterList<Action<object?>>> m_dicEventListeners = [];
    private readonly HashSet<int> m_raisingSet = [];

    /// <inheritdoc cref="EventHandlerListener.AddListener"/>
    public void AddListener(int eventType, Action<object?> listener)
    {
        if (!m_dicEventListeners.TryGetValue(eventType, out var listeners))
            m_dicEventListeners[eventType] = listeners = new TBetterList<Action<object?>>(TBetterListDefine.Size4);
        listeners.Add(listener);
    }

    public void RemoveListener(int eventType, Action<object?> listener)
    {
        if (m_dicEventListeners.TryGetValue(eventType, out var listeners))
            listeners.Remove(listener);
    }

    /// <summary>A failing listener ends the walk and its failure reaches the caller.</summary>
    public void Raise(int eventType, object? param)
    {
        if (m_raisingSet.Contains(eventType))
            Log.Error("Raise event = {0} has same eventType", eventType);
        if (!m_dicEventListeners.TryGetValue(eventType, out var listeners))
            return;
        m_raisingSet.Add(eventType);
        try
        {
            for (var i = 0; i < listeners.Count; i++)
                listeners[i]?.Invoke(param);
        }
        finally
        {
            m_raisingSet.Remove(eventType);
        }
    }

    public void Clear() => m_dicEventListeners.Clear();

    public void Dispose() => Clear();
}

/// <summary>Raises events under keys of any type to handlers that get a sender and arguments.</summary>
public class TEventDispatcher<U, T> : IDisposable, IClear where U : notnull
{
    private readonly Dictionary<U, TBetterList<EventHandler>> m_dicEvents = [];

    /// <summary>Makes the key's list beforehand.</summary>
    public void PreCacheListener(U eventID) => ListOf(eventID);

    /// <inheritdoc cref="EventHandlerListener.AddListener"/>
    public void AddListener(U eventID, EventHandler func) => ListOf(eventID).Add(func);

    public void RaiseEvent(U eventID, T raiser, EventArgs targetEvent)
    {
        if (!m_dicEvents.TryGetValue(eventID, out var listeners))
            return;
        for (var i = 0; i < listeners.Count; i++)
            listeners[i]?.Invoke(raiser, targetEvent);
    }

    public void RemoveListener(U eventID, EventHandler func)
    {
        if (m_dicEvents.TryGetValue(eventID, out var listeners))
            listeners.Remove(func);
    }

    /// <summary>Removes the listeners and keeps their lists for new ones.</summary>
    public void Clear()
    {
        foreach (var listeners in m_dicEvents.Values)
            listeners.RemoveRange(0, listeners.Count);
    }

    public void Dispose() => m_dicEvents.Clear();

    private TBetterList<EventHandler> ListOf(U eventID)
    {
        if (!m_dicEvents.TryGetValue(eventID, out var listeners))
            m_dicEvents[eventID] = listeners = new TBetterList<EventHandler>();
        return listeners;
    }
}
