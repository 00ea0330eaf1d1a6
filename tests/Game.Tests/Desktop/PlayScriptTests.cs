using System;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Threading;
using Xunit;

namespace Brimhold.Game.Tests.Desktop;

/// <summary>The script that starts the game, with programs in place of .NET and the game that only write down how they are called.</summary>
public sealed class PlayScriptTests : IDisposable
{
    private readonly string home = Directory.CreateTempSubdirectory("brimhold-play-").FullName;

    public PlayScriptTests()
    {
        foreach (var folder in new[] { "src/Desktop", "src/Game/WorldMap/Data", "tools/Pack", "tools/Land", "content/protocol", "bin" })
            Directory.CreateDirectory($"{home}/{folder}");
        foreach (var file in new[] { "src/Desktop/Old.cs", "src/Desktop/Program.cs", "tools/Pack/Packer.cs", "tools/Land/Land.cs", "content/protocol/Protocol.proto", "Directory.Build.props", "global.json" })
            File.WriteAllText($"{home}/{file}", "");
        File.Copy($"{Checkout.Root}/play", $"{home}/play");
        File.Copy($"{Checkout.Root}/tools/prepare", $"{home}/tools/prepare");
        Write("bin/dotnet", """
            #!/usr/bin/env bash
            echo "$1 $2" >> calls
            [ "$2" = "$FAILS" ] && exit 1
            case $1 in *Land.dll) mkdir -p "$2/worldmap" && touch "$2/worldmap/NodeCollection.bytes" ;; esac
            mkdir -p artifacts/publish/Desktop/release artifacts/bin/Pack/release
            touch artifacts/bin/Pack/release/Brimhold.Pack.dll
            printf '#!/usr/bin/env bash\necho "game $*" >> calls\n' > artifacts/publish/Desktop/release/Brimhold
            chmod +x artifacts/publish/Desktop/release/Brimhold
            """);
    }

    public void Dispose() => Directory.Delete(home, true);

    [Fact]
    public void OnlyWhatHasChangedIsBuilt()
    {
        Assert.Equal((false, ""), Play(fails: "tools/Pack"));
        Assert.Equal((true, "publish build build land pack game"), Play());
        Assert.Equal((true, "pack game"), Play());
        Change(() => File.AppendAllText($"{home}/tools/Land/Land.cs", "//"));
        Assert.Equal((true, "build land pack game"), Play());
        Change(() => File.AppendAllText($"{home}/src/Desktop/Program.cs", "//"));
        Assert.Equal((true, "publish build pack game"), Play());
        Change(() => File.Delete($"{home}/src/Desktop/Old.cs"));
        Assert.Equal((true, "publish build pack game"), Play());
        File.Delete($"{home}/artifacts/bin/Pack/release/Brimhold.Pack.dll");
        Assert.Equal((true, "publish build pack game"), Play());
        Assert.Equal((true, "pack game"), Play());
    }

    /// <summary>The clock of a file system may stand still for some milliseconds.</summary>
    private static void Change(Action change)
    {
        Thread.Sleep(20);
        change();
    }

    private (bool Succeeds, string Calls) Play(string fails = "")
    {
        File.WriteAllText($"{home}/calls", "");
        var start = new ProcessStartInfo($"{home}/play") { RedirectStandardError = true, RedirectStandardOutput = true };
        start.Environment["PATH"] = $"{home}/bin:{Environment.GetEnvironmentVariable("PATH")}";
        start.Environment["FAILS"] = fails;
        using var process = Process.Start(start)!;
        process.WaitForExit();
        var calls = File.ReadLines($"{home}/calls").Select(line => line.Contains("Pack.dll") ? "pack" : line.Contains("Land.dll") ? "land" : line.Split(' ')[0]);
        return (process.ExitCode == 0, process.ExitCode == 0 ? string.Join(' ', calls) : "");
    }

    private void Write(string file, string text)
    {
        File.WriteAllText($"{home}/{file}", text);
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode($"{home}/{file}", UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }
}
