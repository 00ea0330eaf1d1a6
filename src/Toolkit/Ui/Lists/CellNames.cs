using System;
using System.Globalization;

namespace Brimhold.Toolkit.Ui;

/// <summary>Cells are named by the number of what they show. The names are made beforehand, so that scrolling makes none.</summary>
internal static class CellNames
{
    private const int Most = 1 << 16;
    private const string Parked = "-1";

    private static string[] names = [];

    public static void Prepare(int count)
    {
        count = Math.Min(count, Most);
        if (count <= names.Length)
            return;
        var first = names.Length;
        Array.Resize(ref names, count);
        for (var i = first; i < count; i++)
            names[i] = Make(i);
    }

    public static string Of(int index) => index < 0 ? Parked : index < names.Length ? names[index] : Make(index);

    private static string Make(int index) => index.ToString(CultureInfo.InvariantCulture);
}
