/*
 * Hands the game the SDK's features, which it gets from the shared ModulesManager, and first gives
 * some of them what they need from the game, such as a theme, a delegate or login types. Calls
 * that go through Checked log their name, report a missing Initialize and then go on regardless.
 * Two things depend on the life of the SDK: LoadProducts compares ends to drop late answers, and
 * purchase remembers the shop's start so that it happens once. Uninitialize raises the former and
 * clears the latter.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Services;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework.Delegate;
using ORN.Framework.Internal;
using ORN.Framework.Listener;
using ORN.Modules.AppConf;
using ORN.Modules.EventCollection;
using ORN.Modules.I18N.Extended;
using ORN.Modules.Survey;
using ORN.Modules.URLBundle;

namespace ORN.Framework;

/// <summary>The SDK's features.</summary>
public partial class Kungfu
{
    /// <summary>One for all starts: a second one would count each panel twice.</summary>
    private static readonly BehaviourLifecycleSDKListener shownPanels = new();

    /// <summary>
    /// Null until PrepareInAppPurchase is first called, and again after Uninitialize. A start that
    /// failed stays here too, so later callers get its error instead of a new attempt.
    /// </summary>
    private PurchaseStart? purchase;

    private static ModulesManager Modules => ModulesManager.ShareInstance();

    /// <returns>true when a load was running already, which doesn't call the listener</returns>
    public bool LoadProducts(List<string>? itemIds, ORNLoadResultListener? listener)
    {
        UniformLogger.Debug(TAG, "LoadProducts Start");
        // Remembers the count at the time of asking. If it is 0 here and Uninitialize raises ends
        // to 1 before the items arrive, Tell finds 0 and 1 unequal and the listener hears nothing.
        var asked = ends;
        return Modules.GetInAppPurchase().LoadItems(itemIds, new OnLoadPaymentItemsListener((error, items) =>
        {
            // The error stops at this log line, because ORNLoadResultListener has no parameter for
            // it; the listener gets the items alone.
            UniformLogger.Info(TAG, $"LoadProducts result {error.GetReadableUniqueCode()}, items.Count : {items?.Count.ToString() ?? "null"}");
            Tell(items);
        }, items =>
        {
            UniformLogger.Info(TAG, $"LoadProducts first time, callback cache items.Count : {items.Count}");
            Tell(items);
        }));

        void Tell(List<ORNGameItem>? items)
        {
            if (asked == ends)
                listener?.OnProductsLoaded(items);
        }
    }

    /// <inheritdoc cref="LoadProducts"/>
    public bool ReloadProducts(List<string>? itemIds, ORNLoadResultListener? listener)
    {
        // The check is the only difference from LoadProducts: a load that is already running is
        // not restarted by this call either.
        Check(nameof(ReloadProducts));
        return LoadProducts(itemIds, listener);
    }

    /// <summary>Starts the shop once. Each call hears how that went, if need be when it is known.</summary>
    public void PrepareInAppPurchase(ORNPurchaseListener? purchaseListener, ORNOnPreparedCallback? onPrepared, IORNPurchaseOptionalListener? purchaseOptionalListener)
    {
        UniformLogger.Info(TAG, "PrepareInAppPurchase");
        if (purchase != null)
        {
            // On a repeated call only onPrepared counts. The purchaseListener and
            // purchaseOptionalListener of that call are not passed on; those of the first call
            // stay in use.
            purchase.Tell(onPrepared);
            return;
        }
        // The field is set and the callback queued before Initialize is called, so an answer given
        // during that very call already finds purchase equal to started and someone to tell.
        var started = purchase = new PurchaseStart();
        started.Tell(onPrepared);
        Modules.GetInAppPurchase().Initialize(error =>
        {
            // After Uninitialize, purchase is null or a newer start. The late answer is then
            // dropped, and the callbacks waiting in the old start are not called.
            if (purchase == started)
                started.End(error);
        }, purchaseListener, purchaseOptionalListener);
    }

    /// <summary>
    /// May be null; LoadAppConf answers that case with OnFailback.
    /// </summary>
    public ORNLoadingAppConf? GetPreparedAppConfLoader() => Checked(nameof(GetPreparedAppConfLoader)).GetAppConfLoader();

    /// <summary>A new one at each call.</summary>
    public ORNSurvey GetPreparedSurvey() => Checked(nameof(GetPreparedSurvey)).GetSurvey();

    /// <param name="parentNodeOfUIModulePrefabsInScene">Holds the panels' templates, and gets the panels.</param>
    public void PrepareMarloUIModuleInScene(IORNThemeProviders theme, GameObject parentNodeOfUIModulePrefabsInScene, string parentPathOfResources)
    {
        // PanelsWith runs first, so the listener and the theme are in place before the load mode
        // is chosen.
        UniformLogger.Debug(TAG, nameof(PrepareMarloUIModuleInScene));
        PanelsWith(theme).SetCloneLoadMode(parentNodeOfUIModulePrefabsInScene, parentPathOfResources).CanHandleBackKey = true;
    }

    /// <summary>
    /// Takes its last two arguments in the opposite order to the in-scene variant: here the path
    /// comes before the game object.
    /// </summary>
    public void PrepareMarloUIModuleFromResource(IORNThemeProviders theme, string parentPathOfResources, GameObject parentNodeForUIModuleRoot)
    {
        UniformLogger.Debug(TAG, nameof(PrepareMarloUIModuleFromResource));
        PanelsWith(theme).SetResourceLoadMode(parentNodeForUIModuleRoot, parentPathOfResources).CanHandleBackKey = true;
    }

    /// <exception cref="InvalidOperationException">The panels have no theme yet.</exception>
    public ORNUIModuleManager GetPreparedUIModule() => ORNUIModuleManager.Instance.GetThemeProvider() != null ? ORNUIModuleManager.Instance
        : throw new InvalidOperationException("ORNPrefabManager has not prepared. Please call one of the PrepareUIModule overrides first.");

    public void PrepareAgreementSigningUIV2(ORNAgreementSigningUIDelegate? uiDelegate, ORNOnPreparedCallback? onPrepared)
    {
        // A null uiDelegate is passed on as it is. Nothing here is awaited, so onPrepared runs
        // before this method returns.
        Checked(nameof(PrepareAgreementSigningUIV2)).GetAgreementSigningUIV2().SetAsCorla(uiDelegate);
        onPrepared?.Invoke(ORNError.NoneError());
    }

    /// <summary>
    /// The name in the log lacks the V2 ending; look for the literal when searching logs.
    /// </summary>
    public ORNAgreementSigningUIV2 GetPreparedAgreementSigningUIV2() => Checked("GetPreparedAgreementSigningUI").GetAgreementSigningUIV2();

    /// <param name="thirdAccountProfileDelegates">Their keys are the ways in which players can log in.</param>
    public void PrepareMarloAccountUI(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate> thirdAccountProfileDelegates, ORNOnPreparedCallback? onPrepared)
    {
        var panels = Checked(nameof(PrepareMarloAccountUI)).GetAccountUI();
        // The keys are copied into a new list. With two entries the proxy names these two, even if
        // the game adds a third to its dictionary later. A null dictionary throws here, before
        // onPrepared is called.
        panels.SetGuidelineCompatProxy(new InternalCompatProxyImpl([.. thirdAccountProfileDelegates.Keys]));
        panels.SetThirdAccountProfileDelegates(thirdAccountProfileDelegates);
        onPrepared?.Invoke(ORNError.NoneError());
    }

    public ORNAccountUI GetPreparedAccountUI() => Checked(nameof(GetPreparedAccountUI)).GetAccountUI();

    /// <returns>null before the SDK's start</returns>
    public ORNAccountManagementGuideline? GetPreparedAccountManagementGuideline() =>
        Checked(nameof(GetPreparedAccountManagementGuideline)).GetAccountManagementGuideline();

    /// <inheritdoc cref="GetPreparedAccountManagementGuideline"/>
    public ORNI18N? GetPreparedI18N() => Modules.GetI18N();

    public ORNCompliance GetPreparedCompliance() => Checked(nameof(GetPreparedCompliance)).GetCompliance();
    public ORNStorage GetPreparedStorage() => Checked(nameof(GetPreparedStorage)).GetStorage();
    public ORNAlipayPayment GetPreparedAliPayment() => Checked(nameof(GetPreparedAliPayment)).GetAlipayPayment();
    public ORNWXPayment GetPreparedWXPayment() => Checked(nameof(GetPreparedWXPayment)).GetWXPayment();

    /// <summary>
    /// There is nothing to prepare, so the callback gets NoneError at once, without a check and
    /// even before Initialize.
    /// </summary>
    public void PrepareEventCollection(ORNOnPreparedCallback? onPrepared) => onPrepared?.Invoke(ORNError.NoneError());
    public void PrepareExperimentalEventCollection(ORNOnPreparedCallback? onPrepared) => onPrepared?.Invoke(ORNError.NoneError());

    /// <inheritdoc cref="GetPreparedAccountManagementGuideline"/>
    public ORNEventCollection? GetPreparedEventCollection() => Checked(nameof(GetPreparedEventCollection)).GetEventCollection()?.CreateEventCollection();

    /// <inheritdoc cref="GetPreparedAccountManagementGuideline"/>
    public ORNExperimentalEventCollection? GetPreparedExperimentalEventCollection() =>
        Checked(nameof(GetPreparedExperimentalEventCollection)).GetEventCollection()?.CreateExperimentalEventCollection();

    public ORNAppRating GetPreparedAppRating() => Checked(nameof(GetPreparedAppRating)).GetAppRating();

    public void PrepareMarloAppRatingUI(ORNOnPreparedCallback? onPrepared)
    {
        // The returned object is dropped here; GetPreparedAppRatingUI asks for it again.
        Checked(nameof(PrepareMarloAppRatingUI)).GetAppRatingUI();
        onPrepared?.Invoke(ORNError.NoneError());
    }

    public ORNAppRatingUI GetPreparedAppRatingUI() => Checked(nameof(GetPreparedAppRatingUI)).GetAppRatingUI();
    public ORNTranslator GetPreparedTranslator() => Checked(nameof(GetPreparedTranslator)).GetTranslator();
    public ORNInGameReporting GetPreparedInGameReporting() => Checked(nameof(GetPreparedInGameReporting)).GetInGameReporting();
    public ORNURLBundle GetPreparedURLBundle() => Checked(nameof(GetPreparedURLBundle)).GetURLBundle();
    public ORNInAppPurchase GetPreparedInAppPurchase() => Checked(nameof(GetPreparedInAppPurchase)).GetInAppPurchase();

    /// <param name="panelObject">Counts only when there is no mocker yet.</param>
    public void PrepareModuleMocker(GameObject? panelObject, ORNOnPreparedCallback? onPrepared)
    {
        Checked(nameof(PrepareModuleMocker)).GetModuleMocker(panelObject);
        onPrepared?.Invoke(ORNError.NoneError());
    }

    /// <summary>
    /// Asks without a panel, so a game that wants its own must call PrepareModuleMocker before
    /// this.
    /// </summary>
    public ORNModuleMocker GetPreparedModuleMocker() => Checked(nameof(GetPreparedModuleMocker)).GetModuleMocker(null);
    /// <summary>
    /// Goes without the check, so a call before Initialize leaves no error in the log.
    /// </summary>
    public ORNGameActivities GetPreparedGameActivities() => Modules.GetGameActivities();

    /// <summary>
    /// The cast is there to reach SetDelegate. With any other implementation of ORNPlatformTools it
    /// would throw, and onPrepared would not be called.
    /// </summary>
    public void PreparePlatformTools(ORNRequestPermissionUIDelegate? uiDelegate, ORNOnPreparedCallback? onPrepared)
    {
        ((ORNPlatformToolsImpl)Checked(nameof(PreparePlatformTools)).GetPlatformTools()).SetDelegate(uiDelegate);
        onPrepared?.Invoke(ORNError.NoneError());
    }

    public ORNPlatformTools GetPreparedPlatformTools() => Modules.GetPlatformTools();

    /// <summary>
    /// Both ways of preparing the panels come through here and pass the same shownPanels object.
    /// The theme set here is what GetPreparedUIModule looks for before it hands out the manager.
    /// </summary>
    private static ORNUIModuleManager PanelsWith(IORNThemeProviders theme)
    {
        ORNUIModuleManager.Instance.AddLifecycleListener(shownPanels);
        return ORNUIModuleManager.Instance.SetThemeProvider(theme);
    }

    /// <summary>
    /// Returns the manager whether or not the check complained, so what an early caller gets
    /// depends on the module asked for.
    /// </summary>
    private ModulesManager Checked(string method)
    {
        UniformLogger.Debug(TAG, method);
        Check(method);
        return Modules;
    }

    private sealed class InternalCompatProxyImpl(List<ORNLoginType> supportedLoginTypes) : ORNAccountManagerGuidelineCompatProxy
    {
        /// <summary>
        /// Hands out the same list each time, so a caller that changes it changes later answers
        /// too.
        /// </summary>
        public List<ORNLoginType> GetSupportedLoginTypes() => supportedLoginTypes;
    }

    /// <summary>The shop's start, whose end may be awaited by several.</summary>
    private sealed class PurchaseStart
    {
        private readonly List<ORNOnPreparedCallback> waiting = [];
        /// <summary>
        /// Null means the start is still running, not that it went well; End stores whatever error
        /// object it is given, and from then on Tell answers directly.
        /// </summary>
        private ORNError? result;

        /// <summary>
        /// A callback that comes after the end runs inside this call, and an exception from it
        /// reaches the caller; those that waited are guarded in End.
        /// </summary>
        public void Tell(ORNOnPreparedCallback? onPrepared)
        {
            if (onPrepared == null)
                return;
            if (result == null)
                waiting.Add(onPrepared);
            else
                onPrepared(result);
        }

        public void End(ORNError error)
        {
            // Set before any callback runs: one that calls PrepareInAppPurchase again is then
            // answered at once instead of joining a list that has already been worked off.
            result = error;
            // Copied and emptied before the loop, so a callback that has been called is not kept
            // and would not be called by a second End.
            ORNOnPreparedCallback[] all = [.. waiting];
            waiting.Clear();
            foreach (var one in all)
            {
                // Each callback has its own try: if the first of three throws, the other two still
                // hear the result.
                try
                {
                    one(error);
                }
                catch (Exception e)
                {
                    UniformLogger.GameCallbackError(TAG, e);
                }
            }
        }
    }
}
