/*
 * Asks the agreement services what a player has signed or still has to sign, and opens the
 * matching panel from the view factory. CheckAgreementsPendingSigning leads to
 * ShowAgreementSigningAgreeDialogV2, which either reports that nothing needs signing or picks a
 * panel by the status type; ShowAssignedAgreements does the like for the settings. Each panel gets
 * a model whose actions lead back to the caller's callback. SetAsCorla has to come before both
 * entries, or AssertUIValid throws; a factory that gives no view ends in error 320601.
 */
using System;
using System.Collections.Generic;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>Has players sign on a panel. When the SDK ends, answers that are still on their way open none.</summary>
public class ORNAgreementSigningUIImpl : AbstractModuleBase, ORNAgreementSigningUIV2
{
    private const string TAG = "ORNAgreementSigningScenes", GuardianTag = "ORNSDK_AGREEMENT_GUARDIANVERIFICATION_CHILDHOOD";

    private readonly ORNAgreementSigningV2 agreementSigningV2;
    private readonly ORNAgreementSigning agreementSigning;
    /// <summary>
    /// Null until SetAsCorla. The public dialog methods can be called without AssertUIValid, so
    /// they treat a missing factory like a missing view.
    /// </summary>
    private IAgreementSigningViewFactory? agreementUI;
    /// <summary>
    /// Never goes back to false. It is read when an answer arrives, not when the request is sent,
    /// because Destroy may come in between.
    /// </summary>
    private bool isDestroyed;

    public ORNAgreementSigningUIImpl()
    {
        // One module serves as both interfaces, so signatures and checks go to the same object.
        var module = ModulesManager.ShareInstance().GetAgreementSigning();
        (agreementSigningV2, agreementSigning) = (module, module);
    }

    private static ORNError NotReady => ORNError.Error("320601", "UI not ready.");

    public override void Destroy() => isDestroyed = true;

    public virtual void ShowAssignedAgreements(ORNShowAssignedAgreementsCallback? callback)
    {
        // Throws to the caller before a request is sent, so the callback doesn't hear of a missing
        // factory.
        AssertUIValid();
        agreementSigningV2.RestoreAssignedAgreements((_, setting, agrees, disagrees) =>
        {
            // The file decides, not the answer's first argument, which is ignored. No file ends in
            // error 320901 with nothing else filled in. A type other than the normal one goes to
            // the Europe panel, where choices can be changed, and the normal type gets a plain
            // list. The factory can't be null here, since AssertUIValid has passed and no code in
            // this class clears the field.
            if (setting?.AgreementSigningFile is not { } file)
                callback?.OnSigningFinished(ORNError.Error("320901"), null, null, null);
            else if (setting.Type != ORNAgreementSigningStatus.AGREEMENT_NORMAL_TYPE)
                ShowEuropeAgreementSigningInSettingDialog(callback, setting, agrees, disagrees);
            else if (agreementUI!.SignedAgreementsView(new AgreementListModel
            {
                Agreements = new ORNAssignedAgreements { Agreements = file.GetAgreements() },
                OnViewShownAction = () => callback?.OnShowAssignedAgreements(setting),
                OnAgreementClickedAction = OnShowAgreement,
            }) is { } view)
                view.ShowUIPanel();
            else
                callback?.OnSigningFinished(NotReady, setting, agrees, disagrees);
        });
    }

