using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Game.City;

/// <summary>
/// Lets a role stand, walk, run and work in the scene. It belongs to the container, which goes from one role to the next.
/// </summary>
public class InnerCityRoleEntity : Behaviour
{
    public enum AIState
    {
        Idle = 0,
        Move = 1,
        Work = 2,
        Run = 3,
        None = 4,
    }

    private const float FadeStepsPerSecond = 30;

    /// <summary>Of a state's length.</summary>
    private const float Blend = 0.1f;

    /// <summary>Above the ground.</summary>
    private const float ShadowHeight = 0.2f;

    /// <summary>When feet touch the ground, as parts of the walk's length.</summary>
    private static readonly float[] steps = [0.1666f, 0.6f];

    private float m_Speed = 20, m_RunSpeed = 20;
    private Animator? _animator;
    private AIState m_AIState = AIState.Idle;

    /// <summary>What the animator was told last.</summary>
    private AIState m_preAIState = AIState.None;
    private Renderer? m_render;
    private bool m_bIsFade;
    private float m_fadeStep, m_Alpha = 1;
    private Action<int>? fadeEnded;
    private InnerCityRole? _roleNode;
    private AIMove? m_pAIMove;
    private bool m_bIsActionLoop = true;
    private Transform? _shadowTrans;

    /// <summary>Where the shadow is in the container as long as nobody moves it.</summary>
    private Vector3 shadowPlace;

    public AIState aiState => m_AIState;

    /// <summary>The container's.</summary>
    public Transform Transfrom => Transform;

    public Animator? GetAnimator() => _animator;

    public AIMove? GetMoveAI() => m_pAIMove;

    public InnerCityRole? GetNode() => _roleNode;

    public virtual void Init(InnerCityRole role)
    {
        _roleNode = role;
        _animator = GameObject.GetComponentInChildren<Animator>();
        // Who is hidden for a while goes on with what he did.
        _animator?.KeepsState = true;
        m_render = GameObject.GetComponentInChildren<Renderer>();
        m_pAIMove = new AIMove(Transform, role);
        (m_preAIState, m_AIState, m_bIsActionLoop, m_bIsFade) = (AIState.None, AIState.Idle, true, false);
        SetSpeed(role.WalkSpeed, role.RunSpeed);
        _shadowTrans = role.IsCheckHeight ? null : Transform.Find("model_shadow");
        shadowPlace = _shadowTrans ? _shadowTrans.LocalPosition : default;
        role.Apply(this);
        AttachStepSound(role);
    }

    /// <summary>The role has gone, and the container waits for the next one.</summary>
    internal void Leave()
    {
        EndFade();
        if (m_Alpha < 1)
        {
            // The model goes to others, who don't fade.
            m_Alpha = 1;
            ShowAlpha();
        }
        if (_animator)
            _animator.KeepsState = false;
        if (_shadowTrans)
            _shadowTrans.LocalPosition = shadowPlace;
        (_roleNode, m_pAIMove, _animator, m_render, _shadowTrans) = (null, null, null, null, null);
    }

    protected override void FixedUpdate()
    {
        if (_roleNode is not { } role)
            return;
        // Where he was put comes first, or his next step would forget it.
        role.Apply(this);
        UpdateAI();
        // Who hears of a walk's end may have sent the role away.
        if (_roleNode != role)
            return;
        role.Apply(this);
        UpdateFade();
    }

    protected override void OnDisable() => EndFade();

    public virtual void UpdateAI()
    {
        switch (m_AIState)
        {
            case AIState.Idle:
                if (m_preAIState != AIState.Idle)
                    BeginIdle();
                break;
            case AIState.Move:
            case AIState.Run:
                Walk(StateFor(m_AIState));
                break;
            case AIState.Work:
                Work(StateFor(AIState.Work));
                break;
        }
    }

    /// <param name="speedUp">Not used.</param>
    public void OnMove(List<Vector3> path, float speedUp) => Go(path, m_Speed, AIState.Move);

    /// <inheritdoc cref="OnMove"/>
    public void OnRun(List<Vector3> path, float speedUp) => Go(path, m_RunSpeed, AIState.Run);

    public void OnWork(bool isLoop) => (m_bIsActionLoop, m_AIState) = (isLoop, AIState.Work);

    /// <param name="bClearPath">Forgets the leg that is under way, too.</param>
    public void OnStop(bool bClearPath)
    {
        m_pAIMove?.GiveUp();
        if (bClearPath)
            m_pAIMove?.EndLeg();
        m_AIState = AIState.Idle;
    }

