/*
 * Turns a text file into typed rule objects by reflection, so a new public property on a rule
 * class becomes a readable field without changes here. Read parses the text and passes each record
 * to Fill, which matches fields to properties and lets ValueOf convert them; Wrong words the
 * refusal when that gives null. Faults go to the callback and reading continues, unless the
 * callback throws, as the one from Rulebook's folder constructor does.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text;
using Brimhold.Formats.Content;

namespace Brimhold.Formats.Rules;

/// <summary>Reads a list of records whose fields are the properties of a class, and names each fault with its line.</summary>
internal static class RuleReader
{
    /// <returns>The records with their lines; null when the file can't be read at all.</returns>
    public static List<(T Rule, int Line)>? Read<T>(byte[] file, Action<int, string> fault) where T : class, new()
    {
        try
        {
            var entries = TextForm.ReadPlain(Encoding.UTF8.GetString(file)) as ListValue ?? throw new ContentException("a list was expected");
            // One entry that isn't a record discards the whole list, though faults of earlier
            // entries have already been told.
            return entries.Items.ConvertAll(entry => (Fill<T>(entry as RecordValue ?? throw new ContentException("a record was expected", entry.Line), fault), entry.Line));
        }
        catch (ContentException e)
        {
            fault(e.Line, e.Message);
            // Null differs from an empty list: Rulebook then skips its check of skill ids, which
            // would otherwise report every hero's skills as missing.
            return null;
        }
    }

    /// <summary>
    /// Absent or refused fields keep the class's initial value: a SkillRule with windup "abc" is
    /// reported and still has 300.
    /// </summary>
    private static T Fill<T>(RecordValue record, Action<int, string> fault) where T : class, new()
    {
        var made = new T();
        var known = typeof(T).GetProperties();
        foreach (var (name, value) in record.Fields)
        {
            // Case is ignored, so "burnTimes" finds BurnTimes.
            var property = Array.Find(known, p => p.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
            if (property is null)
                fault(value.Line, $"{typeof(T).Name} has no field \"{name}\"{NearNames.After(name, known.Select(p => Written(p.Name)))}");
            else if (ValueOf(property.PropertyType, value) is { } read)
                property.SetValue(made, read);
            else if (value is not (NullValue or TextValue { Text: "" })) // which leave it as usual
                fault(value.Line, $"{typeof(T).Name}.{Written(property.Name)}{Wrong(property.PropertyType, value)}");
        }
        return made;
    }

    /// <summary>Numbers and members of enumerations may also stand there as texts and numbers.</summary>
    private static object? ValueOf(Type type, ContentValue value) => value switch
    {
        ListValue list when type.IsArray => list.Items.ConvertAll(item => ValueOf(typeof(int), item)) is var all && !all.Contains(null) ? all.Cast<int>().ToArray() : null,
        IntegerValue { Number: >= int.MinValue and <= int.MaxValue } whole when type == typeof(int) => (int)whole.Number,
        TextValue text when type == typeof(int) && int.TryParse(text.Text, CultureInfo.InvariantCulture, out var number) => number,
        IntegerValue whole when type.IsEnum => Enum.ToObject(type, whole.Number),
        TextValue text when type.IsEnum && Enum.TryParse(type, text.Text, true, out var member) => member,
        _ => null,
    };

    /// <summary>
    /// Continues a message that already names class and field: shape "Cone" gives "SkillRule.shape:
    /// SkillShape has no member Cone". Numbers outside int's range also end here.
    /// </summary>
    private static string Wrong(Type type, ContentValue value) => value switch
    {
        TextValue text when type.IsEnum => $": {type.Name} has no member {text.Text}{NearNames.After(text.Text, Enum.GetNames(type).Select(Written))}",
        _ when type.IsEnum => $" needs a member of {type.Name}",
        _ => type.IsArray ? " needs a list of whole numbers" : " needs a whole number",
    };

    /// <summary>As authors write the name.</summary>
    private static string Written(string name) => char.ToLowerInvariant(name[0]) + name[1..];
}
