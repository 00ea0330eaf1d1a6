using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Brimhold.Sdk.Native;

/// <summary>Answers the SDK's events as a desktop does: it grants everything and has no page for permissions.</summary>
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

    public string call(string eventName, string? data) => Answer(eventName switch
    {
        "PermissionsHelper_hasPermission" => new JObject { ["result"] = true },
        "APIUtils_IsAtLeastT" => new JObject { ["result"] = false },
        "PermissionsChecker_getAppName" => new JObject { ["result"] = Application.ProductName },
        _ => [],
    });

    /// <summary>On the main thread, because its listener doesn't change threads.</summary>
    public void call(string eventName, string? data, JavaProxy listener) =>
        MainThread.Post(() => listener.Invoke("onComplete", [Answer(new JObject { ["method"] = "onPermissionGranted" })]));

    private static string Answer(JObject data) => new JObject { ["code"] = 0, ["data"] = data }.ToString(Formatting.None);
}
