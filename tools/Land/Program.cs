using System;
using System.Diagnostics;
using System.IO;

namespace Brimhold.Lands;

internal static class Program
{
    private static int Main(string[] arguments)
    {
        var start = Stopwatch.GetTimestamp();
        var land = Land.Make();
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s");
        Overview.Write(land, arguments[0]);
        return 0;
    }
}
