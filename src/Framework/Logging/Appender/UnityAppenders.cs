using System;
using Brimhold.Engine;
using log4net.Appender;
using log4net.Core;
using Quarn.Runtime.Util;

namespace Quarn.Runtime.Logging.Appender;

// These names stand in the logging configuration. Scripts must not make appenders: they write to any file and address.

/// <summary>Writes to the engine's console.</summary>
[HiddenFromScripts]
public class UnityDebugAppender : AppenderSkeleton
{
    /// <summary>Whether the line that the engine's console hears on this thread comes from this log.</summary>
    [ThreadStatic]
    internal static bool IsWriting;

    protected override bool RequiresLayout => true;

    protected override void Append(LoggingEvent loggingEvent)
    {
        var text = RenderLoggingEvent(loggingEvent);
        IsWriting = true;
        if (loggingEvent.Level == log4net.Core.Level.Error || loggingEvent.Level == log4net.Core.Level.Fatal)
            EngineLog.Error(text);
        else if (loggingEvent.Level == log4net.Core.Level.Warn)
            EngineLog.Warn(text);
        else
            EngineLog.Write(text);
        IsWriting = false;
    }
}

/// <summary>A file in the folder "Logs" below the temporary cache.</summary>
[HiddenFromScripts]
public class UnityFileAppender : FileAppender
{
    public override string? File
    {
        get => base.File;
        set => base.File = LogFolder.PathOf(value);
    }
}

/// <summary>A file in the folder "Logs" below the temporary cache, replaced by size or date as configured.</summary>
[HiddenFromScripts]
public class UnityRollingFileAppender : RollingFileAppender
{
    public override string? File
    {
        get => base.File;
        set => base.File = LogFolder.PathOf(value);
    }
}

internal static class LogFolder
{
    /// <summary>Rolling sets full paths again, which stay as they are.</summary>
    public static string? PathOf(string? file)
    {
        var folder = PathHelper.Combine(Folders.TemporaryCache, "Logs");
        return file == null || file.StartsWith(folder + "/", StringComparison.Ordinal) ? file : PathHelper.Combine(folder, file);
    }
}
