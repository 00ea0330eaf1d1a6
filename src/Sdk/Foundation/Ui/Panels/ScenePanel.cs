using System;
using System.Linq;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>
/// The base of panels that a game brings along. They come and go by the clips of their template, and stay for the next time. While one goes,
/// its buttons and the back key do nothing: nobody answers twice.
/// </summary>
/// <param name="enterState">The animator's state for coming, as the next is for going.</param>
/// <param name="clips">The names of the two clips, without "Enter" and "Exit" at their ends.</param>
public abstract class ScenePanel(string enterState, string exitState, string clips) : ORNBaseMonoBehaviour
{
    private bool isClosing;

    protected ORNBehaviourLifeCycleInterface? LifeCycle { get; private set; }

    public override bool CanClose() => true;
    public override bool HasChildDialog() => false;
    public override void Close() => Leave();
    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle) => LifeCycle = lifeCycle;

    public virtual void ShowUIPanel()
    {
        LifeCycle?.OnPrepared();
        isClosing = false;
        Show();
        Bind();
        ORNUIFramework.Instance.ConvertTexts(GameObject);
        Play("Enter", EnterAnimatorEndEvent);
        LifeCycle?.OnShow();
    }

    public virtual void Show() => PanelParts.Activate(this);

    public virtual void Dismiss()
    {
        GameObject.SetActive(false);
        Transform.Parent?.GameObject.SetActive(false);
    }

    /// <summary>For the clips, as are the five below.</summary>
    public void EnterAnimatorStartEvent() => FoundationLog.Debug(GetType().Name, nameof(EnterAnimatorStartEvent));
    public void EnterAnimatorRunningEvent() => FoundationLog.Debug(GetType().Name, nameof(EnterAnimatorRunningEvent));
    public void ExitAnimatorStartEvent() => FoundationLog.Debug(GetType().Name, nameof(ExitAnimatorStartEvent));
    public void ExitAnimatorRunningEvent() => FoundationLog.Debug(GetType().Name, nameof(ExitAnimatorRunningEvent));

    public void EnterAnimatorEndEvent()
    {
        if (!isClosing)
            OnShown();
    }

    public void ExitAnimatorEndEvent()
    {
        if (!isClosing)
            return;
        isClosing = false;
        Dismiss();
        OnDismissed();
    }

    /// <summary>Fills the panel and gives the buttons their work. Runs at each showing, and the texts may be other components than before.</summary>
    protected abstract void Bind();

    protected virtual void OnShown()
    {
    }

    /// <summary>The panel is gone.</summary>
    protected virtual void OnDismissed() => LifeCycle?.OnDismiss();

    /// <returns>false when the panel is going already, or gone</returns>
    protected bool Leave()
    {
        if (isClosing || !IsActiveAndEnabled)
            return false;
        isClosing = true;
        Play("Exit", ExitAnimatorEndEvent);
        return true;
    }

    /// <summary>Does nothing while the panel goes.</summary>
    protected void Do(Action action)
    {
        if (!isClosing)
            action();
    }

    /// <returns>false when the animator doesn't know the way</returns>
    protected virtual bool Move(Animator animator, bool isEntering)
    {
        var state = isEntering ? enterState : exitState;
        if (!animator.HasState(0, state))
            return false;
        animator.Play(state, 0, 0);
        return true;
    }

    /// <summary>A panel that doesn't move is there, and gone, at once.</summary>
    private void Play(string way, Action ended)
    {
        var animator = GetComponent<Animator>();
        PanelParts.CallFrom(animator, clips + way, way);
        var isTold = animator?.Controller?.Clips.Any(clip => clip.Name == clips + way) == true;
        if (!isTold || animator is not { IsActiveAndEnabled: true } || !Move(animator, way == "Enter"))
            ended();
    }
}
