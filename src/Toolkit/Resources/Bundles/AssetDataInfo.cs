using System;

namespace Brimhold.Toolkit.Resources;

/// <summary>One asset of the asset map, and one line of it: <c>name | assetbundle | assetName | packName</c>.</summary>
public class AssetDataInfo
{
    private const string Separator = "\t\t|";

    /// <summary>By which callers ask for the asset.</summary>
    public string name = "";

    /// <summary>The bundle that has it.</summary>
    public string assetbundle = "";
    public string assetName = "";

    /// <summary>The resource pack that brings it.</summary>
    public string packName = "";

    /// <summary>A line that has not exactly four fields leaves an empty entry.</summary>
    public static void ParserLine(AssetDataInfo info, string line)
    {
        if (line.Split('|', StringSplitOptions.TrimEntries) is [var name, var assetbundle, var assetName, var packName])
            (info.name, info.assetbundle, info.assetName, info.packName) = (name, assetbundle, assetName, packName);
    }

    public override string ToString() => Write(assetName, packName);

    /// <summary>The line with only what loading needs.</summary>
    public string ToStringRun() => Write("", "");

    private string Write(string asset, string pack) => $"{name}{Separator}{assetbundle.ToLowerInvariant()}{Separator}{asset}{Separator}{pack}";
}
