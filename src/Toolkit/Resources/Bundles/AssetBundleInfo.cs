using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Quarn;
using Quarn.Base;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// The record of one open bundle: who keeps it open, the bundles that it needs, and what has been loaded from it. It stays open
/// while it is retained or one of its owners lives. Assets that nobody uses can go before: the record doesn't keep them.
/// </summary>
public class AssetBundleInfo : AbstractResourceInfo, IClear
{
    [Autowired] private IAssetBundleService _assetService = null!;

    private readonly Dictionary<string, AssetBundleInfo> _depAssetBundleInfoDict = [];
    private readonly Dictionary<string, WeakReference<EngineObject>> _loadedAssetMap = [];
    private readonly List<WeakReference<EngineObject>> _referenceOwnerList = [];

    /// <summary>Who waits for an asset that is being loaded, by its name.</summary>
    private readonly Dictionary<string, Action<EngineObject?>?> _loadingActionDict = [];
    private Action<EngineObject[]?>? _loadingAllCallBack;
    private bool isLoadingAll;

    /// <summary>Everything that the bundle has, once it has been loaded.</summary>
    private WeakReference<EngineObject>[]? allAssets;
    private int _counter;
    private int pruneOwnersAt;
    private bool isClosed;

    /// <summary>Told when the bundle is closed.</summary>
    public LoadABCompleteNotifier? OnAssetBundleUnloaderCallback;

    /// <summary>Who waits for the bundles that this one needs.</summary>
    public LoadABCompleteNotifier? LoadCompleteCallBack;

    /// <summary>The file's name, with its variant.</summary>
    public string AssetBundleName = "";
    public Bundle? Bundle;

    /// <summary>In seconds of game time.</summary>
    public float LastUseTime;

    /// <summary>This bundle and all that it needs are open.</summary>
    public bool IsReady;

    public int RefCount { get; private set; }

    /// <summary>A copy: what is still there of all that was loaded, by name.</summary>
    public IReadOnlyDictionary<string, EngineObject> LoadedAssetMap =>
        _loadedAssetMap.Keys.Where(name => Known(name) is not null).ToDictionary(name => name, name => Known(name)!);

    public IReadOnlyList<WeakReference<EngineObject>> ReferenceOwnerList => _referenceOwnerList;

    /// <summary>The open bundles without which this one would be incomplete.</summary>
    public IReadOnlyCollection<AssetBundleInfo> Needed => _depAssetBundleInfoDict.Values;

    /// <summary>Somebody waits for an asset.</summary>
    public bool IsAwaited => isLoadingAll || _loadingActionDict.Count > 0;

    public override bool IsClosed => isClosed;

    private bool CanLoad => IsReady && (Bundle != null || AssetBundleConfig.ResourceLoadMode != ResourceLoadMode.AssetBundle);

    public static AssetBundleInfo Create()
    {
        var info = ClassPoolMgr.AutoCreate<AssetBundleInfo>();
        IocHelper.InjectIocContext(info);
        return info;
    }

    public static void Destroy(AssetBundleInfo? info)
    {
        if (info is not null)
            ClassPoolMgr.Recycle(info);
    }

    public override void Retain() => RefCount++;

    public override void Release()
    {
        if (RefCount == 0)
            return;
        RefCount--;
        if (isClosed)
            DestroyIfFree();
    }

    /// <summary>Whether nobody needs the bundle any more.</summary>
    /// <param name="holders">So many of those who hold it don't count.</param>
    public bool IsUnused(int holders = 0) => IsReady && RefCount <= holders && _updateOwnerReference() == 0;

