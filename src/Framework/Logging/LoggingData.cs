using System;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;
using log4net.Core;

namespace Quarn.Runtime.Logging;

public enum Level
{
    ALL,
    DEBUG,
    INFO,
    WARN,
    ERROR,
    FATAL,
    OFF,
}

/// <summary>One logged event as the remote viewer gets it. The names of the fields are part of the datagram.</summary>
public class LoggingData : IStoredHooks
{
    public string? identity;
    public string? loggerName;
    public Level level;
    public string? message;
    public string? threadName;
    public LocationInfo? locationInfo;
    /// <summary>The device's name, not the user's.</summary>
    public string? userName;
    public string? exceptionString;
    public string? domain;
    public long timeStampTicks;
    [NotStored] public DateTime timeStamp;

    public LoggingData()
    {
    }

    public LoggingData(LoggingEventData eventData)
    {
        identity = eventData.Identity;
        loggerName = eventData.LoggerName;
        level = ConvertLevel(eventData.Level?.Value ?? 0);
        message = eventData.Message;
        threadName = eventData.ThreadName;
        if (eventData.LocationInfo != null)
            locationInfo = new LocationInfo(eventData.LocationInfo);
        userName = GetDeviceName();
        exceptionString = eventData.ExceptionString;
        domain = eventData.Domain;
        timeStampTicks = eventData.TimeStampUtc.ToLocalTime().Ticks;
        timeStamp = new DateTime(timeStampTicks);
    }

    public void BeforeSave() => timeStampTicks = timeStamp.Ticks;

    public void AfterLoad() => timeStamp = new DateTime(timeStampTicks);

    /// <summary>log4net's numbers: debug 30,000, info 40,000, warn 60,000, error 70,000, fatal 110,000.</summary>
    public static Level ConvertLevel(int value) => value switch
    {
        <= 30_000 => Level.DEBUG,
        <= 40_000 => Level.INFO,
        <= 60_000 => Level.WARN,
        <= 70_000 => Level.ERROR,
        _ => Level.FATAL,
    };

    /// <summary>The first thing that tells this device from others.</summary>
    public static string GetDeviceName()
    {
        string[] names =
            [SystemInfo.DeviceName, SystemInfo.DeviceModel, SystemInfo.OperatingSystem, SystemInfo.GraphicsName, SystemInfo.ProcessorType];
        return names.FirstOrDefault(n => n.Length > 0 && !n.Contains("unknown", StringComparison.Ordinal)) ?? "<unknown>";
    }
}

/// <summary>Where an event was logged.</summary>
public class LocationInfo
{
    /// <summary>Leaves out the frames of the logging layer itself, which log4net takes for the caller.</summary>
    public LocationInfo(log4net.Core.LocationInfo location)
    {
        var frames = (location.StackFrames ?? []).SkipWhile(f => f.ClassName == typeof(LogBackendLogImpl).FullName || f.ClassName == typeof(Log).FullName).ToArray();
        if (frames.Length > 0)
        {
            StackFrames = Array.ConvertAll(frames, f => new StackFrameItem(f.ClassName, f.Method.Name, f.FileName, f.LineNumber));
            (ClassName, MethodName, FileName, LineNumber) =
                (StackFrames[0].ClassName, StackFrames[0].MethodName, StackFrames[0].FileName, StackFrames[0].LineNumber);
        }
        else
        {
            (ClassName, MethodName, FileName) = (location.ClassName, location.MethodName, location.FileName);
            LineNumber = int.TryParse(location.LineNumber, NumberStyles.Integer, CultureInfo.InvariantCulture, out var line) ? line : 0;
        }
        FullInfo = StackFrameItem.Describe(ClassName, MethodName, FileName, LineNumber);
    }

    public string? ClassName { get; }
    public string? FileName { get; }
    public int LineNumber { get; }
    public string? MethodName { get; }
    public string FullInfo { get; }
    public StackFrameItem[]? StackFrames { get; internal set; }
}

/// <summary>One call on the way to the place where an event was logged.</summary>
public class StackFrameItem(string? className, string? methodName, string? fileName, string lineNumber)
{
    public int LineNumber { get; } = int.Parse(lineNumber, NumberStyles.Integer, CultureInfo.InvariantCulture);
    public string? FileName { get; } = fileName;
    public string? ClassName { get; } = className;
    public string FullInfo => Describe(ClassName, MethodName, FileName, LineNumber);
    public string? MethodName { get; } = methodName;

    internal static string Describe(string? className, string? methodName, string? fileName, int lineNumber) =>
        string.IsNullOrEmpty(fileName) ? $"{className}.{methodName}()" : $"{className}.{methodName}({fileName}:{lineNumber})";
}
