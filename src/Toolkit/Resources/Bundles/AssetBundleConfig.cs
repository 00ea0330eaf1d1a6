namespace Brimhold.Toolkit.Resources;

/// <summary>The settings of everything that opens and closes bundles.</summary>
public static class AssetBundleConfig
{
    public static ResourceLoadMode ResourceLoadMode;

    /// <summary>Whether the store delivers the client in parts.</summary>
    public static bool BUseAAB;

    /// <summary>Whether the list of dependencies is read as text instead of as an object.</summary>
    public static bool BUseSBP;

    /// <summary>Whether unused bundles are closed as time goes by.</summary>
    public static bool EnableABRecyclingUnloadUnsed;

    /// <summary>Seconds without use after which a bundle that was to stay open becomes one like any other.</summary>
    public static float CheckUpdateLoadTypeTimeInterval;

    /// <summary>Milliseconds from one search for unused bundles to the next.</summary>
    public static float CheckUnsedABTimeInterval;

    /// <summary>How many bundles one search may close.</summary>
    public static int MaxUnloadABNumberPerFrame;

    /// <summary>Seconds that an unused bundle stays open.</summary>
    public static float ABMinimumLifeTime;

    /// <summary>How many files are read in the background at the same time.</summary>
    public static int MaxmumAsyncCoroutine;

    /// <summary>Whether <see cref="AssetBundleLogger"/> writes.</summary>
    public static bool AssetbundleLogger;

    /// <summary>Whether what was loaded from a bundle is remembered by name.</summary>
    public static bool LoadedAssetCache;

    /// <summary>Whether <see cref="AssetBundleAnalysis"/> counts.</summary>
    public static bool AssetbundleAnalysisSwitch;

    /// <summary>Where in its file a bundle begins.</summary>
    public static ulong ENCRYPT_OFFSET;

    static AssetBundleConfig() => LoadConfig();

    /// <summary>The usual settings. Those that come with the client's build are set by whoever starts the modules.</summary>
    public static void LoadConfig()
    {
        ResourceLoadMode = ResourceLoadMode.AssetBundle;
        EnableABRecyclingUnloadUnsed = true;
        CheckUpdateLoadTypeTimeInterval = 3600;
        CheckUnsedABTimeInterval = 4000;
        MaxUnloadABNumberPerFrame = 10;
        ABMinimumLifeTime = 15;
        MaxmumAsyncCoroutine = 30;
        AssetbundleLogger = false;
        LoadedAssetCache = true;
        AssetbundleAnalysisSwitch = false;
        ENCRYPT_OFFSET = 0;
    }
}
