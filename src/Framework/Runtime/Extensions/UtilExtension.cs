using System.Collections.Generic;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>Shorthands on texts, vectors and dictionaries. Not to be mixed up with the class of the same name on engine objects.</summary>
public static class UnityExtension
{
    /// <summary>Shared by everybody who formats; the next call empties it.</summary>
    public static readonly StringBuilder stringBuilder = new(1024);

    /// <returns>The first match, or null when a text is empty.</returns>
    public static Match? GetRegexMatch(this string? str, string? pattern) =>
        string.IsNullOrEmpty(str) || string.IsNullOrEmpty(pattern) ? null : Regex.Match(str, pattern);

    public static bool IsRegexMatch(this string? str, string? pattern) => str.GetRegexMatch(pattern) is { Success: true };

    /// <returns>The matched text, or an empty one.</returns>
    public static string MatchValue(this string? str, string? pattern) => str.GetRegexMatch(pattern)?.Value ?? "";

    /// <summary>Main thread only.</summary>
    public static string FormatEx(this string format, params object?[] args) => stringBuilder.Clear().AppendFormat(format, args).ToString();

    public static float DistanceSquareEx(this Vector3 vector, Vector3 target) => (vector - target).SqrLength;

    public static float DistanceSquareEx(this Vector2 vector, Vector2 target) => (vector - target).SqrLength;

    public static bool CompareSquare(this float distanceSquare, float range) => distanceSquare <= range * range;

    public static bool DistanceInRange(this Vector3 vector, Vector3 target, float range) => vector.DistanceSquareEx(target).CompareSquare(range);

    public static bool DistanceInRange(this Vector2 vector, Vector2 target, float range) => vector.DistanceSquareEx(target).CompareSquare(range);

    public static bool DistanceInRange(float x1, float y1, float x2, float y2, float range) =>
        new Vector2(x1, y1).DistanceInRange(new Vector2(x2, y2), range);

    /// <returns>The default value when the key is missing.</returns>
    public static TValue? GetValue<TKey, TValue>(this Dictionary<TKey, TValue> dict, TKey key) where TKey : notnull => dict.GetValueOrDefault(key);
}
