using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>One posted event with the voices that it has now.</summary>
internal sealed class SoundPlaying(uint id, SoundEvent heard, GameObject? target, Mixer mixer)
{
    private const float CrossFade = 0.35f, Widest = 0.9f;

    private readonly List<Part> parts = [];
    private readonly List<SoundChoice> fitting = [];
    private SoundEmitter? emitter;
    private Vector3 place;
    private int choicesVersion = -1;
    private bool paused;

    /// <summary>What repeats may be silent for a while: it has yet to begin, or none of its sounds suits the switches and states.</summary>
    private bool waits = heard.loop;

    /// <summary>The shortest time in which it was told to end.</summary>
    private float lastFade = float.PositiveInfinity;
    private bool isLetGo;

    private struct Part
    {
        public Voice Voice;
        public SoundChoice Choice;
        public float Pitch;
        /// <summary>Another sound is taking its place.</summary>
        public bool IsLeaving;
    }

    public uint Id => id;

    public SoundEvent Event => heard;

    public GameObject? Target => target;

    public SoundNotice? Notice { get; set; }

    public object? Cookie { get; init; }

    public int VoiceCount => parts.Count;

    /// <summary>It has been told to end, and may still fade.</summary>
    public bool IsStopping => lastFade < float.PositiveInfinity;

    /// <summary>Who gives way to others first. Nobody begins a sound anew that repeats, least of all a tune that is heard everywhere.</summary>
    public int Importance => !heard.loop ? 0 : heard.farthest > 0 ? 1 : 2;

    /// <summary>How much of it reaches the listener.</summary>
    public float Loudness { get; private set; }

    public void Begin()
    {
        FollowObject();
        Choose();
        StartFitting(1, 0);
    }

    /// <summary>Follows the object, the parameters and, while it repeats, the switches.</summary>
    /// <returns>false when there will be nothing more to hear</returns>
    public bool Follow()
    {
        for (var i = parts.Count - 1; i >= 0; i--)
        {
            if (parts[i].Voice.HasEnded)
                parts.RemoveAt(i);
        }
        if (isLetGo)
            return parts.Count > 0;
        FollowObject();
        if (!IsStopping && (heard.loop || paused))
        {
            // A short sound plays to its end without its object, but a held one has none.
            if (target is { destroyed: true })
                Stop(0.1f, SoundCurve.Linear);
            else if (!paused && !SoundEngine.IsSuspended && choicesVersion != SoundEngine.ChoicesVersion)
                FollowChoices();
        }
        Measure(out var left, out var right, out var pitch);
        Loudness = Math.Max(left, right);
        foreach (var part in parts)
            Set(part, left, right, pitch);
        return parts.Count > 0 || (waits && !IsStopping);
    }

