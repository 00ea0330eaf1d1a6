using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace ORN.Base.Foundation.UI;

/// <param name="behaviour">The panel that shows the page.</param>
public delegate void ORNOnOpened(ORNBaseBehaviour behaviour);

public delegate void OnClickCloseDelegate();

/// <returns>false keeps the page open</returns>
public delegate bool OnClickCloseInterceptorDelegate();

public delegate void ORNWindowsWebViewOnWillCloseDelegate();

/// <summary>A function of the game that a page can call.</summary>
/// <param name="args">The text of a JSON array.</param>
public delegate void ORNCommonBrowerJSCallback(string args);

/// <summary>A window that shows web pages inside the game: set up, opened, closed, and set up anew for the next page.</summary>
public interface ORNIWindowsWebViewUI
{
    void AddNavStateChange(Action handler);
    void AddFetchError(Action<string> handler);
    void AddLoad(Action<string> handler);
    void SetOnOpened(ORNOnOpened handler);
    void SetOnClickClose(OnClickCloseDelegate handler);
    void SetOnClose(Action handler);

    /// <param name="color">Such as <c>#131B33</c>.</param>
    void SetNavBarBackGround(string? color);

    /// <param name="style">"0" takes the black signs, anything else the white ones.</param>
    void SetNavBarButtonStyle(string? style);
    void SetTitle(string? title);
    void SetTitleColor(string? color);
    void SetWidth(int width);
    void SetHeight(int height);

    /// <returns>empty text while no page is open</returns>
    string GetCurrentLoadedUrl();
    void RegisterFunction(string name, ORNCommonBrowerJSCallback callback);
    void SetNavBarCloseButtonVisible(bool visible);
    void SetNavBarVisible(bool visible);
    void Open(string url);
    void Close();
    void SetCloseButtonImageSprite(Sprite? sprite);
    void SetBackButtonImageSprite(Sprite? sprite);
    Sprite? GetDefaultWhiteCloseSprite();
    Sprite? GetDefaultWhiteBackSprite();
    void SetErrorTip(string? tip);
    void SetErrorReloadTip(string? tip);

    /// <summary>Calls a function of the open page.</summary>
    void CallFunction(string functionName, List<string> strings);
    Sprite? GetDefaultBlackCloseSprite();
}
