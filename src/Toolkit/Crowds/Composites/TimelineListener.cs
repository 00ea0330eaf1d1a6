using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds;

/// <summary>Tells scripts how a timeline goes: that of the director which is set, or of the one beside it.</summary>
public abstract class TimelineListener : Behaviour
{
    [Stored] private protected Director? _playableDirector;

    private Action? _completeCB, _pausedCB;

    public Director? Director
    {
        get => _playableDirector;
        set => _playableDirector = value;
    }

    protected bool IsPlaying { get; private set; }

    /// <summary>Called whenever the timeline stops, at its end too.</summary>
    public void SetCompleteCallback(Action? cb) => _completeCB = cb;

    public void SetPausedCallback(Action? cb) => _pausedCB = cb;

    /// <summary>Begins anew when it listens already.</summary>
    /// <returns>false when there is no director</returns>
    protected bool Listen()
    {
        if (!_playableDirector)
            _playableDirector = GetComponent<Director>();
        if (!_playableDirector)
            return false;
        Unsubscribe(_playableDirector);
        _playableDirector.Played += OnPlayed;
        _playableDirector.Stopped += OnStopped;
        _playableDirector.Paused += OnPaused;
        // One that stands before this on the object may have begun already.
        IsPlaying = _playableDirector.State == DirectorState.Playing;
        return true;
    }

    protected override void OnDestroy()
    {
        if (_playableDirector is { } director)
            Unsubscribe(director);
        _playableDirector = null;
        (_completeCB, _pausedCB) = (null, null);
    }

    private void Unsubscribe(Director director)
    {
        director.Played -= OnPlayed;
        director.Stopped -= OnStopped;
        director.Paused -= OnPaused;
    }

    private void OnPlayed(Director director) => IsPlaying = true;

    private void OnStopped(Director director)
    {
        IsPlaying = false;
        _completeCB?.Invoke();
    }

    private void OnPaused(Director director)
    {
        IsPlaying = false;
        _pausedCB?.Invoke();
    }
}
