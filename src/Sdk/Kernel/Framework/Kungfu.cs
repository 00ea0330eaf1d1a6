/*
 * Brings the SDK up and down and leads the game through configuration, login and start-up.
 * Initialize runs Start, which ends an earlier run, builds the configuration and four modules, and
 * has Hundun hand them to the shared components. Uninitialize resets those components and raises
 * ends; the answers to LoadAppConf and Startup compare that count with the one they were asked
 * under and stay silent if it has moved. The flag initialized decides whether Start must clean up
 * first, what Initialize reports and whether Check complains, but it blocks no call.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.UI.Framework;
using ORN.Bridge.Common;
using ORN.Core.Components;
using ORN.Core.Components.Engine;
using ORN.Core.Components.Session;
using ORN.Core.Components.VO;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework.Delegate;
using ORN.Framework.Extended;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.Extended;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.I18N.Extended;

namespace ORN.Framework;

/// <summary>
/// The game's way to the platform: <see cref="Initialize"/>, <see cref="LoadAppConf"/>, <see cref="QuickLogin"/> and
/// <see cref="Startup(ORNLoadResultListener)"/> in this order, and its features when they are wanted. What is called too early is logged and
/// done all the same. Main thread only, but for <see cref="RunInMainThread"/>.
/// </summary>
public partial class Kungfu
{
    /// <summary>
    /// NotStarted is the error code for a failed or meanwhile ended Initialize, and for a
    /// QuickLogin that finds no account guideline.
    /// </summary>
    private const string TAG = "Kungfu", NotStarted = "900101";

    /// <summary>
    /// Shared by all facades; Configurate calls Load on it again each time.
    /// </summary>
    private static readonly ORNConfigurationLoader configurationLoader = new();

    /// <summary>
    /// This one and eventListener are handed to the components in Start, so a change made later
    /// counts from the next Initialize.
    /// </summary>
    public ORNAdvertisingListener? advertisingListener;
    public ORNEventListener? eventListener;
    /// <summary>
    /// This one and globalSessionErrorUIListener are read at each QuickLogin, so they may be set
    /// after Initialize.
    /// </summary>
    public ORNGlobalSessionErrorListener? globalSessionErrorListener;
    public ORNGlobalSessionErrorUIListener? globalSessionErrorUIListener;

    private readonly ORNConfigurationProvider provider;
    private readonly Hundun hundun;
    /// <summary>
    /// Outlives Uninitialize, so the next Start passes the last known id on. Empty until the game
    /// reports a session.
    /// </summary>
    private string gameSessionId = "";
    /// <summary>
    /// Set by Start as soon as the configuration is built, before the components are up; cleared by
    /// Uninitialize.
    /// </summary>
    private bool initialized;

    /// <summary>Counts the ends of the SDK: an answer that was asked for before one is nobody's any more.</summary>
    private int ends;
    /// <summary>
    /// Handed over in Start, so it must be set before Initialize to take part in that start.
    /// </summary>
    private ORNInitializeSubModuleDelegate? initializeSubModuleDelegate;

    /// <summary>
    /// The global game object is asked for first, because Start falls back on it when the provider
    /// names no behaviour or task manager. The provider itself is kept, not a copy: SwitchGameId
    /// writes to it, and each Start reads it anew.
    /// </summary>
    public Kungfu(ORNConfigurationProvider provider)
    {
        EngineLog.Write($"[ORNSDK-LOG] IsPrefabFlagEnable : {UniformLogger.IsPrefabFlagEnable()}");
        EngineLog.Write($"[ORNSDK-LOG] IsEnable : {UniformLogger.IsEnable()}");
        ORNGlobalGameObject.Instance(provider.AddtionalComponents);
        this.provider = provider;
        hundun = new Hundun();
    }

    /// <summary>The device.</summary>
    public string UDID => ComponentManager.DataCenterCmpt().GetUDID();

    /// <summary>Filled by <see cref="Initialize"/>.</summary>
    public ORNConfiguration Configuration => ComponentManager.DataCenterCmpt().Configuration;

    public void SetSessionErrorListener(ORNGlobalSessionErrorUIListener? listener) => globalSessionErrorUIListener = listener;
    public void SetAdvertisingListener(ORNAdvertisingListener? listener) => advertisingListener = listener;

    /// <summary>Prepares the modules that know only the bridge, in the middle of the SDK's start.</summary>
    public void InitializeSubModuleDelegate(ORNInitializeSubModuleDelegate? prepare)
    {
        UniformLogger.Debug(TAG, "InitializeSubModuleDelegate");
        initializeSubModuleDelegate = prepare;
    }

    /// <summary>Starts the SDK, or starts it anew.</summary>
    /// <param name="initializationDelegate">Comes in a later frame when a time server is being asked: what the game does next needs the right time.</param>
    public void Initialize(ORNInitializationDelegate? initializationDelegate)
    {
        UniformLogger.Debug(TAG, "kungfu Initialize start");
        try
        {
            Start();
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "kungfu Initialize error", e);
            // Unlike the answer to a successful start, this one doesn't wait for the time: the
            // delegate hears of the failure before Initialize returns.
            Tell(initializationDelegate, ORNError.Error(NotStarted));
            return;
        }
        // Meanwhile the game may have ended the SDK.
        ComponentManager.ServerTimeCmpt().WhenSettled(() => Tell(initializationDelegate, initialized ? ORNError.NoneError() : ORNError.Error(NotStarted)));
    }

    public void Uninitialize()
    {
        UniformLogger.Info(TAG, "Uninitialize start");
        // Raised before anything is taken down, so an answer that arrives during the steps below
        // already counts as stale.
        ends++;
        // Otherwise PrepareInAppPurchase would take the shop for started after the next Initialize
        // and would not start it again.
        purchase = null;
        hundun.Uninitialize();
        // What the player was waiting for won't come any more.
        ORNUIFramework.Instance.LoadingDialogUtils?.HideDialog();
        initialized = false;
        CryptoConfigManager.ShareInstance().Uninitialize();
        UniformLogger.Info(TAG, "Uninitialize end");
    }

    public void Uninitialize(string newGameId)
    {
        // The switch comes first because it posts GameIdChanged through the components, which
        // Uninitialize then resets. The SDK is ended even when the id is empty or unchanged; the
        // game has to call Initialize again to run under the new one.
        SwitchGameId(newGameId);
        Uninitialize();
    }

    public void SwitchGameId(string newGameId)
    {
        UniformLogger.Info(TAG, "SwitchGameId start:" + newGameId);
        var old = provider.GetGameId;
        // A null or empty id, or the one already in use, changes nothing and posts nothing.
        if (!string.IsNullOrEmpty(newGameId) && newGameId != old)
        {
            // Only the provider and AppConfigHelper are updated here. Configuration gets its id
            // through Configurate, at the next Start.
            provider.GetGameId = newGameId;
            AppConfigHelper.SetGameId(newGameId);
            Post(NotificationNames.GameIdChanged, new ORNGameIdChangedNotificationData { OldGameId = old, NewGameId = newGameId });
        }
        UniformLogger.Info(TAG, "SwitchGameId end:" + newGameId);
    }

    /// <summary>The game counts its sessions itself.</summary>
    public void OnGameSessionCreated(string sessionId)
    {
        UniformLogger.Debug(TAG, "OnGameSessionCreated : " + sessionId);
        if (string.IsNullOrEmpty(sessionId))
            return;
        // Kept even when the components aren't up yet: Start then passes it on as GameSessionId.
        // An empty id doesn't get this far, so it can't erase the last good one.
        gameSessionId = sessionId;
        if (ComponentManager.SharedInstance.IsInited())
            ComponentManager.DataCenterCmpt().GameSessionCreated(sessionId);
    }

    /// <summary>Open to all threads. Without the game's task runner, and so before <see cref="Initialize"/>, the action is dropped.</summary>
    public void RunInMainThread(Action action) => ComponentManager.EngineCmpt().GameTaskRunner?.RunInMainThread(action);

    /// <summary>Puts the game's own settings and the packaged ones together.</summary>
    public static ORNConfiguration Configurate(ORNConfigurationProvider provider)
    {
        UniformLogger.Debug(TAG, "kungfu Configurate");
        // Must come first: Family, PreDebugProfile, CypherString and, in one case, the guest login
        // model are read from the loader below.
        configurationLoader.Load();
        // GuestLoginModel is the one setting with two possible sources: the provider's value
        // counts when IsCustomGuestLoginModel is true, otherwise the loader's. Some settings
        // change their name on the way; GooglePlayCodeV2Enable, for one, becomes GooglePlayCoreV2.
        return new ORNConfiguration
        {
            InMainlandChina = provider.InMainlandChina,
            PaymentServiceEnumeration = provider.PaymentServiceEnumeration,
            RemoteNotificationServicePlanEnumeration = provider.RemoteNotificationServiceEnumeration,
            GameId = provider.GetGameId,
            GenerateUDIDFromUUID = provider.GenerateUDIDFromUUID,
            EnableGameCenterBindingOnLoggedInAsGuest = provider.EnableGameCenterBindingOnLoggedInAsGuest,
            EnableIAPFloatView = provider.EnableIAPFloatView,
            ConsoleApplicationId = provider.ConsoleApplicationId,
            DeeplinkScheme = provider.DeeplinkScheme,
            IsProcessRepaymentPurchaseEnable = provider.IsProcessRepaymentPurchaseEnable,
            EnableQuickLoginWithGooglePGS = provider.EnableQuickLoginWithGooglePGS,
            GooglePGSWebClientId = provider.GooglePGSWebClientId,
            GameDelegate = provider.GameDelegate,
            IAPProductsLoadingPageSize = provider.IAPProductsLoadingPageSize,
            EnableGameTaskRunner = provider.EnableGameTaskRunner,
            I18nResourcesPath = provider.I18nResourcesPath,
            WindowsWebViewPanelGameObject = provider.WindowsWebViewPanelGameObject,
            Family = configurationLoader.FamilyProfile,
            PreDebugProfile = configurationLoader.PreDebugProfile,
            CypherString = configurationLoader.CypherString,
            EnableAnonymousSDKId = provider.EnableAnonymousSDKId,
            DisableCleanSDKPanel = provider.DisableCleanSDKPanel,
            GuestLoginModel = provider.IsCustomGuestLoginModel ? provider.GuestLoginModel : configurationLoader.GetGuestLoginModel(),
            GooglePlayCoreV2 = provider.GooglePlayCodeV2Enable,
            WebViewOrientationStatus = provider.WebViewOrientationStatus,
        };
    }

    /// <summary>Tells the pages that are opened from now on who looks at them.</summary>
    public static void PrepareWebView()
    {
        // The ids are read at this moment, so a guest id that changes later reaches the headers
        // only through another call. Start calls this after the components are initialized, since
        // the ids come from the data center.
        var data = ComponentManager.DataCenterCmpt();
        WebviewDialogHelper.AddHeader("x-orn-udid", data.GetUDID());
        WebviewDialogHelper.AddHeader("x-orn-uiid", data.GetUIID());
        WebviewDialogHelper.AddHeader("x-orn-guest-id", data.GetGuestID());
        WebviewDialogHelper.AddLoadListener();
    }

    public void LoadAppConf(string primaryAppConfName, ORNAppConfListener listener)
    {
        UniformLogger.Debug(TAG, "LoadAppConf");
        var asked = ends;
        if (ModulesManager.ShareInstance().GetAppConfLoader() is not { } loader)
        {
            // Without a loader the listener is answered within this call, with no backup and the
            // device's time.
            listener.OnFailback(null, ORNEasternStandardTime.Now());
            return;
        }
        loader.LoadPrimaryConfig(primaryAppConfName, (appConf, time) =>
        {
            // An answer from before an Uninitialize is neither stored nor told, so it can't
            // overwrite the data of a newer run.
            if (asked != ends)
                return;
            UniformLogger.Info(TAG, "LoadAppConf success");
            // Stored before the listener is called, so that what the game does there already finds
            // the new configuration in the data center.
            hundun.OnInitialized(appConf, time);
            // A load can succeed and still bring no configuration. The listener then hears
            // OnFailback with the device's time, while the data center has been given the time
            // that came with the answer.
            if (appConf != null)
                listener.OnInitialized(appConf, time);
            else
                listener.OnFailback(null, ORNEasternStandardTime.Now());
            CryptoConfigManager.ShareInstance().SendEventIfNeed();
        }, (backup, time, error) =>
        {
            if (asked != ends)
                return;
            UniformLogger.Info(TAG, $"LoadAppConf fail:{error.GetReadableUniqueCode()}, appConfBackup:{backup != null}");
            // Without a backup this stores null as the configuration; the time is stored either
            // way.
            hundun.OnInitialized(backup?.appconf, time);
            listener.OnFailback(backup, time);
            CryptoConfigManager.ShareInstance().SendEventIfNeed();
        });
    }

    public void QuickLogin(ORNStartQuickLoginUIListener listener)
    {
        UniformLogger.Debug(TAG, "QuickLogin UI");
        Check("QuickLogin");
        // Only logged: the login goes on without either listener.
        if (globalSessionErrorListener == null && globalSessionErrorUIListener == null)
            UniformLogger.Error(TAG, "Please set globalSessionErrorListener or globalSessionErrorUIListener before using the QuickLogin method!");
        CryptoConfigManager.ShareInstance().ParseCryptoConfigIfNeed();
        // Unlike the other early calls, this one can't go on without its module, so the listener
        // gets NotStarted and no login begins.
        if (ModulesManager.ShareInstance().GetAccountManagementGuideline() is not { } guideline)
        {
            listener.OnError(ORNError.Error(NotStarted), null);
            return;
        }
        // Copied at each login, because the guideline doesn't see later changes to this object's
        // fields.
        guideline.globalSessionErrorListener = globalSessionErrorListener;
        guideline.globalSessionErrorUIListener = globalSessionErrorUIListener;
        guideline.StartQuickLogin(listener);
    }

    public void Startup(ORNLoadResultListener? listener) => Startup(null, listener);

    /// <summary>After the login: has the player sign what there is to sign, and loads what there is to buy.</summary>
    /// <param name="itemIds">null for all.</param>
    public void Startup(List<string>? itemIds, ORNLoadResultListener? listener)
    {
        UniformLogger.Info(TAG, "Startup");
        var asked = ends;
        // What Sign reports is ignored: once it calls back, loading goes on whatever the outcome.
        // If the SDK was ended meanwhile, the listener isn't called at all.
        ModulesManager.ShareInstance().GetAgreementSigning().Sign(_ =>
        {
            if (asked != ends)
                return;
            Post(NotificationNames.AgreementSigned, null);
            StartupAndLoadProducts(itemIds, listener);
        });
    }

    /// <summary>
    /// Can be called directly by a game that needs no signing step; AgreementSigned is then not
    /// posted.
    /// </summary>
    public void StartupAndLoadProducts(List<string>? itemIds, ORNLoadResultListener? listener)
    {
        UniformLogger.Debug(TAG, "StartupAndLoadProducts");
        Check("Startup");
        ORNBridge.ExecuteCommonBridge("ornpush://initialize", null, null);
        // The returned flag is dropped. If a load is running already, this listener is not called,
        // yet StartUp is still posted. That notice doesn't wait for the products either.
        LoadProducts(itemIds, listener);
        Post(NotificationNames.StartUp, null);
        UniformLogger.Info(TAG, "Startup end");
    }

    private void Start()
    {
        // Also by another facade, whose settings the components would otherwise keep.
        if (initialized || ComponentManager.SharedInstance.LifeCycleId.Length > 0)
        {
            UniformLogger.Debug(TAG, "kungfu initialized");
            // Also raises ends, so answers asked for before a repeated Initialize are dropped.
            Uninitialize();
        }
        hundun.PreInit();
        UniformLogger.Info(TAG, "kungfu Initialize —— InitConfiguration");
        // Built before initialized is set: if this throws, the flag stays false and Initialize
        // reports NotStarted.
        var configuration = Configurate(provider);
        // From here on there is something to end before a new start, also when the rest fails.
        initialized = true;
        // The four modules and the component parameters share this one configuration object, so a
        // change to it is seen by all of them.
        ORNLoadingAppConfImpl appConf = new(configuration);
        ORNAccountModule account = new(configuration);
        EventHub events = new(configuration);
        ORNI18NImpl texts = new(configuration);
        // The modules are registered before hundun.Init brings up the components.
        hundun.RegisterModule(appConf);
        hundun.RegisterModule(account);
        hundun.RegisterModule(events);
        hundun.RegisterModule(texts);
        UniformLogger.Info(TAG, "kungfu Initialize —— hundun");
        // The provider's behaviour and task manager are chosen separately: if only one of them is
        // null, only that one comes from the global game object. appConf and texts act as their
        // own proxies, while account and events each create one.
        hundun.Init(new ComponentInitializationParameters
        {
            EngineBehaviour = provider.EngineBehaviour ?? ORNGlobalGameObject.GetInstance(),
            TaskManager = provider.TaskManager ?? ORNGlobalGameObject.GetInstance().TaskManager,
            AppConfCompatProxy = appConf,
            SessionCompatProxy = account.CreateSessionCompatProxy(),
            EventCollectionCompatProxy = events.CreateInternalEventCollection(),
            II18NCompatProxy = texts,
            GameSessionId = gameSessionId,
            Configuration = configuration,
            AdvertisingListener = advertisingListener,
            EventListener = eventListener,
            InitializeSubModuleDelegate = initializeSubModuleDelegate,
        });
        CryptoConfigManager.ShareInstance().Initialize();
        CryptoConfigManager.ShareInstance().ParseCryptoConfigIfNeed();
        hundun.OnInitialized();
        PrepareWebView();
        ComponentManager.EventCmpt().LogInitInstall();
        AppConfigHelper.SetWebViewOrientation(provider.WebViewOrientationStatus);
        // SwitchGameId tells AppConfigHelper only of changes made through it; this also covers an
        // id that the game set on the provider itself.
        AppConfigHelper.SetGameId(provider.GetGameId);
        UniformLogger.Info(TAG, "kungfu Initialize end!");
    }

    /// <summary>
    /// An exception from the game's delegate ends here in the log. It reaches neither the caller of
    /// Initialize nor the component that runs the action given to WhenSettled.
    /// </summary>
    private static void Tell(ORNInitializationDelegate? initializationDelegate, ORNError error)
    {
        try
        {
            initializationDelegate?.Invoke(error);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "kungfu Initialize end -> Game Exception ", e);
        }
    }

    private static void Post(string name, object? obj) => ComponentManager.NotificationCenterCmpt().PostNotificationEasy(name, obj);

    /// <summary>Only tells the game's developers; the call goes on.</summary>
    private void Check(string method)
    {
        // Silent from the moment Start sets the flag, so also while the components are still being
        // brought up.
        if (!initialized)
            UniformLogger.Error(TAG, $"Please initialize SDK before using the {method} method!");
    }
}
