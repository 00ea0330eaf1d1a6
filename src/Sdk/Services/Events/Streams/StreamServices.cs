using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Native;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal.StreamService;

/// <summary>The phone's recorder.</summary>
public sealed class AWSKinesisStreamForAndroid : IStreamService
{
    private const string TAG = "AWSKinesisStreamForAndroid";

    private string? streamName;
    private JavaObject? mAWSKinesisWrapper;

    public void Init(StreamConfig config, string cacheDir)
    {
        streamName = config.StreamName;
        UniformLogger.Debug(TAG, $"{config.Region} {streamName} {cacheDir}");
        mAWSKinesisWrapper = new JavaObject("com.orn.wrapper.sdk.eventcollection.AWSKinesisWrapper",
            config.AccessKeyId, config.SecretKey, config.Region, streamName, cacheDir);
    }

    public void Flush() => mAWSKinesisWrapper?.Call("flush");
    public void Resume() => mAWSKinesisWrapper?.Call("resume");
    public void Hold() => mAWSKinesisWrapper?.Call("hold");
    public void Write(EventPacket packet) => mAWSKinesisWrapper?.Call("write", packet.Stringify(), streamName);

    /// <summary>The recorder counts: to measure its files after each event would hold the game up.</summary>
    public int DiskBytesUsed() => mAWSKinesisWrapper?.Call<int>("diskBytesUsed") ?? 0;

    public void Close() => mAWSKinesisWrapper?.Call("close");
}

/// <summary>Only tells the log.</summary>
public sealed class AWSKinesisStreamForIOS : IStreamService
{
    private const string TAG = "AWSKinesisStreamForIOS";

    private string? streamName;

    public void Init(StreamConfig config, string cacheDir) => streamName = config.StreamName;
    public void Flush() => UniformLogger.Debug(TAG, "AWSKinessisWrapper_Flush streamName : " + streamName);
    public void Write(EventPacket packet) => UniformLogger.Debug(TAG, "Write : " + streamName);
    public int DiskBytesUsed() => 0;
}

/// <summary>Sends from the application itself. What waits isn't held against the limit there.</summary>
public sealed class AWSKinesisStreamForWindows : IStreamService
{
    private NativeEventRecorder? recorder;

    public void Init(StreamConfig config, string cacheDir) =>
        recorder = new NativeEventRecorder(config.AccessKeyId, config.SecretKey, config.Region, config.StreamName, cacheDir);

    public void Flush() => recorder?.flush();
    public void Resume() => recorder?.resume();
    public void Hold() => recorder?.hold();
    public void Write(EventPacket packet) => recorder?.write(packet.Stringify(), null);
    public int DiskBytesUsed() => 0;
    public void Close() => recorder?.close();
}

/// <summary>Keeps the latest texts for a developer to look at.</summary>
public sealed class AWSKinesisStreamForOther : IStreamService
{
    private const int Most = 1000;

    private readonly Queue<string> eventList = [];
    private string last = "";

    public void Init(StreamConfig config, string cacheDir)
    {
    }

    public void Flush() => UniformLogger.Debug("AWSKinesisStreamForOther", $"EC_RUNNING_WRITER Flush {eventList.Count}\n{string.Join('\n', eventList)}");

    public void Write(EventPacket packet)
    {
        eventList.Enqueue(last = packet.Stringify());
        if (eventList.Count > Most)
            eventList.Dequeue();
    }

    public int DiskBytesUsed() => last.Length;
}
