using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Base.Foundation.UI;

/// <summary>The pictures of a page panel; every line of panels has them in its own place.</summary>
public enum BrowserPicture
{
    Loading,
    ProgressBar,
    ErrorIcon,
    Reload,
    BlackClose,
    BlackBack,
    BlackHome,
    WhiteClose,
    WhiteBack,
    WhiteHome,
}

/// <summary>What all panels of one line share.</summary>
/// <param name="Tag">For the log.</param>
/// <param name="AgentEnding">The last words of the user agent.</param>
public sealed record BrowserLine(string Tag, string AgentEnding, Func<BrowserPicture, Sprite?> Picture)
{
    /// <summary>One browser has got its user agent and its folder, and hasn't been released yet.</summary>
    internal bool HasCreated { get; set; }

    internal bool HasNavigated { get; set; }
}

/// <summary>
/// What surrounds a page: the bar with the title and its buttons, progress, and what is seen when a page doesn't come. The parts are found
/// by the names of their objects; one that is missing is done without.
/// </summary>
public sealed partial class BrowserFrame(GameObject panel, BrowserLine line)
{
    private const string Common = "ORNCommonBrower.";

    /// <summary>The header's height, and how far the page reaches beyond the frame's right edge.</summary>
    private const float HeaderHeight = 84, PageOverhang = 2;

    /// <summary>Sizes are those of a screen of this size.</summary>
    private const int ReferenceWidth = 1280, ReferenceHeight = 720;

    /// <summary>How far the bar runs by itself, in about as many seconds.</summary>
    private const float ProgressBeforeLoaded = 0.8f;

    private readonly Dictionary<string, ORNCommonBrowerJSCallback> jsFunctions = [];
    private RectTransform? root, browserArea;
    private Image? loadingIcon, navBarImage, processBar;
    private Button? backButton, closeButton, homeButton;
    private GameObject? errorPanel;
    private string loadFailUrl = "";
    private bool isBound;

    /// <summary>Looked for each time: fitting a panel to its language replaces its labels.</summary>
    private Text? TitleText => Part<Text>("Panel.Title");

    public string? Url { get; set; }

    /// <summary>Empty takes one built from game, device and SDK.</summary>
    public string? UserAgent { get; set; }
    public string? ExtraUserAgent { get; set; }

    /// <summary>0 leaves the size that the template has.</summary>
    public int Width { get; set; }
    public int Height { get; set; }

    public ORNWindowsWebViewUIComponent? Browser { get; private set; }

    /// <summary>The panel has begun to close: nothing else can be asked of it.</summary>
    public bool IsClosing { get; private set; }

    public event Action? onNavStateChange;
    public event Action<string>? onFetchError;
    public event Action<string>? onLoad;
    public event Action? onClose;
    public Action? onWhenLoaded;
    public Action? onHome;
    public ORNWindowsWebViewOnWillCloseDelegate? onWillClose;
    public OnClickCloseInterceptorDelegate? clickCloseInterceptor;

    /// <summary>The close button was pressed, and nobody objects.</summary>
    public Action? onClickCloseInternal;

    /// <summary>May set the browser up further.</summary>
    public Action<ORNWindowsWebViewUIComponent>? browserIntercept;

    public void RegisterFunction(string name, ORNCommonBrowerJSCallback callback) => jsFunctions[name] = callback;

    public void CallFunction(string name, List<string> arguments) => Browser?.CallFunction(name, arguments);

    public Sprite? GetPicture(BrowserPicture picture) => line.Picture(picture);

