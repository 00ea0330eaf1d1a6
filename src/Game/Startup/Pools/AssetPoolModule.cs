using System;
using System.Collections;
using Brimhold.Engine;
using Quarn.Modular;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Startup;

/// <summary>Keeps a pool of instances for each template that was asked for.</summary>
public class AssetPoolModule : UpdateModule, IAssetPoolService
{
    /// <summary>The running module.</summary>
    public static AssetPoolModule? assetPoolModule { get; private set; }

    /// <summary>Far below the scenes; idle objects hang there.</summary>
    public GameObject? assetPoolRoot => null;

    protected override void OnInit()
    {
        assetPoolModule = this;
        IoCRepository.Instance.Bind<IAssetPoolService>(this);
    }

    protected override void OnDispose()
    {
        IoCRepository.Instance.UnBind<IAssetPoolService>();
        assetPoolModule = null;
    }

    public virtual void RequestAssetAcrossFrames(string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null) => throw new NotImplementedException();

    public virtual void RequestAsset(
        string name,
        bool bAsync,
        Action<EngineObject?>? callback,
        Type? type = null,
        ResourceLoadType eLoadType = ResourceLoadType.NormalLoad,
        int nPreloadCnt = 1) => throw new NotImplementedException();

    public virtual GameObject? PopPreloadGO(string name) => throw new NotImplementedException();
    public virtual void RecyleAsset(EngineObject? obj) => throw new NotImplementedException();
    public virtual bool DeleteByOutSide(EngineObject? obj) => throw new NotImplementedException();

    /// <summary>Seconds after which an idle object may be destroyed.</summary>
    public void SetPoolDestroyTime(float time) => throw new NotImplementedException();
    public void ResetPoolDestroyTime() => throw new NotImplementedException();

    /// <returns>null when the module has no root</returns>
    public Routine? BeginCotoutine(IEnumerator routine) => throw new NotImplementedException();
    public bool IsAssetExist(string name) => throw new NotImplementedException();
}
