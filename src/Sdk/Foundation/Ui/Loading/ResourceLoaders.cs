using System.Linq;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Loads what comes with the program, from a folder.</summary>
public class ResourceAssetLoader(string resourcePath) : IORNAssetLoader
{
    private const string TAG = "ResourceAssetLoader";

    private readonly ResourceFolder folder = new(resourcePath);

    public virtual T? LoadAsset<T>(string relativePath) where T : EngineObject
    {
        var path = folder.PathOf(relativePath);
        FoundationLog.Debug(TAG, "LoadAsset " + path);
        var asset = BuiltIn.Load<T>(path);
        if (!asset)
            FoundationLog.Warn(TAG, $"Can't load {path} from Resource.");
        return asset;
    }
}

/// <summary>Takes templates from what comes with the program.</summary>
public class ResourcePrefabLoader(string resourcePath) : IPrefabLoader
{
    private const string TAG = "ResourcePrefabLoader";

    private readonly ResourceFolder folder = new(resourcePath);

    public virtual GameObject? LoadPrefab(GameObject parentNode, string prefabRelativePath)
    {
        var path = folder.PathOf(prefabRelativePath);
        if (BuiltIn.Load<GameObject>(path) is { } template)
            return EngineObject.Copy(template, parentNode.Transform);
        FoundationLog.Warn(TAG, $"Can't load {path} from Resource.");
        return null;
    }
}

/// <summary>Takes templates that the game has placed in its scene, by their names.</summary>
public class ScenePrefabLoader : IPrefabLoader
{
    private const string TAG = "ScenePrefabLoader";

    private readonly GameObject? rootObject;

    /// <param name="uiResourcePathRelativeToResources">Without a meaning here.</param>
    public ScenePrefabLoader(GameObject? rootObject, string? uiResourcePathRelativeToResources) => this.rootObject = rootObject;

    public virtual GameObject? LoadPrefab(GameObject parentNode, string prefabRelativePath)
    {
        if (rootObject == null)
        {
            FoundationLog.Error(TAG, "LoadPrefab not Initialized.");
            return null;
        }
        FoundationLog.Debug(TAG, "LoadPrefab " + prefabRelativePath);
        return rootObject.GetComponentsInChildren<Transform>(true).FirstOrDefault(at => at.Name == prefabRelativePath) is { } template
            ? EngineObject.Copy(template.GameObject, parentNode.Transform)
            : null;
    }
}

/// <summary>Joins a folder and a path with exactly one slash, however they are written.</summary>
internal sealed class ResourceFolder(string path)
{
    private readonly string path = path.Trim('/');

    public string PathOf(string relativePath) => $"{path}/{relativePath.TrimStart('/')}".TrimStart('/');
}
