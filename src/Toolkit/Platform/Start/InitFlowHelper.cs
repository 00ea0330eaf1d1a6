using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Settings;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using ORN.Modules.ClientPerformanceDiagnosis;
using ORN.Modules.ClientPerformanceDiagnosis.Client;
using Quarn.Modular.UI;
using Quarn.Runtime;
using Script.Game.Helpers;

namespace Plateform;

/// <summary>
/// Leads the SDK from a cold start to a player who is logged in and can buy, stage by stage (see <see cref="Stage"/>): the SDK, what there
/// is to sign, the configuration, the login, the shop. It can begin again at any time; what the former run still hears goes nowhere.
/// Main thread only.
/// </summary>
public partial class InitFlowHelper : ORNAppConfListener, ORNStartQuickLoginUIListener, ORNLoadResultListener
{
    /// <summary>The steps from a cold start to a player who can buy.</summary>
    public enum Stage
    {
        /// <summary>The SDK is starting.</summary>
        INIT = 0,

        /// <summary>The platform's configuration is there.</summary>
        APPCONF = 1,

        /// <summary>It is known who plays.</summary>
        LOGIN = 2,

        /// <summary>The shop has started.</summary>
        PAYMENT = 3,
    }

    private const string ConfigName = "server_config";

    private static InitFlowHelper? instance;

    private OnInitFlowListener? listener;
    private PlatformPaymentHelper.OnPaymentListener? _paymentListener;
    private GameObject? moduleMockPanel;

    /// <summary>Whether the shop has been started for the present login: its items come more than once.</summary>
    private bool initPay;

    /// <summary>Counts the starts.</summary>
    private int runs;

    // The SDK goes with the game: its panels stand in the scene that ends, and the next game starts it anew.
    static InitFlowHelper() => GameSession.Ending += static () => instance?.End();

    public static InitFlowHelper SharedInstance() => instance ??= new InitFlowHelper();

    /// <param name="moduleMockPanel">On which testers choose made-up accounts, if there is one.</param>
    [HiddenFromScripts]
    public void InitFlow(string gameId, GameObject? moduleMockPanel, OnInitFlowListener listener, PlatformPaymentHelper.OnPaymentListener paymentListener)
    {
        Log.Info("start InitFlow.");
        (this.moduleMockPanel, this.listener, _paymentListener) = (moduleMockPanel, listener, paymentListener);
        InitORNSDK(gameId);
    }

    /// <summary>Starts the SDK, or starts it anew for another edition of the game, and goes on through all stages.</summary>
    public void InitORNSDK(string gameId)
    {
        Log.Info("1.初始化 ORNSDK gameid:" + gameId);
        MemberManagerUIHelper.Destory();
        var run = ++runs;
        KungfuInstance.SetConfigurationProvider(new ORNConfigurationProvider(gameId, this) { InMainlandChina = DemoConfig.InMainlandChina });
        var kungfu = KungfuInstance.Get();
        kungfu.SwitchGameId(gameId); // it keeps its first provider
        kungfu.SetSessionErrorListener(this);
        kungfu.SetAdvertisingListener(this);
        listener?.onCompleteStage?.Invoke(Stage.INIT, null);
        kungfu.InitializeSubModuleDelegate(PrepareSubModules);
        kungfu.Initialize(error =>
        {
            if (run == runs)
                OnSdkStarted(error);
        });
        _ = PostNotificationPermissionsHelp.Instance;
        ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()?.GameLaunchDiagnosis()?.Start();
    }

