using ORN.Bridge.NotificationCenter;
using ORN.Bridge.Service;

namespace ORN.Bridge.Common;

/// <summary>
/// Where the SDK's modules, and its native side, meet without knowing each other: commands are URIs, answered by the modules that have
/// registered for the scheme.
/// </summary>
public static class ORNBridge
{
    public static ORNBridgeNotificationCenter NotificationCenter => ORNBridgeNotificationCenter.SharedInstance;

    public static void RegisterModuleBridgeImp(IORNSubModule? subModuleInstance) => ORNBridgeInternal.Register(subModuleInstance);

    /// <returns>what the first module that knows something says at once; null when nobody does</returns>
    public static object? ExecuteCommonBridge(string uri, object? param, ORNBridgeCallback? callbackDelegate) =>
        ORNBridgeInternal.ExecuteModuleCommonBridge(uri, param, callbackDelegate);

    /// <exception cref="System.InvalidCastException">The answer is of another type.</exception>
    public static T? ExecuteCommonBridge<T>(string uri, object? param, ORNBridgeCallback? callbackDelegate) =>
        ExecuteCommonBridge(uri, param, callbackDelegate) is { } result ? (T)result : default;

    /// <summary>Runs it on the main thread; before the kernel has started, at once and here.</summary>
    public static void AddRunnable(ORNBridgeRunnable runnable)
    {
        if (ORNBridgeInternal.AddRunnableDelegate is { } add)
            add(runnable);
        else
            runnable();
    }

    /// <returns>the key for cancelling the request; null when the kernel hasn't started, and then nothing is sent or answered</returns>
    public static string? SendRequestV2(
        ORNBridgeRequest request, ORNBridgeResponseDelegateV2? responseDelegate, ORNBridgeResponseProgressDelegate? progressDelegate) =>
        ORNBridgeInternal.SendRequestDelegateV2?.Invoke(request, responseDelegate, progressDelegate);
}
