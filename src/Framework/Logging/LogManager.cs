using System;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using log4net.Appender;
using log4net.Config;
using log4net.Core;
using log4net.Layout;
using log4net.Repository;
using log4net.Util;
using Quarn.Modular.Update;
using Quarn.Runtime.Logging.Appender;
using Quarn.Runtime.Util;

namespace Quarn.Runtime.Logging;

/// <summary>Starts logging from the packaged configuration, hands out named loggers and shuts logging down.</summary>
public static class LogManager
{
    private static ILogFactory? _logFactory;
    private static Task configuring = Task.CompletedTask;

    private static ILoggerRepository Repository => log4net.LogManager.GetRepository(typeof(LogManager).Assembly);

    public static void Init() => InitAhead().GetAwaiter().GetResult();

    /// <summary>Leaves the slow part to another thread. Loggers can be had at once; what they are told before the task's end may be lost.</summary>
    public static Task InitAhead()
    {
        var document = ReadConfig();
        _logFactory = new LogBackendFactory();
        EngineLog.Logged -= KeepInFiles;
        EngineLog.Logged += KeepInFiles;
        return configuring = Task.Run(() => Reconfigure(document));
    }

    /// <summary>Without a packaged configuration nothing is written.</summary>
    public static void ReLoadConfig() => Reconfigure(ReadConfig());

    public static void Destroy()
    {
        EngineLog.Logged -= KeepInFiles;
        Task.WaitAny(configuring);
        _logFactory = null;
        log4net.LogManager.Shutdown();
    }

    /// <returns>null until <see cref="Init"/> has run.</returns>
    public static ILog? GetLogger(string name) => _logFactory?.GetLogger(name);

    /// <inheritdoc cref="GetLogger(string)"/>
    public static ILog? GetLogger(Type type) => _logFactory?.GetLogger(type);

    /// <summary>
    /// The engine's warnings and errors stand in the log's files, too, since that is what a player sends. They go straight there:
    /// the console has them already.
    /// </summary>
    private static void KeepInFiles(string text, string stack, LogKind kind)
    {
        if (kind == LogKind.Plain || UnityDebugAppender.IsWriting)
            return;
        var level = kind == LogKind.Warning ? log4net.Core.Level.Warn : log4net.Core.Level.Error;
        var message = kind == LogKind.Exception ? $"{text}{Environment.NewLine}{stack}" : text;
        var repository = Repository;
        foreach (var file in repository.GetAppenders().OfType<FileAppender>())
            file.DoAppend(new LoggingEvent(typeof(EngineLog), repository, "Engine", level, message, null));
    }

    private static byte[]? ReadConfig()
    {
        var path = PathHelper.Combine(UpdateConfig.STREAMING_ASSET_PATH, "config/logconfig.bundle");
        if (!File.Exists(path) || Bundle.Open(path) is not { } bundle)
            return null;
        var document = bundle.Load<TextAsset>("LogConfig")?.Bytes;
        bundle.Unload(true);
        return document;
    }

    private static void Reconfigure(byte[]? document)
    {
        Repository.ResetConfiguration(); // closes all appenders
        if (document != null)
            Configure(document);
    }

    /// <summary>A faulty document is reported; when it gives no appender at all, warnings and errors still reach the console.</summary>
    internal static void Configure(byte[] document)
    {
        var repository = Repository;
        var faults = XmlConfigurator.Configure(repository, new MemoryStream(document)).OfType<LogLog>()
            .Where(m => m.Prefix.Contains("ERROR", StringComparison.Ordinal)).Select(m => m.Message).ToArray();
        if (faults.Length == 0)
            return;
        EngineLog.Error($"The logging configuration is faulty: {string.Join("; ", faults)}");
        if (repository.GetAppenders().Length > 0)
            return;
        var console = new UnityDebugAppender { Layout = new PatternLayout("%level %logger: %message"), Threshold = log4net.Core.Level.Warn };
        console.ActivateOptions();
        BasicConfigurator.Configure(repository, console);
    }
}
