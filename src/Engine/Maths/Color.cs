/*
 * Holds colours in two forms, floats to calculate with and bytes to store, and converts between
 * them implicitly. Text is parsed to a packed number, split into bytes and then widened to floats;
 * hex output goes the other way through the same bytes. Float arithmetic is not clamped, so values
 * may leave 0 to 1 until a conversion to bytes cuts them off.
 */
using System;
using System.Globalization;
using System.Runtime.InteropServices;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>A colour of four floats, usually 0 to 1.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Color(float r, float g, float b, float a = 1) : IEquatable<Color>
{
    public float r = r, g = g, b = b, a = a;

    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    /// <summary>
    /// The default value skips the constructor, so alpha is 0 here and not the parameter's 1.
    /// </summary>
    public static Color Clear => default;
    public static Color Grey => new(0.5f, 0.5f, 0.5f);
    public static Color Red => new(1, 0, 0);
    public static Color Green => new(0, 1, 0);
    public static Color Blue => new(0, 0, 1);
    public static Color Yellow => new(1, 1, 0);
    public static Color Cyan => new(0, 1, 1);
    public static Color Magenta => new(1, 0, 1);

    /// <summary>Reads what <see cref="ColorForm"/> knows. White when it can't.</summary>
    public static bool TryParse(string? text, out Color color)
    {
        // Set before the null check, because a null text skips the other overload and must still
        // leave white.
        color = White;
        return text != null && TryParse(text.AsSpan(), out color);
    }

    /// <inheritdoc cref="TryParse(string, out Color)"/>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        var rgba = ColorForm.Read(text);
        color = rgba is { } read ? FromRgba(read) : White;
        return rgba is not null;
    }

    /// <summary>
    /// Red sits in the highest byte and each cast drops the bits above its own: 0xFF800040 gives
    /// 255, 128, 0, 64, which the implicit conversion then divides by 255.
    /// </summary>
    private static Color FromRgba(uint rgba) => new Color32((byte)(rgba >> 24), (byte)(rgba >> 16), (byte)(rgba >> 8), (byte)rgba);

    /// <returns><c>RRGGBB</c>, or <c>RRGGBBAA</c>, without a leading #</returns>
    public readonly string ToHtml(bool withAlpha = true)
    {
        Color32 c = this;
        return withAlpha ? $"{c.r:X2}{c.g:X2}{c.b:X2}{c.a:X2}" : $"{c.r:X2}{c.g:X2}{c.b:X2}";
    }

    public static Color Lerp(Color a, Color b, float t) => a + (b - a) * Maths.Clamp01(t);

    public static Color operator +(Color a, Color b) => new(a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a);
    public static Color operator -(Color a, Color b) => new(a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a);
    public static Color operator *(Color a, Color b) => new(a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a);
    /// <summary>
    /// Alpha is scaled too, so halving an opaque colour also makes it half transparent.
    /// </summary>
    public static Color operator *(Color c, float s) => new(c.r * s, c.g * s, c.b * s, c.a * s);

    /// <summary>
    /// Leaves the comparison to Vector4, whereas Equals compares the floats one by one and agrees
    /// with the hash code.
    /// </summary>
    public static bool operator ==(Color a, Color b) => (Vector4)a == (Vector4)b;
    public static bool operator !=(Color a, Color b) => !(a == b);

    public static explicit operator Color(Vector4 v) => new(v.x, v.y, v.z, v.w);

    // Half a step rounds to the even byte.
    public static implicit operator Color32(Color c) => new(ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a));
    public static implicit operator Color(Color32 c) => new(c.r / 255f, c.g / 255f, c.b / 255f, c.a / 255f);

    /// <summary>
    /// Clamping first keeps the product within 0 to 255, so the cast can't overflow: 1.2 gives 255,
    /// and 0.5 gives 127.5, which rounds to 128.
    /// </summary>
    private static byte ToByte(float value) => (byte)MathF.Round(Maths.Clamp01(value) * 255);

    public readonly bool Equals(Color other) => r.Equals(other.r) && g.Equals(other.g) && b.Equals(other.b) && a.Equals(other.a);
    public override readonly bool Equals(object? other) => other is Color c && Equals(c);
    public override readonly int GetHashCode() => HashCode.Combine(r, g, b, a);
    public override readonly string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"RGBA({r:0.000}, {g:0.000}, {b:0.000}, {a:0.000})");
}

/// <summary>A colour of four bytes, as textures and vertices keep it.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Color32(byte r, byte g, byte b, byte a = 255) : IEquatable<Color32>
{
    public byte r = r, g = g, b = b, a = a;

    public static Color32 Lerp(Color32 from, Color32 to, float t)
    {
        t = Maths.Clamp01(t);
        return new(Mix(from.r, to.r, t), Mix(from.g, to.g, t), Mix(from.b, to.b, t), Mix(from.a, to.a, t));

        // The subtraction is done in int, so a falling channel works. Adding 0.5 before the cast
        // truncates rounds halves up: 0 to 5 at 0.5 gives 3.
        static byte Mix(byte from, byte to, float t) => (byte)(from + (to - from) * t + 0.5f);
    }

    public static bool operator ==(Color32 a, Color32 b) => a.Equals(b);
    public static bool operator !=(Color32 a, Color32 b) => !a.Equals(b);
    public readonly bool Equals(Color32 other) => r == other.r && g == other.g && b == other.b && a == other.a;
    public override readonly bool Equals(object? other) => other is Color32 c && Equals(c);
    /// <summary>
    /// Each channel has its own eight bits, so different colours never share a hash code.
    /// </summary>
    public override readonly int GetHashCode() => r | g << 8 | b << 16 | a << 24;
    public override readonly string ToString() => $"RGBA({r}, {g}, {b}, {a})";
}
