/*
 * Writes the message to the debug log, then hands it unchanged to ToastHelper to be shown.
 */
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Panels;

/// <summary>The platform's small things.</summary>
public static class ORNPlatformUtils
{
    public static void ShowToast(string message)
    {
        UniformLogger.Debug("ORNPlatformUtils", "ShowToast : " + message);
        ToastHelper.ShowToast(message);
    }
}
