/*
 * Shows a toast by way of a helper that is picked for the running platform once, when the static
 * class is first used, and then serves each call.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;

namespace ORN.Foundation.Wrappers.Helpers;

public interface IToastHelper
{
    void ShowToast(string message);
}

/// <summary>Shows a short message that goes by itself.</summary>
public static class ToastHelper
{
    /// <summary>
    /// If the selection yields null, messages are dropped silently.
    /// </summary>
    private static readonly IToastHelper? toastHelper = ORNPlatformActivator.SelectInstance<IToastHelper>(
        new ToastHelperAndroid(), new ToastHelperIOS(), new ToastHelperEditor(), new ToastHelperEditor(), new ToastHelperEditor());

    public static void ShowToast(string message) => toastHelper?.ShowToast(message);
}

public sealed class ToastHelperAndroid : IToastHelper
{
    public void ShowToast(string message)
    {
        // The using declaration releases the handle on the Java class when the method ends, also
        // when the call throws.
        using var helper = new JavaClass("com.orn.wrapper.util.ToastHelper");
        helper.CallStatic("showToast", message);
    }
}

public sealed class ToastHelperIOS : IToastHelper
{
    public void ShowToast(string message) => ShowToastFromIOS(message);

    private static void ShowToastFromIOS(string message)
    {
    }
}
