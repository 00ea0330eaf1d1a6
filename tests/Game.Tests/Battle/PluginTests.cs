using System;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Game.Battle;
using Xunit;

namespace Brimhold.Game.Tests.Battle;

/// <summary>A library that is there on every machine with this program stands for one that comes with a game.</summary>
[PluginAttr("sample")]
public sealed class PluginTests : IDisposable
{
    private delegate int Number();

    [PluginFunctionAttr("SystemNative_GetPid")] private static Number getPid = static () => -1;
    [PluginFunctionAttr("NoSuchFunction")] private static Number missing = static () => -2;

    private readonly Stage stage = new();
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-plugin-").FullName + "/", before = NativePluginLoader.LibraryFolder;

    public void Dispose()
    {
        EngineObject.DestroyNow(GameObject.Find("PluginLoader"));
        NativePluginLoader.LibraryFolder = before;
        stage.Dispose();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void FunctionsOfALibraryAreThereAsLongAsItsLoader()
    {
        using var log = new LogLines();
        NativePluginLoader.LibraryFolder = folder;
        var loader = NativePluginLoader.singleton;
        Assert.Throws<DllNotFoundException>(() => loader.Load([typeof(PluginTests)]));
        File.Copy(Path.Combine(RuntimeEnvironment.GetRuntimeDirectory(), "libSystem.Native.so"), folder + "sample.dll");
        // Each fight asks for its library again.
        loader.Load([typeof(PluginTests)]);
        loader.Load([typeof(PluginTests)]);
        Assert.Equal((Environment.ProcessId, -2), (getPid(), missing()));
        Assert.Contains(log.Lines, static l => l.Contains("Failed to find function [NoSuchFunction] in plugin [sample]"));

        loader.GameObject.AddComponent<NativePluginLoader>();
        Assert.Contains(log.Lines, static l => l.Contains("Created multiple NativePluginLoader objects"));
        stage.Frame();
        Assert.Equal(Environment.ProcessId, getPid());
        EngineObject.DestroyNow(loader.GameObject);
        Assert.Equal(-1, getPid());
    }
}
