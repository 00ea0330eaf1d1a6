using System;
using System.Diagnostics.CodeAnalysis;
using System.Threading;

namespace Brimhold.Engine;

[Flags]
public enum ObjectFlags
{
    None = 0,
    Hidden = 1,
    NeverSaved = 2,
    /// <summary>Spared when unused assets are unloaded.</summary>
    KeepWhenUnused = 4,
}

/// <summary>An engine call on an object that has already been destroyed.</summary>
public sealed class ObjectDestroyedException(string message) : InvalidOperationException(message);

/// <summary>
/// Everything that the engine owns: scene objects, components and assets.
/// A destroyed object equals null by <c>==</c>, while the C# reference and its plain fields stay readable.
/// </summary>
public abstract class EngineObject
{
    private static int lastId;

    private readonly int instanceId = Interlocked.Increment(ref lastId);
    private string name = "";
    internal bool destroyed;

    public virtual string Name
    {
        get => name;
        set => name = value ?? "";
    }

    /// <summary>Never 0 and never used twice in one run.</summary>
    public int InstanceId => instanceId;

    public ObjectFlags Flags { get; set; }

    public bool IsDestroyed => destroyed;

    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || ((a is null || a.destroyed) && (b is null || b.destroyed));

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public static implicit operator bool([NotNullWhen(true)] EngineObject? target) => target is { destroyed: false };

    public override bool Equals(object? other) => other is null ? destroyed : other is EngineObject o && this == o;

    public override int GetHashCode() => instanceId;

    public override string ToString() => $"{Name} ({GetType().Name})";

    /// <summary>Destroys at the end of the frame, or after that many scaled seconds. Until then the object is alive by every test.</summary>
    public static void Destroy(EngineObject? target, float delay = 0)
    {
        if (target is { destroyed: false })
            LifeCycle.DestroyLater(target, delay);
    }

    /// <summary>Destroys inside the call: its hooks have run and its place is free when this returns.</summary>
    public static void DestroyNow(EngineObject? target)
    {
        if (target is { destroyed: false })
            target.DestroyCore();
    }

    /// <summary>A deep copy named like the original plus "(Clone)"; a component's copy is that of its whole object.</summary>
    public static T Copy<T>(T original, Transform? parent = null) where T : EngineObject
    {
        if (original == null)
            throw new ArgumentNullException(nameof(original));
        switch (original)
        {
            case GameObject source:
                return (T)(EngineObject)ObjectCopier.Copy(source, parent);
            case Component component:
                return (T)(EngineObject)ObjectCopier.Copy(component, parent);
            default:
                var copy = original.CloneAsset();
                copy.Name = original.Name + "(Clone)";
                return (T)copy;
        }
    }

    /// <summary>Called once when the object ends; assets free their graphics memory here.</summary>
    protected virtual void OnRelease()
    {
    }

    /// <summary>Kinds of asset that can be copied return a copy of their own.</summary>
    protected virtual EngineObject CloneAsset() => throw new NotSupportedException($"{GetType().Name} can't be copied");

    protected void RequireAlive()
    {
        if (destroyed)
            throw new ObjectDestroyedException($"The {GetType().Name} \"{Name}\" has been destroyed");
    }

    internal virtual void DestroyCore()
    {
        destroyed = true;
        Release();
    }

    internal void Release()
    {
        try
        {
            OnRelease();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"releasing {this}");
        }
    }
}
