/*
 * Links the age panel to its model: the view reports touches, the presenter settles the two age
 * flags in the model and then sets the view to match. A child whose guardian hasn't agreed is led
 * to the guardian's page instead of being marked. When that page ends, a listener calls the
 * presenter back, which asks for the status and hands the answer to model and view. The value that
 * is signed is worked out from the flags at the moment of signing, so the change handlers must
 * leave them right.
 */
using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>The panel on which a player says how old he is before he signs.</summary>
public interface IKoreaAgreementInformingView : IORNLoadingView, IORNErrorView
{
    void ShowUIPanel();
    /// <summary>
    /// Each argument is null while the model holds no signing status.
    /// </summary>
    void ShowData(ORNAgreementSigningFile? agreementSigningFile, List<ORNAgreementSigningOption>? agreementSigningOptions,
        ORNAgreementSigningGuardianVerification? agreementSigningGuardianVerification);
    void CloseWithoutAgree();
    void CloseOnSigned();

    /// <summary>Marks the age, or not. The presenter hears of the change as of a touch.</summary>
    void SetChildhood(bool on);

    /// <inheritdoc cref="SetChildhood"/>
    void SetAboveAdolescence(bool on);
    /// <summary>
    /// Carries no state of its own, so the presenter calls it after the marks have been set.
    /// </summary>
    void UpdateAgreeButtonState();
    /// <summary>
    /// Comes with both the child's and the older player's part filled; an answer that lacks either
    /// isn't passed on.
    /// </summary>
    void UpdateGuardianVerification(ORNAgreementSigningGuardianVerification? guardianVerification);
}

/// <inheritdoc cref="IAgreementInformingPresenter"/>
public interface IKoreaAgreementInformingPresenter
{
    void SetBackKeyAction(Action? action);
    void SetOnClosed(Action<ORNAgreementInformingKoreaPanelResult>? action);
    void OnBackKey();

    /// <summary>The panel wants its content.</summary>
    void OnShowView();

    /// <summary>The panel has come up.</summary>
    void OnViewShown();
    void OnSignClicked();
    void OnOpenUrl(string url);
    /// <summary>
    /// A touch is a request: the presenter may take the mark back while the guardian hasn't agreed.
    /// </summary>
    void OnChildhoodValueChanged(bool on);
    void OnAboveAdolescenceValueChanged(bool on);
    void OnViewClosed(bool signed);
}

/// <summary>A player has one age at most, and a child signs only once his guardian has agreed.</summary>
public abstract class KoreaAgreementInformingPresenterBase : IKoreaAgreementInformingPresenter
{
    private const string TAG = "KoreaAgreementInformingPresenter";

    protected readonly IKoreaAgreementInformingView view;
    protected readonly IKoreaAgreementInformingModel model;
    protected readonly PriorityValue<Action<string>> openUrlAction = new();

    /// <summary>Nothing on the panel leads there yet: one signs, or ends the game from outside.</summary>
    protected readonly PriorityValue<Action> closeViewWithoutAgreeAction = new();
    protected readonly PriorityValue<Action> backKeyAction = new();
    protected readonly PriorityValue<Action<ORNAgreementInformingKoreaPanelResult>> viewClosedAction = new();

    protected KoreaAgreementInformingPresenterBase(IKoreaAgreementInformingView view, IKoreaAgreementInformingModel model)
    {
        this.view = view;
        this.model = model;
        // Read once, here: an action given to the model after the presenter is built doesn't reach
        // this default.
        openUrlAction.SetCodeDefaultValue(model.OpenUrlAction);
        closeViewWithoutAgreeAction.SetCodeDefaultValue(() =>
        {
            view.CloseWithoutAgree();
            ApplicationHelper.Quit();
        });
    }

    public virtual void SetBackKeyAction(Action? action) => backKeyAction.SetUserCustomerValue(action);
    public virtual void SetOnClosed(Action<ORNAgreementInformingKoreaPanelResult>? action) => viewClosedAction.SetUserCustomerValue(action);
    public virtual void OnBackKey() => backKeyAction.GetValue()?.Invoke();
    public virtual void OnShowView() => view.ShowData(model.Agreements, model.Options, model.GuardianVerification);
    public virtual void OnViewShown() => model.OnInformingShown();
    public virtual void OnOpenUrl(string url) => openUrlAction.GetValue()?.Invoke(url);

