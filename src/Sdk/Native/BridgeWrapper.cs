using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>The phone keeps events of its activity until the SDK listens. A desktop has none to keep.</summary>
[JavaName("com.orn.wrapper.sdk.bridge.ORNSDKBridgeWrapper")]
public static class NativeBridgeWrapper
{
    public static void init()
    {
    }

    public static void postLifeCycleCacheEvent()
    {
    }
}
