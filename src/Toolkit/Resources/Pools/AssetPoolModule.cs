using System;
using System.Collections;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Memory;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Keeps a pool of instances for each template that was asked for. Idle instances stay active far below the scenes, so that
/// lending one costs little.
/// </summary>
public class AssetPoolModule : UpdateModule, IAssetPoolService
{
    private const float SweepInterval = 2;
    private const int taskMaxCount = 10;

    /// <summary>Whether requests that can wait are served at the end of the frame, a limited number in each.</summary>
    public static bool bEnableMutiFrame = true;

    /// <summary>How long serving them may take in one frame.</summary>
    public static int nMutiCostMilliseconds = 100;

    /// <summary>How many are served in one frame.</summary>
    public static int MutiFrameTaskCount = 20;

    /// <summary>Seconds after which an idle object may be destroyed.</summary>
    public static float fPoolDestroyTime = fDefaultDestroyTime;
    public const float fDefaultDestroyTime = 20;

    [Autowired] private IAssetLocalHelper _iAssetHelper = null!;

    private readonly Dictionary<string, AssetPool> _pools = [];

    /// <summary>The name of the pool that made an object, by the object's instance id.</summary>
    private readonly Dictionary<int, string> _objToPools = [];

    private readonly Queue<ReqData> _queue = [];
    private readonly Queue<ReqData> m_vReqStack = [];
    private GameObject? _assetPoolObj;
    private TestMono? m_TestMono;
    private Routine? m_pCoroutine;
    private int taskCount;
    private float _lastCalculateTime;

    private readonly record struct ReqData(string name, bool bAsync, Action<EngineObject?>? callback, Type? type, ResourceLoadType eLoadType, int nPreloadCnt);

    /// <summary>The running module.</summary>
    public static AssetPoolModule? assetPoolModule { get; private set; }

    /// <summary>How many requests wait for one of the next frames.</summary>
    public int WaitingCount => m_vReqStack.Count;

    /// <summary>Idle objects hang there.</summary>
    public GameObject? assetPoolRoot => _assetPoolObj;

    public virtual void RequestAssetAcrossFrames(string name, bool bAsync, Action<EngineObject?>? callback, Type? type = null)
    {
        if (string.IsNullOrEmpty(name))
        {
            callback?.Invoke(null);
            return;
        }
        TellIfMissing(name);
        if (taskCount >= taskMaxCount)
        {
            _queue.Enqueue(new ReqData(name, bAsync, callback, type, ResourceLoadType.NormalLoad, 1));
            return;
        }
        taskCount++;
        PoolOf(name).RequestAsset(bAsync, asset =>
        {
            taskCount = Math.Max(0, taskCount - 1);
            callback?.Invoke(asset);
        }, type, ResourceLoadType.NormalLoad, 1);
    }

    public virtual void RequestAsset(
        string name,
        bool bAsync,
        Action<EngineObject?>? callback,
        Type? type = null,
        ResourceLoadType eLoadType = ResourceLoadType.NormalLoad,
        int nPreloadCnt = 1)
    {
        if (string.IsNullOrEmpty(name))
        {
            callback?.Invoke(null);
            return;
        }
        TellIfMissing(name);
        if (bAsync && bEnableMutiFrame)
        {
            m_vReqStack.Enqueue(new ReqData(name, bAsync, callback, type, eLoadType, nPreloadCnt));
            CheckCoroutine();
            return;
        }
        PoolOf(name).RequestAsset(bAsync, callback, type, eLoadType, nPreloadCnt);
    }

    public virtual GameObject? PopPreloadGO(string name) => _pools.TryGetValue(name, out var pool) ? pool.PopIdleGo() : null;

    public virtual void RecyleAsset(EngineObject? obj)
    {
        if (obj == null || !_objToPools.TryGetValue(obj.InstanceId, out var name))
            return;
        if (obj is GameObject instance)
        {
            instance.RestoreScale(); // the next borrower knows nothing of its being hidden
            instance.Transform.SetParentEX(_assetPoolObj?.Transform);
        }
        if (_pools.TryGetValue(name, out var pool))
            pool.RecyleAsset(obj);
    }

    public virtual bool DeleteByOutSide(EngineObject? obj)
    {
        // The object may be ending at this moment.
        if (obj is null || !_objToPools.Remove(obj.InstanceId, out var name))
            return false;
        if (_pools.TryGetValue(name, out var pool))
            pool.DeleteByOutSide(obj);
        return true;
    }

    public void SetPoolDestroyTime(float time) => fPoolDestroyTime = time;

    public void ResetPoolDestroyTime() => fPoolDestroyTime = fDefaultDestroyTime;

    /// <returns>null while the module isn't initialised</returns>
    public Routine? BeginCotoutine(IEnumerator routine) => m_TestMono != null ? m_TestMono.StartRoutine(routine) : null;

    public bool IsAssetExist(string name) => _iAssetHelper.CheckAssetRes(name);

