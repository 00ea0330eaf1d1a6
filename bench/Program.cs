using System;
using System.Diagnostics;
using System.Linq;
using System.Reflection;

namespace Brimhold.Bench;

/// <summary>
/// Runs the measurements whose names begin with an argument, or all. Each is a static class "...Bench" with a method Run
/// that prints ratios to something honest in the same run: <c>dotnet run -c Release --project bench -- Loop</c>.
/// </summary>
internal static class Program
{
    private static int Main(string[] names)
    {
        if (names is [BareWindow.Option])
        {
            BareWindow.Run();
            return 0;
        }
#if DEBUG
        Console.Error.WriteLine("Measure the release build: dotnet run -c Release --project bench");
#endif
        var benches = typeof(Program).Assembly.GetTypes()
            .Where(t => t.Name.EndsWith("Bench", StringComparison.Ordinal) && t.GetMethod("Run", Type.EmptyTypes) is not null)
            .Where(t => names.Length == 0 || names.Any(n => t.Name.StartsWith(n, StringComparison.OrdinalIgnoreCase)))
            .OrderBy(t => t.Name, StringComparer.Ordinal).ToArray();
        // Each of several has a process of its own, since what one leaves behind would count for the next.
        return benches is [var bench] ? Run(bench) : benches.Sum(RunAlone);
    }

    private static int Run(Type bench)
    {
        Console.WriteLine($"== {bench.Name[..^"Bench".Length]}");
        try
        {
            bench.GetMethod("Run", Type.EmptyTypes)!.Invoke(null, BindingFlags.DoNotWrapExceptions, null, null, null);
            return 0;
        }
        catch (Exception e)
        {
            Console.Error.WriteLine(e);
            return 1;
        }
    }

    private static int RunAlone(Type bench)
    {
        using var process = Process.Start(Environment.ProcessPath!, bench.Name);
        process.WaitForExit();
        return process.ExitCode == 0 ? 0 : 1;
    }
}
