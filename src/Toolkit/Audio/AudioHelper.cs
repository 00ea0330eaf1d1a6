using System;
using Brimhold.Engine;
using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Audio;

/// <summary>
/// The game's way to sounds. An event is posted by its name on an object, which it follows; its bank is loaded before. What is refused
/// gives 0 where a playing is expected, and 2 where a result is.
/// </summary>
public static partial class AudioHelper
{
    private const int Refused = (int)SoundResult.Failed, LongestFade = 10000;
    private const float minVolume = 0, maxVolume = 100;

    private static GameObject? mGlobalObject, mMusicEmitter, mSoundEmitter;
    private static SoundListener? mListener;
    private static ILog? _log;

    /// <summary>Called when an event has ended.</summary>
    public delegate void EventCallback();

    /// <summary>null before <see cref="Init"/>: until then nothing is logged.</summary>
    public static ILog? tovraLog => _log;

    public static void Init(GameObject? mGlobal, GameObject? mMusic, GameObject? mSound, SoundListener? listener)
    {
        (mGlobalObject, mMusicEmitter, mSoundEmitter, mListener) = (mGlobal, mMusic, mSound, listener);
        _log = LogManager.GetLogger(typeof(AudioHelper));
    }

    /// <param name="type">An <see cref="AudioDefine.EAudioType"/>; any other number is the object above both.</param>
    public static GameObject? GetEmitterGameObject(int type) => (AudioDefine.EAudioType)type switch
    {
        AudioDefine.EAudioType.Music => mMusicEmitter,
        AudioDefine.EAudioType.Sound => mSoundEmitter,
        _ => mGlobalObject,
    };

    /// <summary>Moves the place from which the world is heard.</summary>
    public static void SetListenerPosition(Vector3 pos)
    {
        if (mListener)
            mListener.Transform.Position = pos;
    }

    /// <summary>For an event whose bank is there already.</summary>
    /// <param name="cb">Not used.</param>
    public static uint PostEventByNoneBank(string? eventName, GameObject? gameObj, EventCallback? cb = null) =>
        TryGetEvent(eventName, out var id) && gameObj ? SoundEngine.Post(id, gameObj) : 0;

    public static uint PostEventByName(string? eventName, GameObject? gameObj, EventCallback? cb = null) => PostEvent(eventName, gameObj, cb);

    /// <param name="cb">Called when the event has ended.</param>
    public static uint PostEvent(string? eventName, GameObject? gameObj, EventCallback? cb = null) =>
        TryGetEvent(eventName, out var id) && CheckAndLoadBankByEventId(id) && gameObj ? Post(id, gameObj, cb) : 0;

    /// <summary>Also without an object: the event is then heard everywhere alike.</summary>
    /// <inheritdoc cref="PostEvent"/>
    public static uint PostEventEx(string? eventName, GameObject? gameObj, EventCallback? cb = null) =>
        TryGetEvent(eventName, out var id) && CheckAndLoadBankByEventId(id) ? Post(id, gameObj, cb) : 0;

    public static int StopEventByName(string? eventName, GameObject? gameObj, int transitionDuration = 300, int curveInterpolation = 4) =>
        StopEvent(eventName, gameObj, transitionDuration, curveInterpolation);

    /// <param name="transitionDuration">Milliseconds in which it fades, 10 seconds at most.</param>
    /// <param name="curveInterpolation">A <see cref="SoundCurve"/>.</param>
    public static int StopEvent(string? eventName, GameObject? gameObj = null, int transitionDuration = 300, int curveInterpolation = 4) =>
        gameObj ? StopEventEx(eventName, gameObj, transitionDuration, curveInterpolation) : Refused;

    /// <summary>Without an object it stops wherever it plays.</summary>
    /// <inheritdoc cref="StopEvent"/>
    public static int StopEventEx(string? eventName, GameObject? gameObj = null, int transitionDuration = 300, int curveInterpolation = 4) =>
        Act(eventName, SoundAction.Stop, gameObj, transitionDuration, curveInterpolation);

