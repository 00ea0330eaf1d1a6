using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Script;

/// <summary>The log that scripts write to. Without a started log nothing is written.</summary>
public static class LuaLog
{
    private static ILog? log;

    // Asked again until there is one: scripts may write before logging starts.
    private static ILog? defaultLog => log ??= LogManager.GetLogger("Lua");

    public static bool IsDebugEnable => defaultLog?.IsDebugEnabled == true;
    public static bool IsInfoEnable => defaultLog?.IsInfoEnabled == true;
    public static bool IsWarnEnable => defaultLog?.IsWarnEnabled == true;
    public static bool IsErrorEnable => defaultLog?.IsErrorEnabled == true;
    public static bool IsFatalEnable => defaultLog?.IsFatalEnabled == true;

    public static void Debug(object? format, params object?[] args) => defaultLog?.DebugFormat(Text(format), args);
    public static void Info(object? format, params object?[] args) => defaultLog?.InfoFormat(Text(format), args);
    public static void Warn(object? format, params object?[] args) => defaultLog?.WarnFormat(Text(format), args);
    public static void Error(object? format, params object?[] args) => defaultLog?.ErrorFormat(Text(format), args);
    public static void Fatal(string? format, params object?[] args) => defaultLog?.FatalFormat(Text(format), args);

    private static string Text(object? format) => format?.ToString() ?? "";
}
