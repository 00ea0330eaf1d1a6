using System;
using System.Formats.Nrbf;
using System.IO;
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Brimhold.Engine;
using Quarn.Runtime;
using Quarn.Runtime.Logging;
using Xunit;

namespace Brimhold.Framework.Tests.Logging;

public sealed class LoggingTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        LogManager.Destroy();
        stage.Dispose();
    }

    private static void Start(string appender, string type, string settings, string level = "INFO")
    {
        LogManager.Init();
        LogManager.Configure(Encoding.UTF8.GetBytes($"""
            <log4net>
              <appender name="{appender}" type="Quarn.Runtime.Logging.Appender.{type}">
                {settings}
                <layout type="log4net.Layout.PatternLayout" value="%level %logger %message%newline" />
              </appender>
              <root><level value="{level}" /><appender-ref ref="{appender}" /></root>
            </log4net>
            """));
    }

    [Fact]
    public void MessagesFromBeforeTheStartAreDroppedAndDoNotSilenceLaterOnes()
    {
        Log.Error("too early");
        Start("file", "UnityFileAppender", """<file value="client.txt" />""");
        Log.Info("{0} of {1}", 1, 2);
        Log.Debug("below the level");
        Log.Warn("{not a place}");
        Log.Error(null);
        LogManager.GetLogger(typeof(LoggingTests))!.Fatal("end", new IOException("disk"));
        Assert.Same(LogManager.GetLogger("a"), LogManager.GetLogger("a"));
        LogManager.Destroy();

        var lines = File.ReadAllLines(Folders.TemporaryCache + "/Logs/client.txt");
        Assert.Equal(["INFO Lua 1 of 2", "WARN Lua {not a place}", "ERROR Lua ", $"FATAL {typeof(LoggingTests).FullName} end"], lines.Take(4));
        Assert.Contains("IOException: disk", lines[4]);
    }

    [Fact]
    public void WhatTheEngineWarnsOfStandsOnceInTheFileAndOnceOnTheConsole()
    {
        LogManager.Init();
        LogManager.Configure(Encoding.UTF8.GetBytes("""
            <log4net>
              <appender name="console" type="Quarn.Runtime.Logging.Appender.UnityDebugAppender">
                <layout type="log4net.Layout.PatternLayout" value="%message" />
              </appender>
              <appender name="file" type="Quarn.Runtime.Logging.Appender.UnityFileAppender">
                <file value="client.txt" />
                <layout type="log4net.Layout.PatternLayout" value="%level %message%newline" />
              </appender>
              <root><level value="ERROR" /><appender-ref ref="console" /><appender-ref ref="file" /></root>
            </log4net>
            """));
        using var console = new LogLines();
        EngineLog.Write("a step");
        EngineLog.Warn("a lamp is missing");
        EngineLog.Exception(new IOException("disk"), "saving the city");
        Log.Error("a script failed");
        LogManager.Destroy();
        EngineLog.Error("nobody keeps this");

        Assert.Equal(["a step", "a lamp is missing", "saving the city: IOException: disk", "a script failed", "nobody keeps this"], console.Lines);
        Assert.Equal(["WARN a lamp is missing", "ERROR saving the city: IOException: disk", "ERROR a script failed"],
            File.ReadAllLines(Folders.TemporaryCache + "/Logs/client.txt").Where(l => l.Length > 0));
    }

    [Fact]
    public void ARollingFileKeepsItsBackupsBesideIt()
    {
        Start("file", "UnityRollingFileAppender",
            """<file value="client.txt" /><rollingStyle value="Size" /><maximumFileSize value="1KB" /><maxSizeRollBackups value="2" />""");
        for (var i = 0; i < 40; i++)
            Log.Info(new string('x', 100));
        LogManager.Destroy();

        Assert.Equal(["client.txt", "client.txt.1", "client.txt.2"],
            Directory.GetFiles(Folders.TemporaryCache + "/Logs").Select(Path.GetFileName).Order());
    }

    [Theory]
    [InlineData("<log4net><appender")]
    [InlineData("""<log4net><appender name="a" type="No.Such.Appender" /><root><appender-ref ref="a" /></root></log4net>""")]
    public void AFaultyConfigurationIsReportedAndErrorsStillReachTheConsole(string document)
    {
        using var log = new LogLines();
        LogManager.Init();
        LogManager.Configure(Encoding.UTF8.GetBytes(document));
        Log.Error("still heard");
        Assert.Contains(log.WithKinds, l => l.StartsWith("Error The logging configuration is faulty: "));
        Assert.Contains("Error ERROR Lua: still heard", log.WithKinds.Select(l => l.TrimEnd()));
    }

    [Fact]
    public void EachEventGoesToTheRemoteViewerAsOneDatagram()
    {
        using var viewer = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        viewer.Client.ReceiveTimeout = 10_000;
        var port = ((IPEndPoint)viewer.Client.LocalEndPoint!).Port;
        Start("viewer", "UnityUdpRemotingAppender", $"""<remoteAddress value="127.0.0.1" /><remotePort value="{port}" />""");

        Log.Warn("wood: {0}", 7);
        var data = Receive(viewer);
        Assert.Equal("Quarn.Runtime.Logging.LoggingData", data.TypeName.FullName);
        Assert.Equal(
            ["identity", "loggerName", "level", "message", "threadName", "locationInfo", "userName", "exceptionString", "domain", "timeStampTicks", "timeStamp"],
            data.MemberNames);
        Assert.Equal("Lua", data.GetString("loggerName"));
        Assert.Equal("wood: 7", data.GetString("message"));
        Assert.Equal((int)Level.WARN, data.GetClassRecord("level")!.GetInt32("value__"));
        Assert.Equal(data.GetDateTime("timeStamp").Ticks, data.GetInt64("timeStampTicks"));
        Assert.InRange(DateTime.Now - data.GetDateTime("timeStamp"), TimeSpan.Zero, TimeSpan.FromMinutes(1));

        var place = data.GetClassRecord("locationInfo")!;
        Assert.Equal(nameof(EachEventGoesToTheRemoteViewerAsOneDatagram), place.GetString("methodName"));
        var frames = (SZArrayRecord<SerializationRecord>)place.GetArrayRecord("stackFrames")!;
        var frame = (ClassRecord)frames.GetArray()[0]!;
        Assert.Equal(place.GetString("fullInfo"), frame.GetString("fullInfo"));
        Assert.Equal(typeof(LoggingTests).FullName, frame.GetString("className"));

        // Too long for a datagram: the texts are shortened until the event can still be read.
        LogManager.GetLogger("long")!.Error(new string('木', 40_000), new IOException(new string('y', 100_000)));
        data = Receive(viewer);
        Assert.StartsWith("木木木", data.GetString("message"));
        Assert.EndsWith("木", data.GetString("message"));
    }

    private static ClassRecord Receive(UdpClient viewer)
    {
        IPEndPoint? from = null;
        var bytes = viewer.Receive(ref from);
        Assert.InRange(bytes.Length, 1, 60_000);
        return NrbfDecoder.DecodeClassRecord(new MemoryStream(bytes));
    }
}
