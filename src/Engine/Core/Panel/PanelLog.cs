/*
 * While enabled, this component takes each logged line into a bounded queue, and readers poll
 * Version and fetch a copy with GetLines when the number has moved.
 */
using System.Collections.Generic;
using System.Threading;

namespace Brimhold.Engine;

/// <summary>Keeps the latest lines of the log for the developers' panel.</summary>
public sealed class PanelLog : Behaviour
{
    public readonly record struct Line(string Text, string Stack, LogKind Kind);

    private const int MostLines = 1000;

    private readonly Lock gate = new();
    private readonly Queue<Line> lines = new();
    private int version;

    /// <summary>Changes with every line.</summary>
    public int Version => Volatile.Read(ref version);

    public Line[] GetLines()
    {
        lock (gate)
            return lines.ToArray();
    }

    public void Clear()
    {
        lock (gate)
        {
            // Emptying counts as a change too, so a reader that compares versions notices it.
            lines.Clear();
            version++;
        }
    }

    protected internal override void OnEnable() => EngineLog.Logged += Keep;

    protected internal override void OnDisable() => EngineLog.Logged -= Keep;

    // Comes from any thread.
    private void Keep(string text, string stack, LogKind kind)
    {
        lock (gate)
        {
            // At 1000 lines the oldest goes before the new one comes, so the queue never grows
            // past MostLines.
            if (lines.Count == MostLines)
                lines.Dequeue();
            lines.Enqueue(new Line(text, stack, kind));
            version++;
        }
    }
}
