using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Crowds;

/// <summary>
/// Gives the tracks of an authored timeline those objects that exist only while the game runs: its cameras, objects found by their path,
/// and what scripts hand over. Tells the scripts how the timeline goes.
/// </summary>
public class TimelineDynamicBind : TimelineListener
{
    // What the tracks of cameras are usually called.
    public const string UI3DCamera = "UI3DCamera";
    public const string UI3DCameraRoot = "UI3DCameraRoot";
    public const string SceneCamera = "SceneCamera";
    public const string MainCameraRoot = "MainCameraRoot";

    [Stored] private bool _isPlayOnStart = true;
    [Stored] private bool _isUnion;
    [Stored] private string _ui3DCameraTrackName = "";
    [Stored] private string _ui3DCameraRootTrackName = "";
    [Stored] private string _sceneCameraTrackName = "";
    [Stored] private string _sceneCameraRootTrackName = "";
    [Stored] private List<string>? _trackNameList;
    [Stored] private List<string>? _goPathList;
    [Stored] private List<EngineObject?>? _customTargetList;

    private readonly Dictionary<string, TimelineTrack> _bingings = [];
    private Action<int>? _signalCB;

    /// <summary>Whether somebody else prepares and plays it.</summary>
    public bool IsUnion
    {
        get => _isUnion;
        set => _isUnion = value;
    }

    public bool IsPlayStart
    {
        get => _isPlayOnStart;
        set => _isPlayOnStart = value;
    }

    /// <summary>The tracks that belong to <see cref="GOPathList"/>, or to what scripts hand over.</summary>
    public List<string>? TrackNameList => _trackNameList;

    public List<string>? GOPathList => _goPathList;

    public string UI3DCameraTackName => _ui3DCameraTrackName;

    public string UI3DCameraRootTackName => _ui3DCameraRootTrackName;

    public string SceneCameraTackName => _sceneCameraTrackName;

    public string SceneCameraRootTackName => _sceneCameraRootTrackName;

    /// <returns>false when there is nothing to play</returns>
    public bool Init()
    {
        if (Listen())
            return GetBindingsInfo();
        Log.Error("PlayableDirector is null");
        return false;
    }

    /// <summary>Looks anew which tracks there are.</summary>
    /// <returns>false without a timeline, or when two of its tracks have one name</returns>
    public bool GetBindingsInfo()
    {
        _bingings.Clear();
        if (!_playableDirector || !_playableDirector.Timeline)
        {
            Log.Error("playableAsset is null");
            return false;
        }
        foreach (var (name, track) in _playableDirector.Timeline.Outputs)
        {
            if (_bingings.TryAdd(name, track))
                continue;
            Log.Error("The timeline of {0} has two tracks called {1}", Name, name);
            return false;
        }
        return true;
    }

    public void BindPreTrack()
    {
        if (_trackNameList is not null && _trackNameList.Count == _goPathList?.Count)
            ChangeTrackObjListByPath(_goPathList);
        BindCameraTrack();
    }

    public void BindCameraTrack()
    {
        var config = GameConfig.HasInstance() ? GameConfig.Instance : null;
        Bind(_ui3DCameraTrackName, ObjectOf(config?.ui3DCamera));
        Bind(_ui3DCameraRootTrackName, config?.ui3DCameraRoot);
        Bind(_sceneCameraTrackName, ObjectOf(config?.worldCamera));
        Bind(_sceneCameraRootTrackName, config?.mainCameraRoot);

        static GameObject? ObjectOf(Camera? camera) => camera ? camera.GameObject : null;

        void Bind(string track, GameObject? target)
        {
            if (string.IsNullOrEmpty(track))
                return;
            TryAddAnimator(target);
            SetBinding(track, target);
        }
    }

    /// <param name="objPathList">A path for each track of <see cref="TrackNameList"/>; an empty one leaves the track as it is.</param>
    public void ChangeTrackObjListByPath(List<string>? objPathList)
    {
        if (objPathList is null)
        {
            Log.Error("objNameList is null");
            return;
        }
        if (_trackNameList?.Count != objPathList.Count)
        {
            Log.Error("the count of trackNameList is not equal to objPathList");
            return;
        }
        for (var i = 0; i < objPathList.Count; i++)
        {
            if (string.IsNullOrEmpty(objPathList[i]))
                continue;
            if (GameObject.Find(objPathList[i]) is { } found)
                SetBinding(_trackNameList[i], found);
            else
                Log.Error("The gameobject for this path cannot be found");
        }
    }

    /// <param name="objList">An object for each track of <see cref="TrackNameList"/>; null leaves the track as it is.</param>
    public void ChangeTrackObjList(List<EngineObject?>? objList)
    {
        if (objList is null || _trackNameList?.Count != objList.Count)
        {
            Log.Error("bind custom track failed");
            return;
        }
        for (var i = 0; i < objList.Count; i++)
        {
            if (!string.IsNullOrEmpty(_trackNameList[i]))
                SetBinding(_trackNameList[i], objList[i]);
        }
    }

    /// <param name="obj">An object or one of its components.</param>
    public void SetBinding(string trackName, EngineObject? obj)
    {
        if (!obj)
            return;
        if (_bingings.TryGetValue(trackName, out var track) && _playableDirector)
            _playableDirector.SetBinding(track, obj);
        else
            Log.Error("the trackName:{0} is no found in bingings", trackName);
    }

    public void TryAddAnimator(GameObject? go)
    {
        if (!go)
            Log.Error("go is null!");
        else if (!go.GetComponent<Animator>())
            go.AddComponent<Animator>();
    }

    public void SetParam(string track, string path)
    {
        (_trackNameList ??= []).Add(track);
        (_goPathList ??= []).Add(path);
    }

    public void ClearParam()
    {
        _trackNameList?.Clear();
        _goPathList?.Clear();
    }

    public void ClearBinding() => _bingings.Clear();

    public void PlayTimeline()
    {
        if (_playableDirector)
            _playableDirector.Play();
    }

    public void PauseTimeline()
    {
        if (_playableDirector)
            _playableDirector.Pause();
    }

    public void StopTimeline()
    {
        if (_playableDirector)
            _playableDirector.Stop();
    }

    public void SetSignalCallback(Action<int>? cb) => _signalCB = cb;

    /// <summary>For the timeline's signals.</summary>
    public void OnReceiveSignal(int param) => _signalCB?.Invoke(param);

    public bool IsPalying() => IsPlaying;

    /// <returns>null beyond either end of the list</returns>
    public EngineObject? GetCustomTarget(int idx) => (uint)idx < (uint)(_customTargetList?.Count ?? 0) ? _customTargetList![idx] : null;

    public Director? GetPlayableDirector() => _playableDirector;

    protected override void Awake()
    {
        if (_isUnion || !Init())
            return;
        BindPreTrack();
        if (_isPlayOnStart)
            PlayTimeline();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _signalCB = null;
    }
}

/// <inheritdoc/>
public class OpenTimelineDynamicBind : TimelineDynamicBind;
