/*
 * Turns the command line into one run of the generator: a land is made in memory, then either
 * painted into a single picture or written out as a folder of content. Main picks the case, and
 * Write starts the writers, which share the one finished Land. A bad command line prints the usage
 * and gives exit code 2.
 */
using System;
using System.Diagnostics;
using System.IO;
using System.Threading.Tasks;

namespace Brimhold.Lands;

/// <summary>Makes the land and writes it into a folder of content, in the forms that the client reads.</summary>
internal static class Program
{
    private const string Usage = """
        Makes the one land of the sample: always the same, in seconds.
        Usage: Brimhold.Land FOLDER
               Brimhold.Land --picture FILE.png
          FOLDER     gets the world map with all that it needs; it is content for the packer
          --picture  paints an overview to look at
        """;

    private static int Main(string[] arguments)
    {
        var start = Stopwatch.GetTimestamp();
        switch (arguments)
        {
            case ["--picture", var file]:
                Overview.Write(Land.Make(), file);
                return 0;
            case [var folder] when !folder.StartsWith('-'):
                var land = Land.Make();
                // Beside the old one first: half a land would be taken for a whole one.
                var unfinished = folder.TrimEnd('/') + ".new";
                Remove(unfinished);
                Write(land, unfinished);
                // Directory.Move needs a target that does not exist, so the old folder goes just
                // before the move; a writer that throws earlier leaves it untouched.
                Remove(folder);
                Directory.Move(unfinished, folder);
                Console.WriteLine($"{folder} has a land with {land.Places.Count:N0} places ({Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s)");
                return 0;
            default:
                Console.Error.WriteLine(Usage);
                return 2;
        }
    }

    private static void Remove(string folder)
    {
        if (Directory.Exists(folder))
            Directory.Delete(folder, true);
    }

    internal static void Write(Land land, string folder)
    {
        var world = Directory.CreateDirectory(Path.Combine(folder, "worldmap")).FullName;
        // The four branches may run at the same time over one Land, so none may change it or count
        // on another's files. Inside the second, the writers run in turn. Invoke returns once the
        // last branch has ended, which the move in Main relies on.
        Parallel.Invoke(
            () => Pictures.Write(land, world),
            () =>
            {
                WorldMap.Write(land, world);
                Territories.Write(land, world);
                PlaceNames.Write(land, world);
                Unexplored.Write(land, world);
            },
            () => Holdings.Write(Path.Combine(folder, "hud")),
            () => HexLand.Write(land, Directory.CreateDirectory(Path.Combine(folder, "land")).FullName));
    }
}
