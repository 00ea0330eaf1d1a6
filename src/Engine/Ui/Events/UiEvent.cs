using System;

namespace Brimhold.Engine;

/// <summary>
/// A list of listeners that may change while it is raised: a removed one is not called any more, a new one from the next time on.
/// Delegates are found by equality, so that a caller needn't keep the one that it added. A failing listener doesn't stop the others.
/// </summary>
public abstract class ListenerList<T> where T : Delegate
{
    private T?[] listeners = [];
    private int used;
    private int raising;
    private bool holes;

    public int Count { get; private set; }

    public void Add(T listener)
    {
        ArgumentNullException.ThrowIfNull(listener);
        if (used == listeners.Length)
            Array.Resize(ref listeners, Math.Max(2, used * 2));
        listeners[used++] = listener;
        Count++;
    }

    /// <summary>For what takes the place of another sender: its listeners listen here, too.</summary>
    public void AddAll(ListenerList<T> others)
    {
        for (var i = 0; i < others.used; i++)
        {
            if (others.listeners[i] is { } listener)
                Add(listener);
        }
    }

    /// <summary>Takes out the last listener that equals this one.</summary>
    public void Remove(T listener)
    {
        var index = used - 1;
        while (index >= 0 && !Equals(listeners[index], listener))
            index--;
        if (index < 0 || listener is null)
            return;
        listeners[index] = null;
        Count--;
        holes = true;
        CloseHoles();
    }

    public void Clear()
    {
        Array.Clear(listeners, 0, used);
        Count = 0;
        holes = true;
        CloseHoles();
    }

    /// <summary>How many places to walk. Each call needs a <see cref="End"/>.</summary>
    private protected int Begin()
    {
        raising++;
        return used;
    }

    /// <summary>Null where a listener was removed or belongs to a destroyed object.</summary>
    private protected T? At(int index) => listeners[index] is { } listener && listener.Target is not EngineObject { IsDestroyed: true } ? listener : null;

    private protected void End()
    {
        raising--;
        CloseHoles();
    }

    private protected static void Failed(Exception e, T listener) =>
        EngineLog.Exception(e, $"a listener, {listener.Method.DeclaringType?.Name}.{listener.Method.Name}");

    private void CloseHoles()
    {
        if (raising > 0 || !holes)
            return;
        var kept = 0;
        for (var i = 0; i < used; i++)
        {
            if (listeners[i] is { } listener)
                listeners[kept++] = listener;
        }
        Array.Clear(listeners, kept, used - kept);
        used = kept;
        holes = false;
    }
}

public sealed class UiEvent : ListenerList<Action>
{
    public void Raise()
    {
        var count = Begin();
        for (var i = 0; i < count; i++)
        {
            if (At(i) is not { } listener)
                continue;
            try
            {
                listener();
            }
            catch (Exception e)
            {
                Failed(e, listener);
            }
        }
        End();
    }
}

public sealed class UiEvent<T> : ListenerList<Action<T>>
{
    public void Raise(T value)
    {
        var count = Begin();
        for (var i = 0; i < count; i++)
        {
            if (At(i) is not { } listener)
                continue;
            try
            {
                listener(value);
            }
            catch (Exception e)
            {
                Failed(e, listener);
            }
        }
        End();
    }
}
