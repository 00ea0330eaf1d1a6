using System;

namespace Quarn.Runtime.Logging;

/// <summary>Starts and ends logging, and hands out named loggers.</summary>
public static class LogManager
{
    private static ILogFactory? _logFactory;

    public static void Init() => _logFactory = new LogBackendFactory();

    public static void Destroy()
    {
        _logFactory = null;
        log4net.LogManager.Shutdown();
    }

    /// <returns>null until <see cref="Init"/> has run.</returns>
    public static ILog? GetLogger(string name) => _logFactory?.GetLogger(name);

    /// <inheritdoc cref="GetLogger(string)"/>
    public static ILog? GetLogger(Type type) => _logFactory?.GetLogger(type);
}
