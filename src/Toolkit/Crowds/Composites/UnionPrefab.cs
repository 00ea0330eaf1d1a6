using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Crowds;

/// <summary>
/// Puts a building or a piece of land together from parts that are loaded while the game runs. A key chooses its look: each part says
/// which keys it belongs to, and with another key only what differs is exchanged.
/// </summary>
public partial class UnionPrefab : Behaviour, IBeginsAnew
{
    private const int NoKey = -1;

    /// <summary>Puts itself together. Parts that are composites are told to by the whole.</summary>
    public bool bRoot = true;

    public int initKey;
    public Animator? animator;

    /// <summary>Played when all parts are there.</summary>
    public List<TimelineDynamicBind?> timeLineBindList = [];

    public List<UnionPrefabItem> unionItems = [];

    private readonly Dictionary<string, GameObject> _dicObjs = [];
    private readonly Dictionary<string, ObjectEntityItem> _dicEntity = [];

    /// <summary>Those that wait for the last part, by the part's path.</summary>
    private readonly Dictionary<string, Animator> _dicAnimators = [];

    /// <summary>Whether it put itself together before it became a part.</summary>
    private bool wasRoot;

    /// <summary>It has been lent again, and not been seen since.</summary>
    private bool isNew;

    private int _total, _finish, _activeKey, _nextKey = NoKey;
    private bool _bRunning, _bLoad;
    private Action? _finishCallback, lastingFinishCallback;
    private Action<string, GameObject>? _itemFinishCallback;

    /// <summary>Parts may arrive long after they were asked for, when the same composite puts itself together anew.</summary>
    private int run;

    /// <summary>Whether all parts are there.</summary>
    public bool bLoad => !_bRunning && (_bLoad || unionItems.Count == 0);

    /// <summary>The key of the present look, or of the one that is being loaded.</summary>
    protected int ActiveKey => _activeKey;

    /// <summary>Whether it has begun to load its parts.</summary>
    public bool IsLoad() => _bLoad;

    /// <summary>Loads what belongs to the key and isn't there yet. While it does so, further calls are ignored.</summary>
    /// <param name="cb">Called once, when all parts are there.</param>
    public void RunUnion(int key, Action? cb)
    {
        if (_bRunning)
            return;
        if (unionItems.Count == 0)
        {
            cb?.Invoke();
            return;
        }
        SetFinishCB(cb);
        var missing = unionItems.FindAll(i => !i.IsLoad && i.CheckIsInLimit(key));
        (_bRunning, _bLoad, _activeKey, _total, _finish) = (true, true, key, missing.Count, 0);
        var current = ++run;
        if (_total == 0)
            Finish();
        foreach (var item in missing)
        {
            // Callbacks of the first parts may have cleared it.
            if (current != run)
                return;
            Load(item, current);
        }
    }

    /// <summary>
    /// Changes the look. The present key, or 0, changes nothing and tells all parts to whoever waits for them.
    /// While parts are being loaded the change waits.
    /// </summary>
    public void ChangeUnionKey(int key)
    {
        if (_bRunning)
        {
            _nextKey = key;
            return;
        }
        _nextKey = NoKey;
        if (key == 0 || key == _activeKey)
        {
            Report();
            return;
        }
        foreach (var item in unionItems)
        {
            if (item.IsLoad)
                Change(item, key);
        }
        RunUnion(key, null);
    }

    /// <summary>Takes all parts away.</summary>
    public void Clear()
    {
        run++;
        (_bRunning, _bLoad, _nextKey, _total, _finish, _activeKey) = (false, false, NoKey, 0, 0, 0);
        (_finishCallback, _itemFinishCallback) = (null, null);
        foreach (var item in unionItems)
            item.IsLoad = false;
        foreach (var part in _dicObjs.Values)
            GiveBack(part);
        foreach (var entity in _dicEntity.Values)
            GpuSkinMgr?.RemoveObjectEntity(entity.GetHashCode());
        _dicObjs.Clear();
        _dicEntity.Clear();
        _dicAnimators.Clear();
    }

    /// <summary>Called once when all parts are there.</summary>
    public void SetFinishCB(Action? cb)
    {
        if (cb is not null && Array.IndexOf(_finishCallback?.GetInvocationList() ?? [], cb) < 0)
            _finishCallback += cb;
    }

    /// <summary>Called each time when all parts are there, as long as the composite lives.</summary>
    public void SetLastingFinishCB(Action cb)
    {
        if (Array.IndexOf(lastingFinishCallback?.GetInvocationList() ?? [], cb) < 0)
            lastingFinishCallback += cb;
    }

    /// <param name="cb">Gets each part that arrives, with its path.</param>
    public void SetItemFinishCB(Action<string, GameObject>? cb) => _itemFinishCallback += cb;

    /// <summary>One more part is there.</summary>
    public void FinishCount()
    {
        if (_bRunning && ++_finish == _total)
            Finish();
    }

    /// <summary>Called with each part that has an object, when it stands in its place.</summary>
    protected virtual void OnLoadFinish(GameObject go) => GraphicQualitySetting.SetItemShadow(go, false);

