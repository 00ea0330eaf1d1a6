using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Threading;
using Xunit;

namespace Brimhold.Play.Tests;

/// <summary>The built program with a realm of its own, offscreen. The test touches its screen and reads what it writes.</summary>
internal sealed class PlayedGame : IDisposable
{
    /// <summary>For one line, also on a machine that does much else. A game that stands still fails the test long before the run ends.</summary>
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(90);

    private static readonly string folder =
        Path.GetFullPath($"{AppContext.BaseDirectory}/../../Desktop/{Path.GetFileName(Path.TrimEndingDirectorySeparator(AppContext.BaseDirectory))}");

    private readonly Process process;
    private readonly List<string> lines = [];
    private readonly List<string> errors = [];
    private readonly Stopwatch clock = Stopwatch.StartNew();
    private int read;

    /// <param name="data">The player's folder, with all that he and the realm keep.</param>
    public PlayedGame(string data)
    {
        Assert.SkipUnless(Directory.Exists($"{folder}/content"), "./test packs the content that is played here");
        var start = new ProcessStartInfo($"{folder}/Brimhold", "--size 360x640 --input - --times")
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        start.Environment["BRIMHOLD_DATA"] = data;
        start.Environment["DISPLAY"] = start.Environment["WAYLAND_DISPLAY"] = "";
        process = Process.Start(start)!;
        process.OutputDataReceived += (_, e) => Add(lines, e.Data);
        process.ErrorDataReceived += (_, e) => Add(errors, e.Data);
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
    }

    /// <summary>What has gone wrong by the program's own account.</summary>
    public string[] Errors
    {
        get
        {
            lock (lines)
                return [.. errors.Where(line => line.StartsWith("error: ", StringComparison.Ordinal) || line.StartsWith("assertion: ", StringComparison.Ordinal))];
        }
    }

    /// <summary>Waits for a line after the last one that was waited for.</summary>
    public void See(string text)
    {
        var end = clock.Elapsed + patience;
        lock (lines)
        {
            while (!HasCome(text))
            {
                if (process.HasExited || clock.Elapsed > end)
                    Fail($"\"{text}\" hasn't come");
                Monitor.Wait(lines, 500);
            }
        }
    }

    /// <summary>Touches a part of the screen as soon as a player could.</summary>
    public void Touch(string part)
    {
        Do($"touch {part}");
        See($"Touches {part}");
    }

    /// <summary>Does something else that input scripts can, at once.</summary>
    public void Do(string action)
    {
        if (process.HasExited)
            Fail($"The program has ended before \"{action}\"");
        process.StandardInput.WriteLine($"0 {action}");
    }

    /// <summary>Goes on doing something until a line comes.</summary>
    public void DoUntil(string text, params ReadOnlySpan<string> actions)
    {
        var end = clock.Elapsed + patience;
        for (var i = 0; clock.Elapsed < end; i++)
        {
            lock (lines)
            {
                if (HasCome(text))
                    return;
                Monitor.Wait(lines, 250);
            }
            Do(actions[i % actions.Length]);
        }
        See(text);
    }

    /// <summary>As when the machine loses its power.</summary>
    public void Dispose()
    {
        process.Kill();
        process.WaitForExit();
        TestContext.Current.TestOutputHelper?.WriteLine($"Played for {clock.Elapsed.TotalSeconds:0} s");
        process.Dispose();
    }

    private void Fail(string why)
    {
        lock (lines)
            Assert.Fail($"{why} after {clock.Elapsed.TotalSeconds:0} s. The last lines:\n{string.Join('\n', lines.TakeLast(30))}\n{string.Join('\n', errors.Take(30))}");
    }

    private bool HasCome(string text)
    {
        for (var i = read; i < lines.Count; i++)
        {
            if (!lines[i].Contains(text, StringComparison.Ordinal))
                continue;
            read = i + 1;
            return true;
        }
        return false;
    }

    private void Add(List<string> kept, string? line)
    {
        if (line is null)
            return;
        lock (lines)
        {
            kept.Add(line);
            Monitor.PulseAll(lines);
        }
    }
}
