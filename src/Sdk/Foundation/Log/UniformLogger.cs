using System;
using System.Collections.Generic;
using System.Runtime.ExceptionServices;
using System.Threading;
using Brimhold.Engine;
using ORN.Core;
using ORN.Foundation.Log.Wrapper;

namespace ORN.Foundation.Log;

public enum Priority
{
    Debug = 0,
    Info = 1,
    Warn = 2,
    Error = 3,
}

/// <summary>
/// Where all lines of the SDK go, each with a tag, as a rule the name of the class that logs. Open to all threads: the main thread's
/// lines go to the platform's log, those of others to the console.
/// </summary>
public static class UniformLogger
{
    private static readonly UniformLoggerStub uniformLoggerStub = new();
    private static readonly UniformLoggerStub uniformLoggerStubNotMainThread = new();

    static UniformLogger()
    {
        uniformLoggerStub.Append(new PlatformWriter());
        uniformLoggerStubNotMainThread.Append(new DebugWriter());
    }

    private static UniformLoggerStub Stub => IsInMainThread() ? uniformLoggerStub : uniformLoggerStubNotMainThread;

    /// <summary>Whether debug and info lines are written. Ask before building a long one.</summary>
    public static bool IsEnable() => LogHelper.IsSetedNativeFeature() || ORNSDKRunningTimeConfig.ENABLE_LOG;

    public static bool IsPrefabFlagEnable() => LogHelper.IsPrefabFlagEnable() || ORNSDKRunningTimeConfig.ENABLE_LOG;

    public static bool IsInMainThread() =>
        SynchronizationContext.Current is EngineSynchronizationContext || Thread.CurrentThread.Name == MainThread.ThreadName;

    public static void Debug(string tag, string? message)
    {
        if (IsEnable())
            Stub.Debug(tag, message);
    }

    /// <inheritdoc cref="LogLine"/>
    public static void Debug(string tag, ref LogLine line)
    {
        if (line.IsWanted)
            Stub.Debug(tag, line.ToText());
    }

    public static void DebugX(string tag, string? message) => Debug(tag, message);

    public static void Info(string tag, string? message)
    {
        if (IsEnable())
            Stub.Info(tag, message);
    }

    /// <inheritdoc cref="LogLine"/>
    public static void Info(string tag, ref LogLine line)
    {
        if (line.IsWanted)
            Stub.Info(tag, line.ToText());
    }

    public static void ITDInfo(string tag, string? message) => Info(tag, " [ITD-TEST] " + message);

    public static void Warn(string tag, string? message, Exception? exception = null) => Stub.Warn(tag, message, exception);

    public static void Error(string tag, string? message, Exception? exception = null)
    {
        if (ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES)
            Warn(tag, message, exception);
        else
            Stub.Error(tag, message, exception);
    }

    public static void Exception(string tag, string? message, Exception? exception) => Error(tag, message, exception);

    /// <summary>For an exception that a callback of the game has thrown. Where errors are written as warnings, it is thrown on.</summary>
    public static void GameCallbackError(string tag, Exception exception)
    {
        if (!ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES)
        {
            Error(tag, "Exception on game side, please check code!", exception);
            return;
        }
        Warn(tag, "Catch Exception : " + exception.Message, exception);
        ExceptionDispatchInfo.Throw(exception);
    }

    /// <summary>One thread's writers. What a writer throws is lost, so that the others still get the line.</summary>
    public sealed class UniformLoggerStub
    {
        private readonly List<ILogWriter> logWriters = [];

        public void Append(ILogWriter writer)
        {
            if (!logWriters.Contains(writer))
                logWriters.Add(writer);
        }

        public void Debug(string tag, string? message) => Each(writer => writer.Debug(tag, message));
        public void Info(string tag, string? message) => Each(writer => writer.Info(tag, message));
        public void Warn(string tag, string? message, Exception? exception) => Each(writer => writer.Warn(tag, message, exception));
        public void Error(string tag, string? message, Exception? exception) => Each(writer => writer.Error(tag, message, exception));

        private void Each(Action<ILogWriter> write)
        {
            foreach (var writer in logWriters)
            {
                try
                {
                    write(writer);
                }
                catch (Exception)
                {
                    // A log that fails has nowhere to say so.
                }
            }
        }
    }
}
