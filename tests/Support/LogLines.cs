using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine.Tests;

/// <summary>Collects what is logged while it lives, from any thread.</summary>
public sealed class LogLines : IDisposable
{
    private readonly List<LogKind> kinds = [];

    public LogLines() => EngineLog.Logged += Add;

    public List<string> Lines { get; } = [];

    /// <summary>Such as "Error No such file".</summary>
    public string[] WithKinds => [.. Lines.Select((line, i) => $"{kinds[i]} {line}")];

    /// <summary>Without warnings.</summary>
    public string[] Errors => [.. Lines.Where((_, i) => kinds[i] is not (LogKind.Plain or LogKind.Warning))];

    public void Dispose() => EngineLog.Logged -= Add;

    private void Add(string text, string stack, LogKind kind)
    {
        lock (Lines)
        {
            Lines.Add(text);
            kinds.Add(kind);
        }
    }
}
