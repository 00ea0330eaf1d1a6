using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Base;

namespace Brimhold.Toolkit.Resources;

/// <summary>The instances of one template: those that are lent and those that wait for the next borrower.</summary>
public class AssetPool : IClear
{
    /// <summary>Seconds between two searches for objects that have been idle too long.</summary>
    private const double SweepInterval = 4;

    private readonly HashSet<EngineObject> _allocatedHashSet = new(ReferenceEqualityComparer.Instance);

    /// <summary>The one that came back first stands first.</summary>
    private readonly List<UnUsedInfo> _unUsedList = [];
    private readonly Predicate<EngineObject> hasEnded;
    private ResourceLoader? _loader;
    private EngineObject? _asset;
    private int loadingCount;
    private double lastUpdateTime;

    /// <summary>Changes when the pool is cleared: loads that were begun before belong to another template.</summary>
    private int ticket;

    /// <param name="lastUseTime">In seconds of real time.</param>
    private readonly record struct UnUsedInfo(EngineObject pObj, double lastUseTime);

    /// <summary>Of the template, by which the module finds the pool.</summary>
    public string name = "";

    /// <summary>Whether idle objects are destroyed after a while.</summary>
    public bool bDeleteSelf = true;

    public AssetPoolModule Content = null!;

    public AssetPool() => hasEnded = HasEnded;

    /// <summary>Keeps the template's bundle open.</summary>
    public ResourceLoader? Loader
    {
        get => _loader;
        set
        {
            ResourceLoader.Destroy(_loader);
            _loader = value;
        }
    }

    /// <summary>Lent and idle objects.</summary>
    public int GetTotalCount => _allocatedHashSet.Count + _unUsedList.Count;

    public int GetFreeCount => _unUsedList.Count;

    public int GetActiveCount => _allocatedHashSet.Count;

    public bool IsEmpty => GetTotalCount == 0 && loadingCount == 0;

    public void RequestAsset(bool bAsync, Action<EngineObject?>? callback, Type? type, ResourceLoadType eLoadType, int nPreloadCnt)
    {
        if (eLoadType == ResourceLoadType.PreLoad)
        {
            if (GetTotalCount >= nPreloadCnt)
            {
                callback?.Invoke(null);
                return;
            }
        }
        else if (TakeIdle() is { } idle)
        {
            _allocatedHashSet.Add(idle);
            BeginAnew(idle);
            callback?.Invoke(idle);
            return;
        }
        if (_asset != null)
        {
            _assetInstantiate(_asset, callback, eLoadType, nPreloadCnt);
            return;
        }
        if (_loader is null)
        {
            callback?.Invoke(null);
            return;
        }
        Load(_loader, bAsync, callback, type, eLoadType, nPreloadCnt);
    }

    /// <summary>Takes an idle object out of the pool for good.</summary>
    public GameObject? PopIdleGo()
    {
        if (_unUsedList.Count == 0 || _unUsedList[0].pObj is not GameObject || TakeIdle() is not GameObject taken)
            return null;
        // It may outlive the pool, and needs its pictures until then.
        _loader?.LoadAssetByOwner(name, taken, null, ResourceLoadMethod.Sync);
        BeginAnew(taken);
        return taken;
    }

    public void RecyleAsset(EngineObject obj)
    {
        if (obj is GameObject { IsDestroyed: false } lent && _asset is GameObject { IsDestroyed: false } template)
            Restore(lent.Transform, template.Transform);
        if (_allocatedHashSet.Remove(obj) && obj != null)
            _unUsedList.Add(new UnUsedInfo(obj, Time.RealTime));
    }

    public bool IsIdle(EngineObject obj) => _unUsedList.Exists(idle => ReferenceEquals(idle.pObj, obj));

    /// <summary>The borrower ends the object itself.</summary>
    public void DeleteByOutSide(EngineObject obj) => _allocatedHashSet.Remove(obj);

    /// <param name="deltaTime">Seconds since the last call.</param>
    /// <returns>whether the pool has nothing left to do</returns>
    public bool Update(float deltaTime)
    {
        lastUpdateTime += deltaTime;
        if (lastUpdateTime <= SweepInterval)
            return false;
        lastUpdateTime = 0;
        DeleteBySelf();
        return IsEmpty;
    }

    /// <summary>Destroys what has been idle too long, and forgets lent objects that have ended with their scene.</summary>
    public void DeleteBySelf()
    {
        _allocatedHashSet.RemoveWhere(hasEnded);
        if (!bDeleteSelf)
            return;
        var latest = Time.RealTime - AssetPoolModule.fPoolDestroyTime;
        var kept = 0;
        for (var i = 0; i < _unUsedList.Count; i++)
        {
            var idle = _unUsedList[i];
            if (idle.pObj != null && idle.lastUseTime > latest)
                _unUsedList[kept++] = idle;
            else
                End(idle.pObj!);
        }
        _unUsedList.RemoveRange(kept, _unUsedList.Count - kept);
    }

