using System;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// Brings the open map its assets: counted ones from its own bundles or from any, and scene objects from the pool. Who has
/// loaded an asset gives it back under the same name. What arrives when the map is closed already calls nobody back.
/// </summary>
public class ResLoadManager : TSingleton<ResLoadManager>
{
    /// <summary>Opens a map. While one is open, nothing happens.</summary>
    public void InitMap(string idMap)
    {
    }

    /// <summary>Opens the bundles of the maps that complete this one. Either may be empty.</summary>
    public void InitMapPatchRes(string? patchCfgMapName, string? patchTexMapName)
    {
    }

    public void ClearPatchRes()
    {
    }

    /// <summary>From the configuration; the callback gets null when there is no such asset.</summary>
    public void LoadMapAssetAtPath(string name, Action<EngineObject?>? callback, ResourceLoadMethod method, Type? type) => callback?.Invoke(null);

    public void UnLoadConfigAsset(string name, EngineObject? asset)
    {
    }

    /// <summary>From the textures; the callback gets null when there is no such asset.</summary>
    public void LoadMapTextureAtPath(string name, Action<EngineObject?>? callback, ResourceLoadMethod method, Type? type) => callback?.Invoke(null);

    public void UnLoadTexturedAsset(string name, EngineObject? asset)
    {
    }

    /// <summary>From any bundle; the callback gets null when there is no such asset.</summary>
    public void LoadAssetAtPath<M>(string name, Action<M?>? callback, ResourceLoadMethod method) where M : EngineObject => callback?.Invoke(null);

    public void UnLoadCommonAsset(string name, EngineObject? asset)
    {
    }

    /// <summary>An instance of a template from the pool; the callback gets null when there is no such template.</summary>
    public void LoadAssetFromPool(string name, bool bAsync, Action<GameObject?>? callback) => callback?.Invoke(null);

    /// <summary>Gives an instance back to the pool.</summary>
    public void Recycle(GameObject? obj)
    {
    }

    public void release()
    {
    }
}
