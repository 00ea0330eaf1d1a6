using System;
using System.Diagnostics;
using System.IO;
using System.Text;

namespace Brimhold.Desktop;

/// <summary>Begins every line with the seconds since the start of the process, its runtime included.</summary>
internal sealed class TimedWriter(TextWriter inner) : TextWriter
{
    private static readonly DateTime began = Process.GetCurrentProcess().StartTime;

    public override Encoding Encoding => inner.Encoding;

    public override void Write(char value) => inner.Write(value);

    public override void Write(string? value) => inner.Write(value);

    public override void WriteLine(string? value)
    {
        inner.WriteLine($"{(DateTime.Now - began).TotalSeconds,7:0.000} {value}");
        inner.Flush();
    }
}
