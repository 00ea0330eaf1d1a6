using System;
using System.Buffers.Binary;

namespace Brimhold.Engine;

/// <summary>A sound in memory: samples from -1 to 1, the channels of each moment side by side.</summary>
public sealed class SoundClip(int channels, int rate, float[] samples) : EngineObject
{
    public int Channels { get; } = channels;
    /// <summary>Samples per second and channel.</summary>
    public int Rate { get; } = rate;
    public float[] Samples { get; } = samples;
    public float Length => Samples.Length / (float)(Channels * Rate);

    /// <returns>null for anything but a WAV file of whole numbers (8, 16, 24, 32 bits) or 32-bit floats</returns>
    public static SoundClip? FromWav(ReadOnlySpan<byte> file)
    {
        if (file.Length < 12 || !file.StartsWith("RIFF"u8) || !file[8..].StartsWith("WAVE"u8)) return null;
        int kind = 0, channels = 0, rate = 0, bits = 0;
        for (ReadOnlySpan<byte> rest = file[12..]; rest.Length >= 8;)
        {
            uint length = BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]);
            // Files that were cut or streamed announce more than there is.
            ReadOnlySpan<byte> chunk = rest.Slice(8, (int)Math.Min(length, (uint)rest.Length - 8));
            if (rest.StartsWith("fmt "u8) && chunk.Length >= 16)
            {
                kind = BinaryPrimitives.ReadUInt16LittleEndian(chunk);
                channels = BinaryPrimitives.ReadUInt16LittleEndian(chunk[2..]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]);
                bits = BinaryPrimitives.ReadUInt16LittleEndian(chunk[14..]);
                if (kind == 0xFFFE && chunk.Length >= 26) kind = BinaryPrimitives.ReadUInt16LittleEndian(chunk[24..]);
            }
            else if (rest.StartsWith("data"u8))
            {
                if (channels == 0 || rate <= 0 || !(kind == 1 && bits is 8 or 16 or 24 or 32 || kind == 3 && bits == 32)) return null;
                int size = bits / 8, count = chunk.Length / size / channels * channels;
                var samples = new float[count];
                for (int i = 0; i < count; i++) samples[i] = Sample(chunk.Slice(i * size, size), kind == 3);
                return new SoundClip(channels, rate, samples);
            }
            rest = rest[Math.Min(rest.Length, 8 + chunk.Length + (chunk.Length & 1))..];
        }
        return null;
    }

    private static float Sample(ReadOnlySpan<byte> bytes, bool isFloat) => bytes.Length switch
    {
        1 => (bytes[0] - 128) / 128f,
        2 => BinaryPrimitives.ReadInt16LittleEndian(bytes) / 32768f,
        3 => ((sbyte)bytes[2] << 16 | bytes[1] << 8 | bytes[0]) / 8388608f,
        _ when isFloat => BinaryPrimitives.ReadSingleLittleEndian(bytes),
        _ => BinaryPrimitives.ReadInt32LittleEndian(bytes) / 2147483648f,
    };
}
