/*
 * Defines what a page panel must offer, and a panel that lives on a game object in the game's own
 * interface. Show stores the address, binds the frame, activates the object and starts the frame;
 * Update then drives it. CloseCustom lets the frame begin the close and takes the object down in a
 * callback. OnDestroy releases the frame and tells the listeners as well, which covers an object
 * that is destroyed from elsewhere.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.UI;

/// <summary>A panel with one page in it. Whoever opens it sets up its frame first.</summary>
public interface IBrowserPanel
{
    /// <summary>
    /// Must give the same frame at each read, since callers set it up before Open and the panel
    /// goes on to use it.
    /// </summary>
    BrowserFrame Frame { get; }

    void Open(string url);

    /// <summary>Does nothing for a panel that closes already.</summary>
    void CloseBrowser();
}

/// <summary>A page panel that the game places in its own interface.</summary>
public class ORNWindowsWebViewPanel : ORNBaseMonoBehaviour, IBrowserPanel
{
    private const string TAG = "ORNWindowsWebViewPanel";
    private const string Images = "ORNSDK/Images/Browser/brower_";

    private static readonly BrowserLine line = new(TAG, "", LoadPicture);

    public BrowserFrame Frame => field ??= new BrowserFrame(GameObject, line);

    public void Open(string url) => Show(url);

    public void CloseBrowser() => CloseCustom();

    public void Show(string url)
    {
        UniformLogger.Debug(TAG, "Show url : " + LogMask.Address(url));
        // Stored first, so that the address is there for Bind and Start. An exception from Bind
        // leaves this method before the object is activated.
        Frame.Url = url;
        Frame.Bind();
        GameObject.SetActive(true);
        Frame.Start();
    }

    /// <summary>
    /// Only deactivates the object: the frame is not released and no listener hears of a close, so
    /// Show can follow.
    /// </summary>
    public void Hide()
    {
        UniformLogger.Debug(TAG, "Hide");
        GameObject.SetActive(false);
    }

    public void CloseCustom()
    {
        UniformLogger.Debug(TAG, "Close");
        // These steps wait until the frame runs them. Hiding comes first and telling last, so
        // listeners are called when the page is out of sight and the frame released. OnDestroy
        // repeats Release and TellClosed, so both have to bear a second call.
        Frame.BeginClose(() =>
        {
            GameObject.SetActive(false);
            Frame.Release();
            Destroy(GameObject);
            Frame.TellClosed();
        });
    }

    public override bool CanClose() => true;

    public override bool HasChildDialog() => false;

    /// <summary>
    /// Acts like a press of the close button, whereas CloseCustom begins the close directly.
    /// </summary>
    public override void Close() => Frame.CloseButtonAction();

    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle)
    {
    }

    protected override void Start() => UniformLogger.Debug(TAG, "ORNCommonBrowser Start");

    protected override void Update() => Frame.Update();

    protected override void OnDestroy()
    {
        Frame.Release();
        Frame.TellClosed();
    }

    /// <summary>
    /// The switch binds tighter than the plus, so its result is appended to the prefix: BlackClose
    /// gives "ORNSDK/Images/Browser/brower_close_black". The spelling is part of the asset path and
    /// can't be changed here alone.
    /// </summary>
    private static Sprite? LoadPicture(BrowserPicture picture) => BuiltIn.Load<Sprite>(Images + picture switch
    {
        BrowserPicture.Loading => "loading",
        BrowserPicture.ProgressBar => "processbar_bg",
        BrowserPicture.ErrorIcon => "error_icon",
        BrowserPicture.Reload => "reload_bg",
        BrowserPicture.BlackClose => "close_black",
        BrowserPicture.BlackBack => "back_black",
        BrowserPicture.BlackHome => "home_black",
        BrowserPicture.WhiteClose => "close_white",
        BrowserPicture.WhiteBack => "back_white",
        BrowserPicture.WhiteHome => "home_white",
        _ => throw new ArgumentOutOfRangeException(nameof(picture), picture, null),
    });
}
