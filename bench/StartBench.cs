using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Globalization;
using System.IO;
using System.Linq;

namespace Brimhold.Bench;

/// <summary>
/// From the start of the process to the first picture, beside that of a loop that only opens a window and draws; and on to the
/// first screen of the scripts, with nothing to update: where the time goes, beside the bare start of the runtime.
/// Runs the program that <c>./play</c> has built.
/// </summary>
internal static class StartBench
{
    private const int Rounds = 9;
    private const string FirstPicture = "The first picture is drawn";

    private static readonly (string Line, string Step)[] Steps =
    [
        ("The runtime has started", "runtime"),
        ("The window is open", "window and drawing"),
        ("--setDefaultLang", "launch screen, log, documents, file lists, bundles"),
        ("Firebase: SDKStageFL_HotUpdate_begin", "update scene"),
        ("Firebase: SDKStage_LOGIN", "platform: configuration and sign-in"),
        ("Firebase: SDKStage_FL_HotUpdate_end", "version and content checked"),
        ("The launch screen is closed", "shaders, game modules, scripts"),
    ];

    public static void Run()
    {
        var program = Path.GetFullPath($"{AppContext.BaseDirectory}/../../../publish/Desktop/release/Brimhold");
        if (!File.Exists(program) || !Directory.Exists($"{Path.GetDirectoryName(program)}/content"))
        {
            Console.WriteLine("The game isn't built and packed yet: run ./play once");
            return;
        }
        var data = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        try
        {
            Start(program, data, "--quit-after 5 --times"); // the first start also stores what the client comes with
            var firstPicture = CompareFirstPictures(program, data);
            var times = new List<double[]>();
            var bare = new List<double>();
            for (var i = 0; i < Rounds; i++)
            {
                var lines = Start(program, data, "--size 720x1280 --quit-after 5 --times", Steps[^1].Line);
                times.Add([.. Steps.Select(s => lines.First(l => l.Text.StartsWith(s.Line, StringComparison.Ordinal)).Seconds)]);
                var watch = Stopwatch.StartNew();
                Start(program, data, "--nothing"); // told off and ended
                bare.Add(watch.Elapsed.TotalSeconds);
            }
            double Reached(string line) => Median(times.Select(t => t[Array.FindIndex(Steps, s => s.Line == line)]));
            var platform = Reached("Firebase: SDKStage_LOGIN") - Reached("Firebase: SDKStageFL_HotUpdate_begin");
            Console.WriteLine($"{platform,6:0.00} s  the platform's part, {platform / firstPicture:0.00} times that of the first picture");
            var before = 0.0;
            for (var i = 0; i < Steps.Length; i++)
            {
                var reached = Median(times.Select(t => t[i]));
                Console.WriteLine($"{reached,6:0.00} s  +{reached - before:0.00}  {Steps[i].Step}");
                before = reached;
            }
            var start = Median(bare);
            Console.WriteLine($"{before / start:0.0} times the start and end of the runtime alone ({start:0.00} s)");
        }
        finally
        {
            Directory.Delete(data, true);
        }
    }

    private static double CompareFirstPictures(string program, string data)
    {
        var ours = new List<double>();
        var bare = new List<double>();
        for (var i = 0; i < Rounds; i++)
        {
            ours.Add(Start(program, data, "--size 720x1280 --quit-after 5 --times", FirstPicture)[^1].Seconds);
            bare.Add(Start(Environment.ProcessPath!, data, BareWindow.Option)[^1].Seconds);
        }
        Console.WriteLine($"{Median(ours),6:0.00} s  first picture, {Median(ours) / Median(bare):0.0} times that of a bare loop ({Median(bare):0.00} s)");
        return Median(ours);
    }

    /// <param name="last">Ends the program when this line has come.</param>
    private static List<(double Seconds, string Text)> Start(string program, string data, string options, string? last = null)
    {
        var start = new ProcessStartInfo(program, options) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["BRIMHOLD_DATA"] = data;
        // The measurements' own program does without, but for the bare loop the same must hold as for the game.
        start.Environment["DOTNET_TieredCompilation"] = "1";
        using var process = Process.Start(start)!;
        process.ErrorDataReceived += static (_, _) => { };
        process.BeginErrorReadLine();
        var lines = new List<(double, string)>();
        while (process.StandardOutput.ReadLine() is { } line)
        {
            if (line.Length < 9 || !double.TryParse(line.AsSpan(0, 7), NumberStyles.Float, CultureInfo.InvariantCulture, out var seconds))
                continue;
            lines.Add((seconds, line[8..]));
            if (line[8..] == last)
                process.Kill();
        }
        process.WaitForExit();
        return lines;
    }

    private static double Median(IEnumerable<double> values) => values.Order().ElementAt(Rounds / 2);
}
