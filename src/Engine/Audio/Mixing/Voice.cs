using System;
using System.IO;
using NVorbis;

namespace Brimhold.Engine;

/// <summary>
/// One sound that plays. The main thread says how loud it is on each side and how high; all else belongs to the mixer.
/// </summary>
/// <param name="volume">0 for a voice that will be faded in.</param>
internal sealed class Voice(SoundData data, bool loop, float volume = 1)
{
    private const int Stretch = 4096;
    /// <summary>Seconds. The decoder finds places near the beginning only by decoding all before them.</summary>
    private const int SafeSeek = 15, SkippedAtOnce = 2;

    // Samples that are at hand: all of a short sound, or the present stretch of a long one.
    private float[] samples = data.Samples;
    private long frames = data.Frames;
    private double place;
    private VorbisReader? reader;
    /// <summary>Frames to leave out before the next is heard.</summary>
    private long skip;
    /// <summary>Of the present stretch, in frames from the sound's beginning.</summary>
    private double begun;
    private float left, right;
    private Fade fade = new(volume);

    /// <summary>The main thread's wishes.</summary>
    public volatile float Left, Right, Pitch = 1;

    /// <summary>Set by the mixer when it is over.</summary>
    public volatile bool HasEnded;

    /// <summary>Seconds from the beginning, as the mixer last knew.</summary>
    public volatile float Time;

    public bool IsPaused { get; private set; }

    /// <summary>The first stretch is heard at once instead of growing out of silence.</summary>
    public void Start()
    {
        (left, right) = (Left, Right);
        if (data.Encoded is null)
            return;
        samples = new float[(Stretch + 1) * data.Channels];
        frames = 0;
        Open();
    }

    public void FadeTo(float volume, float seconds, SoundCurve curve, FadeEnd end)
    {
        IsPaused = false;
        fade = fade.To(volume, seconds, curve, end);
    }

    public void Seek(double seconds)
    {
        var frame = Math.Clamp((long)(seconds * data.Rate), 0, Math.Max(0, data.Frames - 1));
        if (reader is null)
        {
            place = frame;
            return;
        }
        Open();
        (frames, place, begun, skip) = (0, 0, frame, frame);
        if (frame < SafeSeek * (long)data.Rate)
            return;
        reader.SeekTo(frame);
        skip = 0;
    }

    /// <summary>Adds the voice to a stereo buffer.</summary>
    /// <returns>false when it is over</returns>
    public bool Mix(Span<float> into, int rate)
    {
        if (skip > 0 && !Skip())
            return true;
        var count = into.Length / 2;
        var seconds = count / (float)rate;
        var (from, to) = fade.Pass(seconds);
        float wantedLeft = Left * to, wantedRight = Right * to;
        var nowLeft = left * from;
        var nowRight = right * from;
        float stepLeft = (wantedLeft - nowLeft) / count, stepRight = (wantedRight - nowRight) / count;
        var step = (double)data.Rate / rate * Pitch;
        (left, right) = (Left, Right);
        if (reader is null && nowLeft == 0 && nowRight == 0 && wantedLeft == 0 && wantedRight == 0)
        {
            // Nobody hears it, so only its time passes.
            place += step * count;
            if (place >= frames - 1 && !GoOn())
                return false;
            count = 0;
        }
        for (var i = 0; i < count; i++)
        {
            if (place >= frames - 1 && !GoOn())
                return false;
            var frame = (int)place;
            var part = (float)(place - frame);
            // The last frame of a short sound has none after it.
            var next = frame + 1 < frames ? frame + 1 : loop && reader is null ? 0 : frame;
            float a, b;
            if (data.Channels == 1)
            {
                a = b = samples[frame] + (samples[next] - samples[frame]) * part;
            }
            else
            {
                int at = frame * data.Channels, then = next * data.Channels;
                a = samples[at] + (samples[then] - samples[at]) * part;
                b = samples[at + 1] + (samples[then + 1] - samples[at + 1]) * part;
            }
            into[i * 2] += a * nowLeft;
            into[i * 2 + 1] += b * nowRight;
            nowLeft += stepLeft;
            nowRight += stepRight;
            place += step;
        }
        Time = (float)((begun + place) / data.Rate);
        if (fade.IsUnderWay)
            return true;
        IsPaused = fade.End == FadeEnd.Pause;
        return fade.End != FadeEnd.Stop;
    }

    public void End()
    {
        reader?.Dispose();
        HasEnded = true;
    }

    private void Open()
    {
        reader?.Dispose();
        reader = new VorbisReader(new MemoryStream(data.Encoded!), true);
    }

    /// <summary>Leaves out a little each time, so that other voices need not wait.</summary>
    private bool Skip()
    {
        var least = skip - SkippedAtOnce * (long)data.Rate;
        while (skip > Math.Max(0, least))
        {
            var read = reader!.ReadSamples(samples.AsSpan(0, (int)Math.Min(Stretch, skip) * data.Channels)) / data.Channels;
            skip = read == 0 ? 0 : skip - read;
        }
        return skip == 0;
    }

    /// <summary>The place has come to the last frame that is at hand.</summary>
    /// <returns>false when there is nothing after it</returns>
    private bool GoOn()
    {
        if (reader is not null)
        {
            while (place >= frames - 1)
            {
                if (!ReadOn())
                    return false;
            }
            return true;
        }
        if (place < frames)
            return true;
        if (!loop || frames == 0)
            return false;
        place %= frames;
        return true;
    }

    /// <summary>Brings the next stretch behind the last frame of the present one.</summary>
    private bool ReadOn()
    {
        var kept = 0;
        if (frames > 0)
        {
            samples.AsSpan((int)(frames - 1) * data.Channels, data.Channels).CopyTo(samples);
            kept = 1;
            place -= frames - 1;
            begun += frames - 1;
        }
        var room = samples.AsSpan(kept * data.Channels);
        var read = reader!.ReadSamples(room);
        if (read == 0 && loop)
        {
            Open();
            begun = -kept;
            read = reader.ReadSamples(room);
        }
        frames = kept + read / data.Channels;
        return read > 0;
    }
}

internal enum FadeEnd : byte
{
    GoOn,
    Pause,
    Stop,
}

/// <summary>A volume on its way to another.</summary>
internal struct Fade(float volume)
{
    private float from = volume, to = volume, present = volume, seconds, passed;
    private SoundCurve curve;

    public FadeEnd End { get; private set; }

    public readonly bool IsUnderWay => passed < seconds;

    public readonly Fade To(float volume, float duration, SoundCurve along, FadeEnd end) =>
        new(present) { to = volume, seconds = Math.Max(duration, 0.005f), curve = along, End = end };

    /// <returns>the volume before and after</returns>
    public (float Before, float After) Pass(float time)
    {
        var before = present;
        if (!IsUnderWay)
            return (before, before);
        passed += time;
        var part = Math.Min(1, passed / seconds);
        part = curve switch
        {
            SoundCurve.Early => 1 - (1 - part) * (1 - part),
            SoundCurve.Smooth => part * part * (3 - 2 * part),
            SoundCurve.Late => part * part,
            _ => part,
        };
        present = from + (to - from) * part;
        return (before, present);
    }
}
