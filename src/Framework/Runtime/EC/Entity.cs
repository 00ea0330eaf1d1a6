/*
 * Binds a context to a TControllerManager and forwards to it. Init creates the manager,
 * controllers are added next, and the arrival of a scene object switches everything on. Dispose
 * runs the other way: off first, then the controllers, then the entity's own fields.
 */
using System;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.EC;

/// <summary>A context with the controllers that act on it. It becomes enabled when it gets its scene object.</summary>
public class Entity<T> : IUnityHandler, IDisposable where T : class
{
    /// <summary>
    /// Null before Init and after Dispose; then AddController returns false and Raise does nothing.
    /// </summary>
    private TControllerManager<T>? m_controllerMgr;
    private bool m_enable;
    protected GameObject? m_go;
    protected T? m_context;

    public int InstanceID { get; set; }

    public bool Enable
    {
        get => m_enable;
        set
        {
            if (m_enable == value)
                return;
            m_enable = value;
            m_controllerMgr?.Enable = value;
        }
    }

    public void Init(T context)
    {
        m_enable = false;
        m_context = context;
        m_controllerMgr = new TControllerManager<T>();
        m_controllerMgr.Init(context);
    }

    /// <inheritdoc cref="TControllerManager{T}.AddController"/>
    public bool AddController(IController<T> controller) => m_controllerMgr?.AddController(controller) ?? false;

    public void Raise(int eventID, object? param) => m_controllerMgr?.Raise(eventID, param);

    public void OnGameObjectChange(GameObject? go)
    {
        m_go = go;
        m_controllerMgr?.OnGameObjectChange(go);
        // Comes last, so that controllers know the scene object before their first OnEnter. On a
        // later change Enable is true already, and they are only told of the new object.
        Enable = true;
    }

    public void Dispose()
    {
        InstanceID = 0;
        Enable = false;
        m_controllerMgr?.Dispose();
        m_controllerMgr = null;
        // The controllers are gone by now, but m_go and m_context are still set, so an override
        // can use them to clean up.
        Release();
        m_go = null;
    }

    protected virtual void Release()
    {
    }
}