    [HiddenFromScripts]
    public void OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime)
    {
        PushAppConfEvent("", true);
        PrepareHelpers();
        GameAnnouncementsHelper.standardTime = easternStandardTime;
        NotifyAppConfLoadedAndQuickLogin(appConf);
    }

    [HiddenFromScripts]
    public void OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime)
    {
        var hasBackup = appConfBackup != null;
        PushAppConfEvent(hasBackup ? "OnInitialized Success, use local app config" : "OnInitialized OnFailback, use game default app config", hasBackup);
        PrepareHelpers();
        GameAnnouncementsHelper.standardTime = easternStandardTime;
        if (appConfBackup?.appconf is { } kept)
        {
            NotifyAppConfLoadedAndQuickLogin(kept);
            return;
        }
        Log.Info("--ORNSDK 那边取AppConf失败，默认配置的AppConf");
        KungfuInstance.Get().OnGameSessionCreated(UUIDUtil.GetUUID());
        listener?.onLoadGameDefaultConfig?.Invoke();
        listener?.onFailed?.Invoke(Stage.APPCONF, null);
    }

    /// <summary>The player of this device, or of the session that is kept.</summary>
    public void QuickLogin() => KungfuInstance.Get().QuickLogin(this);

    [HiddenFromScripts]
    public void OnLoggedIn(ORNSession session)
    {
        Log.Info("当前用户 User ID:" + session.GetUserId());
        if (TivGlobalMonoBehaviour.ShareInstance() is not { } host || host.OnSdkLoginSessionExpire())
            return;
        listener?.onCompleteStage?.Invoke(Stage.LOGIN, session);
        if (session.IsAccountNewlyCreated())
            GameUserInfoHelper.ShareInstance().IsNewZevId = true;
        SendGeneralEvents();
        initPay = false;
        KungfuInstance.Get().Startup(this);
    }

    [HiddenFromScripts]
    public void OnError(ORNError error, ORNShowLoginFailureAlertAction? alertAction)
    {
        ViewUtil.HideLoading();
        listener?.onFailed?.Invoke(Stage.LOGIN, error);
        if (error.GetBaseErrorCode() != Banned)
            alertAction?.Invoke(error, null, () => IGameRoot.Running?.ReturnLoginScene());
    }

    [HiddenFromScripts]
    public void OnProductsLoaded(List<ORNGameItem>? items)
    {
        PlatformPaymentHelper.SetGameItems(items);
        if (initPay)
            return;
        initPay = true;
        InitPayment();
    }

    public void InitPayment()
    {
        Log.Info("InitPayment");
        PlatformPaymentHelper.InitPayment(error =>
        {
            Log.Info("InitPayment ：" + error.GetCode());
            if (error.IsOccurred())
            {
                listener?.onFailed?.Invoke(Stage.PAYMENT, error);
                return;
            }
            listener?.onCompleteStage?.Invoke(Stage.PAYMENT, null);
            listener?.onTotallyComplete?.Invoke();
        }, _paymentListener);
    }

    /// <summary>Whoever listens hears nothing from now on.</summary>
    public void Reset()
    {
        listener?.Destroy();
        (listener, _paymentListener, moduleMockPanel) = (null, null, null);
    }

    private void End()
    {
        runs++;
        if (KungfuInstance.IsNull())
            return;
        ORNUIModuleManager.Instance.CloseAll();
        KungfuInstance.Get().Uninitialize();
    }

    private static void PrepareSubModules()
    {
        ORNClientPerformanceDiagnosisKit.PrepareClientPerformanceDiagnosis(null);
        ORNOperationsKit.Prepare();
        ORNOperationsKit.Get().GetPreparedOperations().SetIntentModel(true);
        ORNPushNotificationKit.Prepare();
        NoticeHubData.Instance.Initionlize();
    }

    /// <summary>Goes on after a failure, too: with what is kept a player may still get in.</summary>
    private void OnSdkStarted(ORNError error)
    {
        if (error.IsOccurred())
        {
            Log.Error("The platform's SDK hasn't started: " + error.GetReadableUniqueCode());
            listener?.onFailed?.Invoke(Stage.INIT, error);
        }
        PanelTexts.Translate();
        PreparePanels();
        var kungfu = KungfuInstance.Get();
        kungfu.PrepareAgreementSigningUIV2(new DemoAgreementSigningUIDelegateImpl(), _ =>
            kungfu.GetPreparedAgreementSigningUIV2().CheckAgreementsPendingSigning(new() { ["1"] = "1" }, this));
    }

    private static void PreparePanels()
    {
        DemoConfig.uiInjectMode = UIInjectionMode.Resource;
        if (!UIRoot.HasInstance())
            return;
        var kungfu = KungfuInstance.Get();
        kungfu.Configuration.WindowsWebViewPanelGameObject = MarloWindowsWebViewUI.PackagedTemplate;
        kungfu.PrepareMarloUIModuleFromResource(
            new ORNDefaultThemeProviderFromResource(ORNThemeStyle.YellowG, ScreenUtils.Portrait()), "", UIRoot.Instance.GetTivUI().GameObject);
        kungfu.GetPreparedUIModule().SetFontInfoProvider(new DemoFontProvider());
        ORNOperationsKit.Get().PrepareMarloImageCropper(null, null);
    }

    private static void PrepareHelpers()
    {
        MemberManagerUIHelper.Init();
        EventCollectionHelper.SharedInstance().Init();
        ExperimentalEventCollectionHelper.SharedInstance().Init();
    }

    private void NotifyAppConfLoadedAndQuickLogin(ORNPrimaryAppConf primaryConfig)
    {
        Log.Info("NotifyAppConfLoadedAndQuickLogin");
        var kungfu = KungfuInstance.Get();
        kungfu.OnGameSessionCreated(UUIDUtil.GetUUID());
        GameAnnouncementsHelper.primaryAppConf = primaryConfig;
        if (moduleMockPanel)
            kungfu.PrepareModuleMocker(moduleMockPanel, null);
        listener?.onCompleteStage?.Invoke(Stage.APPCONF, primaryConfig);
    }

    private static void PushAppConfEvent(string message, bool result) =>
        ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()?.GameLaunchDiagnosis()?.Push(new CPDLaunchEvent("appconf") { Message = message, Result = result });
}
