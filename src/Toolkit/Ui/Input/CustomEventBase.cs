using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Handlers are called in the order in which they were added; removing takes out the last equal one.</summary>
/// <param name="transform">Of the listener's object.</param>
public delegate void BaseEventDelegate(Transform transform, PointerEvent eventData);

/// <param name="transform">Of the listener's object.</param>
/// <param name="time">In seconds.</param>
public delegate void LongPressDelegate(Transform transform, float time);

/// <summary>Listens to the pointer on an object of the interface.</summary>
public abstract class CustomEventBase : Behaviour
{
    /// <summary>The object's listener of that class, which is added when there is none.</summary>
    public static T Get<T>(Component target) where T : CustomEventBase => Get<T>(target.GameObject);

    /// <inheritdoc cref="Get{T}(Component)"/>
    public static T Get<T>(GameObject target) where T : CustomEventBase => target.GetComponent<T>() ?? target.AddComponent<T>();
}
