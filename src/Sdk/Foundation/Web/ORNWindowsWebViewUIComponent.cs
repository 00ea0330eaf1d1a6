using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI;

/// <summary>
/// The browser inside a page panel. A browser derives from it; this one does nothing. All listeners that are added stay, and are called
/// on the main thread.
/// </summary>
public class ORNWindowsWebViewUIComponent : Behaviour
{
    /// <summary>The browser's name in reports.</summary>
    public virtual string GetName() => "";

    /// <summary>The page and all it needs are there.</summary>
    public virtual void WhenLoaded(Action listener)
    {
    }

    /// <param name="listener">Gets what went wrong, or empty text.</param>
    public virtual void OnLoad(Action<string> listener)
    {
    }

    public virtual void SetUrl(string url)
    {
    }

    /// <summary>Frees what the browser holds outside of the game.</summary>
    public virtual void UnloadNative()
    {
    }

    public virtual string GetUrl() => "";

    public virtual void GoBack()
    {
    }

    public virtual bool CanGoBack() => false;

    /// <summary>Another page, or another place in the history.</summary>
    public virtual void OnNavStateChange(Action listener)
    {
    }

    /// <param name="listener">Gets JSON with the members <c>error</c> and <c>url</c>.</param>
    public virtual void OnFetchError(Action<string> listener)
    {
    }

    public virtual string GetDefaultUserAgent() => "";

    public virtual void SetUserAgent(string userAgent)
    {
    }

    /// <param name="path">A folder for what the browser keeps.</param>
    public virtual void SetProfilePath(string path)
    {
    }

    /// <summary>Lets pages call a function of the game.</summary>
    public virtual bool RegisterFunction(string name, ORNCommonBrowerJSCallback callback) => false;

    /// <summary>Calls a function of the page.</summary>
    public virtual void CallFunction(string functionName, List<string> arguments)
    {
    }

    /// <summary>The page's own title; it is shown where nobody has set another one.</summary>
    public virtual string GetTitle() => "";
}
