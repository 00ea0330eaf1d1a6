using System;

namespace Brimhold.Engine;

/// <summary>What can be done with an event that plays.</summary>
public enum SoundAction
{
    Stop = 0,
    Pause = 1,
    Resume = 2,
}

/// <summary>How a volume gets from one value to another.</summary>
public enum SoundCurve
{
    /// <summary>Fast at first.</summary>
    Early = 0,
    Smooth = 2,
    Linear = 4,
    /// <summary>Fast at last.</summary>
    Late = 8,
}

public enum SoundResult
{
    Done = 1,
    Failed = 2,
}

/// <summary>Called on the main thread when a posted event has ended.</summary>
/// <param name="cookie">What was given when it was posted.</param>
/// <param name="type">1: the end.</param>
public delegate void SoundNotice(object? cookie, int type, uint eventId);

/// <summary>
/// Plays the events of sound banks. An event sounds where its object is; without an object it sounds everywhere alike.
/// Names and ids of events, parameters, switches and states stand for each other, see <see cref="NameHash"/>.
/// </summary>
public static class SoundEngine
{
    /// <summary>For <see cref="Post(uint, GameObject?, int, SoundNotice?, object?)"/>: tell the end.</summary>
    public const int TellEnd = 1;

    public static bool IsInitialised => false;

    /// <summary>Everything stands still until <see cref="Wake"/>.</summary>
    public static void Suspend()
    {
    }

    public static void Wake()
    {
    }

    /// <summary>Lets what was asked for since the last frame be heard now.</summary>
    public static void RenderOnce()
    {
    }

    /// <returns>a number for this playing of the event; 0 when nothing plays</returns>
    public static uint Post(uint eventId, GameObject? target, int flags = 0, SoundNotice? notice = null, object? cookie = null) => 0;

    public static uint Post(string eventName, GameObject? target, int flags = 0, SoundNotice? notice = null, object? cookie = null) =>
        Post(NameHash.Of(eventName), target, flags, notice, cookie);

    /// <summary>Acts on all playings of an event on the object; without an object, on all there are.</summary>
    public static SoundResult Act(uint eventId, SoundAction action, GameObject? target, int milliseconds = 0, SoundCurve curve = SoundCurve.Linear) => SoundResult.Failed;

    public static SoundResult Seek(uint eventId, GameObject? target, int milliseconds) => SoundResult.Failed;

    public static void StopPlaying(uint playingId, int milliseconds = 0, SoundCurve curve = SoundCurve.Linear)
    {
    }

    public static SoundResult SetParameter(string name, float value) => SoundResult.Failed;

    /// <returns>0 for an unknown one</returns>
    public static float GetParameter(string name) => 0;

    public static SoundResult SetSwitch(uint group, uint value, GameObject target) => SoundResult.Failed;

    public static SoundResult SetSwitch(string group, string value, GameObject target) => SetSwitch(NameHash.Of(group), NameHash.Of(value), target);

    public static SoundResult SetState(uint group, uint value) => SoundResult.Failed;

    public static SoundResult SetState(string group, string value) => SetState(NameHash.Of(group), NameHash.Of(value));
}
