using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Plateform;
using Quarn;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime.Driving.Time;
using Quarn.Runtime.Logging;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Startup;

/// <summary>
/// The screen between launch and game: starts the platform, brings client and content up to date and hands over to the game.
/// The services do the work and report their steps; the scene shows them and asks the player.
/// </summary>
public partial class UpdateScene : Behaviour
{
    public const string DefaultLangCodeKey = "DefaultLangCode";

    /// <summary>The stored number 1 lets the version check look for releases under test.</summary>
    internal const string DebugModeKey = "ResUpdateModel";

    private static UpdateScene? m_instance;

    public RawImage? Back;
    public Image? ProFill;
    public Text? ProgressNum;
    public Text? Version;
    public Text? Tips1;
    public Text? Tips2;
    public Text? GameTips;
    public Text? msgTip;
    public GameObject? MsgBox;
    public GameObject? SureBtn;
    public GameObject? OkBtn;
    public GameObject? CancleBtn;
    public Text? SureText;
    public Text? OkText;
    public Text? CancleText;
    public Text? msgText;

    /// <summary>Stands above questions alone.</summary>
    public Text? msgTitle;
    public UpdatePanelUI? updatePanelUI;

    /// <summary>Frames between two looks at the progress.</summary>
    public int ProgressRefresh = 4;

    /// <summary>Ended with the scene.</summary>
    [NotStored] public ResourceLoader? loader;

    // Not private: injection only sees what OpenUpdateScene inherits.
    [Autowired] protected IApplicationService _appService = null!;
    [Autowired] protected IResPackService _resPackService = null!;
    [Autowired] protected IAssetsCheckService _assetsService = null!;
    [Autowired] protected IAssetBundleService _assetBundleService = null!;
    [Autowired] protected IAssetLocalHelper _assetHelper = null!;

    private readonly Dictionary<string, string> updateTipDict = [];
    private ILog? _log;
    private bool _isInited;

    /// <summary>The live scene.</summary>
    public static UpdateScene? Instance => m_instance;

    /// <summary>Whether the player has agreed to a download that isn't complete. It then can't be skipped any more, not even after a restart.</summary>
    public static bool IsHotUpdateing
    {
        get => UserDataManager.HasKey(UpdateConfig.HOT_UPDATE_KEY);
        set
        {
            if (value)
                UserDataManager.SetInt(UpdateConfig.HOT_UPDATE_KEY, 0);
            else
                UserDataManager.DeleteKey(UpdateConfig.HOT_UPDATE_KEY);
        }
    }

    /// <summary>What is downloaded before the game starts.</summary>
    private AssetFileDownType DownType =>
        _appService.IsStartUpdateSubPack() ? AssetFileDownType.ASSET_TYPE_ALL : AssetFileDownType.ASSET_TYPE_NOW;

    public static bool IsCreated() => m_instance != null;

    /// <param name="bUpdate">false starts the game with the content that is there.</param>
    public void StartGame(bool bUpdate)
    {
        _log?.Info("UpdateScene:StartGame ");
        PlateformInterface.FirebaseLogEvent("SDKStageFL_HotUpdate_begin", "");
        init(bUpdate);
        if (updatePanelUI != null)
            updatePanelUI.bUpdate = bUpdate;
        GameMessage.Instance.AddListener(GameMessageDefine.MessageType.OnTivAppConfigLoaded, OnTivAppConfigLoaded);
        ShowLaunchTip("context_24");
        PlateformMangaer.Instance.StartSDKInit();
    }

    /// <summary>The platform knows the player and what this client may do: updates first, or straight into the game.</summary>
    public void OnTivAppConfigLoaded(object? param)
    {
        ShowLaunchTip("context_26");
        updatePanelUI?.Init(updateTipDict, _onSkipUpdate);
        if (PlateformInterface.IsForceUpdate() || PlateformInterface.IsUpdate())
        {
            updatePanelUI?.GameObject.CustomSetActive(true);
            return;
        }
        updatePanelUI?.GameObject.CustomSetActive(false);
        var bUpdate = updatePanelUI?.bUpdate ?? true;
        var game = TivGameProperty.Instance;
        if (!bUpdate || (!game.IsSkipHotUpdate() && (game.IsHotUpdate() || game.IsHotForceUpdate() || IsHotUpdateing)))
            _execHotUpdate(bUpdate);
        else
            _skipToGame();
    }

    /// <summary>Drops the downloaded content.</summary>
    public static void ClearUpdateData() => GameHelper.DropDownloads(static () => IoCRepository.Instance.Get<IDatabaseService>()?.ClearData("assetsFileMgr"));

