using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine.Tests;

/// <summary>Collects what is logged while it lives, from any thread. Each look shows what has come until then.</summary>
public sealed class LogLines : IDisposable
{
    private readonly List<(string Text, LogKind Kind)> logged = [];

    public LogLines() => EngineLog.Logged += Add;

    public IReadOnlyList<string> Lines => [.. Logged.Select(line => line.Text)];

    /// <summary>Such as "Error No such file".</summary>
    public string[] WithKinds => [.. Logged.Select(line => $"{line.Kind} {line.Text}")];

    /// <summary>Without warnings.</summary>
    public string[] Errors => [.. Logged.Where(line => line.Kind is not (LogKind.Plain or LogKind.Warning)).Select(line => line.Text)];

    private (string Text, LogKind Kind)[] Logged
    {
        get
        {
            lock (logged)
                return [.. logged];
        }
    }

    public void Clear()
    {
        lock (logged)
            logged.Clear();
    }

    public void Dispose() => EngineLog.Logged -= Add;

    private void Add(string text, string stack, LogKind kind)
    {
        lock (logged)
            logged.Add((text, kind));
    }
}
