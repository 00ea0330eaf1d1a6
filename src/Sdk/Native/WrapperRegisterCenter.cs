/*
 * Answers named events with JSON text of one shape, a code and a data object, both built by
 * Answer. The call without a listener works on the caller's thread and returns its answer, while
 * the one with a listener posts a permission request to the main thread and answers later through
 * onComplete. Permission events are handed on to NativePermissions; the others get a constant or
 * the product name.
 */
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Brimhold.Sdk.Native;

/// <summary>Answers the SDK's events as a desktop does.</summary>
[JavaName("com.orn.wrapper.sdk.wrapper.WrapperRegisterCenter")]
public sealed class NativeWrapperCenter
{
    private static readonly NativeWrapperCenter instance = new();

    private NativeWrapperCenter()
    {
    }

    public static NativeWrapperCenter getInstance() => instance;

    public static void setDebug(bool isOn)
    {
    }

    public void register()
    {
    }

    public void unregister()
    {
    }

    public string call(string eventName, string? data)
    {
        switch (eventName)
        {
            case "PermissionsHelper_hasPermission":
                return Answer(new JObject { ["result"] = NativePermissions.Has(data) });
            case "APIUtils_IsAtLeastT":
                return Answer(new JObject { ["result"] = true });
            case "PermissionsChecker_getAppName":
                return Answer(new JObject { ["result"] = Application.ProductName });
            case "PermissionsHelper_onRequestPermissionsResult":
                NativePermissions.TakeResult(data);
                break;
            case "DeviceUtil_gotoAppPermissionSettingPage":
                NativePermissions.OpenSettings();
                break;
        }
        // Events that only do something end here, and so do names that no case knows: both get
        // {"code":0,"data":{}}, so an unknown event looks like success to the caller.
        return Answer([]);
    }

    /// <summary>Only permissions are asked for. On the main thread, because the listener doesn't change threads.</summary>
    public void call(string eventName, string? data, JavaProxy listener) => MainThread.Post(() =>
        NativePermissions.Request(data, method => listener.Invoke("onComplete", [Answer(new JObject { ["method"] = method })])));

    private static string Answer(JObject data) => new JObject { ["code"] = 0, ["data"] = data }.ToString(Formatting.None);
}
