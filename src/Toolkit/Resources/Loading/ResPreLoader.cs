using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Resources;

/// <summary>Holds the loader that the whole game shares, and prepares the shaders before the game core is built.</summary>
public static class ResPreLoader
{
    private const string ShaderBundle = "shader.bundle";

    private static ResourceLoader? _goLoader;

    static ResPreLoader() => GameSession.Ending += Destroy;

    public static ResourceLoader goLoader => _goLoader ??= ResourceLoader.Create();

    public static void RunGame()
    {
        if (AssetBundleConfig.ResourceLoadMode != ResourceLoadMode.AssetBundle)
        {
            IGameRoot.Running?.RunGame();
            return;
        }
        goLoader.LoadAssetbundle(ShaderBundle, OnShaderBundle, ResourceLoadMethod.ASync, ResourceLoadType.PermanentLoad);
    }

    public static void Destroy()
    {
        if (_goLoader != null)
            ResourceLoader.Destroy(_goLoader);
        _goLoader = null;
    }

    private static void OnShaderBundle(AbstractResourceInfo? info)
    {
        if (info == null)
        {
            IGameRoot.Running?.TellMissing(ShaderBundle);
            return;
        }
        (info.LoadAssetSync("ShaderVariants") as ShaderVariants)?.WarmUp();
        IGameRoot.Running?.RunGame();
    }
}
