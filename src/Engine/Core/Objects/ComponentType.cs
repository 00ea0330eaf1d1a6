/*
 * Reflects over a component class once and keeps the result for the life of the process. Of looks
 * the class up or builds its entry; the constructor refuses classes that can't be instantiated,
 * gathers the needed types and records the overridden hooks as bits. Create makes an instance and
 * hands it this entry as classInfo, which Behaviour asks through Has before it calls a hook.
 */
using System;
using System.Collections.Concurrent;
using System.Linq;
using System.Reflection;
using System.Runtime.ExceptionServices;

namespace Brimhold.Engine;

/// <summary>
/// Each single name must equal that of a virtual method in Behaviour, since the names are matched
/// by text. A renamed hook without its flag would silently never be recorded.
/// </summary>
[Flags]
internal enum Hook
{
    None = 0,
    Awake = 1 << 0,
    OnEnable = 1 << 1,
    Start = 1 << 2,
    FixedUpdate = 1 << 3,
    Update = 1 << 4,
    LateUpdate = 1 << 5,
    OnDisable = 1 << 6,
    OnDestroy = 1 << 7,
    OnApplicationPause = 1 << 8,
    OnApplicationQuit = 1 << 9,
    OnRectChanged = 1 << 10,
    OnCameraRendered = 1 << 11,
    OnParentChanged = 1 << 12,
    OnVolumeEntered = 1 << 13,
    OnVolumeLeft = 1 << 14,
    OnCollisionBegan = 1 << 15,
    OnVolumeEntered2D = 1 << 16,
    OnVolumeLeft2D = 1 << 17,
    OnCollisionBegan2D = 1 << 18,
    /// <summary>
    /// Masks for asking after several hooks at once; Has is true if any one of them is overridden.
    /// </summary>
    Contact = OnVolumeEntered | OnVolumeLeft | OnCollisionBegan | OnVolumeEntered2D | OnVolumeLeft2D | OnCollisionBegan2D,
    PerFrame = FixedUpdate | Update | LateUpdate,
}

/// <summary>What the engine knows of a component class: how to make one, which hooks it overrides, what it needs beside it.</summary>
internal sealed class ComponentType
{
    // Content that is read ahead asks from other threads.
    private static readonly ConcurrentDictionary<Type, ComponentType> known = new();

    private readonly Hook hooks;
    private readonly Type type;

    public Type[] Needs { get; }

    private ComponentType(Type type)
    {
        var constructor = type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes);
        if (type.IsAbstract || type.ContainsGenericParameters || constructor is null)
            throw new ArgumentException($"{type} can't be added as a component: it is abstract, open or has no constructor without arguments");
        this.type = type;
        Needs = type.GetCustomAttributes<NeedsAttribute>(true).Select(n => n.Component).Reverse().ToArray();
        // Other components have no such hooks, so theirs stay None.
        if (!typeof(Behaviour).IsAssignableFrom(type))
            return;
        foreach (var method in type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            // Takes methods first declared in Behaviour but implemented further down, inherited
            // overrides included; one that merely hides a hook with "new" has another base
            // definition and is left out. Overriding OnEnable (2) and Update (16) gives 18, and
            // Has(PerFrame) tests 18 & 56 = 16, so true.
            if (method.IsVirtual && method.DeclaringType != typeof(Behaviour) && method.GetBaseDefinition().DeclaringType == typeof(Behaviour)
                && Enum.TryParse<Hook>(method.Name, out var hook))
                hooks |= hook;
        }
    }

    public bool Has(Hook hook) => (hooks & hook) != 0;

    public static ComponentType Of(Type type)
    {
        if (ComponentType.known.TryGetValue(type, out var known))
            return known;
        if (!typeof(Component).IsAssignableFrom(type))
            throw new ArgumentException($"{type} is no component");
        // Two threads may both build an entry, but one is stored and both get that one. A class
        // that is refused stores nothing and throws again next time.
        return ComponentType.known.GetOrAdd(type, static t => new ComponentType(t));
    }

    public Component Create()
    {
        try
        {
            var component = (Component)Activator.CreateInstance(type, nonPublic: true)!;
            // Set only after the constructor has run, so a component's constructor can't use
            // classInfo yet.
            component.classInfo = this;
            return component;
        }
        catch (TargetInvocationException e) when (e.InnerException is { } fault)
        {
            // Whoever adds the component hears what its constructor said.
            ExceptionDispatchInfo.Throw(fault);
            // Not reached, as the line above throws with the original stack trace; the compiler
            // needs it to see that no path falls through.
            throw;
        }
    }
}