    /// <summary>Finds the parts and sets them up for a page that has yet to come.</summary>
    internal void Bind()
    {
        Debug($"browser panel {panel.GetHashCode()}");
        isBound = true;
        root = Part<RectTransform>("Root", false);
        AdjustSize();
        browserArea = Part<RectTransform>("Browser.GUI");
        Browser = browserArea?.GameObject.GetAttachedScript<ORNWindowsWebViewUIComponent>();
        SetIdentity();

        loadingIcon = Picture("LoadingIcon", BrowserPicture.Loading);
        loadingIcon?.GameObject.SetActive(true);
        TitleText?.text = "";
        navBarImage = Part<Image>("Panel.Header");
        navBarImage?.Color = Color.White;
        processBar = Picture("Panel.ProcessBar", BrowserPicture.ProgressBar);
        RestartProgress();
        errorPanel = panel.FindBelow(Common + "Error.Panel");
        errorPanel?.SetActive(false);
        Picture("Error.Panel.Icon", BrowserPicture.ErrorIcon);
        Picture("Error.Panel.Reload", BrowserPicture.Reload);
        Listen("Error.Panel.Reload", Reload);
        Picture("Panel.Close", BrowserPicture.BlackClose);
        Picture("Panel.Back", BrowserPicture.BlackBack);
        Picture("Panel.Home", BrowserPicture.BlackHome);
        closeButton = Listen("Panel.Close", CloseButtonAction);
        backButton = Listen("Panel.Back", GoBack);
        homeButton = Listen("Panel.Home", () => onHome?.Invoke());
        backButton?.GameObject.SetActive(false);
        homeButton?.GameObject.SetActive(false);
    }

    /// <summary>Hands all that was set to the parts and the browser, and opens the page.</summary>
    internal void Start()
    {
        if (Browser == null)
            return;
        RegisterFunctions();
        ApplyStyle();
        browserIntercept?.Invoke(Browser);
        Browser.WhenLoaded(Loaded);
        Browser.OnNavStateChange(() => onNavStateChange?.Invoke());
        Browser.OnNavStateChange(Navigated);
        Browser.OnLoad(text => onLoad?.Invoke(text));
        Browser.OnLoad(PageCame);
        Browser.OnFetchError(text => onFetchError?.Invoke(text));
        Browser.OnFetchError(PageFailed);
        processBar?.GameObject.SetActive(true);
        if (Url != null)
            Browser.SetUrl(Url);
    }

    /// <summary>In each frame.</summary>
    internal void Update()
    {
        if (processBar is { IsDestroyed: false, IsActiveAndEnabled: true, FillAmount: < ProgressBeforeLoaded })
            processBar.FillAmount += Time.DeltaTime;
    }

    public void GoBack()
    {
        Debug("GoBack");
        // The page before may well come.
        loadFailUrl = "";
        Browser?.GoBack();
    }

    /// <summary>The close button, or the back key.</summary>
    public void CloseButtonAction()
    {
        if (IsClosing)
            return;
        if (clickCloseInterceptor?.Invoke() == false)
        {
            Debug("CloseButtonAction intercept and not close");
            return;
        }
        Debug(clickCloseInterceptor == null ? "CloseButtonAction not intercept" : "CloseButtonAction intercept and close");
        onClickCloseInternal?.Invoke();
    }

    /// <summary>Whoever wants to hear of it first gets half a second; until then the page stays.</summary>
    /// <param name="close">Not called for a panel that has gone in the meantime.</param>
    internal void BeginClose(Action close)
    {
        if (IsClosing)
            return;
        IsClosing = true;
        if (onWillClose == null)
        {
            close();
            return;
        }
        UniformLogger.Info(line.Tag, "will CloseAndCleanBrowser");
        onWillClose();
        ComponentManager.EngineCmpt().TaskManager.AddTimerTask(() =>
        {
            if (panel)
                close();
        }, 0.5f);
    }

    /// <summary>Once for each panel that was opened, however it goes: the next one needs the browser's folder.</summary>
    internal void Release()
    {
        if (!isBound)
            return;
        isBound = false;
        Debug("CleanUpBrowser");
        Browser?.UnloadNative();
        line.HasCreated = false;
    }

    /// <summary>Those who listen hear of it once, also when the panel goes with its scene: a sign-in would otherwise wait for good.</summary>
    internal void TellClosed()
    {
        var told = onClose;
        onClose = null;
        told?.Invoke();
    }

    private void AdjustSize()
    {
        if (root == null)
            return;
        if (Width is < 1 or > ReferenceWidth || Height is < 1 or > ReferenceHeight)
        {
            UniformLogger.Warn(line.Tag, $"error width and height : {Width} * {Height} ");
            return;
        }
        var margin = new Vector2((ReferenceWidth - Width) / 2, (ReferenceHeight - Height) / 2);
        Debug($"dx == {margin.x} , dy == {margin.y}");
        root.OffsetMin += margin;
        root.OffsetMax -= margin;
    }

