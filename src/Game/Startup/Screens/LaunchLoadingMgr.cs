using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Net;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.Ioc;
using Quarn.Modular.NetWork;
using Quarn.Modular.UI;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Startup;

/// <summary>The launch screen as everybody sees it. Without a screen its operations do nothing.</summary>
public static class LaunchLoadingMgr
{
    /// <summary>So that bar and tips keep moving while the first data of the server arrives.</summary>
    private const int PacketsPerFrame = 10;
    private const float UnitsPerPacket = 0.1f;

    private static GameObject? _loadingPanel;
    private static LaunchLoadingView? _launchLoadingView;
    private static SysMsgPopUI? _sysPopUI;
    private static string strFixMsg = "";
    private static string version = "";
    private static bool ms_bRegisterNetwork;

    static LaunchLoadingMgr() => GameSession.Ending += static () => SetVerString("");

    /// <summary>The last version text, for a view that starts later.</summary>
    internal static string Version => version;

    private static NetworkModule? Network => IoCRepository.Instance.Get<NetworkModule>();

    /// <returns>null until the root canvas is there.</returns>
    public static GameObject? CheckUiRoot() => UILayers.Root;

    public static void ShowLaunchLoadingPanel()
    {
        if (_loadingPanel == null)
        {
            _loadingPanel = GameMain.Instance.loadingViewUI;
            _launchLoadingView = _loadingPanel?.GetComponent<LaunchLoadingView>();
        }
        if (_loadingPanel == null)
            return;
        _launchLoadingView?.SetLaunchTip("");
        _loadingPanel.CustomSetActive(true);
        var place = _loadingPanel.Transform;
        place.SetAsFirstSibling();
        place.LocalPosition = Vector3.Zero;
        place.LocalScale = Vector3.One;
        if (Network != null)
            RegisterNetwork();
        else
            ms_bRegisterNetwork = true;
    }

    /// <summary>Ends the screen for good.</summary>
    public static void CloseLaunchLoadingPanel()
    {
        ms_bRegisterNetwork = false;
        if (IsShowing())
            EngineLog.Write("The launch screen is closed");
        EngineObject.Destroy(_loadingPanel);
        _loadingPanel = null;
        _launchLoadingView = null;
        if (Network is not { } network)
            return;
        Log.Info("注销网络回包");
        network.UnRegisterPacketReceive(OnPackageReceive);
        network.SetOneFrameProcessPacketCount(0);
    }

    public static bool IsShowing() => _launchLoadingView != null;

    /// <summary>Lets received packets move the bar, as soon as there is a network module.</summary>
    public static void Init()
    {
        if (!ms_bRegisterNetwork || !IsShowing())
            return;
        ms_bRegisterNetwork = false;
        RegisterNetwork();
    }

    /// <param name="onProgress">Called once, after the next frame's updates.</param>
    public static void UpdateLoadingProgress(int num, Action? onProgress = null)
    {
        if (_loadingPanel != null)
            View?.UpdateProgress1(num, onProgress);
    }

    public static void ResetProgress() => View?.ResetProgress();

    /// <summary>The first words, before any text table can be read.</summary>
    public static void SetInitTip()
    {
        var type = UserDataManager.HasKey(UpdateScene.DefaultLangCodeKey)
            ? Global.LuaLangCodeLinkLanType.GetValueOrDefault(UserDataManager.GetString(UpdateScene.DefaultLangCodeKey), LangType.EN)
            : Global.GetSystemLanguage();
        SetLaunchTip(type switch
        {
            LangType.ZN => "正在初始化遊戲...",
            LangType.CN => "正在初始化游戏...",
            _ => "Initiating...",
        });
    }

    public static void SetLaunchTip(string tip) => View?.SetLaunchTip(tip);

    public static void SetVerString(string ver)
    {
        version = ver;
        View?.SetVerString(ver);
    }

    public static void StartShowLoadingTips() => View?.StartShowLoadingTips();

    /// <summary>The tip that is shown stays.</summary>
    public static void EndShowLoadingTips() => View?.EndShowLoadingTips();

    public static void SetBtnGroupVisible(bool flag) => View?.SetBtnGroupVisible(flag);

    public static void SetProgressVisible(bool flag) => View?.SetProgressVisible(flag);

    /// <summary>The update scene shows a bar of its own.</summary>
    public static void SetHotUpdateState(bool flag) => View?.SetHotUpdateState(flag);

    public static void SetVisibelBg(bool flag) => View?.SetVisibelBg(flag);

    /// <param name="texts">The update scene's table.</param>
    public static void InitSysMsgPopUI(Dictionary<string, string>? texts)
    {
        if (texts == null)
            return;
        UIRoot.Instance.GetTivUI();
        _sysPopUI = GameMain.Instance.sysMsgPopUI?.GetComponent<SysMsgPopUI>();
        strFixMsg = texts.GetValueOrDefault("context_27", "");
        if (_sysPopUI != null)
        {
            _sysPopUI.Init(texts);
            _sysPopUI.Transform.LocalPosition = Vector3.Zero;
            _sysPopUI.Transform.LocalScale = Vector3.One;
            _sysPopUI.Close();
        }
        View?.BtnFixCache.CustomSetActive(true);
    }

    /// <summary>Asks whether everything downloaded and stored shall be dropped.</summary>
    public static void TryClearCache()
    {
        if (_sysPopUI != null)
            _sysPopUI.Show(strFixMsg, GameHelper.ResetResHotState, "", false, null, null, true);
    }

    public static void OnPackageReceive(IConnection connection, object package) => View?.UpdateProgress1(UnitsPerPacket, null);

    private static LaunchLoadingView? View => _launchLoadingView != null ? _launchLoadingView : null;

    private static void RegisterNetwork()
    {
        Log.Info("注册网络包接收事件");
        Network!.RegisterPacketReceive(OnPackageReceive);
        Network.SetOneFrameProcessPacketCount(PacketsPerFrame);
    }
}
