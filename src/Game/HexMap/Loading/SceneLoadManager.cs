using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>Opens the bundle that a scene is in. It stays open until that of another scene is.</summary>
public class SceneLoadManager : TSingleton<SceneLoadManager>
{
    private ResourceLoader? loader;
    private AbstractResourceInfo? held;

    /// <summary>For the scene that was asked for last.</summary>
    public SceneOpening? Latest { get; private set; }

    /// <returns>Ends at once, unless the bundle must be downloaded first.</returns>
    public SceneOpening DynamicLoadScene(string sceneName)
    {
        var opening = Latest = new SceneOpening(this, sceneName);
        var runsBundles = AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle;
        if (!runsBundles)
        {
            Log.Warn("{0}DynamicLoadScene _bRunAssetBundle={1}", "[场景加载]", runsBundles);
            opening.End();
            return opening;
        }
        var next = ResourceLoader.Create();
        var bundle = $"scene/dynamicload/{sceneName}.bundle";
        next.LoadAssetbundle(bundle, info =>
        {
            if (info == null)
                Log.Error("{0}LoadAssetbundle null={1}", "[场景加载]", bundle);
            if (info == null || opening.IsOutdated)
                ResourceLoader.Destroy(next);
            else
                Hold(next, info);
            opening.End();
        }, ResourceLoadMethod.Sync);
        return opening;
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        Latest = null;
        held = null;
        ResourceLoader.Destroy(loader);
        loader = null;
    }

    private void Hold(ResourceLoader next, AbstractResourceInfo info)
    {
        // The old scene is on the screen until the new one has been built, so its bundle has been used until now.
        (held as AssetBundleInfo)?.UpdateLastUsedTime();
        ResourceLoader.Destroy(loader);
        (loader, held) = (next, info);
    }
}

/// <summary>A scene's bundle on its way. It ends when the bundle is open or can't be had.</summary>
public sealed class SceneOpening(SceneLoadManager manager, string sceneName) : Operation
{
    /// <summary>Another scene has been asked for since.</summary>
    public bool IsOutdated => manager.Latest?.SceneName != SceneName;

    private string SceneName { get; } = sceneName;

    internal void End() => Finish();
}
