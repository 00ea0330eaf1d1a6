/*
 * Separates the code that logs from log4net: callers see these interfaces, which LogBackendLogImpl
 * and LogBackendFactory implement by passing the calls on.
 */
using System;

namespace Quarn.Runtime.Logging;

/// <summary>A named logger. The <c>Format</c> forms fill <c>{0}</c>, <c>{1}</c> … with their arguments.</summary>
public interface ILog
{
    void Debug(object? message);
    void Debug(object? message, Exception? exception);
    void DebugFormat(string format, params object?[] args);
    void Info(object? message);
    void Info(object? message, Exception? exception);
    void InfoFormat(string format, params object?[] args);
    void Warn(object? message);
    void Warn(object? message, Exception? exception);
    void WarnFormat(string format, params object?[] args);
    void Error(object? message);
    void Error(object? message, Exception? exception);
    void ErrorFormat(string format, params object?[] args);
    void Fatal(object? message);
    void Fatal(object? message, Exception? exception);
    void FatalFormat(string format, params object?[] args);

    /// <summary>
    /// Worth asking before a costly message is built; Log tests the matching one before each Format
    /// call and otherwise skips even the conversion to text.
    /// </summary>
    bool IsDebugEnabled { get; }
    bool IsInfoEnabled { get; }
    bool IsWarnEnabled { get; }
    bool IsErrorEnabled { get; }
    bool IsFatalEnabled { get; }
}

/// <summary>Hands out loggers; the same name gives the same logger.</summary>
public interface ILogFactory
{
    /// <summary>
    /// LogBackendFactory goes by the type's full name, so asking for that name as text gives the
    /// same logger.
    /// </summary>
    ILog GetLogger<T>();
    ILog GetLogger(Type type);
    ILog GetLogger(string name);
}
