using System;
using System.Collections;
using System.Collections.Generic;
using System.Globalization;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Base.Foundation.UI.Framework;
using ORN.Modules.ClientPerformanceDiagnosis;
using Quarn.Modular.UI;
using Quarn.Runtime;
using Script.Game.Helpers;

namespace Plateform;

/// <summary>
/// The game's side of the platform: starts the login, brings the platform's answers to the main thread, knows its open dialogs, and
/// leads into the game. It stands on <see cref="PlateformMangaer"/>'s object and lives as long.
/// </summary>
public partial class TivGlobalMonoBehaviour : Behaviour, ITaskManager
{
    private const string ErrorTipDialogRoot = "ErrorTipDialogRoot", PanelRoot = "orn_node_ui_root";

    public static TivGlobalMonoBehaviour? instance;

    private readonly Lock gate = new();
    private readonly Queue<Action?> queue = [];
    private readonly LinkedList<Runnable?> runnables = [];
    private readonly LinkedList<TimerTask?> timerTasks = [];
    private GameObject? accountManagerBindItem;
    private GameObject? accountManagerLoginedDeviceItem;
    private GameObject? errorTipDialog;
    private bool isSetRootZ;

    /// <summary>Where the platform's panels are drawn.</summary>
    public Transform? RootUItf;

    /// <summary>Says that one has to wait.</summary>
    public GameObject? TivUI_LoadingGo { get; private set; }

    /// <returns>null before the platform's start and after its end</returns>
    public static TivGlobalMonoBehaviour? ShareInstance() => instance ? instance : null;

    // One action and one runnable run in a frame, so that a burst of answers never costs one.

    /// <summary>Open to all threads.</summary>
    public void AddRunnable(Runnable? runnable)
    {
        Log.Debug("AddRunnable");
        lock (gate)
            runnables.AddLast(runnable);
    }

    /// <summary>Open to all threads.</summary>
    public void RemoveRunnable(Runnable runnable)
    {
        Log.Debug("RemoveRunnable");
        lock (gate)
            runnables.Remove(runnable);
    }

    /// <summary>Open to all threads.</summary>
    public void RunInMainThread(Action? action)
    {
        lock (gate)
            queue.Enqueue(action);
    }

    public void AddTimerTask(Runnable? runnable, float delay)
    {
        Log.Debug("addTimerTask");
        timerTasks.AddLast(new TimerTask { runnable = runnable, nextExecutionTime = (float)Time.RealTime + delay });
    }

    public void RemoveTimerTask(Runnable runnable)
    {
        for (var node = timerTasks.First; node != null; node = node.Next)
        {
            if (node.Value?.runnable != runnable)
                continue;
            timerTasks.Remove(node);
            return;
        }
    }

    public Routine StartCoroutine(IEnumerator routine) => StartRoutine(routine);

    public void EnterGame()
    {
        var game = TivGameProperty.Instance;
        EnterGame(game.ZevId.ToString(CultureInfo.InvariantCulture), game.SignedKey);
    }

    /// <summary>The scripts take over from here.</summary>
    [HiddenFromScripts]
    public void EnterGame(string userId, string signedKey)
    {
        Log.Info("ORN初始化流程成功。");
        ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()?.GameLaunchDiagnosis()?.End();
        IGameRoot.Running?.RunInMainThread(() =>
        {
            try
            {
                PlateformInterface.FirebaseLogEvent("SDKStage_CALL_LUA_AutoLoginSucc", TivGameProperty.Instance.ZevId.ToString(CultureInfo.InvariantCulture));
            }
            catch (Exception e)
            {
                // Without the next call the player would never leave the login.
                EngineLog.Exception(e, "counting a login");
            }
            PlateformMangaer.Instance.OnSdkLoginSucc(userId, signedKey);
        });
    }

    public IEnumerator EnterGameScene()
    {
        Log.Info("------------------------------------------");
        yield return WaitFrameEnd.Shared;
        IGameRoot.Running?.ReturnLoginScene();
    }

    public void ReloadGameScene()
    {
        PlatformPaymentHelper.sGameItemsUpdateListener = null;
        IGameRoot.Running?.ReturnLoginScene();
    }

    public void EnterWorldScene() => Log.Error("EnterWorldScene 接口已作废,欧盟协议相关接口代替");

    /// <summary>Starts the platform's SDK anew, for the edition that is now the player's.</summary>
    public void ReInitTivSDK() => Login()?.ReInitTivSDK();

    public void StartSdkAutoLogin() => Login()?.QuickLogin();

    public void SendGeneralEvents() => InitFlowHelper.SharedInstance().SendGeneralEvents();

    public void SetAccountManagerBindItem(GameObject? item)
    {
        accountManagerBindItem = item;
        IGameRoot.Running?.RunInMainThread(() => TivUICreater.TrySetTivUIAsParent(item, true));
    }

    public GameObject? GetAccountManagerBindItem()
    {
        if (!accountManagerBindItem)
            SetAccountManagerBindItem(TivUICreater.Instance.AccountManagerBindItem);
        return accountManagerBindItem;
    }

