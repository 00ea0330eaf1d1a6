using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Plays the movements with which a panel comes and goes, tells the caller when they are over, and lets the panel's children come one
/// after the other by their delays.
/// </summary>
public class UIFadeInOut : Behaviour
{
    /// <summary>What the panel's animator plays for the caller.</summary>
    public enum FadeInOutState
    {
        None = 1,
        FadeIn = 2,
        FadeOut = 3,
    }

    internal const string StartFade = "StartFade";
    internal const string SpecialStartFade = "SpecialStartFade";
    internal const string EndFade = "EndFade";
    internal const string CommonState = "CommonState";

    /// <summary>Whether callers needn't wait for the movements.</summary>
    public bool onlyManage;

    public bool fadeInFlag;
    public bool fadeOutFlag;

    /// <summary>Whether the animator ends with the fade-out, so that the panel's parts are free until the next fade.</summary>
    public bool reAddFlag;

    /// <summary>For animators without one.</summary>
    public AnimatorController? runtimeAnimatorController;

    /// <summary>Gets the animator when the panel's own object has none.</summary>
    public GameObject? animatorNode;

    private readonly List<UIFadeInOutChild> _childComponentList = [];
    private readonly List<UIFadeInOut> _inOutComponentList = [];
    private readonly List<Action> interFrameActions = [];
    private Animator? animator;
    private Action? _inAction;
    private Action? _outAction;
    private float _crossTime;
    private bool _childShowFlag;
    private bool _actionFlag;

    public FadeInOutState currentState { get; private set; } = FadeInOutState.None;

    /// <param name="cb">Called at the end of the movement; at once when there is none.</param>
    public void PlayFadeIn(Action? cb, bool special)
    {
        _childShowFlag = true;
        CheckAnimator();
        if (!fadeInFlag || !animator)
        {
            cb?.Invoke();
            return;
        }
        _inAction = cb ?? _inAction;
        animator.Play(special ? SpecialStartFade : StartFade, 0, 0);
        interFrameActions.Add(() => currentState = FadeInOutState.FadeIn);
    }

    /// <inheritdoc cref="PlayFadeIn"/>
    public void PlayFadeOut(Action? cb)
    {
        CheckAnimator();
        if (!fadeOutFlag || !animator)
        {
            cb?.Invoke();
            return;
        }
        _outAction = cb;
        animator.Play(EndFade);
        interFrameActions.Add(() => currentState = FadeInOutState.FadeOut);
    }

    /// <summary>Shows the panel and all that belongs to it as they are after their movements.</summary>
    public void FadeInComplete()
    {
        CheckAnimator();
        if (!fadeInFlag || !animator)
            return;
        Complete(animator);
        foreach (var child in _childComponentList)
        {
            if (child)
                Complete(child.animator);
        }
        foreach (var panel in _inOutComponentList)
        {
            if (!panel)
                continue;
            panel.FadeInComplete();
            Complete(panel.animator);
        }
    }

    /// <summary>Nobody waits for the fade-out any more.</summary>
    public void FadeCleanNoRun() => _outAction = null;

    /// <summary>Before the panel is used anew: its children must be registered again.</summary>
    public void ResetAll()
    {
        Take(ref _outAction)?.Invoke();
        _childShowFlag = false;
        _crossTime = 0;
        foreach (var child in _childComponentList)
        {
            if (child)
                child.ResetPlay();
        }
        _childComponentList.Clear();
        _inOutComponentList.Clear();
    }

    public void ReloadChild(UIWrapper wrapper) => ReloadChild(wrapper.GameObject);

    /// <summary>Registers an element, or a panel inside this one.</summary>
    public void ReloadChild(GameObject child)
    {
        if (child.GetComponent<UIFadeInOutChild>() is { } element)
            _childComponentList.Add(element);
        if (child.GetComponent<UIFadeInOut>() is { } panel)
            _inOutComponentList.Add(panel);
    }

