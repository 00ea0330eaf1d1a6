using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;

namespace Quarn.Modular.Update;

/// <summary>One file of a release, and one line of a file list: <c>name | hash | md5 | size | bZip</c>.</summary>
/// <remarks>The local database gives null for empty texts.</remarks>
public class AssetItemInfo
{
    private const string Separator = "\t\t|";

    /// <summary>The path below the root of the release, by which the file is also fetched and remembered.</summary>
    public string name { get; set => field = value ?? ""; } = "";

    /// <summary>The version of the content: another hash means another content.</summary>
    public string hash { get; set => field = value ?? ""; } = "";

    /// <summary>32 lower-case digits.</summary>
    public string md5 { get; set => field = value ?? ""; } = "";

    /// <summary>In bytes.</summary>
    public int size { get; set; }

    /// <summary>1 for a file that comes inside the update archive of its module, when there is one.</summary>
    public int bZip { get; set; }

    /// <summary>The written line has its name in lower case.</summary>
    public bool bAutoToLower { get; set; } = true;

    /// <summary>A line that has not exactly five fields leaves an empty entry.</summary>
    public void ParserLine(string line)
    {
        bAutoToLower = false;
        var fields = line.Split('|', StringSplitOptions.TrimEntries);
        if (fields.Length != 5)
            return;
        (name, hash, md5) = (fields[0], fields[1], fields[2]);
        size = Number(fields[3]);
        bZip = Number(fields[4]);
    }

    /// <summary>All entries of a list, those of faulty lines included.</summary>
    public static List<AssetItemInfo> ParseList(string text)
    {
        var items = new List<AssetItemInfo>();
        var lines = new StringReader(text);
        while (lines.ReadLine() is { } raw)
        {
            var line = raw.Trim();
            if (line.Length == 0 || line[0] == '#' || line.StartsWith("//", StringComparison.Ordinal))
                continue;
            var item = new AssetItemInfo();
            item.ParserLine(line);
            items.Add(item);
        }
        return items;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"{(bAutoToLower ? name.ToLowerInvariant() : name)}{Separator}{hash}{Separator}{md5}{Separator}{size}{Separator}{bZip}");

    private static int Number(string text) => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : 0;
}
