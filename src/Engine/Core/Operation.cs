using System;

namespace Brimhold.Engine;

/// <summary>Something that takes several frames: a load, an opening, a request. Routines can wait for it.</summary>
public abstract class Operation
{
    private Action<Operation>? listeners;

    public virtual bool IsDone { get; private set; }

    /// <summary>0 to 1.</summary>
    public virtual float Progress { get; protected set; }

    /// <summary>Raised once, on the main thread; a listener that comes after the end is called at once.</summary>
    public event Action<Operation>? completed
    {
        add
        {
            if (IsDone)
                value?.Invoke(this);
            else
                listeners += value;
        }
        remove => listeners -= value;
    }

    protected internal void Finish()
    {
        if (IsDone)
            return;
        IsDone = true;
        Progress = 1;
        var called = listeners;
        listeners = null;
        if (called is null)
            return;
        foreach (var listener in called.GetInvocationList())
        {
            try
            {
                ((Action<Operation>)listener)(this);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"a listener for the end of {GetType().Name}");
            }
        }
    }
}
