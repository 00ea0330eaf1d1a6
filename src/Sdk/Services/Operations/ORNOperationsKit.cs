/*
 * Registers the one operations module with the bridge, hands it out to callers and reads the
 * version text packaged with the game.
 */
using Brimhold.Engine;
using ORN.Bridge.Common;
using ORN.Bridge.Error;

namespace Brimhold.Sdk.Services;

public delegate void ORNOperationsInited(ORNModuleError error);

public delegate void ORNOperationsCompleteDelegate(bool success);

/// <summary>The people behind the game, as its players reach them.</summary>
public static class ORNOperationsKit
{
    public static void Prepare() => ORNBridge.RegisterModuleBridgeImp(ORNOperationsModule.Instance);

    public static ORNOperationsModule Get() => ORNOperationsModule.Instance;

    /// <summary>
    /// A missing version file gives the error text instead of null, and the bridge's version
    /// command passes that on as the version.
    /// </summary>
    public static string OPSSDKVersion() =>
        BuiltIn.Load<TextAsset>("ORNSDK/Version/ORNSDKModuleOperationsVersion")?.Text ?? "Error Get Version File.";
}
