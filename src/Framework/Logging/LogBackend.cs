/*
 * Puts log4net behind ILogFactory and ILog. The GetLogger forms for types reduce to a name, and
 * the form for a name makes a wrapper on the first request and keeps it for later ones. Each
 * wrapper passes messages, exceptions and level questions on to its one log4net logger and holds
 * no other state, so log4net's configuration decides what is written and where.
 */
using System;
using System.Collections.Concurrent;

namespace Quarn.Runtime.Logging;

/// <summary>Wraps the loggers of log4net, one wrapper for each name.</summary>
public class LogBackendFactory : ILogFactory
{
    // Filled from any thread: Log looks its logger up on first use.
    private readonly ConcurrentDictionary<string, ILog> _logs = new();

    public ILog GetLogger<T>() => GetLogger(typeof(T));

    /// <summary>
    /// FullName is null for some types, such as a generic type parameter; the short name then
    /// serves.
    /// </summary>
    public ILog GetLogger(Type type) => GetLogger(type.FullName ?? type.Name);

    /// <summary>
    /// Threads that race for a new name may each build a wrapper, but all get the one that was
    /// stored. The assembly chooses the log4net repository and must lead to the one that LogManager
    /// configures.
    /// </summary>
    public ILog GetLogger(string name) =>
        _logs.GetOrAdd(name, static n => new LogBackendLogImpl(log4net.LogManager.GetLogger(typeof(LogBackendFactory).Assembly, n)));
}

/// <summary>One logger of log4net behind the client's own interface.</summary>
public class LogBackendLogImpl(log4net.ILog log) : ILog
{
    private readonly log4net.ILog log = log;

    public void Debug(object? message) => log.Debug(message);
    public void Debug(object? message, Exception? exception) => log.Debug(message, exception);
    /// <summary>
    /// Without arguments the text must not be read as a format, or braces in it, as in "{x}", would
    /// count as a faulty placeholder. The other levels follow the same rule.
    /// </summary>
    public void DebugFormat(string format, params object?[] args)
    {
        if (args.Length == 0)
            log.Debug(format);
        else
            log.DebugFormat(format, args);
    }

    public void Info(object? message) => log.Info(message);
    public void Info(object? message, Exception? exception) => log.Info(message, exception);
    public void InfoFormat(string format, params object?[] args)
    {
        if (args.Length == 0)
            log.Info(format);
        else
            log.InfoFormat(format, args);
    }

    public void Warn(object? message) => log.Warn(message);
    public void Warn(object? message, Exception? exception) => log.Warn(message, exception);
    public void WarnFormat(string format, params object?[] args)
    {
        if (args.Length == 0)
            log.Warn(format);
        else
            log.WarnFormat(format, args);
    }

    public void Error(object? message) => log.Error(message);
    public void Error(object? message, Exception? exception) => log.Error(message, exception);
    public void ErrorFormat(string format, params object?[] args)
    {
        if (args.Length == 0)
            log.Error(format);
        else
            log.ErrorFormat(format, args);
    }

    public void Fatal(object? message) => log.Fatal(message);
    public void Fatal(object? message, Exception? exception) => log.Fatal(message, exception);
    public void FatalFormat(string format, params object?[] args)
    {
        if (args.Length == 0)
            log.Fatal(format);
        else
            log.FatalFormat(format, args);
    }

    /// <summary>
    /// Asked of log4net at each call and not stored, so a reloaded configuration shows here too.
    /// </summary>
    public bool IsDebugEnabled => log.IsDebugEnabled;
    public bool IsInfoEnabled => log.IsInfoEnabled;
    public bool IsWarnEnabled => log.IsWarnEnabled;
    public bool IsErrorEnabled => log.IsErrorEnabled;
    public bool IsFatalEnabled => log.IsFatalEnabled;
}