    public virtual void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, ORNAgreementSigningCallbackV2? callback)
    {
        AssertUIValid();
        // After Destroy the answer is dropped and the callback hears nothing. The wrapper is added
        // only on this path, so whoever calls ShowAgreementSigningAgreeDialogV2 directly gets no
        // notifications unless he passes a wrapper himself.
        agreementSigning.CheckAgreementsPendingSigning(payload, (error, status, agrees, disagrees) =>
        {
            if (!isDestroyed)
                ShowAgreementSigningAgreeDialogV2(new InternalAgreementSignCallbackWrapper(callback), error, status, agrees, disagrees);
        });
    }

    public virtual string? GetAgreementsEntranceInSettingButtonText() => agreementSigningV2.GetAgreementsEntranceInSettingButtonText();

    public virtual void RestoreAllAgreements(ORNRestoreAllAgreementsDelegate? restored) => agreementSigningV2.RestoreAllAgreements(restored);

    /// <summary>Takes the panels from the game.</summary>
    public virtual void SetAsCorla(ORNAgreementSigningUIDelegate? uiDelegate) => agreementUI = new CorlaAgreementViewFactory(uiDelegate);

    /// <exception cref="InvalidOperationException">Nobody has said where the panels come from.</exception>
    public void AssertUIValid()
    {
        if (agreementUI != null)
            return;
        UniformLogger.Error(TAG, "请先通过 Kungfu.PrepareAgreementSigningUI*** 方法初始化。");
        throw new InvalidOperationException("Agreement Signing UI has not prepared.");
    }

    public void ShowAgreementSigningAgreeDialogV2(
        ORNAgreementSigningCallbackV2? callback, ORNError error, ORNAgreementSigningStatus? status, List<string>? agrees, List<string>? disagrees)
    {
        // A panel needs both a file to sign and the value ShouldRenew: a status that says
        // ShouldRenew but yields no file ends here too. A null status makes the first test true,
        // so status.Value is read only when there is a status.
        if (status?.PrepareFileToBeSigned(null) == null || status.Value != ORNAgreementSigningStatusValue.ShouldRenew)
        {
            if (status == null)
                UniformLogger.Warn(TAG, $"Show v2 callback?.OnSignedInThePast: status is null. Deemed signed. {agrees?.Count} - {disagrees?.Count}");
            else
                UniformLogger.Debug(TAG, $"Show v2 callback?.OnSignedInThePast: no need to sign 2. {agrees?.Count} - {disagrees?.Count}");
            // The error is handed on as it came, so the game can tell a failed check from a player
            // who has already signed.
            callback?.OnSignedInThePast(error, status, agrees, disagrees);
            return;
        }
        switch (status.Type)
        {
            case ORNAgreementSigningStatus.AGREEMENT_EU_TYPE:
                ShowEuropeAgreementSigningDialog(callback, status, agrees, disagrees);
                break;
            case ORNAgreementSigningStatus.AGREEMENT_KO_TYPE:
                ShowKoreaAgreementSigningDialogV2(callback, status, agrees, disagrees);
                break;
            // A type without a case of its own gets the normal panel, so a new region needs a case
            // here before its own panel appears.
            default:
                ShowNormalAgreementSigningDialogV2(callback, status, agrees, disagrees);
                break;
        }
    }

    public void ShowKoreaAgreementSigningDialogV2(
        ORNAgreementSigningCallbackV2? callback, ORNAgreementSigningStatus status, List<string>? agrees, List<string>? disagrees)
    {
        // The lambdas keep the callback, so the game hears of showing and signing long after this
        // method has returned. This model also gets the way to the guardian's page, and opens
        // links by address instead of by agreement.
        var view = agreementUI?.AgreementsInformingKoreaView(new KoreaAgreementInformingModelV2
        {
            Status = status,
            Service = agreementSigningV2,
            Agreed = agrees,
            Disagreed = disagrees,
            ShowGuardianVerificationPanelAction = ShowGuardianVerificationPanel,
            OnSignFinishedAction = (error, signed, agreed, disagreed) => callback?.OnSigningFinished(error, signed, agreed, disagreed),
            OnInformingShownAction = (shown, agreed, disagreed) => callback?.OnShowAgreementsToSign(shown, agreed, disagreed),
            OpenUrlAction = OnOpenUrl,
        });
        if (view != null)
            view.ShowUIPanel();
        else
            GoOnWithoutPanel(nameof(ShowKoreaAgreementSigningDialogV2), callback, status, agrees, disagrees);
    }

    public void ShowEuropeAgreementSigningDialog(
        ORNAgreementSigningCallbackV2? callback, ORNAgreementSigningStatus status, List<string>? agrees, List<string>? disagrees)
    {
        var view = agreementUI?.AgreementsInformingEuropeView(new EuropeAgreementInformingNonSettingModel
        {
            HasMore = true,
            Service = agreementSigningV2,
            Options = status.AgreementSigningOptions,
            SigningStatus = status,
            CachedAgrees = agrees,
            AgreementClickedAction = OnShowAgreement,
            ViewShownAction = (shown, agreed, disagreed) => callback?.OnShowAgreementsToSign(shown, agreed, disagreed),
            SignFinishedAction = (error, signed, agreed, disagreed) => callback?.OnSigningFinished(error, signed, agreed, disagreed),
        });
        // The view is null when there is no factory or when the factory makes none, and both count
        // as UI not ready.
        if (view != null)
            view.ShowUIPanel();
        else
            GoOnWithoutPanel(nameof(ShowEuropeAgreementSigningDialog), callback, status, agrees, disagrees);
    }

    public void ShowNormalAgreementSigningDialogV2(
        ORNAgreementSigningCallbackV2? callback, ORNAgreementSigningStatus status, List<string>? agrees, List<string>? disagrees)
    {
        var view = agreementUI?.AgreementsInformingView(new NormalAgreementInformingModelV2
        {
            Agreed = agrees,
            Disagreed = disagrees,
            Service = agreementSigningV2,
            Status = status,
            OnAgreementClickAction = OnShowAgreement,
            OnInformingShownAction = (shown, agreed, disagreed) => callback?.OnShowAgreementsToSign(shown, agreed, disagreed),
            OnSignFinishedAction = (error, signed, agreed, disagreed) => callback?.OnSigningFinished(error, signed, agreed, disagreed),
        });
        if (view != null)
            view.ShowUIPanel();
        else
            GoOnWithoutPanel(nameof(ShowNormalAgreementSigningDialogV2), callback, status, agrees, disagrees);
    }

    public void ShowEuropeAgreementSigningInSettingDialog(
        ORNShowAssignedAgreementsCallback? callback, ORNAgreementSigningInSetting setting, List<string>? agrees, List<string>? disagrees)
    {
        // The settings callback isn't wrapped, so this class posts no AgreementPresigned
        // notification for changes made here. A null list of agreed services becomes an empty one,
        // unlike in ShowEuropeAgreementSigningDialog, which passes null on.
        var view = agreementUI?.AgreementsInformingEuropeView(new EuropeAgreementInformingSettingModel
        {
            Service = agreementSigningV2,
            Options = setting.AgreementSigningOptions,
            CachedAgrees = agrees ?? [],
            SigningSetting = setting,
            AgreementClickedAction = OnShowAgreement,
            ViewShownAction = shown => callback?.OnShowAssignedAgreements(shown),
            SignFinishedAction = (error, saved, agreed, disagreed) => callback?.OnSigningFinished(error, saved, agreed, disagreed),
        });
        if (view != null)
            view.ShowUIPanel();
        else
            callback?.OnSigningFinished(NotReady, setting, agrees, disagrees);
    }

    /// <summary>Opens the page on which a child's guardian agrees.</summary>
    /// <param name="listener">Hears that the page is closed, also when it can't be opened: the panel waits for it.</param>
    public void ShowGuardianVerificationPanel(string? baseUri, IWebviewDialogStateListener listener) =>
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(GuardianTag, (_, token) =>
        {
            // The token is added with an ampersand, so baseUri must already have a query. It is
            // escaped because a plus or slash would change the address: with "page?x=1" and the
            // token "a+b/c" the result is "page?x=1&sso_token=a%2Bb%2Fc". A null token leaves the
            // parameter empty.
            if (!isDestroyed)
                OpenPage($"{baseUri}&sso_token={Uri.EscapeDataString(token ?? "")}", listener);
        });

    public void OnShowAgreement(ORNAgreement agreement) => OnOpenUrl(agreement.URL);

    public void OnOpenUrl(string? url)
    {
        if (string.IsNullOrEmpty(url))
            return;
        // Comes before OpenPage, whose listener hides the dialog again. An empty address has
        // returned by now, as no listener would be there to hide it.
        ORNCommonLoadingDialog.ShowDialog();
        OpenPage(url, new WebViewListener());
    }

    private static void OpenPage(string url, IWebviewDialogStateListener listener)
    {
        try
        {
            WebviewDialogHelper.Show(url, null, listener, null, null, null, null, null, 0, 0, true);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "The page can't be opened", e);
            // A page that fails to open is reported as closed. Otherwise the loading dialog would
            // stay up, and the guardian's panel would go on waiting.
            listener.OnClose();
        }
    }

    private static void GoOnWithoutPanel(
        string what, ORNAgreementSigningCallbackV2? callback, ORNAgreementSigningStatus status, List<string>? agrees, List<string>? disagrees)
    {
        UniformLogger.Info(TAG, $"{what} OnSigningFinished UserRegion : {status.UserRegion} - {agrees?.Count} - {disagrees?.Count}");
        // This reaches the game as a finished signing although no panel was shown, so it has to
        // look at the error before it counts the player as having signed.
        callback?.OnSigningFinished(NotReady, status, agrees, disagrees);
    }

    /// <summary>One has to wait only until the page is there.</summary>
    private sealed class WebViewListener : IWebviewDialogStateListener
    {
        public void OnShow() => ORNCommonLoadingDialog.HideDialog();
        /// <summary>
        /// Covers a page that closes or fails before it has shown. After a normal showing the
        /// dialog is hidden a second time.
        /// </summary>
        public void OnClose() => ORNCommonLoadingDialog.HideDialog();
    }
}