    public virtual void OnChildhoodValueChanged(bool on)
    {
        var isVerified = model.GuardianVerifyChildhoodStatus;
        UniformLogger.Debug(TAG, $"====== Childhood Value Changed to {on} , status : {isVerified}");
        var isChosen = on && isVerified;
        // The flags change before the view does, because the view's setters call these handlers
        // again and those calls must find the new state.
        model.Childhood = isChosen;
        if (isChosen)
        {
            model.AboveAdolescence = false;
            // Comes back as OnAboveAdolescenceValueChanged(false), which clears that flag again
            // and leaves Childhood alone. The nesting ends there, since setting a mark to the
            // value it has is no change.
            view.SetAboveAdolescence(false);
        }
        // With an unverified guardian this takes the player's mark off again. The nested call has
        // on = false, so it opens no page, and an AboveAdolescence chosen earlier stays.
        view.SetChildhood(isChosen);
        if (on && !isVerified)
        {
            // Must come before the page is asked for: without a page action the model calls
            // OnClose at once, and the status answer may switch loading off before the next call
            // returns. Set afterwards, loading would stay on.
            view.UpdateLoadingState(true);
            model.ShowGuardianVerificationPanel(new GuardianVerificationPanelListener(this));
        }
        view.UpdateAgreeButtonState();
    }

    public virtual void OnAboveAdolescenceValueChanged(bool on)
    {
        UniformLogger.Debug(TAG, $"aboveAdolescenceToggleComponent onValueChanged:{on}");
        model.AboveAdolescence = on;
        view.SetAboveAdolescence(on);
        // Only switching on clears the other age. If switching off did so too, the nested call
        // from OnChildhoodValueChanged would wipe the choice just made.
        if (on)
        {
            model.Childhood = false;
            view.SetChildhood(false);
        }
        view.UpdateAgreeButtonState();
    }

    /// <summary>
    /// The result takes the opposite of signed: a panel closed by signing passes false.
    /// </summary>
    public virtual void OnViewClosed(bool signed) => viewClosedAction.GetValue()?.Invoke(new ORNAgreementInformingKoreaPanelResult(!signed));

    /// <summary>Asks whether the guardian has agreed. After a failure the player can open the page again.</summary>
    public void OnGuardianVerificationPanelClosed()
    {
        UniformLogger.Debug(TAG, "onWebviewDialogClose");
        view.UpdateLoadingState(true);
        // The error isn't looked at: a failure shows as a missing or partial verification, which
        // ends loading and leaves model and view as they were.
        model.GetGuardianVerificationStatus((_, verification) =>
        {
            view.UpdateLoadingState(false);
            if (verification is not { GuardianVerificationChildhood: not null, GuardianVerificationAboveAdolescence: not null })
                return;
            // The new answer is completed from the one it replaces before model and view get it.
            // Childhood isn't set here, so the player has to mark it again.
            if (model.GuardianVerification is { } earlier)
                verification.FillFrom(earlier);
            model.GuardianVerification = verification;
            view.UpdateGuardianVerification(verification);
        });
    }

    public abstract void OnSignClicked();
}

/// <inheritdoc/>
public class KoreaAgreementInformingPresenterV2 : KoreaAgreementInformingPresenterBase
{
    /// <summary>
    /// Asks for this very model, since OnSignClicked relies on its Sign not needing a callback.
    /// </summary>
    public KoreaAgreementInformingPresenterV2(IKoreaAgreementInformingView view, KoreaAgreementInformingModelV2 model) : base(view, model)
    {
    }

    public override void OnSignClicked()
    {
        // The panel is told to close before Sign runs OnSignFinishedAction, so whatever that
        // action opens comes after the request to close.
        view.CloseOnSigned();
        model.Sign(null);
    }
}

/// <summary>Waits for the end of the page on which a guardian agrees.</summary>
public class GuardianVerificationPanelListener(KoreaAgreementInformingPresenterBase listener) : IWebviewDialogStateListener
{
    public void OnShow()
    {
    }

    /// <summary>
    /// Carries no result, so agreeing and giving up look the same here; the presenter has to ask
    /// for the status.
    /// </summary>
    public void OnClose() => listener.OnGuardianVerificationPanelClosed();
}
