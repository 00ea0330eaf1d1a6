using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>Lends instances of templates by name and keeps those that come back for the next who asks.</summary>
public interface IAssetPoolService
{
    /// <summary>Like <see cref="RequestAsset"/>, but only a few of these are served at the same time.</summary>
    void RequestAssetAcrossFrames(string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null);

    /// <param name="eLoadType"><see cref="ResourceLoadType.PreLoad"/> fills the pool and lends nothing.</param>
    /// <param name="nPreloadCnt">How many instances a filled pool has.</param>
    void RequestAsset(
        string name,
        bool bAsync,
        Action<EngineObject?>? callback,
        Type? type = null,
        ResourceLoadType eLoadType = ResourceLoadType.NormalLoad,
        int nPreloadCnt = 1);

    /// <summary>Takes an idle object out of its pool for good; null when there is none.</summary>
    GameObject? PopPreloadGO(string name);

    /// <summary>Gives an object back.</summary>
    void RecyleAsset(EngineObject? obj);

    /// <summary>Tells that the borrower ends the object itself.</summary>
    /// <returns>whether it came from a pool</returns>
    bool DeleteByOutSide(EngineObject? obj);
}
