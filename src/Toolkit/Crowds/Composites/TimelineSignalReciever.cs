using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Tells scripts how a timeline goes, and of its signals.</summary>
public class TimelineSignalReciever : Behaviour
{
    [Stored] private Director? _playableDirector;

    private bool _isPlaying;
    private Action? _completeCB, _pausedCB, _signalCB;
    private Action<int>? _signalCBInt;
    private Action<string>? _signalCBStr;

    public Director? Director
    {
        get => _playableDirector;
        set => _playableDirector = value;
    }

    public bool IsPlaying => _isPlaying;

    public void SetSignalCallback(Action? cb) => _signalCB = cb;

    public void SetSignalCallbackInt(Action<int>? cb) => _signalCBInt = cb;

    public void SetSignalCallbackString(Action<string>? cb) => _signalCBStr = cb;

    public void SetCompleteCallback(Action? cb) => _completeCB = cb;

    public void SetPausedCallback(Action? cb) => _pausedCB = cb;

    public void OnReceiveSignal() => _signalCB?.Invoke();

    public void OnReceiveSignalInt(int param) => _signalCBInt?.Invoke(param);

    public void OnReceiveSignalString(string param) => _signalCBStr?.Invoke(param);

    protected override void Awake()
    {
        if (!_playableDirector)
            _playableDirector = GetComponent<Director>();
        if (!_playableDirector)
            return;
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
        (_completeCB, _pausedCB, _signalCB, _signalCBInt, _signalCBStr) = (null, null, null, null, null);
    }

    private void OnPlayed(Director director) => _isPlaying = true;

    private void OnStopped(Director director)
    {
        _isPlaying = false;
        _completeCB?.Invoke();
    }

    private void OnPaused(Director director)
    {
        _isPlaying = false;
        _pausedCB?.Invoke();
    }
}

/// <inheritdoc/>
public class OpenTimelineSignalReciever : TimelineSignalReciever;
