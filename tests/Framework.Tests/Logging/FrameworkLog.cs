using System;
using System.Linq;
using log4net;
using log4net.Appender;
using log4net.Core;
using log4net.Repository.Hierarchy;
using Quarn.Runtime;

namespace Brimhold.Framework.Tests.Logging;

/// <summary>Collects what the framework logs while it lives.</summary>
internal sealed class FrameworkLog : IDisposable
{
    private readonly MemoryAppender memory = new();
    private readonly Hierarchy hierarchy = (Hierarchy)LogManager.GetRepository(typeof(Log).Assembly);
    private readonly Level? level;
    private readonly bool configured;

    public FrameworkLog()
    {
        Quarn.Runtime.Logging.LogManager.Init();
        level = hierarchy.Root.Level;
        configured = hierarchy.Configured;
        hierarchy.Root.Level = Level.All;
        hierarchy.Root.AddAppender(memory);
        hierarchy.Configured = true;
    }

    /// <summary>"LEVEL text" for each event.</summary>
    public string[] All => [.. memory.GetEvents().Select(e => $"{e.Level} {e.RenderedMessage}")];

    public void Dispose()
    {
        hierarchy.Root.RemoveAppender(memory);
        hierarchy.Root.Level = level;
        hierarchy.Configured = configured;
    }
}