    /// <summary>Takes the device's language on the first start, if there are texts in it.</summary>
    public static void setDefaultLang()
    {
        EngineLog.Write("--setDefaultLang");
        if (UserDataManager.HasKey(DefaultLangCodeKey))
        {
            Global.ResetGameId(UserDataManager.GetString(DefaultLangCodeKey));
            return;
        }
        var code = Global.LuaLangCodeDict.GetValueOrDefault(Global.GetSystemLanguage(), Global.LuaLangCodeDict[LangType.EN]);
        if (IoCRepository.Instance.Get<IResPackService>()?.EnableResPack(code) == true)
            UserDataManager.SetString(DefaultLangCodeKey, code);
        // Those who know where players come from most want to hear of a new one.
        InitFlowHelper.SharedInstance().TrackAD(Global.GetGameId());
    }

    protected override void Awake()
    {
        IocHelper.InjectIocContext(this);
        _log = LogManager.GetLogger(typeof(UpdateScene));
        m_instance = this;
        LaunchLoadingMgr.ResetProgress();
        LaunchLoadingMgr.SetHotUpdateState(true);
        _setProgressValue(0, false);
        Bind(SureBtn, OnClickOK);
        Bind(OkBtn, OnClickOK);
        Bind(CancleBtn, OnClickCancle);
    }

    protected override void Start()
    {
        if (Transform is not RectTransform rect)
            return;
        rect.OffsetMin = Vector2.Zero;
        rect.OffsetMax = Vector2.Zero;
    }

    protected override void OnDestroy()
    {
        LaunchLoadingMgr.SetHotUpdateState(false);
        if (ReferenceEquals(m_instance, this))
            m_instance = null;
        if (loader != null)
            ResourceLoader.Destroy(loader);
        loader = null;
        // The scene has kept files open that the update has replaced. The game must not get to see them.
        if (hasNewContent)
            _assetBundleService.ReloadAssetBundleResInfo();
        GameMessage.Instance.RemoveListener(GameMessageDefine.MessageType.OnTivAppConfigLoaded, OnTivAppConfigLoaded);
    }

    private static void Bind(GameObject? button, Action action) => button?.GetComponent<Button>()?.Clicked.Add(action);

    private void init(bool bUpdate)
    {
        if (_isInited)
            return;
        _isInited = true;
        _log?.Info("UpdateScene:Init " + bUpdate);
        if (!bUpdate)
            _preRunGame();
        _loadUpdateTextTip();
        LaunchLoadingMgr.SetVerString(GameHelper.GetGameVersion());
    }

    private void _loadUpdateTextTip()
    {
        updateTipDict.Clear();
        if (loader == null || LocalizedText.Load(loader, "UpdateSceneCfg", _assetHelper, _resPackService) is not { } table)
            return;
        foreach (var entry in TableUtil.ReadContent<UpdateContentCfg>(table, UpdateContentCfg.ParserLine))
        {
            if (entry.key.Length > 0)
                updateTipDict[entry.key] = entry.value;
        }
        LaunchLoadingMgr.InitSysMsgPopUI(updateTipDict);
    }

    private void _execHotUpdate(bool bUpdate)
    {
        if (!bUpdate)
        {
            _log?.Info("UpdateScene:_runGame ");
            _runGame();
            return;
        }
        Show(msgTip, "context_1");
        bRunAppUpdate = true;
    }

    /// <summary>The player goes on without the newer client.</summary>
    private void _onSkipUpdate(bool bUpdate)
    {
        updatePanelUI?.GameObject.CustomSetActive(false);
        TimerManager.Instance.AddTimer(0.1f, _ => _execHotUpdate(bUpdate), 1);
    }

    /// <summary>Takes the content as it is on this machine.</summary>
    private void _preRunGame()
    {
        _appService.LoadLocalApplicationConfig(_assetHelper.IsAssetBundleModule());
        _resPackService.UpdateResPackInfo();
        if (_assetHelper.IsAssetBundleModule())
            _assetsService.CheckEnablePackAssetVariant();
    }

    private void _skipToGame()
    {
        _log?.Info("UpdateScene:skip hotupdate _runGame ");
        _preRunGame();
        _runGame();
    }

    private void _runGame()
    {
        PlateformInterface.FirebaseLogEvent("SDKStage_FL_HotUpdate_end", "");
        LaunchLoadingMgr.SetBtnGroupVisible(true);
        LocalizationTable.ReloadLocalizationTab();
        GraphicQualitySetting.Start();
        _curType = UpdateEventType.GAME_PRE_LOADER_BEGIN;
        ResPreLoader.RunGame();
    }

    private void ShowLaunchTip(string key)
    {
        if (updateTipDict.TryGetValue(key, out var text))
            LaunchLoadingMgr.SetLaunchTip(text);
    }
}

/// <inheritdoc/>
public class OpenUpdateScene : UpdateScene;

/// <summary>One line of the update scene's texts: <c>key|text</c>.</summary>
public class UpdateContentCfg
{
    public string key = "";
    public string value = "";

    /// <summary>A line that has not exactly two fields leaves an empty entry.</summary>
    public static void ParserLine(UpdateContentCfg entry, string line)
    {
        if (line.Split('|', StringSplitOptions.TrimEntries) is [var key, var value])
            (entry.key, entry.value) = (key, value);
    }
}
