/*
 * Opens bundles, shares one load among those who ask for the same name, and watches over what is
 * open. A request is answered from an open bundle, joined to a pending load, or given a new
 * loader, which may first wait for a download. When the loader reports back, the name leaves the
 * pending dictionary and, on success, enters the open one of its load type. OnInit must run before
 * OnStart, which makes the queues; OnUpdate then drives queues, asset requests and recycling until
 * OnEnd empties everything.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Memory;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Owns every bundle that the client has open. A bundle is either being opened, or open under exactly one load type, or closed.
/// </summary>
public partial class AssetBundleModule : UpdateModule, IAssetBundleService
{
    [Autowired] private IAssetsFileService _assetFileMgr = null!;

    private readonly Dictionary<string, AssetBundleLoader> _loadingABTaskDict = [];
    private readonly List<AssetBundleASyncQueue> _assetBundleAsyncQueueList = [];
    private readonly List<AssetRequest> _loadingAssetRequest = [];
    private IAssetLocalHelper _assetHelper = null!;

    public IReadOnlyList<AssetBundleASyncQueue> AssetBundleAsyncQueueList => _assetBundleAsyncQueueList;

    /// <summary>The bundles whose own file isn't open yet.</summary>
    public IReadOnlyDictionary<string, AssetBundleLoader> LoadingABTaskDict => _loadingABTaskDict;

    public virtual void ReloadAssetBundleResInfo()
    {
        // After an update there may be newer files; a bundle that is in use stays as it is until it is closed.
        CleanMemory();
        _assetHelper.LoadGameBundleRes();
        _assetHelper.LoadAllAssetDependenInfo();
    }

    public virtual void LoadAssetBundle(
        string assetBundleName,
        LoadABCompleteNotifier? completeNotifier,
        ResourceLoadMethod method = ResourceLoadMethod.ASync,
        ResourceLoadType loadType = ResourceLoadType.NormalLoad,
        LoadABCompleteNotifier? selfCompleteCallback = null)
    {
        // Once the module has ended nobody would close the bundle again.
        if (string.IsNullOrEmpty(assetBundleName) || !Started)
        {
            completeNotifier?.Invoke(null);
            selfCompleteCallback?.Invoke(null);
            return;
        }
        // The test takes the name as given, before CheckAssetbundleName may change it, and
        // overrides what the caller asked for.
        if (_assetHelper.IsPerAssetBundleByName(assetBundleName))
            loadType = ResourceLoadType.PermanentLoad;
        if (AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle)
            assetBundleName = _assetFileMgr.CheckAssetbundleName(assetBundleName);

        if (TryGetLoadedABType(assetBundleName, out var openAs, out var info))
        {
            // A request only raises the type of an open bundle: NormalLoad asked for as
            // PermanentLoad moves, while the reverse leaves it where it is.
            if (openAs < loadType)
                Move(info, openAs, loadType);
            // A Sync caller has the needed bundles requested at once. If an answer on the way
            // closes this bundle, info becomes null and both callbacks get null.
            if (!info.IsReady && method == ResourceLoadMethod.Sync && completeNotifier is not null && !HurryNeeded(info))
                info = null;
            if (info is null or { IsReady: true })
                completeNotifier?.Invoke(info);
            else
                info.LoadCompleteCallBack = Callers.Join(info.LoadCompleteCallBack, completeNotifier);
            selfCompleteCallback?.Invoke(info);
        }
        else if (_loadingABTaskDict.TryGetValue(assetBundleName, out var pending))
        {
            JoinPending(pending, completeNotifier, method, loadType, selfCompleteCallback);
        }
        else
        {
            var loader = AddLoader(assetBundleName, method, loadType);
            loader.LoadAllCompleteCallback = completeNotifier;
            loader.LoadSelfCompleteCallback = selfCompleteCallback;
            var isOutdated = _assetFileMgr.IsNeedUpdateAssetbundle(assetBundleName);
            if (isOutdated && method == ResourceLoadMethod.Sync && _assetFileMgr.GetAssetbundlePath(assetBundleName).Length > 0)
            {
                // Who can't wait gets the old file, and the next one the new.
                _assetFileMgr.CheckAndCacheAssetbundle(assetBundleName, null);
                loader.StartLoad();
            }
            else if (isOutdated)
            {
                // Set before the request goes out, because _netDownAssetbundleCallback drops an
                // answer for a loader in another state. A Sync request without an old file comes
                // here too, and waits as ASync.
                loader.LoadState = ResourceLoadState.DownLoad;
                loader.LoadMethod = ResourceLoadMethod.ASync;
                _assetFileMgr.CheckAndCacheAssetbundle(assetBundleName, _netDownAssetbundleCallback);
            }
            else
            {
                loader.StartLoad();
            }
        }
    }

    public virtual void AddRequestToList(AssetRequest request) => _loadingAssetRequest.Add(request);

    public virtual AssetBundleInfo CreateAssetBundleInfo(string assetBundleName, Bundle? bundle)
    {
        var info = AssetBundleInfo.Create();
        info.AssetBundleName = assetBundleName;
        info.Bundle = bundle;
        info.OnAssetBundleUnloaderCallback = _onAssetBundleUnload;
        return info;
    }

    public virtual void EnqueueLoader(AssetBundleLoader loader)
    {
        // Needs at least one queue, so it works only between OnStart and OnEnd. On a tie the
        // earlier queue wins: counts 2, 1, 1 give the second.
        var least = _assetBundleAsyncQueueList[0];
        foreach (var queue in _assetBundleAsyncQueueList)
        {
            if (queue.GetLoaderCount() < least.GetLoaderCount())
                least = queue;
        }
        least.EnqueueLoader(loader);
    }

    /// <summary>Cancels the opening of the asset's bundle, if reading it has not begun; all who wait for it get null.</summary>
    public bool StopLoadAssetBundle(string assetName)
    {
        if (!_assetHelper.CheckAssetRes(assetName, out var entry))
            return false;
        var bundleName = _assetFileMgr.CheckAssetbundleName(entry!.assetbundle);
        return _assetBundleAsyncQueueList.Exists(queue => queue.StopLoadAssetBundle(bundleName));
    }

    protected override void OnInit()
    {
        IoCRepository.Instance.Bind<IAssetBundleService>(this);
        var helper = (AssetLocalHelper)IoCRepository.Instance.Create(typeof(IAssetLocalHelper), typeof(AssetLocalHelper));
        helper.Content = this;
        _assetHelper = helper;
        AssetBundleConfig.LoadConfig();
        MemoryMonitor.RegisterClean(CleanMemory);
        MemoryMonitor.RegisterPrint(ShowDetailMemory);
    }

    protected override void OnStart()
    {
        for (var i = 0; i < AssetBundleConfig.MaxmumAsyncCoroutine; i++)
        {
            var queue = new AssetBundleASyncQueue();
            queue.StartABAsyncLoad();
            _assetBundleAsyncQueueList.Add(queue);
        }
        ReloadAssetBundleResInfo();
    }

    protected override void OnUpdate(float deltaTime)
    {
        // By index: answers may load more, or end the module.
        for (var i = 0; i < _assetBundleAsyncQueueList.Count; i++)
            _assetBundleAsyncQueueList[i].Update(deltaTime);
        // No step in the header: removing an entry moves the next one to index i.
        for (var i = 0; i < _loadingAssetRequest.Count;)
        {
            var request = _loadingAssetRequest[i];
            // A null request counts as finished, so such an entry is answered in this frame.
            if (request.request is { IsDone: false })
            {
                i++;
                continue;
            }
            // It leaves the list before it answers: an answer that ends the module then can't have
            // OnEnd destroy it as well, and one that throws isn't asked again in the next frame.
            _loadingAssetRequest.RemoveAt(i);
            try
            {
                request.IsDone();
            }
            finally
            {
                AssetRequest.Destroy(request);
            }
        }
        _checkUnuseAssetBundle(deltaTime);
    }

    protected override void OnEnd()
    {
        // With no bundle named as used, all that are open get closed, even those still held.
        CloseExcept([]);
        var requests = _loadingAssetRequest.ToArray();
        _loadingAssetRequest.Clear();
        foreach (var request in requests)
            AssetRequest.Destroy(request);
        foreach (var loader in _loadingABTaskDict.Values)
            AssetBundleLoader.Destroy(loader);
        _loadingABTaskDict.Clear();
        foreach (var queue in _assetBundleAsyncQueueList)
            queue.Clear();
        _assetBundleAsyncQueueList.Clear();
    }

    protected override void OnDispose()
    {
        MemoryMonitor.UnRegisterClean(CleanMemory);
        MemoryMonitor.UnRegisterPrint(ShowDetailMemory);
        IoCRepository.Instance.UnBind<IAssetBundleService>();
        IoCRepository.Instance.UnBind<IAssetLocalHelper>();
        IoCRepository.Instance.UnBind<AssetBundleModule>();
    }

    /// <summary>
    /// Registers the loader without starting it. The indexer replaces an entry of the same name,
    /// which JoinPending relies on.
    /// </summary>
    private AssetBundleLoader AddLoader(string name, ResourceLoadMethod method, ResourceLoadType loadType)
    {
        var loader = AssetBundleLoader.Create();
        loader.AssetBundleName = name;
        loader.LoadMethod = method;
        loader.LoadType = loadType;
        loader.LoadSelfCompleteNotifier = _onABLoadCompleteNotifier;
        _loadingABTaskDict[name] = loader;
        return loader;
    }

    /// <summary>The last request decides the load type. One that can't wait takes the load over from the queue.</summary>
    private void JoinPending(
        AssetBundleLoader loader,
        LoadABCompleteNotifier? completeNotifier,
        ResourceLoadMethod method,
        ResourceLoadType loadType,
        LoadABCompleteNotifier? selfCompleteCallback)
    {
        AssetBundleLoader? hasty = null;
        if (loader.LoadState == ResourceLoadState.Cancel)
            loader.LoadState = ResourceLoadState.Waiting;
        // A download can't be hurried, so a Sync request just joins it. Otherwise a new loader
        // replaces this one in the dictionary and takes over its callers.
        if (loader.LoadState != ResourceLoadState.DownLoad && method == ResourceLoadMethod.Sync)
        {
            hasty = AddLoader(loader.AssetBundleName, method, loadType);
            hasty.LoadSelfCompleteCallback = loader.LoadSelfCompleteCallback;
            hasty.LoadAllCompleteCallback = loader.LoadAllCompleteCallback;
            // The read under way changes hands instead of being shared, so that only one loader
            // finishes it.
            hasty.abRequest = loader.abRequest;
            loader.abRequest = null;
            loader.LoadState = ResourceLoadState.None;
            loader = hasty;
        }
        // Unlike an open bundle, a pending PreLoad asked for as NormalLoad becomes NormalLoad.
        // Those the helper calls permanent stay so, since LoadAssetBundle sets their type at every
        // request.
        loader.LoadType = loadType;
        loader.LoadAllCompleteCallback = Callers.Join(loader.LoadAllCompleteCallback, completeNotifier);
        loader.LoadSelfCompleteCallback = Callers.Join(loader.LoadSelfCompleteCallback, selfCompleteCallback);
        // Started last, with the new callers already joined. A loader that was not replaced isn't
        // started again.
        hasty?.StartLoad();
    }

    /// <summary>The bundle's own file is open, and what it needs is being read in the background: that can't wait any longer.</summary>
    /// <returns>false when somebody who was answered meanwhile has closed the bundle</returns>
    private bool HurryNeeded(AssetBundleInfo info)
    {
        // Held meanwhile, because answers given during the loads may close unused bundles. A
        // forced close still gets through, hence the check of IsClosed.
        info.Retain();
        // No notifier is passed, so a needed bundle that is open but not ready doesn't lead back
        // here; two that need each other would otherwise recurse for ever. One under download
        // isn't hurried, so the caller tests IsReady again.
        foreach (var name in _assetHelper.GetAssetBundleDepInfo(info.AssetBundleName) ?? [])
            LoadAssetBundle(name, null, ResourceLoadMethod.Sync);
        var isOpen = !info.IsClosed;
        info.Release();
        return isOpen;
    }

    private void _onABLoadCompleteNotifier(string name, AssetBundleLoader? loader)
    {
        // The name leaves the pending ones even when the load failed, so that the next request
        // tries anew. A name that isn't pending is ignored.
        if (!_loadingABTaskDict.Remove(name) || loader?.ABInfo is not { } info)
            return;
        // LoadType is read only now, as JoinPending may have changed it. Add throws on a name
        // already open, which LoadAssetBundle avoids by looking among the open ones first.
        _allLoadedABInfoDict[(int)loader.LoadType].Add(name, info);
        AssetBundleLogger.Log("Opened the bundle {0} as {1}", name, loader.LoadType);
        if (AssetBundleConfig.AssetbundleAnalysisSwitch)
            AssetBundleAnalysis.Instance.AddAssetBundleLoadTimes(name);
    }

    private void _netDownAssetbundleCallback(string name, bool ok)
    {
        // An answer may come after OnEnd has cleared the pending loads; it then finds no loader
        // and is dropped.
        if (!_loadingABTaskDict.TryGetValue(name, out var loader) || loader.LoadState != ResourceLoadState.DownLoad)
            return;
        if (!ok)
        {
            loader.Fail();
            return;
        }
        loader.LoadState = ResourceLoadState.None;
        loader.StartLoad();
    }

    private void _onAssetBundleUnload(AssetBundleInfo? info)
    {
        // Only reports. Close takes the bundle out of its dictionary before it disposes of it.
        AssetBundleLogger.Log("Closed the bundle {0}", info!.AssetBundleName);
        if (AssetBundleConfig.AssetbundleAnalysisSwitch)
            AssetBundleAnalysis.Instance.AddAssetBundleUnloadTimes(info.AssetBundleName);
    }
}
