using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Driving.FSM;

/// <summary>Several state machines of one context, by number. Asking for a missing one gives false, null or -1.</summary>
public class FSMGroup<T> : IDisposable
{
    private T? m_context;
    private readonly Dictionary<int, TFStateMachine<T>> m_dicFSM = [];

    public bool AddFSM(int iIndex, TFStateMachine<T>? fsm)
    {
        if (fsm == null || !m_dicFSM.TryAdd(iIndex, fsm))
            return false;
        fsm.SetContext(m_context);
        return true;
    }

    public bool ChangeState(int iIndex, int State, bool bForce) => Machine(iIndex)?.ChangeState(State, bForce) ?? false;

    public TState<T>? CurrentState(int iIndex) => Machine(iIndex)?.CurrentState;

    public TState<T>? PrevState(int iIndex) => Machine(iIndex)?.PrevState;

    public int CurrentStateIndex(int iIndex) => CurrentState(iIndex)?.Index ?? -1;

    public int PrevStateIndex(int iIndex) => PrevState(iIndex)?.Index ?? -1;

    public void AddStateChangeListener(int iIndex, Action<int, int> listener) => Machine(iIndex)?.AddStateChangeListener(listener);

    public void RemoveStateChangeListener(int iIndex, Action<int, int> listener) => Machine(iIndex)?.RemoveStateChangeListener(listener);

    public void SetContext(T? context)
    {
        m_context = context;
        foreach (var machine in m_dicFSM.Values)
            machine.SetContext(context);
    }

    public void FixedUpdate()
    {
        foreach (var machine in m_dicFSM.Values)
            machine.FixedUpdate();
    }

    public void Dispose()
    {
        foreach (var machine in m_dicFSM.Values)
            machine.Dispose();
        m_dicFSM.Clear();
        m_context = default;
    }

    private TFStateMachine<T>? Machine(int iIndex) => m_dicFSM.GetValueOrDefault(iIndex);
}
