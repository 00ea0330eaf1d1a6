using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using ORN.Core;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Modules.AppConf.VO;
using Quarn.Runtime;
using Script.Game.Helpers;
using Stage = Plateform.InitFlowHelper.Stage;

namespace Plateform;

/// <summary>
/// Turns each stage of the SDK's start into what the game does: its configuration, the login, updates (game message 3), the launch bar. Stands
/// beside <see cref="TivGlobalMonoBehaviour"/> from its first frame on.
/// </summary>
public partial class TivLoginBehaviour : Behaviour
{
    public static TivLoginBehaviour? self;

    /// <summary>Counts the starts of the SDK: a stage of a former one, whose step still waits for its frame, is over.</summary>
    private int starts;

    /// <summary>Why the platform's configuration couldn't be loaded at the last start; empty when it could.</summary>
    public string FailLoadConfigError { get; private set; } = "";

    private static InitFlowHelper Flow => InitFlowHelper.SharedInstance();

    public void ReInitTivSDK()
    {
        starts++;
        Flow.InitORNSDK(Global.GetGameId());
    }

    public void QuickLogin() => Flow.QuickLogin();

    protected override void Start()
    {
        (ORNSDKRunningTimeConfig.ENABLE_LOG, ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES) = (false, false);
        DemoConfig.loginTypeList = [ORNLoginType.GooglePlus, ORNLoginType.ORNAccount, ORNLoginType.Guest];
        self = this;
        Log.Info("-------------------TivLoginBehaver InitSDK");
        PlatformPaymentHelper.ForgetLocalCurrency();
        var stages = new OnInitFlowListener
        {
            onCompleteStage = (stage, data) => Run(() => OnCompleteStage(stage, data)),
            onTotallyComplete = OnTotallyCompleteInitialization,
            onFailed = (stage, error) => Run(() => OnInitializationFailed(stage, error)),
            onLoadGameDefaultConfig = () => Run(() => TivGameProperty.Instance.InitAppConfigInfo("")),
            onSessionExpired = expired => Log.Info("--ORN OnSessionExpired " + expired.GetUserId()),
        };
        Flow.InitFlow(Global.GetGameId(), null, stages, PurchaseOutcomes());
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(self, this))
            self = null;
        TivGameProperty.Instance.ForgetAppConfigInfo();
        Flow.Reset();
    }

    /// <summary>In one of the next frames, also while the player is still in another program to log in there.</summary>
    private void Run(Action step)
    {
        var start = starts;
        IGameRoot.Running?.RunInMainThreadSendSdkCallBack();
        IGameRoot.Running?.RunInMainThread(() =>
        {
            if (start == starts)
                step();
        });
    }

    private void OnCompleteStage(Stage stage, object? data)
    {
        var game = TivGameProperty.Instance;
        switch (stage)
        {
            case Stage.INIT:
                PlateformInterface.FirebaseLogEvent("SDKStage_INIT", "");
                Log.Info("ORNSDK 初始化完成");
                break;
            case Stage.APPCONF:
                PlateformInterface.FirebaseLogEvent("SDKStage_APPCONF", "");
                if (data is ORNPrimaryAppConf configuration)
                    game.InitAppConfigInfo(configuration.GetRawString());
                LogInConfigured();
                break;
            // The game that has asked for the rest may be over.
            case Stage.LOGIN when game.appConfigInfo != null && data is ORNSession session:
                PlateformInterface.FirebaseLogEvent("SDKStage_LOGIN", session.GetUserId());
                OnLoggedIn(session);
                break;
            case Stage.PAYMENT when game.appConfigInfo != null:
                (PlatformPaymentHelper.IsInitSucc, PlatformPaymentHelper.ErrorCode) = (true, "");
                Log.Info("--ORN OnInitPaymentSuccess");
                break;
            default:
                return;
        }
        IGameRoot.Running?.AdvanceLaunchBar();
    }

    private void LogInConfigured()
    {
        Run(() => TivGlobalMonoBehaviour.ShareInstance()?.StartSdkAutoLogin());
        ViewUtil.HideLoading();
    }

    /// <summary>The start screen goes on from here: with a newer client or newer content, or straight into the game.</summary>
    private void OnLoggedIn(ORNSession session)
    {
        ViewUtil.HideLoading();
        Log.Info("--ORN OnLoginSuccess");
        session.DumpToLogCat();
        TivGameProperty.Instance.SetZevId(session.GetUserId());
        TivGameProperty.Instance.SetSignedKey(session.GetAccesskey());
        CheckCompliance(() => Run(() => GameMessage.Instance.Raise(GameMessageDefine.MessageType.OnTivAppConfigLoaded, null)));
    }

    private void OnTotallyCompleteInitialization()
    {
        Log.Info("--ORN OnTotallyCompleteInitialization:SDK动作完全结束");
        IGameRoot.Running?.AdvanceLaunchBar();
        IGameRoot.Running?.RunInMainThreadSendSdkCallBack();
        FailLoadConfigError = "";
    }

    private void OnInitializationFailed(Stage stage, ORNError? error)
    {
        switch (stage)
        {
            case Stage.PAYMENT:
                Log.Info("---ORN 支付初始化失败，建议您检查是否有登录账号");
                (PlatformPaymentHelper.IsInitSucc, PlatformPaymentHelper.ErrorCode) = (false, error?.GetReadableUniqueCode());
                OnTotallyCompleteInitialization();
                break;
            case Stage.LOGIN: // the SDK tells the player, and offers to try again
                break;
            case Stage.APPCONF:
                Log.Info("---ORN 主配置加载失败，游戏将以默认配置进入！");
                FailLoadConfigError = error?.GetReadableUniqueCode() ?? "unknown appconf load erorr";
                LogInConfigured();
                break;
            default:
                ViewUtil.ShowORNException(error);
                break;
        }
    }
}
