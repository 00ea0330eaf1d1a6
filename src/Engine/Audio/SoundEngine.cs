using System;
using System.Collections.Generic;
using SDL;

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
    /// <summary>A flag for posting: tell the end.</summary>
    public const int TellEnd = 1;

    private const int MostVoices = 64;

    private static readonly List<SoundPlaying> playings = [];
    private static readonly Dictionary<uint, float> parameters = [];
    private static readonly Dictionary<uint, uint> states = [];
    private static readonly HashSet<uint> unknown = [];

    /// <summary>Ends to be told of short sounds that were posted while everything stood still. They are never heard.</summary>
    private static readonly Queue<Ending> missed = [];
    private static SoundOutput? output;
    private static Mixer mixer = new();
    private static bool byHand;
    private static uint lastId;

    private readonly record struct Ending(SoundEvent Event, SoundNotice Notice, object? Cookie);

    public static bool IsInitialised { get; private set; }

    /// <summary>Whoever runs unseen on purpose makes no noise either.</summary>
    internal static bool IsAudible { get; private set; }

    /// <summary>Grows when a switch or a state has changed.</summary>
    internal static int ChoicesVersion { get; private set; }

    internal static bool IsSuspended { get; private set; }

    /// <summary>Everything stands still until <see cref="Wake"/>. What repeats and is posted meanwhile begins then; other sounds are left out.</summary>
    public static void Suspend()
    {
        IsSuspended = true;
        output?.Suspend();
    }

    public static void Wake()
    {
        IsSuspended = false;
        output?.Wake();
    }

    /// <summary>Lets what has changed since the last frame be heard now.</summary>
    public static void RenderOnce()
    {
        foreach (var playing in playings)
            playing.Follow();
    }

    /// <returns>a number for this playing of the event; 0 when there is no such event</returns>
    public static uint Post(uint eventId, GameObject? target, int flags = 0, SoundNotice? notice = null, object? cookie = null)
    {
        if (!IsInitialised || target is { destroyed: true })
            return 0;
        if (SoundBanks.Event(eventId) is not { } heard)
        {
            if (unknown.Add(eventId))
                EngineLog.Warn($"No loaded sound bank has the event {eventId}");
            return 0;
        }
        if (output is null && !byHand)
            OpenOutput();
        if ((flags & TellEnd) == 0)
            notice = null;
        lastId++;
        if (IsSuspended && !heard.loop)
        {
            if (notice is not null)
                missed.Enqueue(new(heard, notice, cookie));
            return lastId;
        }
        MakeRoom();
        var playing = new SoundPlaying(lastId, heard, target, mixer) { Notice = notice, Cookie = cookie };
        if (!IsSuspended)
            playing.Begin();
        playings.Add(playing);
        return lastId;
    }

    public static uint Post(string eventName, GameObject? target, int flags = 0, SoundNotice? notice = null, object? cookie = null) =>
        Post(NameHash.Of(eventName), target, flags, notice, cookie);

    /// <summary>Acts on all playings of an event on the object; without an object, on all there are.</summary>
    public static SoundResult Act(uint eventId, SoundAction action, GameObject? target, int milliseconds = 0, SoundCurve curve = SoundCurve.Linear) =>
        ForEach(eventId, target, (action, milliseconds, curve), static (p, a) => p.Act(a.action, a.milliseconds / 1000f, a.curve));

    public static SoundResult Seek(uint eventId, GameObject? target, int milliseconds) =>
        ForEach(eventId, target, milliseconds, static (p, time) => p.Seek(time / 1000f));

    public static void StopPlaying(uint playingId, int milliseconds = 0, SoundCurve curve = SoundCurve.Linear)
    {
        foreach (var playing in playings)
        {
            if (playing.Id == playingId)
                playing.Stop(milliseconds / 1000f, curve);
        }
    }

    public static SoundResult SetParameter(uint id, float value)
    {
        parameters[id] = value;
        return SoundResult.Done;
    }

    public static SoundResult SetParameter(string name, float value) => SetParameter(NameHash.Of(name), value);

    /// <returns>what was set, else what the banks begin with, else 0</returns>
    public static float GetParameter(uint id) => parameters.TryGetValue(id, out var value) ? value : SoundBanks.FirstParameter(id);

    public static float GetParameter(string name) => GetParameter(NameHash.Of(name));

    /// <summary>Holds for all sounds of the object. One that repeats changes over while it plays.</summary>
    public static SoundResult SetSwitch(uint group, uint value, GameObject target)
    {
        if (target is not { destroyed: false })
            return SoundResult.Failed;
        (target.GetComponent<SoundEmitter>() ?? target.AddComponent<SoundEmitter>()).SetSwitch(group, value);
        ChoicesVersion++;
        return SoundResult.Done;
    }

    public static SoundResult SetSwitch(string group, string value, GameObject target) => SetSwitch(NameHash.Of(group), NameHash.Of(value), target);

    public static SoundResult SetState(uint group, uint value)
    {
        states[group] = value;
        ChoicesVersion++;
        return SoundResult.Done;
    }

    public static SoundResult SetState(string group, string value) => SetState(NameHash.Of(group), NameHash.Of(value));

    internal static uint State(uint group) => states.TryGetValue(group, out var value) ? value : SoundBanks.FirstValue(group);

    internal static void StopAll(SoundEvent[] events)
    {
        foreach (var playing in playings)
        {
            if (Array.IndexOf(events, playing.Event) >= 0)
                playing.Stop(0, SoundCurve.Linear);
        }
    }

    /// <summary>Whoever posted them is gone, and the next one may post the same events meanwhile.</summary>
    internal static void LetAllGo(float seconds)
    {
        missed.Clear();
        foreach (var playing in playings)
            playing.LetGo(seconds);
    }

    internal static void Install(EngineHost host)
    {
        IsAudible = host.Options is { Graphics: true, Offscreen: not true };
        IsInitialised = true;
        host.OnPhase(FramePhase.Completions, TellEnds);
        host.OnPhase(FramePhase.Layout, RenderOnce);
        host.OnClose(Reset);
    }

    /// <summary>For tests: no time passes but what is asked for.</summary>
    internal static Mixer MixByHand()
    {
        byHand = true;
        return mixer;
    }

    private static SoundResult ForEach<T>(uint eventId, GameObject? target, T with, Action<SoundPlaying, T> act)
    {
        var known = SoundBanks.Event(eventId) is not null;
        foreach (var playing in playings)
        {
            if (playing.Event.Id != eventId || (target is not null && !ReferenceEquals(playing.Target, target)))
                continue;
            known = true;
            act(playing, with);
        }
        return known ? SoundResult.Done : SoundResult.Failed;
    }

    /// <summary>Callbacks may post and stop others.</summary>
    private static void TellEnds()
    {
        while (!IsSuspended && missed.TryDequeue(out var ending))
            Tell(ending);
        for (var i = 0; i < playings.Count; i++)
        {
            var playing = playings[i];
            if (playing.Follow())
                continue;
            playings.RemoveAt(i--);
            if (playing.Notice is { } notice)
                Tell(new(playing.Event, notice, playing.Cookie));
        }
    }

    private static void Tell(Ending ending)
    {
        try
        {
            ending.Notice(ending.Cookie, TellEnd, ending.Event.Id);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"telling the end of the sound \"{ending.Event.name}\"");
        }
    }

    /// <summary>Beyond the most that can be told apart, the quietest gives way.</summary>
    private static void MakeRoom()
    {
        var voices = 0;
        SoundPlaying? quietest = null;
        foreach (var playing in playings)
        {
            // Loops that are too far away cost nothing, and must be there when one comes nearer.
            if (playing.IsStopping || (playing.Event.loop && playing.Loudness <= 0))
                continue;
            voices += playing.VoiceCount;
            if (playing.VoiceCount > 0 && (quietest is null || (playing.Importance, playing.Loudness).CompareTo((quietest.Importance, quietest.Loudness)) < 0))
                quietest = playing;
        }
        if (voices >= MostVoices)
            quietest!.Stop(0, SoundCurve.Linear);
    }

    internal static void DeviceAdded() => output?.DeviceAdded();

    internal static void DeviceRemoved(SDL_AudioDeviceID device) => output?.DeviceRemoved(device);

    private static void OpenOutput()
    {
        output = SoundOutput.Open(mixer, IsAudible);
        byHand = output is null;
        if (IsSuspended)
            output?.Suspend();
    }

    private static void Reset()
    {
        output?.Dispose();
        (output, mixer) = (null, new Mixer());
        IsInitialised = IsSuspended = byHand = false;
        playings.Clear();
        missed.Clear();
        parameters.Clear();
        states.Clear();
        unknown.Clear();
        SoundListener.Reset();
        SoundBanks.Reset();
    }
}
