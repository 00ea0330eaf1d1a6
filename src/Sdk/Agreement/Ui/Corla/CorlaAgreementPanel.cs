using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// The base of the agreement panels that a game brings along. They come and go by the clips of their template, and stay for the next time.
/// While one goes, its buttons and the back key do nothing: nobody signs twice.
/// </summary>
/// <param name="states">The animator's states for coming and going, without "Enter" and "Exit" at their ends.</param>
/// <param name="clips">The names of their clips, in the same way.</param>
public abstract class CorlaAgreementPanel(string states, string clips) : ORNBaseMonoBehaviour
{
    private ORNBehaviourLifeCycleInterface? lifeCycle;
    private bool isClosing;

    private string TAG => GetType().Name;

    /// <summary>Whether the template is in the light theme.</summary>
    protected bool IsYellow { get; private set; } = true;

    public override bool HasChildDialog() => false;
    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle) => this.lifeCycle = lifeCycle;

    public virtual void ShowUIPanel()
    {
        lifeCycle?.OnPrepared();
        isClosing = false;
        Show();
        if (GameObject.FindBelow("StyleType")?.GetComponent<Text>()?.text is { } theme)
            IsYellow = theme == "YellowG";
        Bind();
        Fill();
        AgreementPanelParts.ScrollTo(GameObject, 1);
        ORNUIFramework.Instance.ConvertTexts(GameObject);
        Play("Enter", EnterAnimatorEndEvent);
        lifeCycle?.OnShow();
    }

    public virtual void Show() => PanelParts.Activate(this);

    public virtual void Dismiss()
    {
        GameObject.SetActive(false);
        Transform.Parent?.GameObject.SetActive(false);
    }

    /// <summary>For the clips, as are the five below.</summary>
    public void EnterAnimatorStartEvent() => UniformLogger.Debug(TAG, nameof(EnterAnimatorStartEvent));
    public void EnterAnimatorRunningEvent() => UniformLogger.Debug(TAG, nameof(EnterAnimatorRunningEvent));
    public void ExitAnimatorStartEvent() => UniformLogger.Debug(TAG, nameof(ExitAnimatorStartEvent));
    public void ExitAnimatorRunningEvent() => UniformLogger.Debug(TAG, nameof(ExitAnimatorRunningEvent));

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
        lifeCycle?.OnDismiss();
    }

    /// <summary>Gives the buttons their work. Runs at each showing, and the texts may be other components than before.</summary>
    protected abstract void Bind();

    /// <summary>Has the presenter fill the panel.</summary>
    protected abstract void Fill();

    protected virtual void OnShown()
    {
    }

    /// <returns>false when the panel is going already, or gone</returns>
    protected bool Leave()
    {
        if (isClosing || !IsActiveAndEnabled)
            return false;
        isClosing = true;
        Play("Exit", ExitAnimatorEndEvent);
        return true;
    }

    protected T? Find<T>(string name) where T : Component => AgreementPanelParts.Find<T>(GameObject, name);
    protected void Write(string name, string? text) => AgreementPanelParts.Write(GameObject, name, text);
    protected void OnTap(string button, Action tapped, bool isOnce = false) => AgreementPanelParts.OnTap(GameObject, button, () => Do(tapped), isOnce);

    /// <summary>Does nothing while the panel goes.</summary>
    protected void Do(Action action)
    {
        if (!isClosing)
            action();
    }

    /// <summary>A panel that doesn't move is there, and gone, at once.</summary>
    private void Play(string way, Action ended)
    {
        var animator = GetComponent<Animator>();
        PanelParts.CallFrom(animator, clips + way, way);
        var isTold = animator?.Controller?.Clips.Any(clip => clip.Name == clips + way) == true;
        // While the game's time stands still no clip would ever end.
        if (isTold && animator is { IsActiveAndEnabled: true } && animator.HasState(0, states + way) && Time.Scale > 0)
            animator.Play(states + way, 0, 0);
        else
            ended();
    }
}