    public void SetAccountManagerLoginedDeviceItem(GameObject? item) => accountManagerLoginedDeviceItem = item;

    public GameObject? GetAccountManagerLoginedDeviceItem()
    {
        if (!accountManagerLoginedDeviceItem)
            accountManagerLoginedDeviceItem = TivUICreater.Instance.AccountManagerLoginedDeviceItem;
        return accountManagerLoginedDeviceItem;
    }

    /// <summary>Whether players can close their account in the game. On Android they do it elsewhere.</summary>
    public bool IsShowDelUser() => false;

    public bool IsHideBindingTypeIcon() => true;

    public bool IsShowLoggedInDevice() => true;

    protected override void Awake()
    {
        Log.Info("GlobalMonoBehaviour Start!");
        if (!instance)
        {
            instance = this;
            Localization.Init();
            FacebookUtil.Init();
            ScriptLuaModule.BackKeyPressed = RemoveTopCommonMonoBehaviour;
            ViewUtil.SetShowToast(ORNNativeUtils.ShareInstance().ShowToast);
            ViewUtil.SetConfirmDialog(ORNNativeUtils.ShareInstance().ShowToast);
        }
        RootUItf = UIRoot.HasInstance() ? UIRoot.Instance.GetTivUI() : null;
        TivUI_LoadingGo = TivUICreater.Instance.LoadingDialog;
        TivUI_LoadingGo?.Transform.SetParentEX(RootUItf);
        TivUI_LoadingGo?.SetActive(false);
        errorTipDialog = TivUICreater.Instance.ErrorTipDialog;
        errorTipDialog?.Transform.SetParentEX(RootUItf);
        errorTipDialog?.Transform.SetAsLastSibling();
    }

    protected override void Start()
    {
        if (errorTipDialog?.Transform.Find(ErrorTipDialogRoot) is { } template)
            template.GameObject.AddComponent<ORNCommonErrorDialog>().Init(); // by itself it would wait until it is seen
        GameObject.AddComponent<TivLoginBehaviour>();
    }

    protected override void Update()
    {
        if (!isSetRootZ && RootUItf && RootUItf.Find(PanelRoot) is RectTransform panels)
        {
            panels.AnchoredPosition = Vector2.Zero;
            panels.LocalPosition = new Vector3(panels.LocalPosition.x, panels.LocalPosition.y, 0);
            isSetRootZ = true;
        }
        // While the game's time stands still there are no fixed steps, but timer tasks count real time.
        if (Time.Scale == 0)
            FixedUpdate();
        Action? action;
        Runnable? runnable = null;
        lock (gate)
        {
            queue.TryDequeue(out action);
            if (runnables.First is { } next)
            {
                runnable = next.Value;
                runnables.RemoveFirst();
            }
        }
        // Each by itself: what fails must not take the other with it.
        try
        {
            action?.Invoke();
        }
        finally
        {
            runnable?.Invoke();
        }
    }

    /// <summary>Looks at one task.</summary>
    protected override void FixedUpdate()
    {
        if (timerTasks.First is not { } next)
            return;
        timerTasks.RemoveFirst();
        if (next.Value is not { isScheduled: false } task)
            return;
        if (task.nextExecutionTime >= (float)Time.RealTime)
        {
            timerTasks.AddLast(next);
            return;
        }
        Log.Debug("timerTask.Runnable?.Invoke()");
        task.isScheduled = true;
        task.runnable?.Invoke();
    }

    protected override void OnDestroy()
    {
        timerTasks.Clear();
        lock (gate)
            runnables.Clear();
        TivUI_LoadingGo = null;
        Log.Info("GlobalMonoBehaviour Destroy!");
        if (ReferenceEquals(instance, this))
        {
            instance = null;
            EndGlue();
        }
        (accountManagerBindItem, accountManagerLoginedDeviceItem) = (null, null);
    }

    /// <summary>What the platform's other helpers know ends with it.</summary>
    private static void EndGlue()
    {
        ScriptLuaModule.BackKeyPressed = null;
        ViewUtil.SetShowToast(null);
        ViewUtil.SetConfirmDialog(null);
        if (InGameReportingHelper.HasInstance())
            InGameReportingHelper.Instance.Destroy();
        if (TranslatorHelper.HasInstance())
            TranslatorHelper.Instance.Destroy();
        if (AppRatingHelper.HasInstance())
            AppRatingHelper.Instance.Destroy();
        if (PostNotificationPermissionsHelp.HasInstance())
            PostNotificationPermissionsHelp.Instance.Destroy();
        GameAnnouncementsHelper.Reset();
        GameMaintenanceHelper.Reset();
        GameUserInfoHelper.ShareInstance().Reset();
        if (TivUICreater.HasInstance())
            TivUICreater.Instance.Destroy();
        if (PushHelper.HasInstance())
            PushHelper.Instance.Destroy();
        StorageUploadItem.RemoveAll();
    }

    private TivLoginBehaviour? Login() => TivLoginBehaviour.self ? TivLoginBehaviour.self : GetComponent<TivLoginBehaviour>();
}
