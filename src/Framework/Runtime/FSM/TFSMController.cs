using Quarn.Base;

namespace Quarn.Runtime.Driving.FSM;

/// <summary>One state machine of an owner object, which is its context.</summary>
public class TFSMController<T> : IClear where T : class
{
    protected T? m_context;
    private readonly TFStateMachine<T> m_fsm = new();

    /// <summary>Fixed updates reach the current state only while it is true.</summary>
    public virtual bool Enable { get; set; }

    public T? Context
    {
        get => m_context;
        set
        {
            if (m_context != null)
                _OnRemoveContext(m_context);
            m_context = value;
            if (value != null)
                _OnSetContext(value);
            m_fsm.SetContext(value);
        }
    }

    /// <summary>The current state's index, -1 without one.</summary>
    public int CurrentState => m_fsm.CurrentState?.Index ?? -1;

    /// <summary>The previous state's index, -1 without one.</summary>
    public int LastState => m_fsm.PrevState?.Index ?? -1;

    public int StateCount => m_fsm.StateCount;

    protected TState<T>? CurState => m_fsm.CurrentState;

    public bool AddState(int index, TState<T>? state) => m_fsm.AddState(index, state);

    public TState<T>? Getstate(int index) => m_fsm.GetState(index);

    public virtual void Clear()
    {
    }

    public virtual void Dispose(bool bShouldRecycle) => m_fsm.Dispose();

    public virtual void Update()
    {
    }

    public virtual void FixedUpdate()
    {
        if (Enable)
            m_fsm.FixedUpdate();
    }

    protected bool _ChangeState(int iTargetIndex, bool bForce) => m_fsm.ChangeState(iTargetIndex, bForce);

    protected virtual void _OnRemoveContext(T context)
    {
    }

    protected virtual void _OnSetContext(T context)
    {
    }
}
