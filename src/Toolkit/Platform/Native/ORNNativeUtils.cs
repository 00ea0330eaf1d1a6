using System;
using Brimhold.Engine;

namespace Plateform;

/// <summary>What the phone does for the platform: short messages and web pages.</summary>
[HiddenFromScripts]
public sealed class ORNNativeUtils
{
    private const string ClassName = "com.orn.sdk.unity.ORNNativeUtils";

    private static ORNNativeUtils? instance;

    private readonly JavaClass utils = new(ClassName);

    private ORNNativeUtils() => EngineLog.Write("ORNNativeUtils init");

    public static ORNNativeUtils ShareInstance() => instance ??= new ORNNativeUtils();

    public void ShowToast(string message)
    {
        EngineLog.Write("ShowToast:" + message);
        Call("showToast", message);
    }

    /// <param name="confirm">There is nothing to confirm.</param>
    public void ShowToast(string message, string confirm) => ShowToast(message);

    public void OpenBrowser(string url) => Call("openBrowser", url);

    private void Call(string method, string argument)
    {
        try
        {
            utils.CallStatic(method, argument);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{method} of {ClassName}");
        }
    }
}
