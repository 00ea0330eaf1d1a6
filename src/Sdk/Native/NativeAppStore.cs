using Brimhold.Engine;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Native;

/// <summary>A desktop has no store program: the store's web page takes the stars, in the SDK's own window.</summary>
[JavaName("com.orn.sdk.unity.ORNDistributorAppStoreV2")]
[JavaName("com.orn.wrapper.sdk.apprating.DistributorAppStore")]
public sealed class NativeAppStore(string? name, string? gameId, string? bundleId, string? webURL)
{
    public void openStore()
    {
        if (string.IsNullOrEmpty(webURL))
            UniformLogger.Warn(nameof(NativeAppStore), $"{name} has no page for {gameId} ({bundleId})");
        else
            WebviewDialogHelper.Show(webURL, null, null, name, null, null, null, null, 0, 0, true);
    }

    public bool canUseInAppRattingDailog() => false;

    public void openInAppRattingDailog()
    {
    }
}
