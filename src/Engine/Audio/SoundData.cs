using System;
using System.Buffers.Binary;
using System.IO;
using Brimhold.Formats.Bundles;
using NVorbis;

namespace Brimhold.Engine;

/// <summary>What a sound file holds. Short sounds are decoded at once; of long ones the file itself is kept and decoded while it plays.</summary>
internal sealed record SoundData(int Channels, int Rate, long Frames, float[] Samples, byte[]? Encoded = null)
{
    private const int LongestDecoded = 12, MostChannels = 8;

    /// <summary>Reads a WAV or an Ogg Vorbis file. May run on any thread.</summary>
    /// <returns>null for anything else</returns>
    public static SoundData? Read(byte[] file) => file.AsSpan().StartsWith("OggS"u8) ? ReadOgg(file) : ReadWav(file);

    public static object Unpack(byte[] file, PackedNames names) =>
        Read(file) ?? throw new DamagedBundleException("it is neither a WAV nor an Ogg Vorbis sound");

    /// <returns>null for anything but whole numbers (8, 16, 24, 32 bits) or 32-bit floats</returns>
    public static SoundData? ReadWav(ReadOnlySpan<byte> file)
    {
        if (file.Length < 12 || !file.StartsWith("RIFF"u8) || !file[8..].StartsWith("WAVE"u8))
            return null;
        int kind = 0, channels = 0, rate = 0, bits = 0;
        for (var rest = file[12..]; rest.Length >= 8;)
        {
            // Files that were cut or streamed announce more than there is.
            var length = (int)Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]), (uint)rest.Length - 8);
            var chunk = rest.Slice(8, length);
            if (rest.StartsWith("fmt "u8) && length >= 16)
            {
                kind = BinaryPrimitives.ReadUInt16LittleEndian(chunk);
                channels = BinaryPrimitives.ReadUInt16LittleEndian(chunk[2..]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]);
                bits = BinaryPrimitives.ReadUInt16LittleEndian(chunk[14..]);
                if (kind == 0xFFFE && length >= 26)
                    kind = BinaryPrimitives.ReadUInt16LittleEndian(chunk[24..]);
            }
            else if (rest.StartsWith("data"u8))
            {
                var known = (kind == 1 && bits is 8 or 16 or 24 or 32) || (kind == 3 && bits == 32);
                if (!known || channels is 0 or > MostChannels || rate <= 0)
                    return null;
                var size = bits / 8;
                var samples = new float[length / size / channels * channels];
                for (var i = 0; i < samples.Length; i++)
                    samples[i] = Sample(chunk.Slice(i * size, size), kind == 3);
                return new SoundData(channels, rate, samples.Length / channels, samples);
            }
            rest = rest[Math.Min(rest.Length, 8 + length + (length & 1))..];
        }
        return null;
    }

    private static SoundData? ReadOgg(byte[] file)
    {
        try
        {
            using var reader = new VorbisReader(new MemoryStream(file), true);
            var (channels, rate, frames) = (reader.Channels, reader.SampleRate, reader.TotalSamples);
            if (channels is 0 or > MostChannels || rate <= 0 || frames < 0)
                return null;
            if (frames > (long)LongestDecoded * rate)
                return new SoundData(channels, rate, frames, [], file);
            var samples = new float[frames * channels];
            var filled = 0;
            while (filled < samples.Length && reader.ReadSamples(samples.AsSpan(filled)) is var read and > 0)
                filled += read;
            return new SoundData(channels, rate, filled / channels, samples);
        }
        catch (Exception e) when (e is InvalidDataException or ArgumentException or InvalidOperationException or IndexOutOfRangeException or EndOfStreamException)
        {
            return null;
        }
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
