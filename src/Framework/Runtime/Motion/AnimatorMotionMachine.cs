using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>Sets the parameters of an animator, and only those that it has.</summary>
public class AnimatorMotionMachine : IMotionStateMachine, IDisposable
{
    private Animator? m_Animator;
    private readonly Dictionary<string, AnimatorParameter> m_dicParameters = [];
    private int lastTriggerNamehash;

    /// <summary>What the first layer plays, as of the last <see cref="Update"/> and the one before.</summary>
    protected StateInfo curState, nextState, oldCurState, oldNextState;

    public void Init(Animator? animator)
    {
        if (!animator)
            return;
        m_Animator = animator;
        m_dicParameters.Clear();
        // Parameters are listed only while the object is active.
        var wasActive = animator.GameObject.ActiveSelf;
        animator.GameObject.CustomSetActive(true);
        foreach (var parameter in animator.Parameters)
            m_dicParameters.TryAdd(parameter.name, parameter);
        animator.GameObject.CustomSetActive(wasActive);
    }

    public void SetInteger(string name, int val)
    {
        if (Has(name))
            m_Animator!.SetInteger(name, val);
    }

    public void SetBool(string name, bool val)
    {
        if (Has(name))
            m_Animator!.SetBool(name, val);
    }

    public void SetFloat(string name, float val)
    {
        if (Has(name))
            m_Animator!.SetFloat(name, val);
    }

    public void OnTrigger(string triggerName)
    {
        if (!Has(triggerName))
            return;
        if (lastTriggerNamehash != 0)
            m_Animator!.ResetTrigger(lastTriggerNamehash);
        lastTriggerNamehash = m_dicParameters[triggerName].Hash;
        m_Animator!.SetTrigger(lastTriggerNamehash);
    }

    public void Update()
    {
        if (!m_Animator || !m_Animator.IsActiveAndEnabled)
            return;
        (oldCurState, oldNextState) = (curState, nextState);
        (curState, nextState) = (m_Animator.GetCurrentState(), m_Animator.GetNextState());
    }

    public void OnEvent(int EventID)
    {
    }

    public void Dispose()
    {
    }

    private bool Has(string name) => m_Animator && m_dicParameters.ContainsKey(name);
}
