using System;
using System.Runtime.ExceptionServices;
using Brimhold.Engine;
using Quarn;
using Quarn.Base;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Opens one bundle: its own file first, then every bundle that it needs. It goes back to its pool by itself when it is done.
/// </summary>
public class AssetBundleLoader : IClear
{
    [Autowired] private IAssetBundleService _assetService = null!;
    [Autowired] private IAssetLocalHelper _assetHelper = null!;
    [Autowired] private IAssetsFileService _assetFileMgr = null!;

    private readonly LoadABCompleteNotifier onDependency;
    private int missingDepABCount;
    private AssetBundleInfo? _assetbundleInfo;

    /// <summary>The file is being read in the background.</summary>
    public BundleOperation? abRequest;
    public string AssetBundleName = "";
    public ResourceLoadMethod LoadMethod;
    public ResourceLoadType LoadType;
    public ResourceLoadState LoadState;

    /// <summary>Tells the module that the own file is open, or can't be opened.</summary>
    public LoadedABSelfCompleteNotifier? LoadSelfCompleteNotifier;

    /// <summary>Who waits for the bundle and all that it needs.</summary>
    public LoadABCompleteNotifier? LoadAllCompleteCallback;

    /// <summary>Who waits for the own file.</summary>
    public LoadABCompleteNotifier? LoadSelfCompleteCallback;

    public AssetBundleLoader() => onDependency = _onDepABLoadComplete;

    /// <summary>The record, once the own file is open.</summary>
    public AssetBundleInfo? ABInfo => _assetbundleInfo;

    public static AssetBundleLoader Create()
    {
        var loader = ClassPoolMgr.AutoCreate<AssetBundleLoader>();
        IocHelper.InjectIocContext(loader);
        return loader;
    }

    public static void Destroy(AssetBundleLoader? loader)
    {
        if (loader is null)
            return;
        // By itself, because pools that were reset meanwhile take nothing back and clear nothing.
        loader.Clear();
        ClassPoolMgr.Recycle(loader);
    }

    public void StartLoad()
    {
        if (LoadState != ResourceLoadState.None)
            return;
        LoadState = ResourceLoadState.Waiting;
        if (LoadMethod == ResourceLoadMethod.Sync)
            _loadAssetBundleSync();
        else
            _assetService.EnqueueLoader(this);
    }

    /// <summary>Begins to read the file in the background.</summary>
    /// <returns>false when there is no file; the loader is done then</returns>
    public bool StartRead()
    {
        LoadState = ResourceLoadState.Loading;
        if (FindFile() is { } path)
        {
            abRequest = Bundle.OpenAsync(path, (long)AssetBundleConfig.ENCRYPT_OFFSET);
            return true;
        }
        OnSelfABLoadComplete(null);
        return false;
    }

    /// <param name="bundle">null when it can't be opened</param>
    public void OnSelfABLoadComplete(Bundle? bundle)
    {
        abRequest = null;
        if (bundle is null && AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle)
        {
            Fail();
            return;
        }
        var info = _assetbundleInfo = _assetService.CreateAssetBundleInfo(AssetBundleName, bundle);
        info.UpdateLastUsedTime();
        info.LoadCompleteCallBack = LoadAllCompleteCallback;
        // Somebody may close the bundle before all that it needs is open; the record must not serve another one until then.
        info.Retain();
        LoadState = ResourceLoadState.SelfComplete;
        LoadSelfCompleteNotifier?.Invoke(AssetBundleName, this);
        var callers = LoadSelfCompleteCallback;
        LoadSelfCompleteCallback = null;
        try
        {
            Callers.Answer(callers, info);
        }
        finally
        {
            _loadDepAssetBundle();
        }
    }

    /// <summary>Gives up: everybody who waits gets null.</summary>
    public void Fail()
    {
        var callers = LoadSelfCompleteCallback + LoadAllCompleteCallback;
        // First, so that who asks again when he gets the answer begins a new load.
        LoadSelfCompleteNotifier?.Invoke(AssetBundleName, null);
        Destroy(this);
        Callers.Answer(callers, null);
    }

    public virtual void Clear()
    {
        // A file that is still being read would otherwise stay open for good.
        if (abRequest is not null)
            abRequest.completed += static read => ((BundleOperation)read).Bundle?.Unload(withObjects: true);
        abRequest = null;
        missingDepABCount = 0;
        _assetbundleInfo = null;
        AssetBundleName = "";
        LoadMethod = ResourceLoadMethod.Sync;
        LoadType = ResourceLoadType.NormalLoad;
        LoadState = ResourceLoadState.None;
        LoadSelfCompleteNotifier = null;
        LoadAllCompleteCallback = LoadSelfCompleteCallback = null;
    }

    /// <returns>null when there is none, or when assets don't come from bundles</returns>
    private string? FindFile()
    {
        if (AssetBundleConfig.ResourceLoadMode != ResourceLoadMode.AssetBundle)
            return null;
        var path = _assetFileMgr.GetAssetbundlePath(AssetBundleName);
        if (!string.IsNullOrEmpty(path))
            return Folders.Resolve(path);
        AssetBundleLogger.LogWar("There is no file for the bundle {0}", AssetBundleName);
        return null;
    }

    private void _loadAssetBundleSync()
    {
        // Another loader may have begun to read the file; asking for its bundle finishes that at once.
        var bundle = abRequest is not null ? abRequest.Bundle
            : FindFile() is { } path ? Bundle.Open(path, (long)AssetBundleConfig.ENCRYPT_OFFSET)
            : null;
        OnSelfABLoadComplete(bundle);
    }

    private void _loadDepAssetBundle()
    {
        var names = _assetHelper.GetAssetBundleDepInfo(AssetBundleName) ?? [];
        if (names.Length == 0)
        {
            _allABLoaderComplete();
            return;
        }
        missingDepABCount = names.Length;
        // The last answer may come within the last request, and then this loader may serve another bundle already.
        var (service, method) = (_assetService, LoadMethod);
        ExceptionDispatchInfo? failure = null;
        foreach (var name in names)
        {
            try
            {
                service.LoadAssetBundle(name, null, method, ResourceLoadType.NormalLoad, onDependency);
            }
            catch (Exception e)
            {
                Callers.Keep(ref failure, e);
            }
        }
        failure?.Throw();
    }

    /// <summary>A bundle that can't be opened is done without: what uses its assets finds null there.</summary>
    private void _onDepABLoadComplete(AssetBundleInfo? info)
    {
        if (info is not null && _assetbundleInfo is { IsClosed: false } own)
        {
            own.AddDependency(info);
            info.UpdateLastUsedTime();
        }
        if (--missingDepABCount == 0)
            _allABLoaderComplete();
    }

    private void _allABLoaderComplete()
    {
        var info = _assetbundleInfo!;
        Destroy(this);
        var closed = info.IsClosed;
        info.Release();
        if (closed)
            return;
        info.IsReady = true;
        info.LoadAssetBundleFinish();
    }
}
