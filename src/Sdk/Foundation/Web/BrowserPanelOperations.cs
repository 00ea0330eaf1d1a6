/*
 * Adds calls to whatever implements IBrowserPanel, so that a game can set up and steer a panel
 * without knowing its class. Each call goes straight on to the panel's Frame, and nothing is kept
 * here. ORNWindowsWebViewPanel and ORNMarloWindowsWebViewPanel create their frame when it is first
 * read, so these calls may come before Open and still reach the frame that is bound and started
 * later. Some calls replace what was set before and others add to it, which decides whether a
 * second caller pushes out the first.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI;

/// <summary>What a game may do with a page panel that it is handed, whichever line it is of.</summary>
public static class BrowserPanelOperations
{
    /// <summary>
    /// The members of this block are called as if they were the panel's own: panel.SetTitle("Shop")
    /// ends in panel.Frame.SetTitle("Shop"). A null panel fails when Frame is read.
    /// </summary>
    extension(IBrowserPanel panel)
    {
        public void SetTitle(string? title) => panel.Frame.SetTitle(title);
        public void SetTitleColor(string? color) => panel.Frame.SetTitleColor(color);
        public void SetNavBarBackGround(string? color) => panel.Frame.SetNavBarBackGround(color);
        public void SetNavBarVisible(bool visible) => panel.Frame.SetNavBarVisible(visible);
        public void SetNavBarCloseButtonVisible(bool visible) => panel.Frame.SetNavBarCloseButtonVisible(visible);
        public void SetNavBarBackButtonVisible(bool visible) => panel.Frame.SetNavBarBackButtonVisible(visible);
        public void SetCloseButtonVisible(bool visible) => panel.Frame.SetCloseButtonVisible(visible);
        public void SetHomePageHidden(bool hidden) => panel.Frame.SetHomePageHidden(hidden);
        public void SetCloseButtonImageSprite(Sprite? sprite) => panel.Frame.SetCloseButtonImageSprite(sprite);
        public void SetBackButtonImageSprite(Sprite? sprite) => panel.Frame.SetBackButtonImageSprite(sprite);
        public void SetHomeButtonImageSprite(Sprite? sprite) => panel.Frame.SetHomeButtonImageSprite(sprite);
        public void SetErrorTip(string? tip) => panel.Frame.SetErrorTip(tip);
        public void SetErrorReloadTip(string? tip) => panel.Frame.SetErrorReloadTip(tip);
        public void ShowErrorPanel() => panel.Frame.ShowErrorPanel();
        public void HideErrorPanel() => panel.Frame.HideErrorPanel();
        public void GoBack() => panel.Frame.GoBack();
        public void CloseButtonAction() => panel.Frame.CloseButtonAction();
        // Adds to onClose, so earlier close actions stay, and an action that is passed twice is in
        // the list twice.
        public void AddCloseAction(Action action) => panel.Frame.onClose += action;
        public void RegisterFunction(string name, ORNCommonBrowerJSCallback callback) => panel.Frame.RegisterFunction(name, callback);
        public void CallFunction(string name, List<string> arguments) => panel.Frame.CallFunction(name, arguments);
        public void SetUserAgent(string? agent) => panel.Frame.UserAgent = agent;
        public void SetExtraUserAgent(string? agent) => panel.Frame.ExtraUserAgent = agent;
        // Writes the same property as SetExtraUserAgent, so the later of the two calls counts.
        public void SetExtraAgent(string? agent) => panel.Frame.ExtraUserAgent = agent;
        public void SetWidth(int width) => panel.Frame.Width = width;
        public void SetHeight(int height) => panel.Frame.Height = height;
        // Assigns instead of adding: a new action replaces the one before, and null takes it away.
        // On a panel that ORNWindowsWebViewUIImpl has set up, this also replaces the window's own
        // onWillClose. The same goes for the interceptor below.
        public void SetWillCloseAction(ORNWindowsWebViewOnWillCloseDelegate? action) => panel.Frame.onWillClose = action;
        public void SetOnClickCloseInterceptor(OnClickCloseInterceptorDelegate? interceptor) => panel.Frame.clickCloseInterceptor = interceptor;
        public void SetCommonBrowserIntercept(Action<ORNWindowsWebViewUIComponent>? intercept) => panel.Frame.browserIntercept = intercept;
        // Null while the frame has no browser, so callers have to check.
        public ORNWindowsWebViewUIComponent? GetCommonBrowser() => panel.Frame.Browser;
        public Sprite? GetDefaultBlackCloseSprite() => panel.Frame.GetPicture(BrowserPicture.BlackClose);
        public Sprite? GetDefaultBlackBackSprite() => panel.Frame.GetPicture(BrowserPicture.BlackBack);
        public Sprite? GetDefaultBlackHomeSprite() => panel.Frame.GetPicture(BrowserPicture.BlackHome);
        public Sprite? GetDefaultWhiteCloseSprite() => panel.Frame.GetPicture(BrowserPicture.WhiteClose);
        public Sprite? GetDefaultWhiteBackSprite() => panel.Frame.GetPicture(BrowserPicture.WhiteBack);
        public Sprite? GetDefaultWhiteHomeSprite() => panel.Frame.GetPicture(BrowserPicture.WhiteHome);
        // Empty text can mean two things: the frame has no browser, or its browser keeps the base
        // class's GetName, which returns empty text.
        public string GetBrowserPluginName() => panel.Frame.Browser?.GetName() ?? "";
    }
}
