/*
 * Ties a bundle's name to its open handle and a readiness flag. The three are plain public fields
 * that are set one by one, and nothing here keeps them in step with each other.
 */
using System;
using Brimhold.Engine;
using Quarn.Base;

namespace Brimhold.Game.Startup;

/// <summary>The record of one open bundle.</summary>
public class AssetBundleInfo : AbstractResourceInfo, IClear
{
    public string AssetBundleName = "";
    /// <summary>
    /// Null in a fresh record; assigning it leaves IsReady as it was, so whoever sets the one has
    /// to see to the other.
    /// </summary>
    public Bundle? Bundle;
    public bool IsReady;

    public override void Retain() => throw new NotImplementedException();
    public override void Release() => throw new NotImplementedException();
    public override void LoadGameObject(string assetName, ResourceLoadMethod method, Action<GameObject?>? callback) => throw new NotImplementedException();
    public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null) => throw new NotImplementedException();
    public override EngineObject? LoadAssetSync(string assetName, Type? resType = null) => throw new NotImplementedException();
    public override void LoadAssetByOwner(string assetName, GameObject? owner, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null) => throw new NotImplementedException();
    public override void LoadAllAsset(ResourceLoadMethod method, Action<EngineObject[]?>? callback) => throw new NotImplementedException();
    public override void UnLoadeAsset(EngineObject? asset) => throw new NotImplementedException();
    public virtual void Clear() => throw new NotImplementedException();
}

public class AssetRequest : IClear
{
    public void Clear() => throw new NotImplementedException();
}

/// <summary>
/// Has no state of its own; AssetBundleModule accepts it in EnqueueLoader, as it accepts an
/// AssetRequest in AddRequestToList.
/// </summary>
public class AssetBundleLoader : IClear
{
    public void Clear() => throw new NotImplementedException();
}
