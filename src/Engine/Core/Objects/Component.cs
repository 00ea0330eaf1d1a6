using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Adds the named component types before the marked one, where the object lacks them.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = true)]
public sealed class NeedsAttribute(Type component) : Attribute
{
    public Type Component { get; } = component;
}

/// <summary>A part of a scene object. Its C# constructor runs before it belongs to an object and does plain C# only.</summary>
public abstract class Component : EngineObject
{
    private GameObject? owner;
    internal ComponentType classInfo = null!;
    internal bool isOn;
    internal BirthState birth;

    public GameObject GameObject => owner ?? throw new InvalidOperationException($"{GetType().Name} belongs to no object yet");

    public Transform Transform => GameObject.Transform;

    /// <summary>The object's name: a component has none of its own.</summary>
    public override string Name
    {
        get => owner?.Name ?? base.Name;
        set => GameObject.Name = value;
    }

    public T? GetComponent<T>() where T : class => GameObject.GetComponent<T>();

    public Component? GetComponent(Type wanted) => GameObject.GetComponent(wanted);

    public T[] GetComponents<T>() where T : class => GameObject.GetComponents<T>();

    public void GetComponents<T>(List<T> result) where T : class => GameObject.GetComponents(result);

    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class =>
        GameObject.GetComponentInChildren<T>(includeInactive);

    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class =>
        GameObject.GetComponentInParent<T>(includeInactive);

    public T[] GetComponentsInChildren<T>(bool includeInactive = false) where T : class =>
        GameObject.GetComponentsInChildren<T>(includeInactive);

    public T[] GetComponentsInParent<T>(bool includeInactive = false) where T : class =>
        GameObject.GetComponentsInParent<T>(includeInactive);

    /// <summary>The component has got its object; its stored fields are not filled yet.</summary>
    protected internal virtual void OnAttached()
    {
    }

    /// <summary>For the engine's own components: the object became active (and the component is enabled).</summary>
    protected internal virtual void OnSwitchedOn()
    {
    }

    protected internal virtual void OnSwitchedOff()
    {
    }

    internal virtual bool WantsOn => true;

    internal virtual void RunCreated()
    {
    }

    internal virtual void RunDestroyed()
    {
    }

    internal virtual void SwitchOn()
    {
        isOn = true;
        try
        {
            OnSwitchedOn();
        }
        catch (Exception e)
        {
            LifeCycle.Failed(e, this, nameof(OnSwitchedOn));
        }
    }

    internal virtual void SwitchOff()
    {
        isOn = false;
        try
        {
            OnSwitchedOff();
        }
        catch (Exception e)
        {
            LifeCycle.Failed(e, this, nameof(OnSwitchedOff));
        }
    }

    internal void Attach(GameObject gameObject)
    {
        owner = gameObject;
        OnAttached();
    }

    internal override void DestroyCore()
    {
        if (this is Transform)
        {
            EngineLog.Error($"The transform of \"{Name}\" can't be destroyed without its object");
            return;
        }
        // Asked for by its own last hooks: the call that runs them removes it.
        if (birth == BirthState.Ended)
            return;
        LifeCycle.End(this);
        GameObject.Forget(this);
    }
}

internal enum BirthState : byte
{
    Unborn,
    Creating,
    Created,
    Ended,
}