    /// <summary>Destroys what has been idle too long, without waiting for the next search.</summary>
    public void CleanMemory()
    {
        foreach (var pool in _pools.Values)
            pool.DeleteBySelf();
    }

    public void ShowDetailMemory(StreamWriter? writer)
    {
        if (writer is null)
            return;
        writer.WriteLine(">>>>> AssetPoolModule Info begin <<<<<");
        foreach (var pool in _pools.Values)
            writer.WriteLine("  object Name:{0} , total:{1} , Active:{2}, free:{3}", pool.name, pool.GetTotalCount, pool.GetActiveCount, pool.GetFreeCount);
        writer.WriteLine(">>>>> AssetPoolModule Info end   <<<<<");
    }

    /// <summary>Whether it waits in its pool for the next borrower.</summary>
    internal bool IsIdle(EngineObject obj) =>
        _objToPools.TryGetValue(obj.InstanceId, out var name) && _pools.TryGetValue(name, out var pool) && pool.IsIdle(obj);

    internal void Remember(EngineObject made, AssetPool pool) => _objToPools[made.InstanceId] = pool.name;

    internal void Forget(EngineObject made) => _objToPools.Remove(made.InstanceId);

    protected override void OnInit()
    {
        _assetPoolObj = new GameObject("AssetPool");
        _assetPoolObj.Transform.LocalPosition = new Vector3(0, -10000, 0);
        m_TestMono = _assetPoolObj.AddComponent<TestMono>();
        _assetPoolObj.DontDestroyOnLoad();
        ResetPoolDestroyTime();
        assetPoolModule = this;
        IoCRepository.Instance.Bind<IAssetPoolService>(this);
        MemoryMonitor.RegisterClean(CleanMemory);
        MemoryMonitor.RegisterPrint(ShowDetailMemory);
    }

    protected override void OnStart() => _lastCalculateTime = 0;

    protected override void OnUpdate(float deltaTime)
    {
        _lastCalculateTime += deltaTime;
        if (_lastCalculateTime > SweepInterval)
        {
            foreach (var (name, pool) in _pools)
            {
                if (!pool.Update(_lastCalculateTime))
                    continue;
                _pools.Remove(name); // doesn't disturb the walk
                Destroy(pool);
            }
            _lastCalculateTime = 0;
        }
        CheckCoroutine();
        if (taskCount < taskMaxCount && _queue.TryDequeue(out var next))
            RequestAssetAcrossFrames(next.name, next.bAsync, next.callback, next.type);
    }

    protected override void OnEnd()
    {
        foreach (var pool in _pools.Values)
            Destroy(pool);
        _pools.Clear();
        _objToPools.Clear();
        _queue.Clear();
        m_vReqStack.Clear();
        taskCount = 0;
    }

    protected override void OnDispose()
    {
        MemoryMonitor.UnRegisterClean(CleanMemory);
        MemoryMonitor.UnRegisterPrint(ShowDetailMemory);
        EngineObject.Destroy(_assetPoolObj);
        _assetPoolObj = null;
        m_TestMono = null;
        IoCRepository.Instance.UnBind<IAssetPoolService>();
        assetPoolModule = null;
    }

    private void TellIfMissing(string name)
    {
        // Some modules ask before this one has been told where assets are.
        if (_iAssetHelper is { } known && !known.CheckAssetRes(name))
            MissingNames.Tell("asset", name);
    }

    private AssetPool PoolOf(string name)
    {
        if (_pools.TryGetValue(name, out var pool))
            return pool;
        pool = ClassPoolMgr.AutoCreate<AssetPool>();
        pool.name = name;
        pool.Content = this;
        pool.Loader = ResourceLoader.Create();
        return _pools[name] = pool;
    }

    private static void Destroy(AssetPool pool)
    {
        // By itself, because pools that were reset meanwhile take nothing back and clear nothing.
        pool.Clear();
        ClassPoolMgr.Recycle(pool);
    }

    private void CheckCoroutine()
    {
        if (m_vReqStack.Count > 0 && m_pCoroutine is not { IsDone: false })
            m_pCoroutine = BeginCotoutine(CoroutineUpdate());
    }

    private IEnumerator CoroutineUpdate()
    {
        do
        {
            yield return WaitFrameEnd.Shared;
            try
            {
                ServeWaiting();
            }
            catch (Exception e)
            {
                EngineLog.Warn($"Requests for pooled objects wait for the next frame, because one failed: {e.Message}");
            }
        }
        while (m_vReqStack.Count > 0);
    }

    private void ServeWaiting()
    {
        var start = Time.RealTime;
        for (var served = 0; served < MutiFrameTaskCount && m_vReqStack.TryDequeue(out var next); served++)
        {
            PoolOf(next.name).RequestAsset(next.bAsync, next.callback, next.type, next.eLoadType, next.nPreloadCnt);
            if ((Time.RealTime - start) * 1000 >= nMutiCostMilliseconds)
                break;
        }
    }
}

/// <summary>Carries the routines of the pools, so that they end with them.</summary>
public class TestMono : Behaviour;
