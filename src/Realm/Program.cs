using System;

namespace Brimhold.Realm;

internal static class Program
{
    private static int Main(string[] arguments)
    {
        Console.Error.WriteLine($"The realm can't run by itself yet {arguments.Length}");
        return 2;
    }
}
