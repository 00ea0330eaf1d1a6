using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace OpenScripts.GameApp.Animation;

/// <summary>Begins a state at any point of it, so that many of one kind don't move in step.</summary>
public class RandomAnimation : Behaviour
{
    public string StateName = "idle";

    public void RandomPlay(string stateName) => GetComponent<Animator>()?.Play(stateName, 0, GameRandom.Value);

    protected override void OnEnable() => RandomPlay(StateName);
}

/// <summary>How often each state is played in a row.</summary>
public class StringObjectDictionary : SerializableDictionary<string, int>;

/// <summary>Plays any of its states as often as that one asks for, then any again.</summary>
public class RandomAnimation2 : Behaviour
{
    private const string Finish = "Finish";

    public StringObjectDictionary RandomState = [];

    private Animator? _animator;
    private string _stateName = "";
    private string[] _stateNameList = [];
    /// <summary>How often the present state has still to play.</summary>
    private int _PlayNum;

    /// <param name="time">Where in the state it begins, 0 to 1.</param>
    public void PlayRandomState(float time)
    {
        if (_stateNameList.Length == 0)
            return;
        _stateName = _stateNameList[GameRandom.Range(0, _stateNameList.Length)];
        _PlayNum = RandomState[_stateName];
        Play(time);
    }

    public void OnPlayFinish(string eventName, object? arg)
    {
        if (--_PlayNum <= 0)
            PlayRandomState(0);
        else
            Play(0);
    }

    protected override void Awake()
    {
        _stateNameList = [.. RandomState.Keys];
        _animator = GetComponent<Animator>();
        if (!_animator)
            return;
        AnimatorManager.Instance.AddListener(_animator, OnPlayFinish, null);
        foreach (var state in _stateNameList)
            AnimatorManager.Instance.AddEvent(_animator, Finish, 1, state);
    }

    protected override void OnEnable() => PlayRandomState(GameRandom.Value);

    private void Play(float time)
    {
        if (_animator)
            _animator.Play(_stateName, 0, time);
    }
}
