/*
 * Links an agreement panel to its model: the view reports clicks, the back key, showing and
 * closing to the presenter, which answers with an action, a call to the model or a call to the
 * view. Content flows from the model through OnShow to ShowData, and a signature goes through
 * OnSignClicked to the model's Sign. Actions that can be replaced sit in PriorityValue fields and
 * are looked up at the moment of the event, so a setter also takes effect on a panel that is
 * already open.
 */
using System;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

public interface INormalAgreementInformingView : IORNLoadingView, IORNErrorView
{
    void ShowUIPanel();
    void ShowData(ORNAgreementSigningFile? file);
    void CloseOnSigned();
    void CloseWithoutAgree();
}

/// <summary>Stands between a panel and its model. What the game sets here goes before what the SDK does by itself.</summary>
public interface IAgreementInformingPresenter
{
    void SetBackKeyAction(Action? action);
    void SetAgreementClickedAction(Action<ORNAgreement>? action);
    void SetCloseViewWithoutSignAction(Action? action);
    void SetOnViewClosed(Action<ORNAgreementInformingNormalPanelResult>? action);
    void OnBackKey();
    void OnAgreementClicked(ORNAgreement agreement);
    void OnCloseClicked();
    void OnViewClosed(bool signed);

    /// <summary>The panel has come up.</summary>
    void OnInformingShown();

    /// <summary>The panel wants its content.</summary>
    void OnShow();
    void OnSignClicked();
}

/// <inheritdoc/>
public abstract class NormalAgreementInformingPresenterBase : IAgreementInformingPresenter
{
    protected readonly INormalAgreementInformingView view;
    protected readonly INormalAgreementInformingModel model;
    protected readonly PriorityValue<Action<ORNAgreement>> agreementClickedAction = new();
    protected readonly PriorityValue<Action> closeViewWithoutSignAction = new();
    protected readonly PriorityValue<Action> backKeyAction = new();
    protected readonly PriorityValue<Action<ORNAgreementInformingNormalPanelResult>> viewClosedAction = new();

    protected NormalAgreementInformingPresenterBase(INormalAgreementInformingView view, INormalAgreementInformingModel model)
    {
        this.view = view;
        this.model = model;
        // The default closes the view before it quits the application. An action from
        // SetCloseViewWithoutSignAction takes the place of both steps, so it has to see to the
        // view itself.
        closeViewWithoutSignAction.SetCodeDefaultValue(() =>
        {
            view.CloseWithoutAgree();
            ApplicationHelper.Quit();
        });
    }

    public virtual void SetBackKeyAction(Action? action) => backKeyAction.SetUserCustomerValue(action);
    public virtual void SetAgreementClickedAction(Action<ORNAgreement>? action) => agreementClickedAction.SetUserCustomerValue(action);
    public virtual void SetCloseViewWithoutSignAction(Action? action) => closeViewWithoutSignAction.SetUserCustomerValue(action);
    public virtual void SetOnViewClosed(Action<ORNAgreementInformingNormalPanelResult>? action) => viewClosedAction.SetUserCustomerValue(action);
    /// <summary>
    /// The back key gets no default in these presenters, so nothing happens until an action has
    /// been set.
    /// </summary>
    public virtual void OnBackKey() => backKeyAction.GetValue()?.Invoke();
    public virtual void OnAgreementClicked(ORNAgreement agreement) => agreementClickedAction.GetValue()?.Invoke(agreement);
    public virtual void OnCloseClicked() => closeViewWithoutSignAction.GetValue()?.Invoke();
    /// <summary>
    /// The flag is turned round: OnViewClosed(false) gives a result whose CloseGame is true.
    /// </summary>
    public virtual void OnViewClosed(bool signed) => viewClosedAction.GetValue()?.Invoke(new ORNAgreementInformingNormalPanelResult(!signed));
    public virtual void OnInformingShown() => model.OnInformingShown();
    public virtual void OnShow() => view.ShowData(model.Agreements);
    public abstract void OnSignClicked();
}

/// <inheritdoc/>
public class NormalAgreementInformingPresenterV2 : NormalAgreementInformingPresenterBase
{
    public NormalAgreementInformingPresenterV2(INormalAgreementInformingView view, NormalAgreementInformingModelV2 model) : base(view, model) =>
        agreementClickedAction.SetLocalDefaultValue(model.OnAgreementClicked);

    public override void OnSignClicked()
    {
        // The view is told to close first, because Sign reports the end to the game at once. Null
        // is enough as the argument, since the model doesn't call it.
        view.CloseOnSigned();
        model.Sign(null);
    }
}
