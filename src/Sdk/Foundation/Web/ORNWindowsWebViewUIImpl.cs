/*
 * Keeps the settings and listeners for a page window and applies them to a new copy of a template
 * panel at each Open. Open closes the previous copy, makes and sets up the next, calls the opened
 * listeners and only then loads the address. Some setters also change the page that is open, while
 * others only store a value for the next Open. Close drops part of the stored state and closes the
 * copy; a click on the close button and the unloading of a scene lead there too.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace ORN.Core.UI;

/// <summary>Runs, or doesn't run, what the SDK would do by itself.</summary>
public delegate void ORNUIGeneralAction(Action defaultAction);

/// <summary>
/// The window behind a page: it opens a fresh copy of the panel that it was made with, set up with all it has been told. After a close it
/// keeps its listeners for loads and closes, and has forgotten title, colours and functions.
/// </summary>
public class ORNWindowsWebViewUIImpl : ORNIWindowsWebViewUI
{
    private const string TAG = "ORNWindowsWebViewUIImpl";

    private readonly Dictionary<string, ORNCommonBrowerJSCallback> jsFunctions = [];
    /// <summary>
    /// Only copied and asked for pictures, never opened itself. When it is null, Open logs a
    /// warning and returns, and the default sprites are null.
    /// </summary>
    private readonly IBrowserPanel? template;
    /// <summary>
    /// The panel opened last, or null. It can be destroyed without this window hearing of it, hence
    /// the IsDestroyed checks.
    /// </summary>
    private IBrowserPanel? clone;
    private ORNOnOpened? ornOnOpened;
    private OnClickCloseDelegate? onClickClose;
    private Action? onClose;
    private string? title, titleColor, navBarColor, errorTip, errorReloadTip;
    private int width, height;

    // Written by those who open pages.
    public Action? onHome, onWhenLoaded;
    /// <summary>
    /// SetUp copies this field and the interceptor into the frame, so a change after Open waits for
    /// the next page.
    /// </summary>
    public ORNWindowsWebViewOnWillCloseDelegate? onWillClose;
    public OnClickCloseInterceptorDelegate? clickCloseInterceptorDelegate;
    /// <summary>
    /// Close clears userAgent but leaves extraUserAgent.
    /// </summary>
    public string? userAgent, extraUserAgent;

    public ORNWindowsWebViewUIImpl(ORNWindowsWebViewPanel? template) : this((IBrowserPanel?)template)
    {
    }

    public ORNWindowsWebViewUIImpl(ORNMarloWindowsWebViewPanel? template) : this((IBrowserPanel?)template)
    {
    }

    private ORNWindowsWebViewUIImpl(IBrowserPanel? template)
    {
        this.template = template;
        // The event holds on to this window until a scene unloads and OnSceneUnloaded takes the
        // handler off again.
        SceneManager.Unloaded += OnSceneUnloaded;
    }

    private event Action? onNavStateChange;
    private event Action<string>? onFetchError;
    private event Action<string>? onLoad;

    /// <summary>
    /// Null when there is no copy or it has been destroyed, so the setters that use it then skip
    /// the page quietly.
    /// </summary>
    private BrowserFrame? Frame => clone is EngineObject { IsDestroyed: false } ? clone.Frame : null;

    public void AddNavStateChange(Action handler) => onNavStateChange += handler;
    public void AddFetchError(Action<string> handler) => onFetchError += handler;
    public void AddLoad(Action<string> handler) => onLoad += handler;
    /// <summary>
    /// Adds, in spite of its name, as do SetOnClickClose and SetOnClose: earlier handlers stay, and
    /// one passed twice is called twice.
    /// </summary>
    public void SetOnOpened(ORNOnOpened handler) => ornOnOpened += handler;
    public void SetOnClickClose(OnClickCloseDelegate handler) => onClickClose += handler;
    public void SetOnClose(Action handler) => onClose += handler;
    /// <summary>
    /// Width, height and both error tips are only stored. An open page keeps its old values, and
    /// the stored ones outlast Close.
    /// </summary>
    public void SetWidth(int width) => this.width = width;
    public void SetHeight(int height) => this.height = height;
    public void SetErrorTip(string? tip) => errorTip = tip;
    public void SetErrorReloadTip(string? tip) => errorReloadTip = tip;

    public void SetTitle(string? title)
    {
        this.title = title;
        Frame?.SetTitle(title);
    }

    public void SetTitleColor(string? color)
    {
        titleColor = color;
        Frame?.SetTitleColor(color);
    }

    public void SetNavBarBackGround(string? color)
    {
        navBarColor = color;
        Frame?.SetNavBarBackGround(color);
    }

    // These four are for the open page alone.
    public void SetNavBarVisible(bool visible) => Frame?.SetNavBarVisible(visible);
    public void SetNavBarCloseButtonVisible(bool visible) => Frame?.SetNavBarCloseButtonVisible(visible);
    public void SetCloseButtonImageSprite(Sprite? sprite) => Frame?.SetCloseButtonImageSprite(sprite);
    public void SetBackButtonImageSprite(Sprite? sprite) => Frame?.SetBackButtonImageSprite(sprite);

    /// <summary>
    /// Needs an open page, because both setters below act on that alone. Null is not "0" and so
    /// takes the white signs.
    /// </summary>
    public void SetNavBarButtonStyle(string? style)
    {
        var isBlack = style == "0";
        SetBackButtonImageSprite(isBlack ? GetDefaultBlackBackSprite() : GetDefaultWhiteBackSprite());
        SetCloseButtonImageSprite(isBlack ? GetDefaultBlackCloseSprite() : GetDefaultWhiteCloseSprite());
    }

    /// <summary>
    /// Asks the template, not the copy, so the sprites can be had before a page is open.
    /// </summary>
    public Sprite? GetDefaultBlackCloseSprite() => template?.Frame.GetPicture(BrowserPicture.BlackClose);
    public Sprite? GetDefaultBlackBackSprite() => template?.Frame.GetPicture(BrowserPicture.BlackBack);
    public Sprite? GetDefaultWhiteCloseSprite() => template?.Frame.GetPicture(BrowserPicture.WhiteClose);
    public Sprite? GetDefaultWhiteBackSprite() => template?.Frame.GetPicture(BrowserPicture.WhiteBack);

    public void RegisterFunction(string name, ORNCommonBrowerJSCallback callback)
    {
        UniformLogger.Debug(TAG, "RegisterFunction : " + name);
        // A name registered again replaces its callback. Only SetUp hands the functions to a
        // frame, so one registered while a page is open misses that page, and a Close before the
        // next Open discards it.
        jsFunctions[name] = callback;
    }

    public void CallFunction(string functionName, List<string> strings) => Frame?.CallFunction(functionName, strings);

    public string GetCurrentLoadedUrl() => Frame?.Browser?.GetUrl() ?? "";

    public void Open(string url)
    {
        UniformLogger.Debug(TAG, $"ORNWindowsWebViewUIImpl hash {GetHashCode()}");
        if (template is not Component { IsDestroyed: false } source)
        {
            UniformLogger.Warn(TAG, "Browser is null");
            return;
        }
        // Nobody could close a panel that this window has let go of.
        CloseClone();
        // The copy goes under the template's parent, so it takes its place in the same part of the
        // interface.
        clone = (IBrowserPanel)(object)EngineObject.Copy(source, source.Transform.Parent);
        SetUp(clone.Frame);
        ComponentManager.EventCmpt().LogWindowsWebViewOpen(LogMask.Address(url)!);
        UniformLogger.Debug(TAG, "ornOnOpened?.Invoke(browserClone)");
        // Called between SetUp and the loading of the address, so a listener can still change on
        // the panel what SetUp has set.
        ornOnOpened?.Invoke((ORNBaseBehaviour)clone);
        clone.Open(url);
    }

    public void Close()
    {
        UniformLogger.Debug(TAG, "Close");
        // The open frame keeps the handlers it got in SetUp, because setting these fields to null
        // doesn't alter delegates already handed over.
        onNavStateChange = null;
        onFetchError = null;
        jsFunctions.Clear();
        userAgent = titleColor = navBarColor = title = null;
        CloseClone();
    }

    private void SetUp(BrowserFrame frame)
    {
        // Hands over the handlers known at this moment; those added later reach only the next
        // copy.
        frame.onNavStateChange += onNavStateChange;
        frame.onFetchError += onFetchError;
        // Added after the callers' handlers, so it runs last. It captures the frame and reads the
        // browser's name only when a load fails.
        frame.onFetchError += info => ReportFailure(frame, info);
        frame.onLoad += onLoad;
        frame.onWhenLoaded = onWhenLoaded;
        frame.SetTitle(title);
        frame.SetTitleColor(titleColor);
        frame.SetNavBarBackGround(navBarColor);
        frame.SetErrorTip(errorTip);
        frame.SetErrorReloadTip(errorReloadTip);
        (frame.Width, frame.Height, frame.UserAgent, frame.ExtraUserAgent) = (width, height, userAgent, extraUserAgent);
        frame.onWillClose = onWillClose;
        frame.onClose += onClose;
        frame.clickCloseInterceptor = clickCloseInterceptorDelegate;
        // Reads onHome at the time of the call, so a handler assigned after Open counts, unlike
        // onWhenLoaded above.
        frame.onHome = () => onHome?.Invoke();
        frame.onClickCloseInternal = () =>
        {
            UniformLogger.Debug(TAG, "onClickClose");
            // Closes before the listeners run. The other way round, a page opened by a listener
            // would be closed again at once and its settings cleared.
            Close();
            onClickClose?.Invoke();
        };
        UniformLogger.Debug(TAG, $"RegisterFunction : {jsFunctions.Count}");
        foreach ((var name, var callback) in jsFunctions)
            frame.RegisterFunction(name, callback);
    }

    private static void ReportFailure(BrowserFrame frame, string info)
    {
        var error = ORNJObjectSafe.Parse(info);
        // The url member goes into the report by itself, as empty text if it is missing, beside
        // the masked form of the whole JSON.
        ComponentManager.EventCmpt().LogWindowsWebViewOpenFail(error.GetValue("url", "") ?? "", LogMask.Body(error.ToSimpleString()), frame.Browser?.GetName() ?? "");
    }

    /// <summary>
    /// Open calls this instead of Close, which would wipe the title, colours and functions that
    /// were just set for the coming page. The reference goes even if the panel has yet to finish
    /// closing.
    /// </summary>
    private void CloseClone()
    {
        if (clone is EngineObject { IsDestroyed: false })
            clone.CloseBrowser();
        clone = null;
    }

    private void OnSceneUnloaded(Scene scene)
    {
        // Takes no notice of which scene went. It unsubscribes first, so it runs at the first
        // unload after construction and not again.
        SceneManager.Unloaded -= OnSceneUnloaded;
        Close();
    }
}
