using Brimhold.Engine;

namespace Brimhold.Toolkit.Audio;

/// <summary>Keeps one sound playing on its object, such as the tramp of a troop. It begins again whenever the object is shown.</summary>
public class AudioTroop : Behaviour
{
    [NamesSound] public string curEventName = "";

    public void Play(string? eventName)
    {
        Stop(true);
        if (string.IsNullOrEmpty(eventName))
            return;
        curEventName = eventName;
        PostEvent();
    }

    /// <param name="bClear">It won't begin again when the object is shown.</param>
    public void Stop(bool bClear)
    {
        if (string.IsNullOrEmpty(curEventName))
            return;
        AudioHelper.StopEventByName(curEventName, GameObject);
        if (bClear)
            curEventName = "";
    }

    public void PostEvent() => AudioHelper.PostEventByName(curEventName, GameObject);

    protected override void OnEnable() => Play(curEventName);

    protected override void OnDisable() => Stop(false);

    protected override void OnDestroy() => Stop(true);
}

/// <summary>Plays an event whenever its object is shown.</summary>
public class AudioUIEventSound : Behaviour
{
    /// <summary>The event's name.</summary>
    [Stored, NamesSound] public string Sound = "";

    protected override void OnEnable() =>
        AudioHelper.PostEventByName(Sound, AudioHelper.GetEmitterGameObject((int)AudioDefine.EAudioType.Sound));
}
