using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Resources;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;

namespace OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

/// <summary>
/// Loads everything that the world map shows and reads, by name without folder and ending. Scene objects come through a queue that
/// spreads them over the frames; their arrival is a <see cref="SysMessageTypes.ResourceLoaned"/> message, upon which their owner claims
/// them by the task's id. Answers to what was asked before <see cref="Clear"/> never come.
/// </summary>
public class ResourceMgr : Singleton<ResourceMgr>
{
    private int _taskID;

    /// <summary>Arrived and not yet claimed; null for what couldn't be loaded.</summary>
    private readonly Dictionary<int, GameObject?> _GameObjectLoadList = [];
    private ResourceLoader? _loader;
    private bool _gameMode;
    private int _loadingTaskMax = 40;
    private readonly Queue<int> _waitingTaskList = [];

    /// <summary>The waiting tasks' templates. Who is missing here has been released and loses its turn.</summary>
    private readonly Dictionary<int, string> waitingNames = [];
    private readonly HashSet<int> _runningTaskList = [];
    private readonly List<EngineObject> finished = [];
    private int _frameLoadCount;
    private int _frameLoadMax;

    /// <summary>Grows with every beginning and end, so that late answers are told from present ones.</summary>
    private int _initNum;

    /// <summary>Changes whenever the answers to earlier requests stop coming.</summary>
    internal int Cycle => _initNum;

    public void Init()
    {
        if (_loader != null)
            return;
        _initNum++;
        _loader = ResourceLoader.Create();
        _frameLoadMax = 100;
        _gameMode = SceneMgr.GetInstance().GetGameMode();
    }

    /// <param name="frameLoadMax">After so many arrivals in one frame no further load starts in it.</param>
    /// <param name="loadingTaskMax">So many objects load at once.</param>
    public void SetParam(int frameLoadMax, int loadingTaskMax) => (_frameLoadMax, _loadingTaskMax) = (frameLoadMax, loadingTaskMax);

    /// <returns>The task's id.</returns>
    public int LoadGameObject(string fileName)
    {
        var task = _taskID++;
        if (!_gameMode)
            return task;
        _waitingTaskList.Enqueue(task);
        waitingNames.Add(task, NameOf(fileName));
        StartWaiting();
        return task;
    }

    /// <summary>Hands over an arrived object, which is active from now on.</summary>
    /// <returns>null when nothing has arrived for this task, or no longer lives.</returns>
    public GameObject? GetGameObject(int taskID)
    {
        if (!_GameObjectLoadList.Remove(taskID, out var arrived) || arrived == null)
            return null;
        arrived.SetActive(true);
        return arrived;
    }

    /// <summary>Gives up a load. Its object is destroyed, also when it has yet to arrive.</summary>
    public void ReleaseLoad(int taskID)
    {
        if (_GameObjectLoadList.Remove(taskID, out var arrived))
            EngineObject.Destroy(arrived);
        _runningTaskList.Remove(taskID);
        waitingNames.Remove(taskID);
    }

    /// <param name="callback">Gets null for a missing file.</param>
    /// <param name="async">1 answers before this returns, 2 in a later frame.</param>
    public void LoadTextAsset(string fileName, Action<TextAsset?> callback, int async)
    {
        if (!_gameMode)
            return;
        if (_loader == null)
            callback(null);
        else
            _loader.LoadTextAsset(NameOf(fileName), IfCurrent(callback), async);
    }

    /// <inheritdoc cref="LoadTextAsset"/>
    public void LoadAsset(string fileName, Action<EngineObject?> callback, bool async)
    {
        if (!_gameMode)
            return;
        if (_loader == null)
            callback(null);
        else
            _loader.LoadAsset(NameOf(fileName), IfCurrent(callback), async);
    }

    public void Unload(EngineObject? asset)
    {
        if (_gameMode)
            _loader?.UnLoadAsset(asset);
    }

    /// <summary>For a file that has been read. Others who asked for it get it in the same frame, so it stays for that long.</summary>
    internal void UnloadSoon(EngineObject? asset)
    {
        if (asset)
            finished.Add(asset);
    }

    /// <summary>Once per frame, after the messages were delivered.</summary>
    public void LateUpdate()
    {
        foreach (var asset in finished)
            Unload(asset);
        finished.Clear();
        _frameLoadCount = 0;
        StartWaiting();
    }

    /// <summary>Ends all loads and destroys what nobody has claimed. <see cref="Init"/> makes the loader usable again.</summary>
    public void Clear()
    {
        if (_loader != null)
        {
            _initNum++;
            ResourceLoader.Destroy(_loader);
            _loader = null;
        }
        foreach (var unclaimed in _GameObjectLoadList.Values)
            EngineObject.Destroy(unclaimed);
        _GameObjectLoadList.Clear();
        _waitingTaskList.Clear();
        waitingNames.Clear();
        _runningTaskList.Clear();
        finished.Clear();
        _frameLoadCount = 0;
    }

    private static string NameOf(string fileName) => Path.GetFileNameWithoutExtension(fileName);

    private Action<T?> IfCurrent<T>(Action<T?> callback)
    {
        var asked = _initNum;
        return answer =>
        {
            if (asked == _initNum)
                callback(answer);
        };
    }

    /// <summary>Starts one load at most; each arrival starts the next.</summary>
    private void StartWaiting()
    {
        if (_loader == null || _runningTaskList.Count >= _loadingTaskMax || _frameLoadCount >= _frameLoadMax)
            return;
        while (_waitingTaskList.TryDequeue(out var task))
        {
            if (!waitingNames.Remove(task, out var name))
                continue;
            var asked = _initNum;
            _runningTaskList.Add(task);
            _loader.LoadGameObject(name, loaded => OnLoaded(task, asked, loaded));
            return;
        }
    }

    private void OnLoaded(int task, int asked, GameObject? loaded)
    {
        if (asked != _initNum)
        {
            EngineObject.Destroy(loaded);
            return;
        }
        _frameLoadCount++;
        if (_runningTaskList.Remove(task))
        {
            if (loaded != null)
                loaded.SetActive(false);
            _GameObjectLoadList[task] = loaded;
            SysMessageMgr.GetInstance().PostMessage(SysMessageTypes.ResourceLoaned, task, loaded);
        }
        else
            EngineObject.Destroy(loaded);
        StartWaiting();
    }
}
