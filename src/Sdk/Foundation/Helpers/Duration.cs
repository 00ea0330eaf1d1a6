using System;
using System.ComponentModel;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace ORN.Base.Foundation.Helper;

/// <summary>How long a subscription or a trial runs, as the stores write it: <c>P1Y</c>, <c>P3M</c>, <c>P1W3D</c>, <c>PT12H</c>.</summary>
[TypeConverter(typeof(DurationConverter))]
public readonly partial record struct Duration(uint Years, uint Months, uint Weeks, uint Days, uint Hours, uint Minutes, uint Seconds)
{
    /// <exception cref="FormatException">The text is no duration.</exception>
    public static Duration Parse(string text)
    {
        ArgumentNullException.ThrowIfNull(text);
        return TryParse(text, out var duration) ? duration : throw new FormatException($"\"{text}\" is no duration");
    }

    public static bool TryParse(string? text, out Duration duration)
    {
        duration = default;
        var match = Form().Match(text ?? "");
        if (!match.Success)
            return false;
        Span<uint> counts = stackalloc uint[7];
        for (var i = 0; i < counts.Length; i++)
        {
            var count = match.Groups[i + 1];
            if (count.Success && !uint.TryParse(count.ValueSpan, NumberStyles.None, CultureInfo.InvariantCulture, out counts[i]))
                return false;
        }
        duration = new Duration(counts[0], counts[1], counts[2], counts[3], counts[4], counts[5], counts[6]);
        return true;
    }

    /// <returns>the largest unit that it has: 3 years, 2 months, 1 weeks, 0 days</returns>
    public int GetUnit() => Years > 0 ? 3 : Months > 0 ? 2 : Weeks > 0 ? 1 : 0;

    /// <summary>How many there are of that unit.</summary>
    public uint GetNumberOfUnit() => GetUnit() switch { 3 => Years, 2 => Months, 1 => Weeks, _ => Days };

    public override string ToString()
    {
        var text = new StringBuilder("P");
        Add(Years, 'Y');
        Add(Months, 'M');
        Add(Weeks, 'W');
        Add(Days, 'D');
        if ((Hours | Minutes | Seconds) != 0)
            text.Append('T');
        Add(Hours, 'H');
        Add(Minutes, 'M');
        Add(Seconds, 'S');
        return text.Length > 1 ? text.ToString() : "P0D";

        void Add(uint count, char unit)
        {
            if (count > 0)
                text.Append(CultureInfo.InvariantCulture, $"{count}{unit}");
        }
    }

    [GeneratedRegex(@"^P(?=[0-9T])(?:([0-9]+)Y)?(?:([0-9]+)M)?(?:([0-9]+)W)?(?:([0-9]+)D)?(?:T(?=[0-9])(?:([0-9]+)H)?(?:([0-9]+)M)?(?:([0-9]+)S)?)?\z")]
    private static partial Regex Form();
}

public sealed class DurationConverter : TypeConverter
{
    public override bool CanConvertFrom(ITypeDescriptorContext? context, Type sourceType) =>
        sourceType == typeof(string) || base.CanConvertFrom(context, sourceType);

    public override bool CanConvertTo(ITypeDescriptorContext? context, Type? destinationType) =>
        destinationType == typeof(string) || base.CanConvertTo(context, destinationType);

    public override object? ConvertFrom(ITypeDescriptorContext? context, CultureInfo? culture, object value) =>
        value is string text ? Duration.Parse(text) : base.ConvertFrom(context, culture, value);

    public override object? ConvertTo(ITypeDescriptorContext? context, CultureInfo? culture, object? value, Type destinationType) =>
        value is Duration duration && destinationType == typeof(string) ? duration.ToString() : base.ConvertTo(context, culture, value, destinationType);
}