    public void Act(SoundAction action, float seconds, SoundCurve curve)
    {
        if (action == SoundAction.Stop)
        {
            Stop(seconds, curve);
            return;
        }
        // One on its way out would stay for good.
        if (IsStopping)
            return;
        paused = action == SoundAction.Pause;
        foreach (var part in parts)
        {
            if (!part.IsLeaving)
                mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Fade, seconds, paused ? 0 : 1, curve, paused ? FadeEnd.Pause : FadeEnd.GoOn));
        }
    }

    public void Stop(float seconds, SoundCurve curve)
    {
        // Told again and again, it would never get there.
        if (seconds >= lastFade)
            return;
        lastFade = seconds;
        foreach (var part in parts)
            mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Fade, seconds, 0, curve, FadeEnd.Stop));
    }

    /// <summary>It fades away as it is heard now, whatever becomes of its bank, its object and the listener. Nobody is told.</summary>
    public void LetGo(float seconds)
    {
        Stop(seconds, SoundCurve.Linear);
        isLetGo = true;
        Notice = null;
    }

    public void Seek(float seconds)
    {
        foreach (var part in parts)
            mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Seek, seconds));
    }

    private void FollowObject()
    {
        if (target is not { destroyed: false })
            return;
        place = target.Transform.Position;
        if (emitter is not { destroyed: false })
            emitter = target.GetComponent<SoundEmitter>();
    }

    private void Choose()
    {
        choicesVersion = SoundEngine.ChoicesVersion;
        fitting.Clear();
        foreach (var choice in heard.sounds)
        {
            if (choice.clip is { destroyed: false } && Fits(choice))
                fitting.Add(choice);
        }
        waits = heard.loop && fitting.Count == 0 && Array.Exists(heard.sounds, s => s is { GroupId: not 0, clip.destroyed: false });
    }

    private bool Fits(SoundChoice choice)
    {
        if (choice.GroupId == 0)
            return true;
        var value = emitter?.Switch(choice.GroupId) ?? 0;
        return choice.ValueId == (value != 0 ? value : SoundEngine.State(choice.GroupId));
    }

    /// <summary>Sounds that no longer fit give way to those that do, which go on at the same place of the tune.</summary>
    private void FollowChoices()
    {
        Choose();
        var time = 0f;
        for (var i = 0; i < parts.Count; i++)
        {
            var part = parts[i];
            if (part.IsLeaving || fitting.Remove(part.Choice))
                continue;
            time = part.Voice.Time;
            mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Fade, CrossFade, 0, SoundCurve.Linear, FadeEnd.Stop));
            parts[i] = part with { IsLeaving = true };
        }
        if (heard.order == SoundOrder.Together || parts.TrueForAll(p => p.IsLeaving))
            StartFitting(0, time);
    }

    private void StartFitting(float volume, float from)
    {
        if (heard.order == SoundOrder.Together)
        {
            foreach (var choice in fitting)
                Start(choice, volume, from);
        }
        else if (fitting.Count > 0)
        {
            Start(fitting[heard.order == SoundOrder.InTurn ? heard.Turn++ % fitting.Count : Random.Shared.Next(fitting.Count)], volume, from);
        }
    }

    private void Start(SoundChoice choice, float volume, float from)
    {
        var part = new Part
        {
            Voice = new Voice(choice.clip!.Data, heard.loop, volume),
            Choice = choice,
            Pitch = Maths.Lerp(heard.pitch.min, heard.pitch.max, Random.Shared.NextSingle()),
        };
        Measure(out var left, out var right, out var pitch);
        Loudness = Math.Max(left, right);
        Set(part, left, right, pitch);
        parts.Add(part);
        mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Start));
        if (from > 0)
            mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Seek, from));
        if (volume < 1)
            mixer.Send(new VoiceCommand(part.Voice, VoiceOrder.Fade, CrossFade));
    }

    private static void Set(in Part part, float left, float right, float pitch)
    {
        part.Voice.Left = left * part.Choice.volume;
        part.Voice.Right = right * part.Choice.volume;
        part.Voice.Pitch = Math.Clamp(pitch * part.Pitch, 0.05f, 20);
    }

    /// <summary>How it reaches each ear from where it is.</summary>
    private void Measure(out float left, out float right, out float pitch)
    {
        pitch = 1;
        left = heard.volume * (emitter?.Volume ?? 1);
        foreach (var drive in heard.drives)
        {
            var value = SoundEngine.GetParameter(drive.ParameterId);
            var factor = drive.curve.KeyCount == 0 ? value / 100 : drive.curve.Evaluate(value);
            if (drive.changes == SoundProperty.Pitch)
                pitch *= factor;
            else
                left *= Math.Max(0, factor);
        }
        right = left;
        if (heard.farthest <= 0 || target is null || SoundListener.Place is not { } ear)
            return;
        var reach = emitter?.Reach ?? 1;
        var way = ear.InverseTransformDirection(place - ear.Position);
        var distance = way.Length;
        var far = Maths.InverseLerp(heard.nearest * reach, Math.Max(heard.nearest + 0.01f, heard.farthest) * reach, distance);
        var volume = (1 - far) * (1 - far);
        // Something very close is all around.
        var side = distance < 1e-3f ? 0 : way.x / distance * Math.Min(1, distance / Math.Max(0.1f, heard.nearest)) * Widest;
        left *= volume * MathF.Sqrt(1 - side);
        right *= volume * MathF.Sqrt(1 + side);
    }
}
