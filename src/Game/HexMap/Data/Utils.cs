using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Small helpers that the map's parts share.</summary>
public static class Utils
{
    /// <summary>The remainder with the sign of <paramref name="b"/>.</summary>
    public static float Mod(float a, float b) => (a % b + b) % b;

    public static int RoundDownToInterval(int input, int interval) => interval * (int)MathF.Floor((float)input / interval);

    public static void Destroy(EngineObject? obj)
    {
        if (obj != null)
            EngineObject.Destroy(obj);
    }

    /// <summary>The path itself, or with the first number behind the name for which there is no file yet.</summary>
    public static string GetNewPathForDupes(string path)
    {
        var (folder, name, ending) = (Path.GetDirectoryName(path) ?? "", Path.GetFileNameWithoutExtension(path), Path.GetExtension(path));
        for (var i = 1; File.Exists(path); i++)
            path = Path.Combine(folder, $"{name}_{i}{ending}");
        return path;
    }

    /// <summary>Rounds up, unless the value lies at most <paramref name="dt"/> above a whole number.</summary>
    public static int GetRoundMin(float fValue, float dt)
    {
        var below = MathF.Floor(fValue);
        return (int)(fValue - below <= dt ? below : MathF.Ceiling(fValue));
    }

    /// <summary>Rounds down, unless the value lies at most <paramref name="dt"/> below a whole number.</summary>
    public static int GetRoundMax(float fValue, float dt)
    {
        var above = MathF.Ceiling(fValue);
        return (int)(above - fValue <= dt ? above : MathF.Floor(fValue));
    }

    public static int MakeBitInt(short lower, short high) => MakeBitInt((int)lower, high);

    public static int MakeBitInt(int lower, int high) => (high << 16) | (lower & 0xFFFF);

    public static void SplitBitInt(int number, out short lower, out short high)
    {
        lower = (short)number;
        high = (short)(number >> 16);
    }

    public static void RandomSortList<T>(List<T> list)
    {
        var random = new Random();
        for (var k = 0; k < list.Count; k++)
        {
            var d = random.Next(list.Count);
            (list[k], list[d]) = (list[d], list[k]);
        }
    }
}

public static class ArrayAlgorithm
{
    public static bool ArrContains(int[] array, int value) => Array.IndexOf(array, value) >= 0;

    public static bool AllArrMemberZero(int[] array) => !array.AsSpan().ContainsAnyExcept(0);
}
