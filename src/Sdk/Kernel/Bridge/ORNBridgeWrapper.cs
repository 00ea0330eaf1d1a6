using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Bridge;

public interface IORNBridgeWrapper
{
    void Init()
    {
    }

    void PostLifeCycleCacheEvent()
    {
    }
}

/// <summary>Tells the native side when the kernel is there, and when it may pass on what it has kept since the program's start.</summary>
public static class ORNBridgeWrapper
{
    private const string TAG = "ORNBridgeWrapper";

    private static readonly IORNBridgeWrapper? bridgeWrapperInstance = ORNPlatformActivator.SelectInstance<IORNBridgeWrapper>(
        new ORNBridgeWrapperAndroid(), new ORNBridgeWrapperOther(), new ORNBridgeWrapperOther(), new ORNBridgeWrapperOther(), new ORNBridgeWrapperOther());

    public static void InitModuleWrapperBridge()
    {
        UniformLogger.Info(TAG, "InitModuleWrapperBridge");
        bridgeWrapperInstance?.Init();
    }

    public static void PostLifeCycleCacheEvent()
    {
        UniformLogger.Info(TAG, "PostLifeCycleCacheEvent");
        bridgeWrapperInstance?.PostLifeCycleCacheEvent();
    }
}

public sealed class ORNBridgeWrapperAndroid : IORNBridgeWrapper
{
    private const string Wrapper = "com.orn.wrapper.sdk.bridge.ORNSDKBridgeWrapper";

    public void Init() => Call("init");

    public void PostLifeCycleCacheEvent() => Call("postLifeCycleCacheEvent");

    private static void Call(string method)
    {
        using var wrapper = new JavaClass(Wrapper);
        wrapper.CallStatic(method);
    }
}

public sealed class ORNBridgeWrapperOther : IORNBridgeWrapper;
