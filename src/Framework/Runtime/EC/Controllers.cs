/*
 * Splits an entity's behaviour into controllers that share one context and are driven by a
 * manager. TControllerManager must get its context through Init before controllers are added,
 * since AddController hands that context on. From then on Enable, OnGameObjectChange and Dispose
 * are passed to the controllers in the order in which they were added.
 */
using System;
using Brimhold.Engine;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Observer;

namespace Quarn.Runtime.Driving.EC;

/// <summary>One aspect of an entity's behaviour.</summary>
public interface IController<T>
{
    void Init(T context);
    void Dispose();
    void OnEnter();
    void OnExit();
}

/// <summary>Told when the entity gets another scene object.</summary>
public interface IUnityHandler
{
    void OnGameObjectChange(GameObject? go);
}

/// <summary>
/// Gives every step an empty or minimal body, so a derived controller overrides only what it needs.
/// Since it implements IUnityHandler, each controller derived from it also hears of scene object
/// changes.
/// </summary>
public class ControllerBase<T> : IController<T>, IUnityHandler where T : class
{
    /// <summary>
    /// Set from Init until Dispose and null outside that span; an override of either has to call
    /// the base method to keep this so.
    /// </summary>
    protected T? m_context;

    public virtual void Init(T context) => m_context = context;

    public virtual void Dispose() => m_context = null;

    public virtual void OnEnter()
    {
    }

    public virtual void OnExit()
    {
    }

    public virtual void OnGameObjectChange(GameObject? go)
    {
    }
}

/// <summary>Holds at most one controller of each class, and switches them on and off together.</summary>
public class TControllerManager<T> : IUnityHandler, IDisposable where T : class
{
    private bool m_bEnable;
    private T? m_context;
    private readonly TBetterList<IController<T>> m_listControllers = new(TBetterListDefine.Size4);
    /// <summary>
    /// The controllers that also implement IUnityHandler, picked out once in AddController so that
    /// OnGameObjectChange needs no type test.
    /// </summary>
    private readonly TBetterList<IUnityHandler> m_lstUnityHandler = new();
    private EventHandlerListener? m_listener;

    /// <summary>Changing it enters or leaves every controller.</summary>
    public bool Enable
    {
        get => m_bEnable;
        set
        {
            if (m_bEnable == value)
                return;
            // Stored before the loop, so a controller that reads Enable in OnEnter or OnExit sees
            // the new value, and setting that same value again returns at once.
            m_bEnable = value;
            // Taken before the loop, so a controller added by another one's OnEnter is not entered
            // in this pass.
            var count = m_listControllers.Count;
            for (var i = 0; i < count; i++)
            {
                if (value)
                    m_listControllers[i].OnEnter();
                else
                    m_listControllers[i].OnExit();
            }
        }
    }

    public bool Init(T context)
    {
        m_bEnable = false;
        m_context = context;
        m_listener = new EventHandlerListener();
        m_listControllers.RemoveRange(0, m_listControllers.Count);
        m_lstUnityHandler.RemoveRange(0, m_lstUnityHandler.Count);
        return true;
    }

    /// <summary>Does not enter the controller, not even while the others are.</summary>
    /// <returns>false when there is one of exactly this class already.</returns>
    public bool AddController(IController<T> controller)
    {
        // Compares the exact runtime class: with a controller of class A present, a second A is
        // refused, but one of a class derived from A is accepted.
        if (m_listControllers.Exists(c => c.GetType() == controller.GetType()))
            return false;
        if (controller is IUnityHandler handler)
            m_lstUnityHandler.Add(handler);
        // Runs before the controller joins m_listControllers, so a change of Enable made inside
        // its Init does not reach it.
        controller.Init(m_context!);
        m_listControllers.Add(controller);
        return true;
    }

    public void Raise(int eventID, object? param) => m_listener?.Raise(eventID, param);

    public void OnGameObjectChange(GameObject? go)
    {
        var count = m_lstUnityHandler.Count;
        for (var i = 0; i < count; i++)
            m_lstUnityHandler[i].OnGameObjectChange(go);
    }

    public void Dispose()
    {
        // Goes through the setter, so controllers that are on get OnExit while their context is
        // still there; when the manager is off already, OnExit is not called again.
        Enable = false;
        m_lstUnityHandler.Dispose();
        var count = m_listControllers.Count;
        for (var i = 0; i < count; i++)
            m_listControllers[i].Dispose();
        m_listControllers.Dispose();
        m_listener?.Dispose();
        m_listener = null;
        m_context = null;
    }
}
