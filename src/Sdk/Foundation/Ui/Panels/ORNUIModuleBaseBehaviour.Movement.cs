/*
 * Plays a panel's enter and exit states and turns the end of each into FinishShow or FinishClose.
 * PlayEnter and PlayExit go through Play, which has ClipCalls put events on the controller's
 * clips; these call the public methods here by name. When nothing can be played, the finish
 * follows at once, so showing and closing complete either way.
 */
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

// How a panel comes and goes. Its clips tell when they begin and end.
public abstract partial class ORNUIModuleBaseBehaviour
{
    private readonly AnimatorControllerCache controllers = new();
    /// <summary>
    /// The names must match public methods here, and ClipCalls adds no event to a clip that already
    /// has one with the same method name.
    /// </summary>
    private readonly ClipCalls enterCalls = new(nameof(UIModuleEnterAnimationStart), nameof(UIModuleEnterAnimationDone));
    private readonly ClipCalls exitCalls = new(nameof(UIModuleExitAnimationStart), nameof(UIModuleExitAnimationDone));

    private string? EnterState => AnimatorControllerInfo?.EnterStateName;
    private string? ExitState => AnimatorControllerInfo?.ExitStateName;

    protected virtual void OnEnterAnimationStart()
    {
    }

    /// <summary>
    /// Called from FinishShow even when nothing was played, so it can come without
    /// OnEnterAnimationStart.
    /// </summary>
    protected virtual void OnEnterAnimationDone()
    {
    }

    protected virtual void OnExitAnimationStart()
    {
    }

    /// <summary>
    /// FinishClose calls this also when the panel was disabled from outside, without any exit
    /// movement.
    /// </summary>
    protected virtual void OnExitAnimationDone()
    {
    }

    /// <summary>For the clips, as are the three below.</summary>
    public void UIModuleEnterAnimationStart()
    {
        // Every clip of the controller may carry this event, so it counts only while the enter
        // state is current in some layer.
        if (FindPlaying(EnterState) is null)
            return;
        FoundationLog.Debug(TAG, $"UIModuleEnterAnimationStart {GetType()}");
        OnEnterAnimationStart();
    }

    public void UIModuleEnterAnimationDone()
    {
        // Another clip's end is ignored: with the enter state at 0.4 of its length, IsOver is
        // false. After Release, further end events do nothing.
        if (enterCalls.AreAwaited && IsOver(EnterState))
            FinishShow();
    }

    public void UIModuleExitAnimationStart()
    {
        if (FindPlaying(ExitState) is null)
            return;
        FoundationLog.Debug(TAG, $"UIModuleExitAnimationStart {GetType()}");
        OnExitAnimationStart();
    }

    public void UIModuleExitAnimationDone()
    {
        if (exitCalls.AreAwaited && IsOver(ExitState))
            FinishClose();
    }

    private void PlayEnter()
    {
        // Comes before Play, which reads the controller and its clips. Without a path or a loaded
        // asset, the template's controller stays.
        if (GetComponent<Animator>() is { } animator && controllers.Get(AnimatorControllerInfo?.ControllerRelativePath) is { } controller)
            animator.Controller = controller;
        FoundationLog.Debug(TAG, $"PlayEnterAnimation {GetType()}");
        if (!Play(EnterState, enterCalls))
            FinishShow();
    }

    private void PlayExit()
    {
        FoundationLog.Debug(TAG, $"PlayExitAnimation {GetType()}");
        if (!Play(ExitState, exitCalls))
            FinishClose();
    }

    /// <returns>false when there is nothing to play: then the end is now</returns>
    private bool Play(string? state, ClipCalls calls)
    {
        FoundationLog.Debug(TAG, $"PlayAnimationState {state} {GetType()}");
        var animator = GetComponent<Animator>();
        if (string.IsNullOrEmpty(state) || animator is not { IsActiveAndEnabled: true, Controller: { } controller })
        {
            FoundationLog.Debug(TAG, "PlayAnimationState Exit");
            return false;
        }
        for (var layer = 0; layer < animator.LayerCount; layer++)
        {
            if (!animator.HasState(layer, state))
                continue;
            // The events have to be on the clips before the state starts, as the first one lies at
            // time 0.
            calls.Await(controller);
            animator.Play(state);
            return true;
        }
        // No layer knows the state; nothing was awaited, so the caller finishes at once.
        return false;
    }

    private StateInfo? FindPlaying(string? state)
    {
        if (string.IsNullOrEmpty(state) || GetComponent<Animator>() is not { } animator)
            return null;
        for (var layer = 0; layer < animator.LayerCount; layer++)
        {
            if (animator.GetCurrentState(layer) is var current && current.Is(state))
                return current;
        }
        return null;
    }

    /// <summary>
    /// A state that is current in no layer is not over, while an empty name counts as over.
    /// </summary>
    private bool IsOver(string? state) => string.IsNullOrEmpty(state) || FindPlaying(state) is { NormalizedTime: >= 1 };
}
