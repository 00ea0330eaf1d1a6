/*
 * Answers IPermissionsHelper in three ways. The Android class sends JSON through
 * VEXAWrapperCenterHelper: a request goes out with a callback, the system's results reach the
 * listener added in the constructor and are passed on, and the reply names the callback method to
 * call. The editor and other classes use no such bridge and give fixed answers.
 */
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers;
using ORN.Foundation.Wrappers.Center;

namespace Brimhold.Sdk.Panels;

/// <summary>Asks the phone's side, and tells it what the system has answered.</summary>
public class PermissionsHelperAndroid : IPermissionsHelper
{
    private const string TAG = "PermissionsHelperAndroid";

    /// <summary>
    /// Each instance adds its own listener and doesn't remove it, so one instance is enough.
    /// Results are forwarded whatever their request code; choosing among them is left to the
    /// receiver.
    /// </summary>
    public PermissionsHelperAndroid() => UnityPlayer.AddRequestPermissionsResultListener((requestCode, permissions, grantResults) =>
    {
        UniformLogger.Debug(TAG, "AddRequestPermissionsResultListener");
        var result = new JObject
        {
            ["requestCode"] = requestCode.ToString(CultureInfo.InvariantCulture),
            ["permissions"] = new JArray(permissions),
            ["grantResults"] = new JArray(grantResults),
        }.ToString(Formatting.None);
        UniformLogger.Debug(TAG, "param : " + result);
        VEXAWrapperCenterHelper.Call("PermissionsHelper_onRequestPermissionsResult", result);
    });

    public void RequestPermission(string permission, int requestCode, ORNWrapperOnRequestPermissionResultCallback? callback)
    {
        UniformLogger.Debug(TAG, "RequestPermission");
        // The code travels as text, not as a number: 0x5101 becomes "20737", as in the results
        // sent by the listener above. Keep both alike.
        var data = new JObject { ["permission"] = permission, ["requestCode"] = requestCode.ToString(CultureInfo.InvariantCulture) };
        VEXAWrapperCenterHelper.Call("PermissionsHelper_requestPermission", data.ToString(Formatting.None), answer =>
        {
            // If data.method is absent the default "" is taken, which is logged as an error; the
            // callback then hears nothing.
            var method = ORNJObjectSafe.Parse(answer).GetFiled("data.method", "");
            if (string.IsNullOrEmpty(method))
                UniformLogger.Error(TAG, "RequestPermission Callback Error： method is null");
            else
                Tell(callback, method);
        });
    }

    public bool HasPermission(string permission) =>
        VEXAWrapperCenterHelper.CallReturnResult("PermissionsHelper_hasPermission", new JObject { ["permission"] = permission }.ToString(Formatting.None), "result", true);

    public bool IsAtLeastT() => VEXAWrapperCenterHelper.CallReturnResult("APIUtils_IsAtLeastT", null, "result", false);
    public void GotoApplicationSettings() => VEXAWrapperCenterHelper.Call("DeviceUtil_gotoAppPermissionSettingPage", null);
    public string? GetApplicationName() => VEXAWrapperCenterHelper.CallReturnResult<string>("PermissionsChecker_getAppName", null, "result", null);

    /// <summary>
    /// Names must match exactly, including case. An unknown name falls through without a call or a
    /// log entry, and a null callback is accepted.
    /// </summary>
    private static void Tell(ORNWrapperOnRequestPermissionResultCallback? callback, string method)
    {
        switch (method)
        {
            case "onPermissionGranted":
                callback?.OnPermissionGranted();
                break;
            case "onPermissionDenied":
                callback?.OnPermissionDenied();
                break;
            case "onPermissionDeniedAndNoAsked":
                callback?.OnPermissionDeniedAndNoAsked();
                break;
            case "onGotoPermissionSettingPage":
                callback?.OnGotoPermissionSettingPage();
                break;
        }
    }
}

/// <summary>Gives each answer once, for whoever develops a game.</summary>
public class PermissionsHelperEditor : IPermissionsHelper
{
    /// <summary>
    /// All four calls run before this method returns. When the callback is a PlatformToolsUIBase
    /// with its default setting, the third call opens the settings dialog rather than answering the
    /// listener.
    /// </summary>
    public void RequestPermission(string permission, int requestCode, ORNWrapperOnRequestPermissionResultCallback? callback)
    {
        callback?.OnPermissionDenied();
        callback?.OnPermissionGranted();
        callback?.OnGotoPermissionSettingPage();
        callback?.OnPermissionDeniedAndNoAsked();
    }

    public bool HasPermission(string permission) => false;
    /// <summary>
    /// Together with HasPermission giving false, this makes
    /// ShowRequestPostNotificationsPermissionUI open its dialog in the editor instead of reporting
    /// the permission as granted.
    /// </summary>
    public bool IsAtLeastT() => true;

    public void GotoApplicationSettings()
    {
    }

    public string GetApplicationName() => "(AppName-Editor)";
}

/// <summary>For systems that the SDK doesn't ask.</summary>
public class PermissionsHelperOther : IPermissionsHelper
{
    /// <summary>
    /// Calls nothing back. ShowRequestPostNotificationsPermissionUI doesn't get this far with this
    /// helper, because IsAtLeastT is false and it reports a grant first.
    /// </summary>
    public void RequestPermission(string permission, int requestCode, ORNWrapperOnRequestPermissionResultCallback? callback)
    {
    }

    public bool HasPermission(string permission) => false;
    public bool IsAtLeastT() => false;

    public void GotoApplicationSettings()
    {
    }

    public string GetApplicationName() => "(AppName-Other)";
}
