using System;
using System.IO;

namespace Brimhold.Engine.Tests;

/// <summary>Where this repository lies: some tests and measurements read its files as they stand.</summary>
public static class Checkout
{
    public static string Root { get; } = Find();

    public static string Content => $"{Root}/content";

    private static string Find()
    {
        var folder = AppContext.BaseDirectory;
        while (!File.Exists($"{folder}/Brimhold.slnx"))
            folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("This runs outside the repository");
        return folder;
    }
}
