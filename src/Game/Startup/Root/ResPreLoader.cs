using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Holds the loader that the whole game shares, and prepares the shaders before the game core is built.</summary>
public static class ResPreLoader
{
    private static ResourceLoader? _goLoader;

    public static ResourceLoader goLoader => _goLoader ??= ResourceLoader.Create();

    public static void RunGame()
    {
        if (AssetBundleConfig.ResourceLoadMode != ResourceLoadMode.AssetBundle)
        {
            GameMain.Instance.RunGame();
            return;
        }
        goLoader.LoadAssetbundle("shader.bundle", OnShaderBundle, ResourceLoadMethod.ASync, ResourceLoadType.PermanentLoad);
    }

    public static void Destroy()
    {
        if (_goLoader != null)
            ResourceLoader.Destroy(_goLoader);
        _goLoader = null;
    }

    private static void OnShaderBundle(AbstractResourceInfo? info)
    {
    }
}
