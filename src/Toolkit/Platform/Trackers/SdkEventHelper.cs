using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Plateform.AdsEvent;

/// <summary>What events carry, from the texts in which the scripts write it.</summary>
public static class SdkEventHelper
{
    /// <summary>
    /// Long numbers stay whole numbers and fractions stay numbers; all else becomes text, short whole numbers too. What can't be read is
    /// logged and left out, for the event itself still counts.
    /// </summary>
    /// <param name="jsonParams">An object, or an empty text.</param>
    public static Dictionary<string, object?> JsonToDict(string? jsonParams) =>
        Read(jsonParams).Properties().ToDictionary(member => member.Name, object? (member) => ValueOf(member.Value));

    /// <returns>the first number in the system's name, such as 13; 0 without one</returns>
    public static int GetPlatformVersion()
    {
        var digits = SystemInfo.OperatingSystem.SkipWhile(c => !char.IsAsciiDigit(c)).TakeWhile(char.IsAsciiDigit);
        return int.TryParse(string.Concat(digits), CultureInfo.InvariantCulture, out var version) ? version : 0;
    }

    internal static JObject Read(string? json)
    {
        if (string.IsNullOrEmpty(json))
            return [];
        try
        {
            using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None };
            return JObject.Load(reader);
        }
        catch (JsonException e)
        {
            EngineLog.Exception(e, "reading what an event carries");
            return [];
        }
    }

    internal static string TextOf(JToken value) =>
        value is JValue simple ? simple.ToString(CultureInfo.InvariantCulture) : value.ToString(Formatting.None);

    private static object ValueOf(JToken value) => value.Type switch
    {
        JTokenType.Float => (double)value,
        JTokenType.Integer when long.TryParse(TextOf(value), CultureInfo.InvariantCulture, out var number) && number != (int)number => number,
        _ => TextOf(value),
    };
}