    /// <summary>Only the first browser since the last release gets a user agent and a folder: they are the whole process's.</summary>
    private void SetIdentity()
    {
        if (Browser != null && !line.HasCreated)
        {
            var agent = string.IsNullOrEmpty(UserAgent) ? BuildUserAgent(Browser) : UserAgent;
            Debug("customUserAgent：" + agent);
            if (agent.Length > 0)
                Browser.SetUserAgent(agent);
            Debug("profilePath：" + ORNSDKContext.DataPath);
            if (ORNSDKContext.DataPath.Length > 0)
                Browser.SetProfilePath(ORNSDKContext.DataPath);
        }
        line.HasCreated = true;
    }

    private string BuildUserAgent(ORNWindowsWebViewUIComponent browser)
    {
        var game = ComponentManager.DataCenterCmpt().Configuration.GameId;
        var agent = $"{game}/{AppInfoHelper.GetAppVersionName()} {DeviceInfoHelper.GetHTTPUserAgent()} {browser.GetDefaultUserAgent()} ORNSDK/{ORNSDKContext.Version.GenerateUA()}{line.AgentEnding}";
        return string.IsNullOrEmpty(ExtraUserAgent) ? agent : $"{agent} {ExtraUserAgent}";
    }

    private void RegisterFunctions()
    {
        foreach ((var name, var callback) in jsFunctions)
        {
            Debug($"RegisterFunction key : {name} , value: {callback}");
            Browser?.RegisterFunction(name, callback);
        }
    }

    private void Loaded()
    {
        loadingIcon?.GameObject.SetActive(false);
        processBar?.GameObject.SetActive(false);
        onWhenLoaded?.Invoke();
    }

    private void Navigated()
    {
        // A new page knows none of the functions.
        if (line.HasNavigated)
            RegisterFunctions();
        line.HasNavigated = true;
        ShowBack();
    }

    private void PageCame(string errorInfo)
    {
        Debug("OnLoad errorInfo : " + errorInfo);
        if (loadFailUrl.Length > 0)
            return;
        if (string.IsNullOrEmpty(title))
            TitleText?.text = Browser?.GetTitle() ?? "";
        HideErrorPanel();
        ShowBack();
    }

    private void PageFailed(string info)
    {
        Debug("OnFetchError : " + LogMask.Body(info));
        var error = ORNJObjectSafe.Parse(info);
        if (error.GetValue("error", "") != "ERR_UNKNOWN")
            return;
        ShowErrorPanel();
        if (error.GetValue("url", "") is { Length: > 0 } failUrl)
            loadFailUrl = failUrl;
    }

    private void Reload()
    {
        Debug("Reload url : " + LogMask.Address(Url));
        HideErrorPanel();
        loadFailUrl = "";
        Browser?.WhenLoaded(Loaded);
        if (Url != null)
            Browser?.SetUrl(Url);
        RestartProgress();
        processBar?.GameObject.SetActive(true);
    }

    private void ShowBack()
    {
        var canGoBack = Browser?.CanGoBack() ?? false;
        Debug($"OnNavStateChange can go back : {canGoBack}");
        SetNavBarBackButtonVisible(canGoBack);
    }

    private void RestartProgress()
    {
        if (!processBar)
            return;
        processBar.Type = ImageType.Filled;
        processBar.FillMethod = FillMethod.Horizontal;
        processBar.FillOrigin = 0;
        processBar.FillAmount = 0;
    }

    private T? Part<T>(string name, bool isCommon = true) where T : Component => panel.FindBelow(isCommon ? Common + name : name)?.GetComponent<T>();

    private Image? Picture(string name, BrowserPicture picture)
    {
        var image = Part<Image>(name);
        if (line.Picture(picture) is { } sprite)
            image?.Sprite = sprite;
        return image;
    }

    private Button? Listen(string name, Action onClick)
    {
        var button = Part<Button>(name);
        button?.Clicked.Clear();
        button?.Clicked.Add(onClick);
        return button;
    }

    private void Debug(string message) => UniformLogger.Debug(line.Tag, message);
}
