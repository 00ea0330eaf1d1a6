using System;

namespace Brimhold.Engine;

/// <summary>The one hash from names to 32-bit numbers (FNV-1a over UTF-8). Stored data relies on it: it is the same in every build.</summary>
public static class NameHash
{
    private const uint Basis = 2166136261, Prime = 16777619;

    public static uint Of(string name) => Of(name.AsSpan());

    public static uint Of(ReadOnlySpan<char> name)
    {
        var hash = Basis;
        for (var i = 0; i < name.Length; i++)
        {
            if (name[i] >= 0x80)
                return OfRest(name[i..], hash);
            hash = (hash ^ name[i]) * Prime;
        }
        return hash;
    }

    private static uint OfRest(ReadOnlySpan<char> rest, uint hash)
    {
        Span<byte> bytes = stackalloc byte[4];
        foreach (var rune in rest.EnumerateRunes())
        {
            var count = rune.EncodeToUtf8(bytes);
            for (var i = 0; i < count; i++)
                hash = (hash ^ bytes[i]) * Prime;
        }
        return hash;
    }
}
