/*
 * Keeps the SDK's living modules and hands the component events on to them. A list holds them in
 * the order in which they were added, for the events, and a map finds them by runtime class, for
 * the getters; AddModule fills both and Reset empties both. Some getters only look up and give
 * null until their module is registered, others go through GetOrMake, which makes it at the first
 * call. A module made after OnInit and OnInitialized have run isn't told of them later; it hears
 * only the events that follow.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Components.Session;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;
using ORN.Modules.AppConf.Extended;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.I18N.Extended;
using ORN.Modules.Incident;
using ORN.Modules.Survey.Extended;
using ORN.Modules.URLBundle.Extended;

namespace ORN.Framework;

/// <summary>
/// The SDK's features. Four are there from the SDK's start on, the others are made when they are first asked for; all go when the SDK
/// ends. A module is found by its exact class. Main thread only.
/// </summary>
public class ModulesManager : IComponent
{
    private const string TAG = "ModulesManager";

    /// <summary>
    /// Outlives Reset, which empties the registry but keeps this object, so a new start of the SDK
    /// fills the same one again.
    /// </summary>
    private static readonly ModulesManager shareInstance = new();

    /// <summary>
    /// Its order decides who hears an event first.
    /// </summary>
    private readonly List<IModuleBase> modules = [];
    /// <summary>
    /// The key is GetType() of the module, so asking for a base class or an interface finds
    /// nothing.
    /// </summary>
    private readonly Dictionary<Type, IModuleBase> searchMap = [];

    public static ModulesManager ShareInstance() => shareInstance;

    public void RegisterModule(IModuleBase? module) => AddModule(module);

    /// <summary>
    /// Null is ignored. A second module of a class replaces the first in the map, but both stay in
    /// the list and both hear the events.
    /// </summary>
    public void AddModule(IModuleBase? module)
    {
        if (module == null)
            return;
        UniformLogger.Debug(TAG, $"{GetHashCode()} Add Module {module.GetType().FullName}");
        modules.Add(module);
        searchMap[module.GetType()] = module;
    }

    public bool ContainModule<T>() => searchMap.ContainsKey(typeof(T));

    public T? GetModule<T>() where T : class, IModuleBase => searchMap.TryGetValue(typeof(T), out var module) ? (T)module : null;

    /// <summary>
    /// This getter and the next three make nothing: they give null until the module has been
    /// registered, and again after Reset.
    /// </summary>
    public ORNLoadingAppConfImpl? GetAppConfLoader() => GetModule<ORNLoadingAppConfImpl>();
    public ORNAccountModule? GetORNAccountModule() => GetModule<ORNAccountModule>();
    public ORNAccountManagementGuidelineImpl? GetAccountManagementGuideline() => GetORNAccountModule()?.Guideline;
    public EventHub? GetEventCollection() => GetModule<EventHub>();

    /// <summary>
    /// A miss is logged as an error, and the caller still has to deal with null.
    /// </summary>
    public ORNI18NImpl? GetI18N()
    {
        if (GetModule<ORNI18NImpl>() is { } module)
            return module;
        UniformLogger.Error(TAG, $"{GetHashCode()} no found ORNI18N!");
        return null;
    }

    /// <summary>A new one at each call, which the registry doesn't keep.</summary>
    public ORNSurveyImpl GetSurvey() => new(new ORNSurveyFactory());

    public ORNInAppPurchaseImpl GetInAppPurchase() => GetOrMake<ORNInAppPurchaseImpl>();
    public ORNAppRatingImpl GetAppRating() => GetOrMake<ORNAppRatingImpl>();
    public ORNAppRatingUIImpl GetAppRatingUI() => GetOrMake<ORNAppRatingUIImpl>();
    public ORNAgreementSigningImpl GetAgreementSigning() => GetOrMake<ORNAgreementSigningImpl>();
    public ORNAgreementSigningImpl GetAgreementSigningV2() => GetAgreementSigning();
    public ORNAgreementSigningUIImpl GetAgreementSigningUIV2() => GetOrMake<ORNAgreementSigningUIImpl>();
    public ORNAccountUIImpl GetAccountUI() => GetOrMake<ORNAccountUIImpl>();
    public ORNComplianceImpl GetCompliance() => GetOrMake<ORNComplianceImpl>();
    public ORNComplianceUIImpl GetComplianceUI() => GetOrMake<ORNComplianceUIImpl>();
    public ORNInGameReportingImpl GetInGameReporting() => GetOrMake<ORNInGameReportingImpl>();
    public ORNRealNameVerification GetRealNameVerification() => GetOrMake<ORNRealNameVerification>();
    public ORNTranslatorImpl GetTranslator() => GetOrMake<ORNTranslatorImpl>();
    public ORNURLBundleImpl GetURLBundle() => GetOrMake<ORNURLBundleImpl>();
    /// <summary>
    /// Kept under ORNWindowsWebViewImpl, the class that is made, though callers see
    /// ORNWindowsWebView; a lookup by the latter would miss it.
    /// </summary>
    public ORNWindowsWebView GetWindowsWebView() => GetOrMake<ORNWindowsWebViewImpl>();
    public ORNAlipayPaymentImpl GetAlipayPayment() => GetOrMake<ORNAlipayPaymentImpl>();
    public ORNWXPaymentImpl GetWXPayment() => GetOrMake<ORNWXPaymentImpl>();
    public ORNRiskManagementImpl GetRiskManagement() => GetOrMake<ORNRiskManagementImpl>();
    public ORNStorageImpl GetStorage() => GetOrMake<ORNStorageImpl>();
    public ORNIncidentCollectorImpl GetIncidentCollector() => GetOrMake<ORNIncidentCollectorImpl>();
    public ORNGameActivities GetGameActivities() => GetOrMake<ORNGameActivitiesImpl>();
    public ORNPlatformTools GetPlatformTools() => GetOrMake<ORNPlatformToolsImpl>();

    /// <param name="panelObject">Counts only for the first call.</param>
    public ORNModuleMocker GetModuleMocker(GameObject? panelObject)
    {
        if (GetModule<ORNModuleMocker>() is { } known)
            return known;
        // GetOrMake can't be used here, since its new() constraint leaves no way to pass
        // panelObject.
        var made = new ORNModuleMocker(panelObject);
        AddModule(made);
        return made;
    }

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters) => Each("OnInit", module => module.OnInit());
    public void OnInitialized() => Each("OnInitialized", module => module.OnInitialized());

    public void Reset()
    {
        // Comes before the clearing, because Each walks the list and the modules may still look
        // each other up while they end.
        Each("Reset", module => module.OnRest());
        modules.Clear();
        searchMap.Clear();
    }

    public void OnGameIdChanged(string oldOne, string newOne) => Each("OnGameIdChanged", module => module.OnGameIdChanged(oldOne, newOne));
    public void OnUserIdChanged(string oldOne, string newOne) => Each("OnUserIdChanged", module => module.OnUserIdChanged(oldOne, newOne));
    public void OnMetaLoaded(string meta) => Each("OnMetaLoaded", module => module.OnMetaLoaded(meta));

    private T GetOrMake<T>() where T : class, IModuleBase, new()
    {
        if (GetModule<T>() is { } known)
            return known;
        // Registered only once its constructor has returned, so one that throws leaves nothing
        // behind and the next call tries again.
        var made = new T();
        AddModule(made);
        return made;
    }

    /// <summary>Modules may come while the others hear of something, and one that fails doesn't keep it from the rest.</summary>
    private void Each(string what, Action<IModuleBase> tell)
    {
        UniformLogger.Debug(TAG, $"{GetHashCode()} {what}");
        // Walks a copy, since a module may call a getter that adds to the list, and a List that
        // changes during foreach throws. If one of five modules makes a sixth, this event reaches
        // five and the sixth hears the next one.
        foreach (var module in modules.ToArray())
        {
            try
            {
                tell(module);
            }
            catch (Exception e)
            {
                UniformLogger.Error(TAG, $"{module.GetType().Name} failed in {what}", e);
            }
        }
    }
}