    /// <summary>Ends all objects, lent ones too.</summary>
    public virtual void Clear()
    {
        foreach (var lent in _allocatedHashSet)
            End(lent);
        foreach (var idle in _unUsedList)
            End(idle.pObj);
        _allocatedHashSet.Clear();
        _unUsedList.Clear();
        Loader = null;
        _asset = null;
        loadingCount = 0;
        lastUpdateTime = 0;
        ticket++;
        name = "";
        Content = null!;
    }

    // By itself, because its callback would cost memory also when there is nothing to load.
    private void Load(ResourceLoader loader, bool bAsync, Action<EngineObject?>? callback, Type? type, ResourceLoadType eLoadType, int nPreloadCnt)
    {
        loadingCount++;
        var began = ticket;
        loader.LoadAsset(name, asset =>
        {
            if (began != ticket)
            {
                callback?.Invoke(null);
                return;
            }
            loadingCount--;
            _asset = asset;
            _assetInstantiate(asset, callback, eLoadType, nPreloadCnt);
        }, bAsync ? ResourceLoadMethod.ASync : ResourceLoadMethod.Sync, eLoadType, type, nPreloadCnt);
    }

    private void BeginAnew(EngineObject lent)
    {
        if (lent is GameObject thing && thing.GetComponent<IBeginsAnew>() is not null)
            BeginNextFrame(thing);
    }

    // By itself, because its callback would cost memory also for what has nothing to begin.
    private void BeginNextFrame(GameObject lent) => MainThread.Post(() =>
    {
        if (!lent || IsIdle(lent))
            return;
        foreach (var component in lent.GetComponents<IBeginsAnew>())
            component.BeginAnew();
    });

    /// <summary>The next borrower gets it as it was made, however this one has turned it and wherever he has shown it.</summary>
    private static void Restore(Transform lent, Transform template)
    {
        lent.LocalRotation = template.LocalRotation;
        // Elements of the interface keep their layout.
        if (lent is not RectTransform)
            lent.LocalScale = template.LocalScale;
        RestoreLayers(lent, template);
    }

    private static void RestoreLayers(Transform lent, Transform template)
    {
        var (worn, own) = (lent.GameObject.Layer, template.GameObject.Layer);
        if (worn != own)
            ChangeLayers(lent, worn, own);
        var next = 0;
        for (var i = 0; i < template.ChildCount; i++)
        {
            var child = template.GetChild(i);
            // Borrowers may have hung something on it, or taken something away.
            for (var at = next; at < lent.ChildCount; at++)
            {
                if (lent.GetChild(at).Name != child.Name)
                    continue;
                RestoreLayers(lent.GetChild(at), child);
                next = at + 1;
                break;
            }
        }
    }

    /// <summary>Also of what was hung on it, such as the parts of a building.</summary>
    private static void ChangeLayers(Transform lent, int worn, int own)
    {
        if (lent.GameObject.Layer == worn)
            lent.GameObject.Layer = own;
        for (var i = 0; i < lent.ChildCount; i++)
            ChangeLayers(lent.GetChild(i), worn, own);
    }

    private bool HasEnded(EngineObject lent)
    {
        if (lent != null)
            return false;
        Content.Forget(lent!);
        return true;
    }

    private void End(EngineObject obj)
    {
        Content.Forget(obj);
        EngineObject.Destroy(obj);
    }

    /// <summary>The object that has been idle for longest.</summary>
    private EngineObject? TakeIdle()
    {
        while (_unUsedList.Count > 0)
        {
            var idle = _unUsedList[0].pObj;
            _unUsedList.RemoveAt(0);
            if (idle != null)
                return idle;
            Content.Forget(idle!);
        }
        return null;
    }

    private void _assetInstantiate(EngineObject? asset, Action<EngineObject?>? callback, ResourceLoadType loadType, int count)
    {
        EngineObject? made = null;
        if (loadType != ResourceLoadType.PreLoad)
        {
            made = Make(asset);
            if (made is not null)
                _allocatedHashSet.Add(made);
        }
        else
        {
            while (GetTotalCount < count && Make(asset) is { } next)
            {
                made = next;
                if (made is GameObject instance)
                    instance.Transform.SetParent(Content.assetPoolRoot?.Transform, false);
                _unUsedList.Add(new UnUsedInfo(made, Time.RealTime));
            }
        }
        callback?.Invoke(made);
    }

    private EngineObject? Make(EngineObject? asset)
    {
        if (asset == null)
            return null;
        try
        {
            var made = EngineObject.Copy(asset);
            Content.Remember(made, this);
            return made;
        }
        catch (NotSupportedException e)
        {
            EngineLog.Error($"{asset.Name} can't be pooled: {e.Message}"); // a text tells itself as a whole
            return null;
        }
    }
}
