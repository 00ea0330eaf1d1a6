namespace Brimhold.Game.Startup;

/// <summary>The settings of everything that opens and closes bundles.</summary>
public static class AssetBundleConfig
{
    public static ResourceLoadMode ResourceLoadMode = ResourceLoadMode.AssetBundle;

    /// <summary>Whether the store delivers the client in parts.</summary>
    public static bool BUseAAB;

    /// <summary>Whether the list of dependencies is read as text or as an object.</summary>
    public static bool BUseSBP;
}
