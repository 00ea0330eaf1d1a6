using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>What a <see cref="ResourceLoader"/> works with; its operations are described there.</summary>
public interface IAssetLoader
{
    void Init();
    void Clear();
    void LoadAsset(string name, Action<EngineObject?>? callback, ResourceLoadMethod method, Type? resType, ResourceLoadType loadType, int nPreloadCnt);
    void LoadGameObject(string name, Action<GameObject?>? callback, ResourceLoadMethod method, ResourceLoadType loadType);
    void LoadAssetByOwner(string assetName, GameObject? owner, Action<EngineObject?>? callback, ResourceLoadMethod method, ResourceLoadType loadType, Type? resType);
    void LoadAssetbundle(string assetbundleName, Action<AbstractResourceInfo?>? callback, ResourceLoadMethod method, ResourceLoadType loadType);
    void UnLoadAssetbundle(string assetbundleName);
    void UnLoadAsset(EngineObject? asset);
}