    public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null)
    {
        if (!CanLoad)
        {
            callback?.Invoke(null);
            return;
        }
        if (Known(assetName) is { } known)
        {
            callback?.Invoke(OfKind(known, assetName, resType));
            return;
        }
        if (_loadingActionDict.TryGetValue(assetName, out var waiting))
        {
            _loadingActionDict[assetName] = waiting + (resType is null ? callback : asset => callback?.Invoke(OfKind(asset, assetName, resType)));
            return;
        }
        _loadingActionDict.Add(assetName, callback);
        var type = resType ?? typeof(EngineObject);
        if (method == ResourceLoadMethod.Sync)
        {
            _loadAssetCallBack(assetName, Bundle?.Load(assetName, type), _counter);
            return;
        }
        var request = AssetRequest.Create();
        request.name = assetName;
        request.ticket = _counter;
        request.request = Bundle?.LoadAsync(assetName, type);
        request.callBack = _loadAssetCallBack;
        _assetService.AddRequestToList(request);
    }

    public override EngineObject? LoadAssetSync(string assetName, Type? resType = null)
    {
        if (!CanLoad)
            return null;
        if (Known(assetName) is { } known)
            return OfKind(known, assetName, resType);
        var asset = Bundle?.Load(assetName, resType ?? typeof(EngineObject));
        _loadAssetCallBack(assetName, asset, _counter);
        return asset;
    }

    public override void LoadGameObject(string assetName, ResourceLoadMethod method, Action<GameObject?>? callback) =>
        LoadAsset(assetName, method, asset =>
        {
            var instance = asset is GameObject template && template != null ? EngineObject.Copy(template) : null;
            _retainOwner(instance);
            callback?.Invoke(instance);
        }, typeof(GameObject));

    public override void LoadAssetByOwner(string assetName, GameObject? owner, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null)
    {
        if (owner == null)
            return;
        LoadAsset(assetName, method, asset =>
        {
            if (owner == null)
                asset = null;
            if (asset != null)
                _retainOwner(owner);
            callback?.Invoke(asset);
        }, resType);
    }

    public override void LoadAllAsset(ResourceLoadMethod method, Action<EngineObject[]?>? callback)
    {
        if (!CanLoad)
        {
            callback?.Invoke(null);
            return;
        }
        if (allAssets?.Select(Alive).ToArray() is { } all && !all.Contains(null))
        {
            callback?.Invoke(all!);
            return;
        }
        _loadingAllCallBack += callback;
        if (isLoadingAll)
            return;
        isLoadingAll = true;
        if (method == ResourceLoadMethod.Sync || Bundle is null)
        {
            _loadAllAssetCallBack(Bundle?.LoadAll(), _counter);
            return;
        }
        var request = AssetRequest.Create();
        request.name = AssetBundleName;
        request.ticket = _counter;
        request.request = Bundle.LoadAllAsync();
        request.callBackEx = _loadAllAssetCallBack;
        _assetService.AddRequestToList(request);
    }

    public override void UnLoadeAsset(EngineObject? asset)
    {
        if (asset == null || asset is GameObject)
            return;
        _loadedAssetMap.Remove(asset.Name);
        allAssets = null;
        Bundle?.Release(asset);
    }

    /// <returns>false when it is held already</returns>
    public bool AddDependency(AssetBundleInfo? depInfo)
    {
        if (depInfo is null || ReferenceEquals(depInfo, this) || !_depAssetBundleInfoDict.TryAdd(depInfo.AssetBundleName, depInfo))
            return false;
        depInfo.Retain();
        return true;
    }

    public void LoadAssetBundleFinish()
    {
        var callers = LoadCompleteCallBack;
        LoadCompleteCallBack = null;
        // The first who is answered may have everything closed that nobody uses yet.
        Retain();
        try
        {
            Callers.Answer(callers, this);
        }
        finally
        {
            Release();
        }
    }

    public void UpdateLastUsedTime() => LastUseTime = (float)Time.GameTime;

    /// <summary>Closes the bundle. Everything that was loaded from it equals null then, and who still waits for an asset gets null.</summary>
    public void Dispose()
    {
        IsReady = false; // who asks again when he gets his answer gets null, too
        foreach (var needed in _depAssetBundleInfoDict.Values)
            needed.Release();
        _depAssetBundleInfoDict.Clear();
        Action<EngineObject?>? waiting = null;
        foreach (var callers in _loadingActionDict.Values)
            waiting += callers;
        _loadingActionDict.Clear();
        if (_loadingAllCallBack is { } waitingForAll)
            waiting += _ => Callers.Answer(waitingForAll, null);
        _loadingAllCallBack = null;
        try
        {
            Callers.Answer(waiting, null);
        }
        finally
        {
            Bundle?.Unload(withObjects: true);
            Bundle = null;
            OnAssetBundleUnloaderCallback?.Invoke(this);
            OnAssetBundleUnloaderCallback = null;
            isClosed = true;
            DestroyIfFree();
        }
    }

    public virtual void Clear()
    {
        _assetService = null!;
        _depAssetBundleInfoDict.Clear();
        _loadedAssetMap.Clear();
        _referenceOwnerList.Clear();
        _loadingActionDict.Clear();
        _loadingAllCallBack = null;
        allAssets = null;
        isLoadingAll = IsReady = isClosed = false;
        OnAssetBundleUnloaderCallback = LoadCompleteCallBack = null;
        AssetBundleName = "";
        Bundle = null;
        LastUseTime = 0;
        RefCount = pruneOwnersAt = 0;
        _counter++;
    }

    /// <summary>The record serves another bundle only when its last holder has let go of it.</summary>
    private void DestroyIfFree()
    {
        if (RefCount == 0)
            Destroy(this);
    }

    private static EngineObject? Alive(WeakReference<EngineObject> held) => held.TryGetTarget(out var asset) && asset != null ? asset : null;

    private EngineObject? Known(string assetName) => _loadedAssetMap.TryGetValue(assetName, out var held) ? Alive(held) : null;

    /// <summary>
    /// A picture is there as a texture and as a sprite, a model as a template and as a mesh. Only one of them is remembered by
    /// the name, but whoever asks for the other gets it.
    /// </summary>
    private EngineObject? OfKind(EngineObject? asset, string name, Type? wanted) =>
        wanted is null || wanted.IsInstanceOfType(asset) ? asset : Bundle?.Load(name, wanted) ?? asset;

    private void _loadAssetCallBack(string name, EngineObject? asset, int ticket)
    {
        if (ticket != _counter)
            return;
        if (asset != null)
        {
            UpdateLastUsedTime();
            Keep(asset);
        }
        if (_loadingActionDict.Remove(name, out var callers))
            Callers.Answer(callers, asset);
    }

    private void _loadAllAssetCallBack(EngineObject[]? assets, int ticket)
    {
        if (ticket != _counter)
            return;
        isLoadingAll = false;
        if (assets is not null)
        {
            UpdateLastUsedTime();
            Array.ForEach(assets, Keep);
            if (AssetBundleConfig.LoadedAssetCache)
                allAssets = Array.ConvertAll(assets, asset => new WeakReference<EngineObject>(asset));
        }
        var callers = _loadingAllCallBack;
        _loadingAllCallBack = null;
        Callers.Answer(callers, assets);
    }

    /// <summary>The first asset of a name stays.</summary>
    private void Keep(EngineObject asset)
    {
        if (AssetBundleConfig.LoadedAssetCache && Known(asset.Name) is null)
            _loadedAssetMap[asset.Name] = new WeakReference<EngineObject>(asset);
    }

    private void _retainOwner(EngineObject? owner)
    {
        if (owner == null)
            return;
        // A bundle that is always held is never asked whether it is unused, so the dead must go here, too.
        if (_referenceOwnerList.Count >= pruneOwnersAt)
            pruneOwnersAt = Math.Max(16, 2 * _updateOwnerReference());
        _referenceOwnerList.Add(new WeakReference<EngineObject>(owner));
        UpdateLastUsedTime();
    }

    /// <returns>how many owners live</returns>
    private int _updateOwnerReference()
    {
        _referenceOwnerList.RemoveAll(static r => !r.TryGetTarget(out var owner) || owner == null);
        return _referenceOwnerList.Count;
    }
}
