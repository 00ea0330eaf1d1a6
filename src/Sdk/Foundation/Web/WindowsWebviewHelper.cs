using System;
using System.Collections.Generic;
using System.Text;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>A call of a page's function.</summary>
public class CallJavascriptModel
{
    public string Method { get; set; } = "";

    /// <summary>Sent as JSON.</summary>
    public Dictionary<string, object> Parameter { get; set; } = [];

    /// <summary>The form in which pages expect a success.</summary>
    public void SetSuccessParam(Dictionary<string, object>? param, string? message) => Parameter = new()
    {
        ["error"] = new Dictionary<string, object> { ["code"] = 0, ["message"] = message ?? "" },
        ["data"] = param ?? [],
    };
}

/// <summary>Calls functions of the page that is open. What fails ends in the log.</summary>
public static class WindowsWebviewHelper
{
    private const string TAG = "WindowsWebviewHelper";

    public static void CallJavascript(ORNIWindowsWebViewUI webview, CallJavascriptModel param) => CallJavascript(webview, param.Method, param.Parameter);

    public static void CallJavascript(ORNIWindowsWebViewUI webview, string jsMethod, Dictionary<string, object> parameter)
    {
        try
        {
            var json = ORNJsonConvert.SerializeObject(parameter);
            UniformLogger.Debug(TAG, $"CallJavascript: {jsMethod} with parameter: {LogMask.Body(json)}");
            webview.CallFunction(jsMethod, [Convert.ToBase64String(Encoding.UTF8.GetBytes(json))]);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "Exception : " + e.Message, e);
        }
    }
}
