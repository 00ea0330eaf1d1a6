using System;
using Quarn.Runtime.Logging;

namespace Plateform;

/// <summary>The log of the game's event senders: each line begins with the tag of the class that writes it.</summary>
public static class UniformLogger
{
    private const string Line = "{0} {1}";

    private static ILog? _log;

    // Until the logging has started there is none.
    private static ILog? Target => _log ??= LogManager.GetLogger(typeof(UniformLogger));

    public static void Info(string tag, string message) => Target?.InfoFormat(Line, tag, message);
    public static void Debug(string tag, string message) => Target?.DebugFormat(Line, tag, message);
    public static void Warn(string tag, string message) => Target?.WarnFormat(Line, tag, message);
    public static void Error(string tag, string message) => Target?.ErrorFormat(Line, tag, message);

    public static void Exception(string tag, string message, Exception exception) => Target?.Error($"{tag} {message}", exception);
}
