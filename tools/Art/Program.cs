using System;
using System.IO;

namespace Brimhold.Art;

/// <summary>
/// Draws the sample pack's own art: models of flat-coloured triangles and the pictures of its user interface.
/// <c>dotnet run --project tools/Art -- content</c> writes it anew; the same program always writes the same files.
/// </summary>
internal static class Program
{
    private static int Main(string[] arguments)
    {
        if (arguments.Length != 1)
        {
            Console.Error.WriteLine("Art CONTENT");
            return 2;
        }
        var models = Directory.CreateDirectory(Path.Combine(arguments[0], "valley")).FullName;
        var pictures = Directory.CreateDirectory(Path.Combine(arguments[0], "ui", "pictures")).FullName;
        Valley.Write(models);
        InterfaceArt.Write(pictures);
        var launch = Directory.CreateDirectory(Path.Combine(arguments[0], "builtin", "launch")).FullName;
        InterfaceArt.WriteLaunch(launch);
        LaunchArt.Write(launch);
        Wordmark.Write(launch);
        return 0;
    }
}
