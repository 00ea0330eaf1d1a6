using System;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>Conversions, random numbers, time and digest texts, and small helpers for positions and structures.</summary>
public static class Util
{
    /// <summary>Texts are read as decimal integers, fractions round to the nearest integer (halves to the even one), null is 0.</summary>
    public static int Int(object? o) => Convert.ToInt32(o, CultureInfo.InvariantCulture);

    /// <inheritdoc cref="Int"/>
    public static long Long(object? o) => Convert.ToInt64(o, CultureInfo.InvariantCulture);

    /// <summary>Rounded to two decimal places.</summary>
    public static float Float(object? o) => (float)Math.Round(Convert.ToSingle(o, CultureInfo.InvariantCulture), 2);

    /// <returns>A number from <paramref name="min"/> up to but not including <paramref name="max"/>.</returns>
    public static int Random(int min, int max) => GameRandom.Range(min, max);

    public static float Random(float min, float max) => GameRandom.Range(min, max);

    /// <summary>One of 0.000, 0.001 … 0.999.</summary>
    public static float RandomValue() => Random(0, 1000) * 0.001f;

    /// <summary>The text after the last "_".</summary>
    public static string Uid(string uid) => uid[(uid.LastIndexOf('_') + 1)..];

    /// <summary>Milliseconds since 1970, UTC.</summary>
    public static long GetTime() => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>A duration such as "2d 01:05:09"; the hours are left out whenever less than one remains.</summary>
    public static string SecToString(int sec)
    {
        var text = StringBuilderCache.Acquire(StringBuilderCache.MAX_BUILDER_SIZE);
        (var days, var rest) = Math.DivRem(sec, 86400);
        if (days > 0)
            text.Append(days).Append("d ");
        if (rest >= 3600)
            AppendTwoDigits(text, rest / 3600).Append(':');
        AppendTwoDigits(text, rest % 3600 / 60).Append(':');
        return AppendTwoDigits(text, rest % 60).ToString();
    }

    private static StringBuilder AppendTwoDigits(StringBuilder text, int number)
    {
        if (number < 10)
            text.Append('0');
        return text.Append(number);
    }

    /// <summary>Base64 of the text's UTF-8 bytes.</summary>
    public static string EncodeUTF_8(string text) => CryptoUtils.Base64Encrypt(text);

    public static string DecodeUTF_8(string base64) => CryptoUtils.Base64Decrypt(base64);

    /// <summary>Whether there is text and all of it are number characters, of any script.</summary>
    public static bool IsNumeric(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return false;
        foreach (var character in text.EnumerateRunes())
        {
            if (!Rune.IsNumber(character))
                return false;
        }
        return true;
    }

    /// <summary>Whether the text holds nothing but "0" to "9"; so does the empty text.</summary>
    public static bool IsNumber(string text) => !text.AsSpan().ContainsAnyExceptInRange('0', '9');

    /// <summary>Where the application's packaged content lies.</summary>
    public static Uri AppContentDataUri => new(Folders.PackagedContent);

    /// <summary>The same place as a text ending in "/".</summary>
    public static string AppContentPath() => "file://" + Folders.PackagedContent + "/";

    /// <summary>The point at a fraction of the way; <paramref name="start"/> when the two lie closer than 0.00001.</summary>
    public static Vector3 GetBetweenPoint(Vector3 start, Vector3 end, float percent)
    {
        var way = end - start;
        return start + way.Normalized * (way.Length * percent);
    }

    /// <summary>The point that lies <paramref name="distance"/> away from <paramref name="start"/> towards <paramref name="end"/>.</summary>
    public static Vector3 GetBetweenPointDistance(Vector3 start, Vector3 end, float distance) =>
        start + (end - start).Normalized * distance;

    /// <summary>The digest of the text's UTF-8 bytes as 32 lower-case digits.</summary>
    public static string HashToMD5Hex(string text) => CryptoUtils.MD5Encrypt(text);

    /// <inheritdoc cref="HashToMD5Hex"/>
    public static string GetMd5Hash(string input) => HashToMD5Hex(input);

    /// <summary>The bytes of a plain structure in its declared sequential layout.</summary>
    [HiddenFromScripts]
    public static unsafe byte[] StructToBytes(object structure)
    {
        var bytes = new byte[Marshal.SizeOf(structure)];
        fixed (byte* start = bytes)
            Marshal.StructureToPtr(structure, (nint)start, false);
        return bytes;
    }

    /// <returns>null when there are fewer bytes than the structure needs.</returns>
    [HiddenFromScripts] // a text in the structure is an address in the bytes
    public static unsafe object? BytesToStuct(byte[] bytes, Type type)
    {
        if (bytes.Length < Marshal.SizeOf(type))
            return null;
        fixed (byte* start = bytes)
            return Marshal.PtrToStructure((nint)start, type);
    }

    /// <returns>The default value when there are fewer bytes than the structure needs.</returns>
    [HiddenFromScripts]
    public static T BytesToStuct<T>(byte[] bytes)
        where T : struct => BytesToStuct(bytes, typeof(T)) is T structure ? structure : default;

    /// <summary>Whether no coordinate differs by more than <paramref name="error"/>.</summary>
    public static bool Compare(Vector3 a, Vector3 b, float error) =>
        Math.Abs(a.x - b.x) <= error && Math.Abs(a.y - b.y) <= error && Math.Abs(a.z - b.z) <= error;

    /// <summary>Never reports a match, so that heights remembered for a position are always measured again.</summary>
    public static bool CompareXZ(Vector3 a, Vector3 b, float error) => false;
}
