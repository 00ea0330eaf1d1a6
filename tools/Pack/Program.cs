using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;

namespace Brimhold.Pack;

internal static class Program
{
    private const string Usage = """
        Turns a content folder into the bundles that the client loads.
        Usage: Brimhold.Pack CONTENT OUTPUT [--assemblies FOLDER]
          --assemblies  checks class and field names against the programs and libraries in that folder
        Ends with 0 when all is well, 1 when faults were found (the rest is packed all the same), 2 when nothing was packed.
        """;

    private static int Main(string[] arguments)
    {
        var folders = new List<string>();
        string? assemblies = null;
        for (var i = 0; i < arguments.Length; i++)
        {
            if (arguments[i] == "--assemblies" && i + 1 < arguments.Length)
                assemblies = arguments[++i];
            else if (!arguments[i].StartsWith('-'))
                folders.Add(arguments[i]);
            else
                folders.Clear();
        }
        if (folders.Count != 2)
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }
        try
        {
            return Pack(folders[0], folders[1], assemblies);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"Nothing was packed: {e.Message}");
            return 2;
        }
    }

    private static int Pack(string content, string output, string? assemblies)
    {
        var start = Stopwatch.GetTimestamp();
        var result = Packer.Run(content, output, assemblies);
        foreach (var fault in result.Faults)
            Console.Error.WriteLine(fault);
        var what = result.UpToDate ? "is up to date" : $"has {result.Bundles} bundles with {result.Assets} assets";
        Console.WriteLine($"{output} {what} ({Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s)");
        return result.Faults.Count == 0 ? 0 : 1;
    }
}
