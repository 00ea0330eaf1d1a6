using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

internal enum VoiceOrder : byte
{
    Start,
    Fade,
    Seek,
}

internal readonly record struct VoiceCommand(Voice Voice, VoiceOrder Order, float Seconds = 0, float Volume = 1, SoundCurve Curve = SoundCurve.Linear, FadeEnd End = FadeEnd.GoOn);

/// <summary>Adds up all voices. It runs on the sound device's thread and hears of the main thread's wishes through a queue.</summary>
internal sealed class Mixer
{
    public const int Rate = 48000;

    private const float Loudest = 0.97f;

    private readonly CommandQueue<VoiceCommand> commands = new(4096);
    private readonly List<Voice> voices = new(128);
    private float volume = 1;

    /// <summary>From the main thread.</summary>
    public void Send(in VoiceCommand command)
    {
        // It only fills up when nobody mixes; then the voice may as well be over.
        if (!commands.TryAdd(command) && command.Order == VoiceOrder.Start)
            command.Voice.HasEnded = true;
    }

    /// <summary>Fills the buffer with the next stretch: left, right, left, right.</summary>
    public void Mix(Span<float> into)
    {
        while (commands.TryTake(out var command))
            Obey(command);
        into.Clear();
        var kept = 0;
        for (var i = 0; i < voices.Count; i++)
        {
            var voice = voices[i];
            if (voice.IsPaused || MixSafely(voice, into))
                voices[kept++] = voice;
            else
                voice.End();
        }
        voices.RemoveRange(kept, voices.Count - kept);
        Limit(into);
    }

    private void Obey(in VoiceCommand command)
    {
        switch (command.Order)
        {
            case VoiceOrder.Start:
                voices.Add(command.Voice);
                Guard(command.Voice, static (v, _) => v.Start(), command);
                break;
            case VoiceOrder.Fade:
                command.Voice.FadeTo(command.Volume, command.Seconds, command.Curve, command.End);
                break;
            case VoiceOrder.Seek:
                Guard(command.Voice, static (v, c) => v.Seek(c.Seconds), command);
                break;
        }
    }

    private static bool MixSafely(Voice voice, Span<float> into)
    {
        try
        {
            return voice.Mix(into, Rate);
        }
        catch (Exception e)
        {
            // A damaged long sound shows only here.
            EngineLog.Exception(e, "decoding a sound");
            return false;
        }
    }

    private void Guard(Voice voice, Action<Voice, VoiceCommand> work, in VoiceCommand command)
    {
        try
        {
            work(voice, command);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "decoding a sound");
            voices.Remove(voice);
            voice.End();
        }
    }

    /// <summary>Turns everything down together where many sounds would be too loud, and slowly up again.</summary>
    private void Limit(Span<float> samples)
    {
        var peak = 0f;
        foreach (var sample in samples)
            peak = Math.Max(peak, Math.Abs(sample));
        var wanted = Math.Min(1, Loudest / Math.Max(peak, 1e-6f));
        volume = Math.Min(volume, wanted);
        var next = Math.Min(wanted, volume + 0.01f);
        var step = (next - volume) / Math.Max(1, samples.Length);
        for (var i = 0; i < samples.Length; i++)
            samples[i] = Math.Clamp(samples[i] * (volume + step * i), -1, 1);
        volume = next;
    }
}