    /// <summary>Plays the children with that label.</summary>
    public void DoPlayByLabel(int label)
    {
        foreach (var child in _childComponentList.FindAll(child => child && child.PlayLabel == label))
            child.DoPlay();
    }

    /// <summary>Plays all children; those with that label tell when they have finished.</summary>
    public void DoPlayByLabel(int label, Action? ac)
    {
        foreach (var child in _childComponentList.FindAll(static child => child))
        {
            if (child.PlayLabel == label)
                child.SetPlayFinishAction(ac);
            child.DoPlay();
        }
    }

    public void DoPlayEveryEnter()
    {
        foreach (var child in _childComponentList.FindAll(static child => child))
            child.DoPlayEveryTime();
    }

    /// <summary>Makes sure of an animator with a controller.</summary>
    public void CheckAnimator() => CheckAnimator(null, false);

    /// <param name="node">Takes the place of <see cref="animatorNode"/> when the animator may be removed.</param>
    /// <param name="removeAnimator">Whether a panel that makes its animator anew may do so now.</param>
    public void CheckAnimator(GameObject? node, bool removeAnimator)
    {
        if (reAddFlag && removeAnimator)
            RemoveAnimator();
        if (!animator)
            animator = GetComponent<Animator>();
        if (!animator)
        {
            if (node && removeAnimator)
                animatorNode = node;
            var holder = animatorNode ? animatorNode : GameObject;
            animator = holder.GetComponent<Animator>() ?? holder.AddComponent<Animator>();
        }
        if (!animator.Controller && runtimeAnimatorController)
            animator.Controller = runtimeAnimatorController;
    }

    /// <summary>Whether the animator is at the end of what it plays.</summary>
    internal static bool IsFinished(Animator animator) => animator.GetCurrentState().NormalizedTime > 0.99f;

    protected override void Update()
    {
        RunDeferred();
        _crossTime += Time.DeltaTime;
        if (animator && EndFadeOut(animator))
            return;
        if (animator)
            EndFadeIn(animator);
        if (_childShowFlag)
            ShowChildren();
    }

    private static Action? Take(ref Action? waiting)
    {
        var taken = waiting;
        waiting = null;
        return taken;
    }

    private static void Complete(Animator? target)
    {
        if (target && target.GetCurrentState().NormalizedTime < 1)
            target.Play(StartFade, 0, 1);
    }

    /// <summary>A frame later, when the animator is in the state that it was told to play.</summary>
    private void RunDeferred()
    {
        if (interFrameActions.Count == 0)
            return;
        _actionFlag = !_actionFlag;
        if (_actionFlag)
            return;
        foreach (var action in interFrameActions)
            action();
        interFrameActions.Clear();
    }

    /// <returns>Whether the animator has ended with the fade-out.</returns>
    private bool EndFadeOut(Animator playing)
    {
        if (onlyManage ? currentState != FadeInOutState.FadeOut && _outAction is null
            : currentState != FadeInOutState.FadeOut || _outAction is null || !IsFinished(playing))
            return false;
        currentState = FadeInOutState.None;
        var ended = Take(ref _outAction);
        if (reAddFlag)
        {
            RemoveAnimator();
            // Without it there is no fade-out left to tell of.
            interFrameActions.Clear();
            _actionFlag = false;
        }
        ended?.Invoke();
        return reAddFlag;
    }

    private void EndFadeIn(Animator playing)
    {
        if (!onlyManage && (currentState != FadeInOutState.FadeIn || _inAction is null || !IsFinished(playing)))
            return;
        currentState = FadeInOutState.None;
        Take(ref _inAction)?.Invoke();
    }

    private void ShowChildren()
    {
        // A child's first movement may register others.
        for (var i = 0; i < _childComponentList.Count; i++)
        {
            var child = _childComponentList[i];
            if (child && child.FirstIn && child.DelayTime <= _crossTime)
                child.DoPlay();
        }
    }

    private void RemoveAnimator()
    {
        DestroyNow(animator);
        animator = null;
    }
}
