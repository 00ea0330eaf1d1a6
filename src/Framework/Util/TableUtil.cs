using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text;
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>The kinds of table cells.</summary>
public enum DataType
{
    Type_Int,
    Type_Bool,
    Type_float,
    Type_String,
    Type_Enum,
    Type_List_int,
    Type_List_string,
    Type_Vector3,
    Type_Vector2,
    Type_Vector4,
    Type_Color,
}

/// <summary>
/// Reads and writes text tables: one record on each line, cells separated by "|". Empty lines and lines that start with "#" or
/// "//" are comments. Without a parser of the caller's, the cells fill the record's public fields in their order of declaration.
/// </summary>
public static partial class TableUtil
{
    private static readonly char[] lineEnds = ['\r', '\n'];

    public static List<T> ReadContent<T>(TextAsset text)
        where T : new() => ReadContent<T>(text.Text);

    /// <param name="onParser">Fills a new record from its line.</param>
    public static List<T> ReadContent<T>(string content, Action<T, string>? onParser = null)
        where T : new()
    {
        var items = new List<T>();
        var lineNo = 0;
        foreach (var line in ReadLine(content))
        {
            lineNo++;
            if (line.Length == 0 || line[0] == '#' || line.StartsWith("//", StringComparison.Ordinal))
                continue;
            if (onParser == null)
            {
                items.Add(_readItem<T>(typeof(T), lineNo, line));
                continue;
            }
            var item = new T();
            onParser(item, line);
            items.Add(item);
        }
        return items;
    }

    /// <summary>There are no tables that are known by name: the list is always empty.</summary>
    public static List<T> ReadTable<T>(string tableName) => [];

    /// <summary>The lines that aren't empty, trimmed. A line of spaces stays as an empty text.</summary>
    public static List<string> ReadLine(string content) =>
        [.. content.Split(lineEnds, StringSplitOptions.RemoveEmptyEntries).Select(line => line.Trim())];

    /// <summary>One record. A cell that can't be read is logged and leaves its field as the record makes it.</summary>
    public static T _readItem<T>(Type type, int lineNo, string line)
        where T : new()
    {
        object item = new T()!;
        var cells = line.Split('|');
        var fields = type.GetFields();
        for (var i = 0; i < fields.Length; i++)
        {
            var cell = i < cells.Length ? cells[i].Trim() : "";
            try
            {
                if (ParseType(fields[i].FieldType, cell) is { } value)
                    fields[i].SetValue(item, value);
            }
            catch (Exception e) when (e is FormatException or OverflowException or ArgumentException or FieldAccessException)
            {
                Log.Warn("{0}.{1} can't be read from \"{2}\" in line {3}: {4}", type.Name, fields[i].Name, cell, lineNo, e.Message);
            }
        }
        return (T)item;
    }

    public static string WriteContent<T>(IEnumerable<T> items)
    {
        var text = new StringBuilder();
        foreach (var item in items)
            text.Append(_writeItem(typeof(T), item)).Append("\r\n");
        return text.ToString();
    }

    public static string _writeItem<T>(Type type, T item) => string.Join('|', type.GetFields().Select(field => CellOf(field.GetValue(item))));

    /// <summary>What <see cref="ParseType"/> reads back.</summary>
    private static string CellOf(object? value) => value switch
    {
        null => "",
        List<int> numbers => $"[{string.Join(',', numbers)}]",
        List<string> texts => string.Join(';', texts),
        Vector2 v => Join(v.x, v.y),
        Vector3 v => Join(v.x, v.y, v.z),
        Vector4 v => Join(v.x, v.y, v.z, v.w),
        Color c => Join(c.r * 255, c.g * 255, c.b * 255, c.a * 255),
        Enum member => member.ToString(),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ => value.ToString() ?? "",
    };

    private static string Join(params ReadOnlySpan<float> numbers)
    {
        var text = new StringBuilder();
        foreach (var number in numbers)
            text.Append(text.Length > 0 ? "," : "").Append(CultureInfo.InvariantCulture, $"{number}");
        return text.ToString();
    }
}
