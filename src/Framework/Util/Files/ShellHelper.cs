using System;
using System.Diagnostics;
using System.Text;
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>Runs external commands and waits for them.</summary>
[HiddenFromScripts]
public static class ShellHelper
{
    /// <summary>Starts the command through the system's shell, which may show a window.</summary>
    public static void ProcessCommand(string command, string argument, string workingdir)
    {
        using var process = Process.Start(new ProcessStartInfo(command, argument)
        {
            WorkingDirectory = workingdir,
            UseShellExecute = true,
            ErrorDialog = true,
        });
        process?.WaitForExit();
    }

    /// <summary>Starts the command directly. It fails when the command writes to its error output or ends with a code other than 0.</summary>
    public static void ProcessCommandEx(string command, string argument)
    {
        var log = new StringBuilder();
        var error = new StringBuilder();
        using var process = new Process
        {
            StartInfo = new ProcessStartInfo(command, argument) { RedirectStandardOutput = true, RedirectStandardError = true },
        };
        process.OutputDataReceived += (_, line) => Append(log, line.Data);
        process.ErrorDataReceived += (_, line) => Append(error, line.Data);
        process.Start();
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        process.WaitForExit();
        if (process.ExitCode != 0 && error.Length == 0)
            error.Append(log).Append("exit code ").Append(process.ExitCode);
        if (error.Length > 0)
            throw new InvalidOperationException("Process Failed:\n" + error);
    }

    private static void Append(StringBuilder text, string? line)
    {
        if (!string.IsNullOrEmpty(line))
            text.AppendLine(line);
    }
}

[HiddenFromScripts]
public static class CmdProcesser
{
    /// <summary>Runs the command without a window, ignoring what it writes.</summary>
    /// <returns>The exit code.</returns>
    public static int processCommand(string command, string argument)
    {
        using var process = Process.Start(new ProcessStartInfo(command, argument)
        {
            CreateNoWindow = true,
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            StandardOutputEncoding = Encoding.UTF8,
            StandardErrorEncoding = Encoding.UTF8,
        }) ?? throw new InvalidOperationException(command + " can't be started");
        process.StandardInput.Close();
        // Read to their end, or the command would wait for room in its pipes.
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        process.WaitForExit();
        return process.ExitCode;
    }
}
