using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The effects of a volume, at most one of each class. Shared by all volumes that name it.</summary>
public sealed class VolumeProfile : DataAsset
{
    [Stored] private List<VolumeComponent> components = [];

    public List<VolumeComponent> Components => components;

    /// <returns>null when the profile has none of this class</returns>
    public T? Find<T>() where T : VolumeComponent => Find(typeof(T)) as T;

    public VolumeComponent? Find(Type type)
    {
        foreach (var component in components)
        {
            if (type.IsInstanceOfType(component))
                return component;
        }
        return null;
    }

    public T Add<T>(bool overrides = false) where T : VolumeComponent => (T)Add(typeof(T), overrides);

    /// <summary>Adds an effect, or finds the one that is there.</summary>
    /// <param name="overrides">Whether all its parameters count from the start.</param>
    public VolumeComponent Add(Type type, bool overrides = false)
    {
        if (Find(type) is { } present)
            return present;
        var component = (VolumeComponent)Activator.CreateInstance(type)!;
        foreach (var parameter in component.Parameters)
            parameter.overrideState = overrides;
        components.Add(component);
        component.OnEnable();
        return component;
    }

    public void Remove(Type type)
    {
        if (Find(type) is not { } component)
            return;
        components.Remove(component);
        component.OnDisable();
    }

    protected internal override void OnEnable()
    {
        foreach (var component in components)
            component.OnEnable();
    }

    protected override void OnRelease()
    {
        foreach (var component in components)
            component.OnDisable();
    }
}

/// <summary>Lets the effects of a profile hold for the cameras that see its layer: everywhere, or within a distance of the object.</summary>
public sealed class Volume : Behaviour
{
    [Stored] private VolumeProfile? profile;
    [Stored] private bool isGlobal = true;
    [Stored] private float priority;
    [Stored] private float weight = 1;
    [Stored] private float radius;
    [Stored] private float blendDistance;

    /// <summary>Those that are switched on, in the order in which they were.</summary>
    internal static List<Volume> Active { get; } = [];

    public VolumeProfile? Profile
    {
        get => profile;
        set => profile = value;
    }

    public bool IsGlobal
    {
        get => isGlobal;
        set => isGlobal = value;
    }

    /// <summary>Among several volumes the highest has the last word.</summary>
    public float Priority
    {
        get => priority;
        set => priority = value;
    }

    /// <summary>How much it counts: 0 to 1.</summary>
    public float Weight
    {
        get => weight;
        set => weight = Maths.Clamp01(value);
    }

    /// <summary>Around the object, where it counts fully unless it is global.</summary>
    public float Radius
    {
        get => radius;
        set => radius = value;
    }

    /// <summary>Outside the radius, over which it fades away.</summary>
    public float BlendDistance
    {
        get => blendDistance;
        set => blendDistance = value;
    }

    protected internal override void OnSwitchedOn() => Active.Add(this);

    protected internal override void OnSwitchedOff() => Active.Remove(this);

    internal float WeightAt(Vector3 place)
    {
        if (isGlobal)
            return weight;
        var outside = Vector3.Distance(place, Transform.Position) - radius;
        return outside <= 0 ? weight : outside >= blendDistance ? 0 : weight * (1 - outside / blendDistance);
    }
}
