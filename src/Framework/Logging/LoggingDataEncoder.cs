using System;
using System.IO;
using System.Text;

namespace Quarn.Runtime.Logging;

/// <summary>
/// Writes a <see cref="LoggingData"/> as an object graph in the format MS-NRBF, which the remote viewer reads.
/// The runtime itself has no writer for it any more.
/// </summary>
internal sealed class LoggingDataEncoder
{
    private const int MaxDatagram = 60_000;
    private const int UsefulFrames = 64;
    private const int Library = 1; // the id of the assembly's name within the stream

    private enum Record : byte { Header = 0, ClassWithId = 1, Class = 5, String = 6, Array = 7, Reference = 9, Null = 10, End = 11, Library = 12 }

    // The kinds of a member, with the additional byte or type name that each asks for.
    private enum Kind : byte { Primitive = 0, String = 1, Class = 4 }

    private enum Primitive : byte { Int32 = 8, Int64 = 9, DateTime = 13 }

    private readonly record struct Member(string Name, Kind Kind, Primitive Primitive = 0, Type? Class = null);

    private static readonly Member[] dataMembers =
    [
        new("identity", Kind.String), new("loggerName", Kind.String), new("level", Kind.Class, Class: typeof(Level)),
        new("message", Kind.String), new("threadName", Kind.String), new("locationInfo", Kind.Class, Class: typeof(LocationInfo)),
        new("userName", Kind.String), new("exceptionString", Kind.String), new("domain", Kind.String),
        new("timeStampTicks", Kind.Primitive, Primitive.Int64), new("timeStamp", Kind.Primitive, Primitive.DateTime),
    ];

    private static readonly Member[] locationMembers =
    [
        new("className", Kind.String), new("fileName", Kind.String), new("lineNumber", Kind.Primitive, Primitive.Int32),
        new("methodName", Kind.String), new("fullInfo", Kind.String), new("stackFrames", Kind.Class, Class: typeof(StackFrameItem[])),
    ];

    private static readonly Member[] frameMembers =
    [
        new("lineNumber", Kind.Primitive, Primitive.Int32), new("fileName", Kind.String), new("className", Kind.String),
        new("fullInfo", Kind.String), new("methodName", Kind.String),
    ];

    private readonly MemoryStream stream = new();
    private readonly BinaryWriter writer;
    private int lastId = Library;

    private LoggingDataEncoder() => writer = new BinaryWriter(stream);

    /// <summary>Shortens an endless stack and then the texts until the event fits into one datagram.</summary>
    public static byte[] EncodeToFit(LoggingData data)
    {
        while (true)
        {
            var bytes = Encode(data);
            var excess = bytes.Length - MaxDatagram;
            if (excess <= 0)
                return bytes;
            if (data.locationInfo?.StackFrames is { Length: > UsefulFrames } deep)
                data.locationInfo.StackFrames = deep[..UsefulFrames];
            else if (!string.IsNullOrEmpty(data.exceptionString) && data.exceptionString.Length >= (data.message?.Length ?? 0))
                data.exceptionString = Shorten(data.exceptionString, excess);
            else if (!string.IsNullOrEmpty(data.message))
                data.message = Shorten(data.message, excess);
            else if (data.locationInfo?.StackFrames is { Length: > 0 } frames)
                data.locationInfo.StackFrames = frames[..(frames.Length / 2)];
            else
                throw new InvalidDataException($"An event of the logger {data.loggerName} takes {bytes.Length} bytes");
        }
    }

    public static byte[] Encode(LoggingData data)
    {
        var encoder = new LoggingDataEncoder();
        encoder.Write(data);
        return encoder.stream.ToArray();
    }

    private static string Shorten(string text, int excess)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        var keep = Math.Max(0, bytes.Length - excess);
        while (keep > 0 && (bytes[keep] & 0xC0) == 0x80) // not within a character
            keep--;
        return Encoding.UTF8.GetString(bytes, 0, keep);
    }

    private void Write(LoggingData data)
    {
        var root = NextId();
        Start(Record.Header);
        writer.Write(root);
        writer.Write(-1);
        writer.Write(1); // the format's version, 1.0
        writer.Write(0);
        Start(Record.Library);
        writer.Write(Library);
        writer.Write(typeof(LoggingData).Assembly.GetName().Name!);

        var location = data.locationInfo == null ? 0 : NextId();
        StartClass(root, typeof(LoggingData), dataMembers);
        Text(data.identity);
        Text(data.loggerName);
        StartClass(NextId(), typeof(Level), [new("value__", Kind.Primitive, Primitive.Int32)]);
        writer.Write((int)data.level);
        Text(data.message);
        Text(data.threadName);
        Reference(location);
        Text(data.userName);
        Text(data.exceptionString);
        Text(data.domain);
        writer.Write(data.timeStampTicks);
        writer.Write(data.timeStamp.Ticks); // the two highest bits are the kind: unspecified
        if (data.locationInfo != null)
            Write(location, data.locationInfo);
        Start(Record.End);
    }

    private void Write(int id, LocationInfo location)
    {
        var frames = location.StackFrames == null ? 0 : NextId();
        StartClass(id, typeof(LocationInfo), locationMembers);
        Text(location.ClassName);
        Text(location.FileName);
        writer.Write(location.LineNumber);
        Text(location.MethodName);
        Text(location.FullInfo);
        Reference(frames);
        if (location.StackFrames == null)
            return;
        Start(Record.Array);
        writer.Write(frames);
        writer.Write((byte)0); // one row
        writer.Write(1);
        writer.Write(location.StackFrames.Length);
        writer.Write((byte)Kind.Class);
        ClassName(typeof(StackFrameItem));
        var first = 0;
        foreach (var frame in location.StackFrames)
        {
            var frameId = NextId();
            if (first == 0)
            {
                first = frameId;
                StartClass(frameId, typeof(StackFrameItem), frameMembers);
            }
            else
            {
                Start(Record.ClassWithId);
                writer.Write(frameId);
                writer.Write(first); // has the same members
            }
            writer.Write(frame.LineNumber);
            Text(frame.FileName);
            Text(frame.ClassName);
            Text(frame.FullInfo);
            Text(frame.MethodName);
        }
    }

    private int NextId() => ++lastId;

    private void Start(Record record) => writer.Write((byte)record);

    private void StartClass(int id, Type type, Member[] members)
    {
        Start(Record.Class);
        writer.Write(id);
        writer.Write(type.FullName!);
        writer.Write(members.Length);
        foreach (var member in members)
            writer.Write(member.Name);
        foreach (var member in members)
            writer.Write((byte)member.Kind);
        foreach (var member in members)
        {
            if (member.Kind == Kind.Primitive)
                writer.Write((byte)member.Primitive);
            else if (member.Class != null)
                ClassName(member.Class);
        }
        writer.Write(Library);
    }

    private void ClassName(Type type)
    {
        writer.Write(type.FullName!);
        writer.Write(Library);
    }

    private void Text(string? text)
    {
        if (text == null)
        {
            Start(Record.Null);
            return;
        }
        Start(Record.String);
        writer.Write(NextId());
        writer.Write(text);
    }

    private void Reference(int id)
    {
        if (id == 0)
        {
            Start(Record.Null);
            return;
        }
        Start(Record.Reference);
        writer.Write(id);
    }
}
