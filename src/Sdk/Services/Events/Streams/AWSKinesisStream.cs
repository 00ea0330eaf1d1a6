using ORN.Base.Foundation.Platform;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal.StreamService;

/// <summary>Keeps events on the device until they are sent. Costs its caller neither a file nor a connection.</summary>
public interface IStreamService
{
    void Init(StreamConfig config, string cacheDir);

    /// <summary>Sends all that is kept, beside the game.</summary>
    void Flush();

    /// <summary>Goes on where a former program was kept from sending.</summary>
    void Resume()
    {
    }

    /// <summary>Doesn't try again what couldn't be sent, until the next stream with this folder sends.</summary>
    void Hold()
    {
    }

    void Write(EventPacket packet);

    /// <summary>What the events take on the device.</summary>
    int DiskBytesUsed();

    /// <summary>Waits a moment for what was written to be on the disk. For the end of the SDK.</summary>
    void Close()
    {
    }
}

/// <summary>A data stream with a folder of its own. Events that wait there are sent by the next stream with that folder.</summary>
public abstract class AWSKinesisStream
{
    private readonly IStreamService streamService = ORNPlatformActivator.SelectInstance<IStreamService>(
        new AWSKinesisStreamForAndroid(), new AWSKinesisStreamForIOS(), new AWSKinesisStreamForWindows(), new AWSKinesisStreamForWindows(), new AWSKinesisStreamForOther())!;

    protected AWSKinesisStream(StreamConfig config) => Init(config);

    public void Init(StreamConfig config) => streamService.Init(config, GetCacheDir());
    public void Flush() => streamService.Flush();
    public void Resume() => streamService.Resume();
    public void Hold() => streamService.Hold();
    public void Write(EventPacket packet) => streamService.Write(packet);
    public int DiskBytesUsed() => streamService.DiskBytesUsed();
    public void Close() => streamService.Close();

    protected abstract string GetCacheDir();

    protected static string Folder(string name) => $"{CacheHelper.GetCacheDirAbsolutePath()}/EventCollection/{name}";
}

public sealed class AWSDefaultKinesisStream(StreamConfig config) : AWSKinesisStream(config)
{
    protected override string GetCacheDir() => Folder("default");
}

public sealed class AWSGameKinesisStream(StreamConfig config) : AWSKinesisStream(config)
{
    protected override string GetCacheDir() => Folder("game");
}

public sealed class AWSSDKKinesisStream(StreamConfig config) : AWSKinesisStream(config)
{
    protected override string GetCacheDir() => Folder("sdk");
}
