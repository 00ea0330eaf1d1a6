using Quarn.Runtime.Logging;

namespace Quarn.Runtime;

/// <summary>
/// Writes formatted messages to the logger "Lua", from any thread. Until <see cref="LogManager.Init"/> has run the calls do nothing.
/// </summary>
public static class Log
{
    private static ILog? defaultLog;

    // Looked up until there is one, so that a message written before logging starts does not silence all later ones.
    private static ILog? Target => defaultLog ??= LogManager.GetLogger("Lua");

    public static void Debug(object? format, params object?[] args)
    {
        if (Target is { IsDebugEnabled: true } log)
            log.DebugFormat(Text(format), args);
    }

    public static void Info(object? format, params object?[] args)
    {
        if (Target is { IsInfoEnabled: true } log)
            log.InfoFormat(Text(format), args);
    }

    public static void Warn(object? format, params object?[] args)
    {
        if (Target is { IsWarnEnabled: true } log)
            log.WarnFormat(Text(format), args);
    }

    public static void Error(object? format, params object?[] args)
    {
        if (Target is { IsErrorEnabled: true } log)
            log.ErrorFormat(Text(format), args);
    }

    public static void Fatal(string? format, params object?[] args)
    {
        if (Target is { IsFatalEnabled: true } log)
            log.FatalFormat(Text(format), args);
    }

    /// <summary>For the finest detail; shares the level of <see cref="Debug"/>.</summary>
    public static void Trace(object? format, params object?[] args) => Debug(format, args);

    /// <param name="context">The object that the message is about.</param>
    public static void LogToPingObject(string message, object? context) => Info("{0} [{1}]", message, context);

    private static string Text(object? format) => format?.ToString() ?? "";
}
