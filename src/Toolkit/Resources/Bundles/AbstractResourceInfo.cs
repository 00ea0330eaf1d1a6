using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>An open bundle as its users see it. What can't be loaded answers null.</summary>
public abstract class AbstractResourceInfo
{
    /// <summary>Keeps the bundle open until <see cref="Release"/>.</summary>
    public abstract void Retain();
    public abstract void Release();

    /// <summary>Makes an instance of a template; the bundle stays open as long as the instance lives.</summary>
    public abstract void LoadGameObject(string assetName, ResourceLoadMethod method, Action<GameObject?>? callback);
    public abstract void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null);
    public abstract EngineObject? LoadAssetSync(string assetName, Type? resType = null);

    /// <summary>The bundle stays open as long as the owner lives. Without an owner nothing happens.</summary>
    public abstract void LoadAssetByOwner(string assetName, GameObject? owner, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null);
    public abstract void LoadAllAsset(ResourceLoadMethod method, Action<EngineObject[]?>? callback);

    /// <summary>Ends one loaded asset: all references to it equal null then. Templates stay.</summary>
    public abstract void UnLoadeAsset(EngineObject? asset);

    /// <summary>The bundle was closed although somebody held it. Who does must let go of it and ask anew.</summary>
    public abstract bool IsClosed { get; }
}
