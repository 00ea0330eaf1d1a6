using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Plays a plot: a timeline of its own scene, which tells the scripts by name what is to happen meanwhile. Its signals call the methods
/// below, and so may scripts.
/// </summary>
public class TimelinePlotCSMgr : Behaviour
{
    [Stored] private Director? _playableDirector;

    /// <summary>For the scripts, like <see cref="mainCameraRoot"/>.</summary>
    public Camera? sceneCamera;
    public GameObject? mainCameraRoot;
    /// <summary>What scripts can find by its name.</summary>
    public GameObjectDictionary childObjects = new();

    /// <summary>What happens, and with what. "OnPlotFinish" is the end, also of a plot that was skipped.</summary>
    public event Action<string, object?>? OnPlotEvent;

    public Dictionary<string, GameObject> ChildDict => childObjects.dict;

    public bool IsPaused { get; private set; }

    public void Play() => Order(static director => director.Play());

    public void Pause() => Order(static director => director.Pause());

    public void Resume() => Order(static director => director.Resume());

    public void Stop() => Order(static director => director.Stop());

    /// <summary>Shows how it ends.</summary>
    public void Skip() => Order(static director =>
    {
        director.Time = director.Duration;
        director.Evaluate();
        // One that would begin again, or hold its last moment, is over as well, and one that was over already must not begin at its end.
        // Whoever has heard of the end may have begun it anew.
        if (director.Time >= director.Duration)
            director.Stop();
    });

    public GameObject? GetChildObject(string key) => childObjects.dict.GetValueOrDefault(key);

    /// <param name="param">Such as "hero:3;place:gate". What isn't a pair is passed over, and of two with one key the first one counts.</param>
    public Dictionary<string, string> StringToLuaTable(string? param)
    {
        var pairs = new Dictionary<string, string>();
        foreach (var part in (param ?? "").Split(';'))
        {
            if (part.Split(':') is [{ Length: > 0 } key, var value])
                pairs.TryAdd(key, value);
        }
        return pairs;
    }

    public void OnReceiveSignal(string funcName) => Tell(funcName);

    public void CallLuaFunc(string json) => Tell(nameof(CallLuaFunc), json);

    public void OpenPlotPanel(int guideGroupId) => Tell(nameof(OpenPlotPanel), guideGroupId);

    public void ShowTalkInternal(string json) => Tell(nameof(ShowTalkInternal), json);

    public void ShowTalk(string json) => Tell(nameof(ShowTalk), json);

    public void CreateSpecialTroopAndMove(string param) => Tell(nameof(CreateSpecialTroopAndMove), param);

    public void WorldCameraJumpTo(string jsonParam) => Tell(nameof(WorldCameraJumpTo), jsonParam);

    public void PlaySceneEffect(string jsonParam) => Tell(nameof(PlaySceneEffect), jsonParam);

    public void WorldCameraFollowByIdx(string jsonParam) => Tell(nameof(WorldCameraFollowByIdx), jsonParam);

    public void PlaySoundEffect(string jsonParam) => Tell(nameof(PlaySoundEffect), jsonParam);

    public void PlayMusic(string jsonParam) => Tell(nameof(PlayMusic), jsonParam);

    public void StopMusic(string jsonParam) => Tell(nameof(StopMusic), jsonParam);

    public void StopSoundEffect(string jsonParam) => Tell(nameof(StopSoundEffect), jsonParam);

    protected override void Awake()
    {
        if (!_playableDirector)
            _playableDirector = GetComponentInChildren<Director>(true);
        if (!_playableDirector)
        {
            Log.Error("PlayableDirector is null");
            return;
        }
        _playableDirector.Played += OnPlayed;
        _playableDirector.Stopped += OnStopped;
        _playableDirector.Paused += OnPaused;
    }

    protected override void OnDestroy()
    {
        if (_playableDirector is { } director)
        {
            director.Played -= OnPlayed;
            director.Stopped -= OnStopped;
            director.Paused -= OnPaused;
        }
        _playableDirector = null;
    }

    private void OnPlayed(Director director) => IsPaused = false;

    private void OnPaused(Director director) => IsPaused = true;

    private void OnStopped(Director director)
    {
        IsPaused = false;
        Tell("OnPlotFinish");
    }

    private void Tell(string what, object? argument = null) => OnPlotEvent?.Invoke(what, argument);

    private void Order(Action<Director> order)
    {
        if (_playableDirector)
            order(_playableDirector);
        else
            Log.Error("PlayableDirector is null");
    }
}

/// <summary>Objects by their names.</summary>
[Serializable]
public class GameObjectDictionary : IStoredHooks
{
    public readonly Dictionary<string, GameObject> dict = [];

    public List<GameObjectEntry> entries = [];

    public void BeforeSave()
    {
    }

    public void AfterLoad()
    {
        dict.Clear();
        foreach (var entry in entries)
        {
            if (!string.IsNullOrEmpty(entry.key) && entry.value)
                dict[entry.key] = entry.value;
        }
    }
}

[Serializable]
public class GameObjectEntry
{
    public string key = "";
    public GameObject? value;
}
