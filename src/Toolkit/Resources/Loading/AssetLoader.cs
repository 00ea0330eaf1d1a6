using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.Ioc;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Holds the bundles of one owner, each once. Requests that can wait are served at the end of the frame, a limited number in each.
/// </summary>
public class AssetLoader : IAssetLoader
{
    private readonly Dictionary<string, AbstractResourceInfo> _abInfoDict = [];
    private readonly List<ReqInfo> m_vReqStack = [];
    private IAssetBundleService? _assetMgr;
    private IAssetLocalHelper? _assetHelper;
    private Routine? serving;

    /// <summary>Changes when the loader is cleared: what was asked for before gets null.</summary>
    private int _counter;

    private readonly record struct ReqInfo(
        string assetbundleName,
        Action<AbstractResourceInfo?> callback,
        bool bCacheABInfo,
        ResourceLoadMethod method,
        ResourceLoadType loadType,
        int ticket);

    public virtual void Init()
    {
        _assetMgr ??= IoCRepository.Instance.Get<IAssetBundleService>();
        _assetHelper ??= IoCRepository.Instance.Get<IAssetLocalHelper>();
    }

    public virtual void Clear()
    {
        _assetMgr = null;
        _assetHelper = null;
        foreach (var info in _abInfoDict.Values)
            info.Release();
        _abInfoDict.Clear();
        _counter++;
    }

    public virtual void LoadAsset(string name, Action<EngineObject?>? callback, ResourceLoadMethod method, Type? resType, ResourceLoadType loadType, int nPreloadCnt)
    {
        if (BundleOf(name) is not { } bundle)
        {
            callback?.Invoke(null);
            return;
        }
        _loadAssetBundle(bundle, info =>
        {
            if (info is null)
            {
                callback?.Invoke(null);
                return;
            }
            var ticket = _counter;
            info.LoadAsset(name, method, asset => callback?.Invoke(ticket == _counter ? asset : null), resType);
        }, true, method, loadType);
    }

    public virtual void LoadGameObject(string name, Action<GameObject?>? callback, ResourceLoadMethod method, ResourceLoadType loadType)
    {
        if (BundleOf(name) is not { } bundle)
        {
            if (_assetHelper is not null)
                MissingNames.Tell("asset", name);
            callback?.Invoke(null);
            return;
        }
        _loadAssetBundle(bundle, info =>
        {
            if (info is null)
            {
                callback?.Invoke(null);
                return;
            }
            info.Retain();
            info.LoadGameObject(name, method, instance =>
            {
                info.Release();
                callback?.Invoke(instance);
            });
        }, false, method, loadType);
    }

    public virtual void LoadAssetByOwner(string assetName, GameObject? owner, Action<EngineObject?>? callback, ResourceLoadMethod method, ResourceLoadType loadType, Type? resType)
    {
        if (owner == null || BundleOf(assetName) is not { } bundle)
        {
            callback?.Invoke(null);
            return;
        }
        _loadAssetBundle(bundle, info =>
        {
            if (info is null || owner == null)
            {
                callback?.Invoke(null);
                return;
            }
            info.Retain();
            info.LoadAssetByOwner(assetName, owner, method, asset =>
            {
                info.Release();
                callback?.Invoke(asset);
            });
        }, false, method, loadType);
    }

    public virtual void LoadAssetbundle(string assetbundleName, Action<AbstractResourceInfo?>? callback, ResourceLoadMethod method, ResourceLoadType loadType) =>
        _loadAssetBundle(assetbundleName, info => callback?.Invoke(info), true, method, loadType);

    public virtual void UnLoadAssetbundle(string assetbundleName)
    {
        if (m_vReqStack.Count > 0)
            m_vReqStack.RemoveAll(request => request.assetbundleName == assetbundleName);
        if (_abInfoDict.Remove(assetbundleName, out var info))
            info.Release();
    }

    public virtual void UnLoadAsset(EngineObject? asset)
    {
        if (asset != null && BundleOf(asset.Name) is { } bundle && _abInfoDict.TryGetValue(bundle, out var info))
            info.UnLoadeAsset(asset);
    }

    private string? BundleOf(string assetName) => _assetHelper is not null && _assetHelper.CheckAssetRes(assetName, out var entry) ? entry!.assetbundle : null;

    private void _loadAssetBundle(string name, Action<AbstractResourceInfo?> callback, bool hold, ResourceLoadMethod method, ResourceLoadType loadType)
    {
        var request = new ReqInfo(name, callback, hold, method, loadType, _counter);
        if (method != ResourceLoadMethod.ASync || !AssetPoolModule.bEnableMutiFrame || AssetPoolModule.assetPoolModule is not { } frames)
        {
            Serve(request);
            return;
        }
        m_vReqStack.Add(request);
        if (serving is not { IsDone: false })
            serving = frames.BeginCotoutine(ServeWaiting());
    }

    private IEnumerator ServeWaiting()
    {
        do
        {
            yield return WaitFrameEnd.Shared;
            for (var served = 0; served < AssetPoolModule.MutiFrameTaskCount && m_vReqStack.Count > 0; served++)
            {
                var request = m_vReqStack[0];
                m_vReqStack.RemoveAt(0);
                try
                {
                    Serve(request);
                }
                catch (Exception e)
                {
                    EngineLog.Exception(e, $"loading from the bundle {request.assetbundleName}");
                }
            }
        }
        while (m_vReqStack.Count > 0);
    }

    private void Serve(ReqInfo request)
    {
        var name = request.assetbundleName;
        if (string.IsNullOrEmpty(name) || _assetMgr is null || request.ticket != _counter)
        {
            request.callback(null);
            return;
        }
        if (_abInfoDict.TryGetValue(name, out var held))
        {
            if (!held.IsClosed)
            {
                request.callback(held);
                return;
            }
            _abInfoDict.Remove(name);
            held.Release();
        }
        _assetMgr.LoadAssetBundle(name, info =>
        {
            if (request.ticket != _counter)
                info = null;
            if (info is not null && request.bCacheABInfo && _abInfoDict.TryAdd(name, info))
                info.Retain();
            request.callback(info);
        }, request.method, request.loadType);
    }
}
