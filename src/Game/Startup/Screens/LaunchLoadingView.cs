using System;
using System.Collections;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Plateform;
using Quarn;
using Quarn.Modular.Ioc;
using Quarn.Modular.UI;
using Quarn.Runtime;

namespace Brimhold.Game.Startup;

/// <summary>The first thing that the player sees: a picture, a bar, a line of tips, and help when the start goes wrong.</summary>
public class LaunchLoadingView : Behaviour
{
    public const string DefaultLangCodeKey = UpdateScene.DefaultLangCodeKey;
    private const int UsualTipSeconds = 5;

    public RawImage? Background;
    public Image? Progress;
    public Text? LaunchTip;
    public Text? Ver;
    public Text? ProgressNum;
    public GameObject? BtnGroup;
    public GameObject? BtnFixCache;

    // Filled before the tips are read; there are no services when the screen first shows.
    [Autowired] protected IResPackService _resPackService = null!;
    [Autowired] protected IAssetLocalHelper _assetHelper = null!;

    private int _progressCount = 90;
    private float _progressNum;
    private Action? _onProgress;

    private string[] _loadingTips = [];
    private bool _showLoadingTip;
    private int _loadingTipsInterval;
    private float _loadingTipsTimeout;
    private int _loadingTipsIndex;
    private ResourceLoader? loader;

    public void SetVerString(string ver) => Ver.SetText(ver);

    public void SetLaunchTip(string tip) => LaunchTip.SetText(tip);

    /// <param name="num">Units to add.</param>
    /// <param name="onProgress">Called once, after the next frame's updates, instead of one that still waits.</param>
    public void UpdateProgress1(float num, Action? onProgress)
    {
        if (onProgress != null)
            _onProgress = onProgress;
        _progressNum += num;
        ShowProgress();
    }

    /// <inheritdoc cref="UpdateProgress1"/>
    public void UpdateProgress(int num, Action? onProgress) => UpdateProgress1(num, onProgress);

    public void ResetProgress()
    {
        _progressNum = 0;
        ShowProgress();
    }

    /// <param name="count">Units of a full bar.</param>
    public void SetProgressCount(int count) => _progressCount = count;

    public void SetBackground(Texture texture)
    {
        if (Background != null)
            Background.Texture = texture;
    }

    public void SetBtnGroupVisible(bool flag) => BtnGroup.CustomSetActive(flag);

    /// <summary>Shows or hides the bar with all that belongs to it.</summary>
    public void SetProgressVisible(bool flag)
    {
        if (ProgressNum != null)
            ProgressNum.Transform.Parent.CustomSetActive(flag);
    }

    public void SetHotUpdateState(bool flag) => SetProgressVisible(!flag);

    public void SetVisibelBg(bool flag)
    {
        if (Background != null)
            Background.GameObject.CustomSetActive(flag);
    }

    /// <summary>Lets tips take turns. The first call reads them.</summary>
    public void StartShowLoadingTips()
    {
        if (_showLoadingTip)
            return;
        if (_loadingTips.Length == 0)
        {
            IocHelper.InjectIocContext(this);
            _loadLoadingTextTip();
        }
        _showLoadingTip = true;
    }

    public void EndShowLoadingTips() => _showLoadingTip = false;

    /// <summary>Runs the callback that waits for the bar.</summary>
    public void OnProgress()
    {
        var waiting = _onProgress;
        _onProgress = null;
        waiting?.Invoke();
    }

    public void OnShowTsh()
    {
        Log.Info("OnShowTsh");
        PlateformInterface.ShowTSH();
    }

    public void OnSwitchUser()
    {
        Log.Info("OnSwitchUser");
        PlateformInterface.ShowSwitchUI();
    }

    public void OnTryFixCache()
    {
        Log.Info("OnTryFixCache");
        LaunchLoadingMgr.TryClearCache();
    }

    protected override void Awake()
    {
        SetVerString("");
        BtnFixCache.CustomSetActive(false);
    }

    protected override void Start()
    {
        if (LaunchLoadingMgr.Version.Length > 0)
            SetVerString(LaunchLoadingMgr.Version);
        StartRoutine(FitBackground());
    }

    protected override void OnRectChanged() => UIRoot.UpdateBackgroundSize(Background);

    protected override void LateUpdate()
    {
        OnProgress();
        if (!_showLoadingTip || _loadingTipsInterval <= 0)
            return;
        _loadingTipsTimeout -= Time.DeltaTime;
        if (_loadingTipsTimeout > 0)
            return;
        _loadingTipsTimeout = _loadingTipsInterval;
        if (++_loadingTipsIndex >= _loadingTips.Length)
            _loadingTipsIndex = 1;
        SetLaunchTip(_loadingTips[_loadingTipsIndex]);
    }

    protected override void OnDestroy()
    {
        StopAllRoutines();
        if (loader != null)
            ResourceLoader.Destroy(loader);
        loader = null;
    }

    private IEnumerator FitBackground()
    {
        yield return null; // the canvas gets its size with the first layout
        UIRoot.UpdateBackgroundSize(Background);
    }

    private void ShowProgress()
    {
        var fill = Math.Clamp(_progressNum / _progressCount, 0, 1);
        if (Progress != null)
            Progress.FillAmount = fill;
        ProgressNum.SetText((int)(fill * 100) + "%");
    }

    /// <summary>The first line of the text is the seconds for each tip, the others are the tips.</summary>
    private void _loadLoadingTextTip()
    {
        loader ??= ResourceLoader.Create();
        var text = LocalizedText.Load(loader, "LoadingTip", _assetHelper, _resPackService);
        if (text == null)
            return;
        var lines = text.Split('\n');
        if (lines.Length < 2 || !int.TryParse(lines[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out var seconds))
            return;
        _loadingTips = lines;
        _loadingTipsInterval = seconds > 0 ? seconds : UsualTipSeconds;
        if (seconds <= 0)
            _loadingTipsIndex = lines.Length == 2 ? 1 : Random.Shared.Next(1, lines.Length - 1);
    }
}

/// <inheritdoc/>
public class OpenLaunchLoadingView : LaunchLoadingView;
