using System;
using System.Collections.Generic;
using Quarn.Runtime.Observer;

namespace Quarn.Runtime.Driving.FSM;

/// <summary>Holds states and changes between them, unless one of the two concerned objects. Listeners hear of every change.</summary>
public class TFStateMachine<T> : IDisposable
{
    private T? m_context;
    private TState<T>? m_curState;
    private TState<T>? m_lastState;
    private readonly List<TState<T>> m_listStates = [];
    private readonly StructNotifier<int> m_stateChangeNotify = new();

    public TState<T>? CurrentState => m_curState;

    public TState<T>? PrevState => m_lastState;

    public int StateCount => m_listStates.Count;

    protected T? Context => m_context;

    /// <returns>false when there is no state, or one with that index already.</returns>
    public bool AddState(int iIndex, TState<T>? state)
    {
        if (state == null || _FindState(iIndex) != null)
            return false;
        state.SetContext(m_context);
        state.Index = iIndex;
        m_listStates.Add(state);
        return true;
    }

    /// <summary>A current state stays current, although it is no longer listed.</summary>
    public void RemoveState(int iIndex)
    {
        if (_FindState(iIndex) is not { } state)
            return;
        state.RemoveContext();
        state.Dispose();
        m_listStates.Remove(state);
    }

    public TState<T>? GetState(int targetindex) => _FindState(targetindex);

    /// <param name="bForce">Passes over <see cref="TState{T}.CanInterrupt"/> and <see cref="TState{T}.TryChange"/>, not over an exit that is refused.</param>
    /// <returns>false when the change was refused, or when it was made and the new state's <see cref="TState{T}.OnEnter"/> says so.</returns>
    public bool ChangeState(int iIndex, bool bForce)
    {
        if (m_curState != null && (m_curState.Index == iIndex || !bForce && !m_curState.CanInterrupt(iIndex)))
            return false;
        if (_FindState(iIndex) is not { } target || !bForce && !target.TryChange())
            return false;
        if (m_curState != null && !m_curState.OnExit())
            return false;
        m_lastState = m_curState;
        m_curState = target;
        m_stateChangeNotify.Value = iIndex;
        return target.OnEnter();
    }

    public void SetContext(T? context)
    {
        if (m_context != null)
            _OnRemoveContext(m_context);
        m_context = context;
        foreach (var state in m_listStates)
            state.SetContext(context);
        if (context != null)
            _OnSetContext(context);
    }

    public int FixedUpdate() => m_curState?.FixedUpdate() ?? 0;

    /// <param name="listener">Gets the new and the previous index, and is called once at once.</param>
    public void AddStateChangeListener(Action<int, int> listener) => m_stateChangeNotify.AddListener(listener);

    public void RemoveStateChangeListener(Action<int, int> listener) => m_stateChangeNotify.RemoveListener(listener);

    public virtual void Dispose()
    {
        foreach (var state in m_listStates)
        {
            state.RemoveContext();
            state.Dispose();
        }
        m_listStates.Clear();
        m_stateChangeNotify.RemoveAllListener();
        m_context = default;
    }

    protected virtual void _OnRemoveContext(T context)
    {
    }

    protected virtual void _OnSetContext(T context)
    {
    }

    protected TState<T>? _FindState(int iIndex) => m_listStates.Find(s => s.Index == iIndex);
}
