using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>Opens the bundle that a scene is in. The bundle stays open until the next scene's one is wanted.</summary>
public class SceneLoadManager : TSingleton<SceneLoadManager>
{
    private ResourceLoader? loader;

    public void DynamicLoadScene(string sceneName)
    {
        var runsBundles = AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle;
        if (!runsBundles)
        {
            Log.Warn("{0}DynamicLoadScene _bRunAssetBundle={1}", "[场景加载]", runsBundles);
            return;
        }
        if (loader == null)
        {
            loader = ResourceLoader.Create();
        }
        else
        {
            loader.Clear();
            loader.Init();
        }
        var bundle = $"scene/dynamicload/{sceneName}.bundle";
        loader.LoadAssetbundle(bundle, info =>
        {
            if (info == null)
                Log.Error("{0}LoadAssetbundle null={1}", "[场景加载]", bundle);
        }, ResourceLoadMethod.Sync);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        ResourceLoader.Destroy(loader);
        loader = null;
    }
}
