using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

// One conversion for each kind of cell. An empty cell always has a value.
public static partial class TableUtil
{
    /// <returns>null for types that cells can't hold.</returns>
    public static object? ParseType(Type type, string s)
    {
        if (type.IsEnum)
            return _parseEnum(type, s);
        if (type == typeof(int))
            return _parseInt(s);
        if (type == typeof(bool))
            return _parseBool(s);
        if (type == typeof(float))
            return _parseFloat(s);
        if (type == typeof(string))
            return _removeQuotion(s);
        if (type == typeof(List<int>))
            return _parseIntList(s);
        if (type == typeof(List<string>))
            return _parseStringList(s);
        if (type == typeof(Vector3))
            return _parseVector3(s);
        if (type == typeof(Vector2))
            return _parseVector2(s);
        if (type == typeof(Vector4))
            return _parseVector4(s);
        if (type == typeof(Color))
            return _parseColor(s);
        return null;
    }

    /// <summary>An enumeration's cell is read as its number here, since the kind doesn't name its members.</summary>
    public static object? ParseDataType(DataType type, string s) => type switch
    {
        DataType.Type_Int or DataType.Type_Enum => _parseInt(s),
        DataType.Type_Bool => _parseBool(s),
        DataType.Type_float => _parseFloat(s),
        DataType.Type_String => _removeQuotion(s),
        DataType.Type_List_int => _parseIntList(s),
        DataType.Type_List_string => _parseStringList(s),
        DataType.Type_Vector3 => _parseVector3(s),
        DataType.Type_Vector2 => _parseVector2(s),
        DataType.Type_Vector4 => _parseVector4(s),
        DataType.Type_Color => _parseColor(s),
        _ => null,
    };

    /// <summary>The text without the double quotes around it, however many there are.</summary>
    public static string _removeQuotion(string content) => content.Trim('"');

    public static int _parseInt(string s) => int.TryParse(s, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>"true" or "false" in any case, or a number, of which those above 0 are true.</summary>
    public static bool _parseBool(string s) => bool.TryParse(s, out var value) ? value : _parseInt(s) > 0;

    public static float _parseFloat(string s) => float.TryParse(s, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>A member's name or number, or several to be combined, separated by ";".</summary>
    public static object _parseEnum(Type type, string s)
    {
        var pieces = s.Split(';', StringSplitOptions.RemoveEmptyEntries);
        if (pieces.Length < 2)
            return Enum.Parse(type, s.Length == 0 ? "0" : s);
        return Enum.ToObject(type, pieces.Aggregate(0L, (bits, piece) => bits | Convert.ToInt64(Enum.Parse(type, piece), CultureInfo.InvariantCulture)));
    }

    /// <summary>"1;2" or "[1,2]". Zeros are left out, and a number alone gives an empty list: existing tables count on both.</summary>
    public static List<int> _parseIntList(string s)
    {
        string[] pieces = [];
        if (s.Contains(';'))
            pieces = s.Split(';');
        else if (s.Contains('['))
            pieces = s[1..^1].Split(',');
        return [.. pieces.Select(_parseInt).Where(number => number != 0)];
    }

    public static List<string> _parseStringList(string s) => s.Length == 0 ? [] : [.. s.Split(';').Select(_removeQuotion)];

    public static Vector2 _parseVector2(string s)
    {
        var parts = Numbers(s, 2);
        return new Vector2(parts[0], parts[1]);
    }

    public static Vector3 _parseVector3(string s)
    {
        var parts = Numbers(s, 3);
        return new Vector3(parts[0], parts[1], parts[2]);
    }

    public static Vector4 _parseVector4(string s)
    {
        var parts = Numbers(s, 4);
        return new Vector4(parts[0], parts[1], parts[2], parts[3]);
    }

    private static float[] Numbers(string s, int count)
    {
        if (s.Length == 0)
            return new float[count];
        var parts = s.Split(',');
        if (parts.Length < count)
            throw new FormatException($"{count} numbers are needed");
        return [.. parts.Select(part => float.Parse(part, NumberStyles.Float, CultureInfo.InvariantCulture))];
    }

    /// <summary>Red, green, blue and alpha from 0 to 255; black for an empty cell.</summary>
    public static Color _parseColor(string s)
    {
        if (s.Length == 0)
            return new Color(0, 0, 0, 1);
        float[] parts = [.. s.Split(',').Select(part => _parseFloat(part) / 255)];
        if (parts.Length < 4)
            throw new FormatException("4 numbers are needed");
        return new Color(parts[0], parts[1], parts[2], parts[3]);
    }
}
