using System;
using System.Collections;
using System.Text;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.ScriptApi;

// Pages inside the game, and a service that is asked with JSON.
public static partial class LuaHelper
{
    private static readonly Func<string, bool> jumpOut = StayUnless("jumptype=out");

    /// <summary>Whether addresses with "jumptype=out" open outside the game.</summary>
    public static void SetWebViewJumpType(WebView? webView, bool value)
    {
        if (webView)
            webView.MayLoad = value ? jumpOut : null;
    }

    /// <summary>Addresses with the keyword open outside the game; without one all stay inside.</summary>
    public static void WebViewSetLinkOpenType(WebView? webView, string? keyword)
    {
        if (webView)
            webView.MayLoad = string.IsNullOrEmpty(keyword) ? null : StayUnless(keyword);
    }

    /// <summary>Tells status and address of the next page, unless its loading fails.</summary>
    public static void WebViewSetPageLoadEvent(WebView? webView, Action<int, string>? callback)
    {
        if (!webView || callback == null)
            return;
        webView.PageFinished += OnFinished;
        webView.LoadingFailed += OnFailed;

        void OnFinished(int statusCode, string url)
        {
            // First, since the callback may load the next page and ask again.
            Forget();
            callback(statusCode, url);
        }

        void OnFailed(string url, string reason) => Forget();

        void Forget()
        {
            webView.PageFinished -= OnFinished;
            webView.LoadingFailed -= OnFailed;
        }
    }

    /// <summary>Sends the text as it is. The callback gets what was received in any case: on a failure mostly an empty text.</summary>
    public static void RequestByJsonBodyPost(string url, string json, Action<string>? callback) =>
        GameMain.BeginRoutine(RequestByJsonBodyPostImpl(url, json, callback));

    private static IEnumerator RequestByJsonBodyPostImpl(string url, string json, Action<string>? callback)
    {
        var text = "";
        // The engine's requests also read files, which are no business of an address from outside.
        if (Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https")
        {
            using var request = new WebRequest(url, "POST") { Timeout = 5 };
            request.SetHeader("Content-type", "application/json;charset=utf-8");
            request.SetBody(Encoding.UTF8.GetBytes(json));
            yield return request.Send();
            text = request.Text;
        }
        callback?.Invoke(text);
    }

    private static Func<string, bool> StayUnless(string keyword) => url =>
    {
        if (!url.Contains(keyword, StringComparison.Ordinal))
            return true;
        Application.OpenAddress(url);
        return false;
    };
}
