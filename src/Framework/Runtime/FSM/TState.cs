using System;

namespace Quarn.Runtime.Driving.FSM;

/// <summary>One state of a machine whose states share a context.</summary>
public interface TState<T> : IDisposable
{
    /// <summary>Asked of the current state: may the machine leave it for that one?</summary>
    bool CanInterrupt(int iTargetIndex);

    bool OnEnter();

    /// <returns>false forbids the change, a forced one too.</returns>
    bool OnExit();

    void Reset();
    void SetContext(T? context);
    void RemoveContext();

    /// <summary>Asked of the target state: may the machine enter it?</summary>
    bool TryChange();

    /// <summary>Called on every fixed step while the state is current.</summary>
    int FixedUpdate();

    /// <summary>The state's number, unique within its machine.</summary>
    int Index { get; set; }
}

/// <summary>A state that allows everything and does nothing.</summary>
public class TStateBase<T> : TState<T>
{
    protected T? Context;

    public int Index { get; set; }

    public bool CanInterrupt(int iTargetIndex) => true;

    public int FixedUpdate() => 0;

    public virtual void Dispose()
    {
    }

    public virtual bool OnEnter() => true;

    public virtual bool OnExit() => true;

    public virtual void Reset()
    {
    }

    public virtual void SetContext(T? context) => Context = context;

    public virtual void RemoveContext()
    {
    }

    public virtual bool TryChange() => true;
}
