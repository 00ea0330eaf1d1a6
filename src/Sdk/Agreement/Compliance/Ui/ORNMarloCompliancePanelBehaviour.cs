/*
 * Carries out a compliance presenter's calls on a panel made of CompliancePanelParts, and tells
 * that presenter of the back key and of the panel's closing. SetPresenter has to come before the
 * panel binds its data, because OnBindData hands the parts whichever presenter is set at that
 * moment.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>A panel of the SDK's own look, as a part of <see cref="MarloCompliancePanelContainerBehaviour"/>.</summary>
public class ORNMarloCompliancePanelBehaviour : ORNUIModuleSubPanelBehaviour, IComplianceView
{
    private CompliancePanelParts? parts;
    private ComplianceUIPresenter? presenter;

    public ORNMarloCompliancePanelBehaviour() => DestroyOnClosed = false;

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo { get; } = new() { EnterStateName = "ErrorTipDialog_Enter", ExitStateName = "ErrorTipDialog_Exit" };

    /// <summary>
    /// Made by whichever call comes first, a text to write or a step of the panel itself, and then
    /// kept.
    /// </summary>
    private CompliancePanelParts Parts => parts ??= new CompliancePanelParts(GameObject);

    public override bool OnBackKey() => presenter?.OnBackKey() ?? true;

    public virtual void SetPresenter(ComplianceUIPresenter? presenter) => this.presenter = presenter;
    public virtual void SetMessage(string? message, TextAnchor alignment) => Parts.Write(message, alignment);
    public virtual void CloseView() => CloseUIPanel();
    public virtual void CloseGameView() => ApplicationHelper.Quit();
    public virtual void UpdateButtonText(int group, string left, string center, string right) => Parts.WriteButtons(group, left, center, right);

    protected override void OnBindObject()
    {
    }

    protected override void OnBindData() => Parts.Bind(presenter);

    protected override void OnUnityUpdate() => Parts.AdjustHeight();

    protected override void OnClosed() => presenter?.OnViewClosed();
}
