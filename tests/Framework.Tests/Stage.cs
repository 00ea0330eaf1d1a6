using System;
using System.IO;
using Brimhold.Engine;

namespace Brimhold.Framework.Tests;

/// <summary>An engine with a data folder of its own for one test; with a window only when it has a size.</summary>
public sealed class Stage : IDisposable
{
    public Stage(int width = 0, int height = 0)
    {
        DataFolder = Directory.CreateTempSubdirectory("brimhold-test-").FullName;
        Host = new EngineHost(new HostOptions { Width = width, Height = height, Graphics = width > 0, Offscreen = true, DataFolder = DataFolder });
    }

    public EngineHost Host { get; }

    public string DataFolder { get; }

    public void Frame(int count = 1, float delta = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            Host.RunFrame(delta);
    }

    public void Dispose()
    {
        Host.Dispose();
        Directory.Delete(DataFolder, true);
    }
}