    /// <inheritdoc cref="StopEventEx"/>
    public static int PauseEvent(string? eventName, GameObject? gameObj = null, int transitionDuration = 300, int curveInterpolation = 4) =>
        Act(eventName, SoundAction.Pause, gameObj, transitionDuration, curveInterpolation);

    /// <inheritdoc cref="StopEventEx"/>
    public static int ResumeEvent(string? eventName, GameObject? gameObj = null, int transitionDuration = 300, int curveInterpolation = 4) =>
        Act(eventName, SoundAction.Resume, gameObj, transitionDuration, curveInterpolation);

    /// <param name="normalTime">Milliseconds from the beginning.</param>
    public static int SeekEvent(string? eventName, int normalTime, GameObject? gameObj = null) =>
        TryGetEvent(eventName, out var id) && TryGetBank(id, out _) ? (int)SoundEngine.Seek(id, gameObj, normalTime) : Refused;

    public static void StopPlayingID(uint playingID, int transitionDuration = 300, int curveInterpolation = 4) =>
        SoundEngine.StopPlaying(playingID, Math.Clamp(transitionDuration, 0, LongestFade), (SoundCurve)curveInterpolation);

    /// <summary>Sets a number that sounds follow.</summary>
    public static int SetRTPC(string name, float value) => (int)SoundEngine.SetParameter(name, value);

    public static int SetSwitchByName(string? switchGroup, string? switchState, GameObject? gameObj)
    {
        if (!string.IsNullOrEmpty(switchGroup) && !string.IsNullOrEmpty(switchState))
            return gameObj ? (int)SoundEngine.SetSwitch(switchGroup, switchState, gameObj) : Refused;
        _log?.InfoFormat("没有传Switch参数");
        return Refused;
    }

    public static int SetSwitchById(uint switchGroup, uint switchState, GameObject? gameObj) =>
        gameObj ? (int)SoundEngine.SetSwitch(switchGroup, switchState, gameObj) : Refused;

    public static int SetStateByName(string stateGroup, string state) => (int)SoundEngine.SetState(stateGroup, state);

    public static int SetStateById(uint stateGroupID, uint stateValueID) => (int)SoundEngine.SetState(stateGroupID, stateValueID);

    /// <param name="volume">0 to 100.</param>
    public static void SetVolume(string volumeRTPC, float volume) => SoundEngine.SetParameter(volumeRTPC, Math.Clamp(volume, minVolume, maxVolume));

    public static float GetVolume(string volumeRTPC) => SoundEngine.GetParameter(volumeRTPC);

    private static uint Post(uint eventId, GameObject? gameObj, EventCallback? cb)
    {
        // A bank that can't be loaded has been reported already.
        if (!TryGetBank(eventId, out var bank) || !m_LoadBankList.Contains(bank))
            return 0;
        var playing = SoundEngine.Post(eventId, gameObj, SoundEngine.TellEnd, OnEventCallback, cb);
        // No end will be told, so what was taken for the event goes back now.
        if (playing == 0)
            ReleaseBankOf(eventId);
        return playing;
    }

    private static int Act(string? eventName, SoundAction action, GameObject? gameObj, int transitionDuration, int curveInterpolation) =>
        TryGetEvent(eventName, out var id) && TryGetBank(id, out _)
            ? (int)SoundEngine.Act(id, action, gameObj, Math.Clamp(transitionDuration, 0, LongestFade), (SoundCurve)curveInterpolation)
            : Refused;

    /// <param name="in_type">1: the event has ended.</param>
    private static void OnEventCallback(object? in_cookie, int in_type, uint eventId)
    {
        ReleaseBankOf(eventId);
        if (in_type == SoundEngine.TellEnd)
            (in_cookie as EventCallback)?.Invoke();
    }
}
