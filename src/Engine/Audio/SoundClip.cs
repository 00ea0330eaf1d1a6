using System;

namespace Brimhold.Engine;

/// <summary>A sound that can be played.</summary>
public sealed class SoundClip : EngineObject
{
    internal SoundClip(SoundData data) => Data = data;

    /// <param name="samples">From -1 to 1, the channels of each moment side by side.</param>
    public SoundClip(int channels, int rate, float[] samples) : this(new SoundData(channels, rate, samples.Length / channels, samples))
    {
    }

    public int Channels => Data.Channels;

    /// <summary>Samples per second and channel.</summary>
    public int Rate => Data.Rate;

    /// <summary>Seconds.</summary>
    public float Length => Data.Frames / (float)Data.Rate;

    /// <summary>Empty for a long sound, which is decoded while it plays.</summary>
    public float[] Samples => Data.Samples;

    internal SoundData Data { get; }

    /// <returns>null for anything but a WAV file of whole numbers (8, 16, 24, 32 bits) or 32-bit floats</returns>
    public static SoundClip? FromWav(ReadOnlySpan<byte> file) => SoundData.ReadWav(file) is { } data ? new SoundClip(data) : null;
}
