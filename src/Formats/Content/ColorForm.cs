using System;
using System.Collections.Generic;
using System.Globalization;

namespace Brimhold.Formats.Content;

/// <summary>Colours as authors and scripts write them: <c>#RGB</c>, <c>#RGBA</c>, <c>#RRGGBB</c>, <c>#RRGGBBAA</c> or a name.</summary>
public static class ColorForm
{
    private static readonly Dictionary<string, uint> named = new(StringComparer.OrdinalIgnoreCase)
    {
        ["aqua"] = 0x00FFFF,
        ["black"] = 0x000000,
        ["blue"] = 0x0000FF,
        ["brown"] = 0xA52A2A,
        ["cyan"] = 0x00FFFF,
        ["darkblue"] = 0x0000A0,
        ["fuchsia"] = 0xFF00FF,
        ["gray"] = 0x808080,
        ["green"] = 0x008000,
        ["grey"] = 0x808080,
        ["lightblue"] = 0xADD8E6,
        ["lime"] = 0x00FF00,
        ["magenta"] = 0xFF00FF,
        ["maroon"] = 0x800000,
        ["navy"] = 0x000080,
        ["olive"] = 0x808000,
        ["orange"] = 0xFFA500,
        ["purple"] = 0x800080,
        ["red"] = 0xFF0000,
        ["silver"] = 0xC0C0C0,
        ["teal"] = 0x008080,
        ["white"] = 0xFFFFFF,
        ["yellow"] = 0xFFFF00,
    };

    private static readonly Dictionary<string, uint>.AlternateLookup<ReadOnlySpan<char>> byName = named.GetAlternateLookup<ReadOnlySpan<char>>();

    /// <returns>Red, green, blue and alpha, from the highest byte to the lowest; null when the text is no colour.</returns>
    public static uint? Read(ReadOnlySpan<char> text)
    {
        text = text.Trim();
        if (text.Length == 0)
            return null;
        if (text[0] != '#')
            return byName.TryGetValue(text, out var rgb) ? rgb << 8 | 0xFF : null;
        text = text[1..];
        if (!uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return null;
        return text.Length switch
        {
            3 => Widen(value << 4 | 0xF),
            4 => Widen(value),
            6 => value << 8 | 0xFF,
            8 => value,
            _ => null,
        };

        static uint Widen(uint rgba) => ((rgba & 0xF000) << 12 | (rgba & 0xF00) << 8 | (rgba & 0xF0) << 4 | rgba & 0xF) * 0x11;
    }

    /// <returns>What is wrong with a text that is to be a colour, or null.</returns>
    public static string? Fault(string text) =>
        Read(text) is null ? $"\"{text}\" is no colour{(text.StartsWith('#') ? "" : NearNames.After(text, named.Keys, onlyAlike: true))}" : null;
}
