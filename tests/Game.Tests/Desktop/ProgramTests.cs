using System;
using System.Diagnostics;
using System.IO;
using Xunit;

namespace Brimhold.Game.Tests.Desktop;

/// <summary>The program itself, started where it can't play: it says why and ends.</summary>
public sealed class ProgramTests : IDisposable
{
    private readonly string data = Directory.CreateTempSubdirectory("brimhold-program-").FullName;

    public void Dispose() => Directory.Delete(data, true);

    [Fact]
    public void ASecondStartLeavesTheFirstItsData()
    {
        using (new FileStream($"{data}/running", FileMode.Create, FileAccess.ReadWrite, FileShare.None))
            Assert.Equal((3, $"Brimhold is running already with the data in {data}"), Start(data));
        Assert.Equal([$"{data}/running"], Directory.GetFileSystemEntries(data));
    }

    [Fact]
    public void AFolderThatTakesNothingIsNamed()
    {
        File.WriteAllText($"{data}/file", "");
        var (code, message) = Start($"{data}/file/below");
        Assert.Equal(6, code);
        Assert.StartsWith($"Brimhold can't keep its data in {data}/file/below: ", message);
    }

    [Fact]
    public void WithoutOpenGLItEndsWithAReason()
    {
        // The window library looks for the driver there, and finds none.
        var (code, message) = Start(data, ("SDL_EGL_LIBRARY", "/nowhere"), ("SDL_OPENGL_LIBRARY", "/nowhere"));
        Assert.Equal(4, code);
        Assert.Contains("No window can be opened: ", message);
    }

    private static (int Code, string Message) Start(string folder, params (string Name, string Value)[] variables)
    {
        var build = Path.GetFileName(Path.TrimEndingDirectorySeparator(AppContext.BaseDirectory));
        var start = new ProcessStartInfo($"{AppContext.BaseDirectory}/../../Desktop/{build}/Brimhold", "--quit-after 0") { RedirectStandardError = true, RedirectStandardOutput = true };
        start.Environment["BRIMHOLD_DATA"] = folder;
        foreach (var (name, value) in variables)
            start.Environment[name] = value;
        using var process = Process.Start(start)!;
        process.OutputDataReceived += static (_, _) => { };
        process.BeginOutputReadLine();
        var message = process.StandardError.ReadToEnd().Trim();
        process.WaitForExit();
        return (process.ExitCode, message);
    }
}
