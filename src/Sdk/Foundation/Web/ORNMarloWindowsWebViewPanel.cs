/*
 * Shows a page in a panel that the SDK's own panel framework opens and closes, while a
 * BrowserFrame does the work on the page. Open stores the address in the frame and then shows the
 * panel; OnBindData binds and starts the frame, and OnUnityUpdate drives it. Closing runs through
 * the frame first, which gets CloseUIPanel as the step to take afterwards. OnClosed then releases
 * the frame and tells the listeners.
 */
using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.UI;

/// <summary>A page panel among the SDK's own, with the theme's pictures.</summary>
public class ORNMarloWindowsWebViewPanel : ORNUIModuleBaseBehaviour, IBrowserPanel
{
    private const string TAG = "ORNMarloWindowsWebViewPanel";

    /// <summary>
    /// Static, so panels of this class share it and nothing that belongs to a single panel may go
    /// in. LoadPicture is handed over as a method for the frame's pictures.
    /// </summary>
    private static readonly BrowserLine line = new(TAG, " Windows", LoadPicture);

    /// <summary>
    /// Created at the first read and kept, so what a caller sets before Open is still there when
    /// OnBindData binds the frame.
    /// </summary>
    public BrowserFrame Frame => field ??= new BrowserFrame(GameObject, line);

    public void Open(string url)
    {
        // The address has to be in the frame before the panel shows, because OnBindData gets none
        // of its own.
        SetUrl(url);
        ShowUIPanel();
    }

    public void CloseBrowser() => CloseUIPanelCustom();

    public void SetUrl(string url)
    {
        UniformLogger.Debug(TAG, "Show url : " + LogMask.Address(url));
        Frame.Url = url;
        // With a browser already there, the page changes at once. Without one, only Frame.Url
        // holds the address. The log gets the masked form.
        Frame.Browser?.SetUrl(url);
    }

    public ORNWindowsWebViewUIComponent? GetCommonBrower() => Frame.Browser;

    /// <summary>
    /// CloseUIPanel is passed, not called: the panel goes only when the frame runs it.
    /// </summary>
    public void CloseUIPanelCustom() => Frame.BeginClose(CloseUIPanel);

    /// <summary>
    /// Returns the method itself as the handler, so the back key takes the same way as the frame's
    /// close button.
    /// </summary>
    public override ORNBackKeyHandler GetUIBackKeyHandler() => Frame.CloseButtonAction;

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Critical;

    protected override void OnBindObject() => UniformLogger.Debug(TAG, "OnBindObject");

    protected override void OnBindData()
    {
        try
        {
            Frame.Bind();
        }
        catch (Exception e)
        {
            // A failing Bind is only logged, and Start below runs all the same.
            UniformLogger.Warn(TAG, "OnBindData : " + e.Message, e);
        }
        Frame.Start();
    }

    protected override bool OnCleaningUpView()
    {
        // OnClosed calls Release too, so it can run twice for one panel and has to bear that.
        Frame.Release();
        return true;
    }

    protected override void OnUnityUpdate() => Frame.Update();

    protected override void OnClosed()
    {
        // Also when the panel has gone without being closed.
        Frame.Release();
        // Comes after Release, so listeners that hear of the close find the frame already
        // released.
        Frame.TellClosed();
    }

    private static Sprite? LoadPicture(BrowserPicture picture)
    {
        // Without a provider each known picture gets a null path and so no sprite, while an
        // unknown picture throws in either case. The paths named Default hold the black signs,
        // those named NavBarChanged the white ones.
        var paths = ORNUIModuleManager.Instance.GetDynamicAssetsProvider();
        var path = picture switch
        {
            BrowserPicture.Loading => paths?.BrowserLoadingIconPath(),
            BrowserPicture.ProgressBar => paths?.BrowserProgressBarBackgroundPath(),
            BrowserPicture.ErrorIcon => paths?.BrowserErrorIconPath(),
            BrowserPicture.Reload => paths?.BrowserReloadBackgroundPath(),
            BrowserPicture.BlackClose => paths?.BrowserDefaultCloseButtonPath(),
            BrowserPicture.BlackBack => paths?.BrowserDefaultBackButtonPath(),
            BrowserPicture.BlackHome => paths?.BrowserDefaultHomeButtonPath(),
            BrowserPicture.WhiteClose => paths?.BrowserNavBarChangedCloseButtonPath(),
            BrowserPicture.WhiteBack => paths?.BrowserNavBarChangedBackButtonPath(),
            BrowserPicture.WhiteHome => paths?.BrowserNavBarChangedHomeButtonPath(),
            _ => throw new ArgumentOutOfRangeException(nameof(picture), picture, null),
        };
        return path == null ? null : UIFrameworkHelper.AssetLoader?.LoadAsset<Sprite>(path);
    }
}
