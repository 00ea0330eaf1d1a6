using Brimhold.Engine;
using Brimhold.Toolkit.Audio;

namespace GameApp.Audio;

/// <summary>The voice of a fighter or a skill: one sound event at a time, which may be named before it is to be heard.</summary>
public class AudioBattle : Behaviour
{
    private const int FadeMilliseconds = 300, LinearFade = 4;

    private string _eventName = "";

    /// <summary>Posted, and not stopped since.</summary>
    private bool _isOn;

    /// <param name="eventName">Without one, what was heard before only ends.</param>
    public void Play(string? eventName)
    {
        Stop(true);
        if (string.IsNullOrEmpty(eventName))
            return;
        _eventName = eventName;
        Post();
    }

    /// <param name="bClear">Whether the event is forgotten, too.</param>
    public void Stop(bool bClear)
    {
        if (_eventName.Length == 0)
            return;
        AudioHelper.StopEventByName(_eventName, GameObject, FadeMilliseconds, LinearFade);
        _isOn = false;
        if (bClear)
            _eventName = "";
    }

    /// <param name="bForce">Also when it can be heard already.</param>
    public void RePlay(bool bForce)
    {
        if (_isOn && !bForce)
            return;
        Stop(false);
        if (_eventName.Length > 0)
            Post();
    }

    /// <summary>Names the event for <see cref="RePlay"/>.</summary>
    public void SetEvent(string? eventName) => _eventName = eventName ?? "";

    protected override void OnDisable() => Stop(true);

    protected override void OnDestroy() => Stop(true);

    private void Post()
    {
        AudioHelper.PostEventByName(_eventName, GameObject);
        _isOn = true;
    }
}

/// <inheritdoc/>
public class OpenAudioBattle : AudioBattle;
