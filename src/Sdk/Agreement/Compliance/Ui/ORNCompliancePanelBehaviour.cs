/*
 * Puts compliance content on a panel object that the game supplies. The presenter has to be set
 * before the showing: BindButtons hands it to the parts, which wire the buttons and ask it for the
 * content, and that comes back through SetMessage and UpdateButtonText. Clicks and the back key go
 * to the presenter, which closes the panel through CloseView.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>A panel that the game brings along. Several may lie side by side in one parent, which goes with the last of them.</summary>
public class ORNCompliancePanelBehaviour() : CorlaAgreementPanel("ErrorTipDialog_", "ErrorTipDialog"), IComplianceView
{
    private CompliancePanelParts? parts;
    private ComplianceUIPresenter? presenter;
    private Action? onCompleteDismiss;

    /// <summary>
    /// Kept once made, since it remembers from Bind until AdjustHeight that the height is still to
    /// be set.
    /// </summary>
    private CompliancePanelParts Parts => parts ??= new CompliancePanelParts(GameObject);

    public override bool CanClose() => true;

    /// <summary>For the back key.</summary>
    public override void Close() => presenter?.OnBackKey();

    public void SetOnCompleteDismiss(Action? onCompleteDismiss) => this.onCompleteDismiss = onCompleteDismiss;
    public virtual void SetPresenter(ComplianceUIPresenter? presenter) => this.presenter = presenter;
    public virtual void CloseView() => Leave();
    public virtual void CloseGameView() => ApplicationHelper.Quit();
    public virtual void UpdateButtonText(int group, string left, string center, string right) => Parts.WriteButtons(group, left, center, right);

    public virtual void SetMessage(string? message, TextAnchor alignment)
    {
        // An empty message leaves the label with the text it has.
        if (!string.IsNullOrEmpty(message))
            Parts.Write(message, alignment);
    }

    public override void Dismiss()
    {
        GameObject.SetActive(false);
        // Looked at after the panel itself is inactive, so that it doesn't count as one still
        // open.
        if (Transform.Parent is { } parent && (parent.ChildCount < 2 || !PanelParts.ChildrenOf(parent).Any(child => child.ActiveSelf)))
            parent.GameObject.SetActive(false);
        onCompleteDismiss?.Invoke();
    }

    protected override void BindButtons() => Parts.Bind(presenter);

    protected override void Fill()
    {
    }

    protected override void Update()
    {
        base.Update();
        Parts.AdjustHeight();
    }

    /// <summary>
    /// Ends the presenter's notifications, which would otherwise go on after its view is gone.
    /// </summary>
    protected override void OnDestroy() => presenter?.OnViewClosed();
}
