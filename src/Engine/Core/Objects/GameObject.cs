using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A scene object: a place in the world with a name, a tag, a layer and components.</summary>
public sealed partial class GameObject : EngineObject
{
    private readonly List<Component> components = new(2);
    private int layer;
    internal bool activeSelf = true;
    internal bool activeInHierarchy;
    internal bool born;
    internal bool ending;
    internal Scene? rootScene;
    internal Transform transform = null!;

    /// <summary>Creates a living object in the active scene; the components are added in order.</summary>
    public GameObject(string name = "GameObject", params Type[] components)
        : this(name, Array.Exists(components, c => typeof(RectTransform).IsAssignableFrom(c)))
    {
        SceneManager.Active.AddRoot(this);
        born = true;
        activeInHierarchy = true;
        LifeCycle.Refresh(transform);
        foreach (var component in components)
        {
            if (!typeof(Transform).IsAssignableFrom(component))
                AddComponent(component);
        }
    }

    private GameObject(string name, bool rect)
    {
        Name = name;
        transform = (Transform)AddBare(ComponentType.Of(rect ? typeof(RectTransform) : typeof(Transform)));
    }

    /// <summary>An object outside every scene that runs no hooks until <see cref="LifeCycle.Bring"/>; a loaded template stays like that.</summary>
    internal static GameObject CreateUnborn(string name, bool rect) => new(name, rect);

    public Transform Transform => transform;

    public string Tag { get; set; } = "";

    /// <summary>0 to 31, see <see cref="Layers"/>.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            if ((uint)value > 31)
                throw new ArgumentOutOfRangeException(nameof(value), value, "A layer lies between 0 and 31");
            layer = value;
        }
    }

    public bool ActiveSelf => activeSelf;

    /// <summary>Active together with all its parents.</summary>
    public bool ActiveInHierarchy => activeInHierarchy;

    /// <summary>Null for a template that belongs to no scene.</summary>
    public Scene? Scene => transform.Root.GameObject.rootScene;

    internal int ComponentCount => components.Count;

    internal Component ComponentAt(int index) => components[index];

    internal int IndexOf(Component component) => components.IndexOf(component);

    internal bool HasAt(int index, Component component) => index < components.Count && ReferenceEquals(components[index], component);

    public void SetActive(bool value)
    {
        RequireAlive();
        if (activeSelf == value)
            return;
        activeSelf = value;
        LifeCycle.ActiveChanged(this);
    }

    public T AddComponent<T>() where T : Component => (T)AddComponent(typeof(T));

    public Component AddComponent(Type type)
    {
        RequireAlive();
        var component = Add(ComponentType.Of(type));
        LifeCycle.Refresh(component);
        return component;
    }

    /// <summary>
    /// Adds exactly this component, without those that it needs, and runs no hooks: its stored fields can be filled before
    /// the object is brought to life.
    /// </summary>
    internal Component AddUnborn(Type type) => AddBare(ComponentType.Of(type));

    private Component Add(ComponentType type)
    {
        foreach (var need in type.Needs)
        {
            if (GetComponent(need) is null)
                LifeCycle.Refresh(Add(ComponentType.Of(need)));
        }
        return AddBare(type);
    }

    private Component AddBare(ComponentType type)
    {
        var component = type.Create();
        if (component is Transform next && transform is not null)
            return ReplaceTransform(next);
        components.Add(component);
        component.Attach(this);
        return component;
    }

    /// <summary>Adding a rectangle to an object with a plain transform puts it in the plain one's place.</summary>
    private Component ReplaceTransform(Transform next)
    {
        if (transform.GetType().IsInstanceOfType(next) == false || transform.GetType() == next.GetType())
            return transform;
        var old = transform;
        components[components.IndexOf(old)] = next;
        transform = next;
        next.Attach(this);
        next.TakeOver(old);
        LifeCycle.End(old);
        old.destroyed = true;
        return next;
    }

    internal void Forget(Component component)
    {
        components.Remove(component);
        component.destroyed = true;
        component.Release();
    }

    internal override void DestroyCore()
    {
        if (ending)
            return;
        LifeCycle.End(this);
    }

    internal void MarkDestroyed()
    {
        // One of its own hooks may have ended an object above it, and this one with that.
        if (destroyed)
            return;
        foreach (var component in components)
        {
            component.destroyed = true;
            component.Release();
        }
        destroyed = true;
        Release();
    }
}