    /// <summary>Called with each such part before it goes back to the pool.</summary>
    protected virtual void OnUnload(GameObject go)
    {
    }

    protected override void Awake()
    {
        if (animator)
            animator.enabled = false;
    }

    // In the pool it is active, too, and nobody knows yet which look the next borrower wants.
    protected override void Start()
    {
        if (bRoot && !_bLoad && AssetPoolModule.assetPoolModule?.IsIdle(GameObject) != true)
            RunUnion(initKey, null);
    }

    /// <summary>Its borrower may keep it hidden until he knows its look.</summary>
    void IBeginsAnew.BeginAnew() => isNew = true;

    protected override void OnEnable()
    {
        PutEntities();
        ShowEntities(true);
    }

    protected override void LateUpdate()
    {
        if (isNew)
        {
            isNew = false;
            Start();
        }
        if (_dicEntity.Count > 0)
            PutEntities();
    }

    protected override void OnDisable() => ShowEntities(false);

    protected override void OnDestroy() => Clear();

    private static IAssetPoolService? AssetPool => IoCRepository.Instance.Get<IAssetPoolService>();

    private static GPUSkinningManager? GpuSkinMgr => IoCRepository.Instance.Get<GPUSkinningManager>();

    private void ShowEntities(bool active)
    {
        foreach (var item in unionItems)
        {
            if (_dicEntity.TryGetValue(item.nodePath, out var entity))
                entity.Activate = active && item.bShow;
        }
    }

    private void Change(UnionPrefabItem item, int key)
    {
        var belongs = item.CheckIsInLimit(key);
        if (_dicAnimators.TryGetValue(item.nodePath, out var waiting) && waiting)
            waiting.enabled &= !belongs;
        if (_dicObjs.TryGetValue(item.nodePath, out var part) && belongs)
        {
            // A composite that nobody has put together stays so.
            if (part && part.GetComponent<UnionPrefab>() is { _bLoad: true } own)
                own.ChangeUnionKey(key);
            return;
        }
        if (belongs)
            return;
        item.IsLoad = false;
        _dicAnimators.Remove(item.nodePath);
        if (_dicObjs.Remove(item.nodePath))
            GiveBack(part!);
        if (_dicEntity.Remove(item.nodePath, out var entity))
            GpuSkinMgr?.RemoveObjectEntity(entity.GetHashCode());
    }

    /// <summary>
    /// The next borrower must not get a part with parts of its own, or one that still loads them. Effects play when they are switched on,
    /// so they must be off before.
    /// </summary>
    private void GiveBack(EngineObject? asset)
    {
        if (asset is GameObject { IsDestroyed: false } part)
        {
            OnUnload(part);
            if (part.GetComponent<UnionPrefab>() is { } own)
            {
                own.Clear();
                own.bRoot |= own.wasRoot;
                own.wasRoot = false;
            }
            part.CustomSetActive(false);
        }
        AssetPool?.RecyleAsset(asset);
    }

    private void Finish()
    {
        _bRunning = false;
        foreach (var waiting in _dicAnimators.Values)
        {
            if (waiting)
                waiting.enabled = true;
        }
        if (animator)
        {
            var controller = animator.Controller;
            animator.Controller = null;
            animator.Controller = controller;
            animator.enabled = true;
        }
        var (current, next) = (run, _nextKey);
        var told = _finishCallback;
        if (next == NoKey)
            (_finishCallback, _itemFinishCallback) = (null, null);
        // Another look comes first, and tells them when it is there.
        if (next is NoKey or 0 || next == _activeKey)
            lastingFinishCallback?.Invoke();
        if (next == NoKey)
            told?.Invoke();
        else if (current == run)
            ChangeUnionKey(next);
        // Another key, or a callback, may have begun something new.
        if (current == run)
            PlayTimelines();
    }

    private void Report()
    {
        if (_itemFinishCallback is { } tell)
        {
            try
            {
                foreach (var (path, part) in new List<KeyValuePair<string, GameObject>>(_dicObjs))
                    tell(path, part);
                _itemFinishCallback = null;
            }
            catch (Exception e)
            {
                Log.Error("ChangeUnionKey - Error {0}", e.Message);
            }
        }
        var told = _finishCallback;
        _finishCallback = null;
        told?.Invoke();
    }

    private void PlayTimelines()
    {
        foreach (var bind in timeLineBindList)
        {
            if (!bind)
                continue;
            bind.Init();
            var (tracks, paths) = (bind.TrackNameList, bind.GOPathList);
            for (var i = 0; i < tracks?.Count && tracks.Count == paths?.Count; i++)
            {
                var target = _dicObjs.TryGetValue(paths[i], out var part) && part ? part : Transform.Find(paths[i])?.GameObject;
                bind.SetBinding(tracks[i], target);
            }
            bind.BindCameraTrack();
            bind.PlayTimeline();
        }
    }
}

/// <inheritdoc/>
public class OpenUnionPrefab : UnionPrefab;