    public void OnFadeIn(float time, Action<int>? cb) => BeginFade(0, time, cb);

    public void OnFadeOut(float time, Action<int>? cb) => BeginFade(1, -time, cb);

    public void OnSetActive(bool active) => GameObject.SetActive(active);

    public void SetSpeed(float speed, float runSpeed)
    {
        (m_Speed, m_RunSpeed) = (speed, runSpeed);
        if (m_pAIMove is not null)
            m_pAIMove.m_fSpeed = speed;
    }

    /// <summary>A role that doesn't stand on the ground has its shadow there.</summary>
    internal void PlaceShadow()
    {
        if (!_shadowTrans)
            return;
        var place = Transform.Position;
        _shadowTrans.Position = place with { y = InnerCityRole.HeightAt(place) + ShadowHeight };
    }

    /// <returns>The hash of what the animator plays; 0 when there is nothing for it.</returns>
    private protected virtual int StateFor(AIState state) => state switch
    {
        AIState.Idle => _roleNode!.IdleState,
        AIState.Work => _roleNode!.WorkState,
        AIState.Run => _roleNode!.RunState,
        _ => _roleNode!.WalkState,
    };

    private void Go(List<Vector3> path, float speed, AIState state)
    {
        if (m_pAIMove is null)
            return;
        (m_pAIMove.pathList, m_pAIMove.m_fSpeed, m_AIState) = (path, speed, state);
    }

    private void BeginIdle()
    {
        m_preAIState = m_AIState = AIState.Idle;
        CrossFade(_roleNode is null ? 0 : StateFor(AIState.Idle));
    }

    private void Walk(int state)
    {
        if (_animator && state != 0 && (m_preAIState != m_AIState || !Shows(state)))
            _animator.Play(state, 0);
        // Before the step: who hears that it was the last may want something else.
        m_preAIState = m_AIState;
        m_pAIMove!.Update(Time.FixedStep);
        if (m_AIState is AIState.Move or AIState.Run && m_pAIMove is { IsEnd: true })
            BeginIdle();
    }

    private void Work(int state)
    {
        if (m_preAIState != AIState.Work)
        {
            m_preAIState = AIState.Work;
            CrossFade(state);
        }
        else if (!m_bIsActionLoop && _animator && Shows(state) && _animator.GetCurrentState().NormalizedTime >= 1)
        {
            BeginIdle();
        }
    }

    private bool Shows(int state) => _animator!.GetCurrentState().Hash == state;

    private void CrossFade(int state)
    {
        if (_animator && state != 0)
            _animator.CrossFade(state, Blend, 0);
    }

    private void BeginFade(float alpha, float time, Action<int>? cb)
    {
        _roleNode?.ChangeMaterialQueue(true);
        (m_bIsFade, m_Alpha, m_fadeStep, fadeEnded) = (true, alpha, 1 / (time * FadeStepsPerSecond), cb);
        ShowAlpha();
    }

    private void UpdateFade()
    {
        if (!m_bIsFade)
            return;
        m_Alpha += m_fadeStep;
        if (m_fadeStep > 0 ? m_Alpha < 1 : m_Alpha > 0)
        {
            ShowAlpha();
            return;
        }
        m_Alpha = m_fadeStep > 0 ? 1 : 0;
        ShowAlpha();
        var (ended, id) = (fadeEnded, _roleNode!.GetID());
        // Before the call, which may begin the next fade or end the role.
        EndFade();
        ended?.Invoke(id);
    }

    private void EndFade()
    {
        if (!m_bIsFade)
            return;
        (m_bIsFade, fadeEnded) = (false, null);
        _roleNode?.ChangeMaterialQueue(false);
    }

    private void ShowAlpha() => MaterialParamKit.SetObjectColor(m_render, "_BaseColor", new Color(1, 1, 1, m_Alpha));

    /// <summary>The clip belongs to all who wear the model, so its steps are marked only once.</summary>
    private void AttachStepSound(InnerCityRole role)
    {
        if (role.StepSound.Length == 0 || !_animator || _animator.Controller is not { } controller)
            return;
        var walk = Array.Find(controller.Clips, clip => Animator.HashOf(clip.Name) == role.WalkState);
        if (walk is { Events.Length: 0 })
        {
            foreach (var step in steps)
                walk.AddEvent(new ClipEvent(step * walk.Length, nameof(AudioPlayCall.PlayAudio), role.StepSound));
        }
        if (!_animator.GameObject.GetComponent<AudioPlayCall>())
            _animator.GameObject.AddComponent<AudioPlayCall>();
    }
}
