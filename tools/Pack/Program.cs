/*
 * Reads the command line, then packs or releases through Packer. Faults and errors go to the error
 * stream, the closing line to the standard output, and the exit code tells scripts how it went.
 */
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;

namespace Brimhold.Pack;

internal static class Program
{
    private const string Usage = """
        Turns a content folder into the bundles that the client loads.
        Usage: Brimhold.Pack CONTENT OUTPUT [--made FOLDER] [--assemblies FOLDER] [--realm FOLDER [--release]]
          --made        packs that folder, too, as if its files stood in CONTENT
          --assemblies  checks class and field names against the programs and libraries in that folder
          --realm       publishes the version in the folder that a realm serves
          --release     leaves OUTPUT as it is and publishes the content there, as an update of it; needs --assemblies
        Ends with 0 when all is well, 1 when faults were found (the rest is packed all the same), 2 when nothing was packed.
        """;

    private static int Main(string[] arguments)
    {
        var folders = new List<string>();
        string? assemblies = null, realm = null, made = null;
        var release = false;
        for (var i = 0; i < arguments.Length; i++)
        {
            // An option that takes a folder matches only if another argument follows. In "content
            // out --made" it falls through to the last branch, which clears both folders, so the
            // usage is shown and 2 returned.
            if (arguments[i] == "--assemblies" && i + 1 < arguments.Length)
                assemblies = arguments[++i];
            else if (arguments[i] == "--made" && i + 1 < arguments.Length)
                made = arguments[++i];
            else if (arguments[i] == "--realm" && i + 1 < arguments.Length)
                realm = arguments[++i];
            else if (arguments[i] == "--release")
                release = true;
            else if (!arguments[i].StartsWith('-'))
                folders.Add(arguments[i]);
            else
                folders.Clear();
        }
        // Guarantees that assemblies and realm aren't null when Release is called below.
        if (folders.Count != 2 || (release && (realm is null || assemblies is null)))
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }
        // Failures of the file system, such as a missing folder, end as one line and code 2; other
        // exceptions pass through.
        try
        {
            return release ? Release(folders[0], folders[1], assemblies!, realm!, made) : Pack(folders[0], folders[1], assemblies, realm, made);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"Nothing was packed: {e.Message}");
            return 2;
        }
    }

    private static int Pack(string content, string output, string? assemblies, string? realm, string? made)
    {
        var start = Stopwatch.GetTimestamp();
        var result = Packer.Run(content, output, assemblies, realm, made);
        foreach (var fault in result.Faults)
            Console.Error.WriteLine(fault);
        var what = result.UpToDate ? "is up to date" : $"has {result.Bundles} bundles with {result.Assets} assets";
        Console.WriteLine($"{output} {what} ({Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s)");
        // An unchanged packing returns the faults of the last one, so repeating the command still
        // prints them and ends with 1 until the content is mended.
        return result.Faults.Count == 0 ? 0 : 1;
    }

    private static int Release(string content, string output, string assemblies, string realm, string? made)
    {
        var (faults, version) = Packer.Release(content, output, assemblies, realm, made);
        foreach (var fault in faults)
            Console.Error.WriteLine(fault);
        // Without a release plan there is no version; the fault printed above says so.
        if (version is null)
            return 2;
        Console.WriteLine($"{realm} offers version {version}");
        return faults.Count == 0 ? 0 : 1;
    }
}
