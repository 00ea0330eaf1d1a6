/*
 * Brings the lines of UniformLogger to their outputs. UniformLogger has already decided whether a
 * line is wanted and picked the writer by thread: PlatformWriter for the main thread, DebugWriter
 * for the others. The four level methods of AbstractLogWriter all lead through PrepareWrite to the
 * one Write that a subclass supplies. An exception thrown in a writer is swallowed by the stub
 * that called it, so a failing writer loses lines silently.
 */
using System;
using Brimhold.Engine;
using ORN.Foundation.Log.Wrapper;

namespace ORN.Foundation.Log;

public interface ILogWriter
{
    void Debug(string tag, string? message);
    void Info(string tag, string? message);
    void Warn(string tag, string? message, Exception? exception);
    void Error(string tag, string? message, Exception? exception);
}

public abstract class AbstractLogWriter : ILogWriter
{
    public virtual void Debug(string tag, string? message) => PrepareWrite(Priority.Debug, tag, message, null);
    public virtual void Info(string tag, string? message) => PrepareWrite(Priority.Info, tag, message, null);
    public virtual void Warn(string tag, string? message, Exception? exception) => PrepareWrite(Priority.Warn, tag, message, exception);
    public virtual void Error(string tag, string? message, Exception? exception) => PrepareWrite(Priority.Error, tag, message, exception);

    protected abstract void Write(Priority priority, string tag, string message, Exception? exception);

    /// <summary>
    /// Write can thus rely on a message that is neither null nor empty. The level stays: Info with
    /// "" is written as an info line saying "warn:message is empty".
    /// </summary>
    private void PrepareWrite(Priority priority, string tag, string? message, Exception? exception) =>
        Write(priority, tag, string.IsNullOrEmpty(message) ? "warn:message is empty" : message, exception);
}

/// <summary>Writes to the console, from any thread. The exception itself is not written.</summary>
public sealed class DebugWriter : AbstractLogWriter
{
    protected override void Write(Priority priority, string tag, string message, Exception? exception)
    {
        var line = $"##{tag}## {message}";
        switch (priority)
        {
            case Priority.Warn: EngineLog.Warn(line); break;
            // Takes this overload to keep the stack trace out.
            case Priority.Error: EngineLog.Write(line, LogKind.Error, stack: false); break;
            default: EngineLog.Write(line); break;
        }
    }
}

/// <summary>Writes to the platform's log, on the main thread. Only errors carry their exception.</summary>
public sealed class PlatformWriter : AbstractLogWriter
{
    protected override void Write(Priority priority, string tag, string message, Exception? exception)
    {
        switch (priority)
        {
            case Priority.Debug: LogHelper.Debug(tag, message); break;
            case Priority.Info: LogHelper.Info(tag, message); break;
            case Priority.Warn: LogHelper.Warn(tag, message); break;
            // Catches any other priority, too, so a new one needs its own case or it is logged as
            // an error.
            default: LogHelper.Error(tag, $"{message} {BuildExceptionMsg(exception)}"); break;
        }
    }

    /// <summary>
    /// Only the outer exception is described; inner ones are left out. One that was never thrown
    /// has no stack trace, and that place stays empty.
    /// </summary>
    private static string BuildExceptionMsg(Exception? exception)
    {
        if (exception == null)
            return "";
        var line = Environment.NewLine;
        var text = $"{line}Exception Message: {exception.Message}{line}Stack Trace: {exception.StackTrace}";
        // The exception's own trace ends at the method that caught it. The current stack adds the
        // callers above that, and is gathered only while the switch is on.
        return LogHelper.IsSetedNativeFeature() ? $"{text}{line}{line}Log Stack Trace:{line}{Environment.StackTrace}" : text;
    }
}
