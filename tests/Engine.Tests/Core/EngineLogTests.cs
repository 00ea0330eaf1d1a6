/*
 * Replaces the console's error stream by a writer that fails and checks that a logged error still
 * reaches the log's other listeners.
 */
using System;
using System.IO;
using System.Text;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class EngineLogTests
{
    [Fact]
    public void AGameWhoseTerminalWasClosedStillLogs()
    {
        var console = Console.Error;
        using var log = new LogLines();
        Console.SetError(new ClosedTerminal());
        try
        {
            EngineLog.Error("The bridge is out");
        }
        finally
        {
            Console.SetError(console);
        }
        Assert.Equal(["The bridge is out"], log.Lines);
    }

    private sealed class ClosedTerminal : TextWriter
    {
        public override Encoding Encoding => Encoding.UTF8;

        /// <summary>
        /// TextWriter's other overloads end up here by default, so writing any text fails.
        /// </summary>
        public override void Write(char value) => throw new IOException("Input/output error");
    }
}
