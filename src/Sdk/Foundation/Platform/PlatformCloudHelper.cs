/*
 * Offers a key-value store that forwards to a helper selected for the platform. The helper classes
 * override nothing, so the interface's defaults answer: syncing is unavailable, no key has a
 * value, reads are empty and writes are dropped.
 */
using ORN.Base.Foundation.Platform;

namespace ORN.Foundation.Wrappers.Helpers;

public interface IPlatformCloudHelper
{
    bool CanSync() => false;
    bool HasValue(string key) => false;
    /// <summary>
    /// Gives no sign that the value is lost: Read after Write("a", "1") still returns an empty
    /// text, so check CanSync first.
    /// </summary>
    void Write(string key, string value) { }
    string Read(string key) => "";
}

/// <summary>Values that the platform would carry to the player's other devices. None does.</summary>
public sealed class PlatformCloudHelper
{
    private readonly IPlatformCloudHelper platformCloudHelper = ORNPlatformActivator.SelectInstance<IPlatformCloudHelper>(
        new PlatformCloudHelperAndroid(), new PlatformCloudHelperIOS(),
        new PlatformCloudHelperAndroid(), new PlatformCloudHelperAndroid(), new PlatformCloudHelperAndroid())!;

    public bool CanSync() => platformCloudHelper.CanSync();
    public bool HasValue(string key) => platformCloudHelper.HasValue(key);
    public void Write(string key, string value) => platformCloudHelper.Write(key, value);
    public string Read(string key) => platformCloudHelper.Read(key);
}

public sealed class PlatformCloudHelperAndroid : IPlatformCloudHelper;

public sealed class PlatformCloudHelperIOS : IPlatformCloudHelper;
