using System;
using System.Globalization;
using System.IO;
using System.Net.Http;
using System.Threading.Tasks;
using Amazon;
using Amazon.Kinesis;
using Amazon.Kinesis.Model;
using Amazon.Runtime;
using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>Sends events to a data stream. Those of a folder outlive the program there.</summary>
[JavaName("com.orn.wrapper.sdk.eventcollection.AWSKinesisWrapper")]
public sealed class NativeEventRecorder
{
    private const string PartitionKey = "orn";

    private readonly EventRecords records;
    private readonly string? streamName;
    private readonly Lazy<AmazonKinesisClient> client;
    private bool hasRefused;

    public NativeEventRecorder(string? accessKeyId, string? secretKey, string? region, string? streamName, string cacheDir)
    {
        this.streamName = streamName;
        client = new(() => new AmazonKinesisClient(accessKeyId, secretKey, new AmazonKinesisConfig
        {
            RegionEndpoint = RegionEndpoint.GetBySystemName(region),
            HttpClientFactory = new Connections(),
        }));
        records = EventRecords.In(cacheDir + "/KinesisRecorder");
    }

    /// <param name="stream">All events of a folder go to the stream of whoever sends them.</param>
    public void write(string text, string? stream) => records.Write(text);

    public void flush() => records.Send(Send);
    public void resume() => records.Resume(Send);
    public int diskBytesUsed() => (int)records.Bytes;
    public void close() => records.Settle();

    private async Task<Delivery> Send(byte[] data)
    {
        try
        {
            await client.Value.PutRecordAsync(new PutRecordRequest { StreamName = streamName, PartitionKey = PartitionKey, Data = new MemoryStream(data) }).ConfigureAwait(false);
            return Delivery.Taken;
        }
        catch (AmazonServiceException e) when (e.StatusCode != 0)
        {
            if (!hasRefused)
                EngineLog.Warn($"The stream {streamName} refuses events, such as one of {data.Length} bytes: {e.Message}");
            hasRefused = true;
            return Delivery.Refused;
        }
        catch (Exception e)
        {
            EngineLog.Write($"Events wait, since the stream {streamName} can't be reached: {e.Message}");
            return Delivery.Unreachable;
        }
    }

    /// <summary>Follows the client's own ways to the hosts.</summary>
    private sealed class Connections : HttpClientFactory
    {
        private static readonly HttpClient shared = new(WebHosts.NewHandler()) { Timeout = TimeSpan.FromSeconds(15) };

        public override HttpClient CreateHttpClient(IClientConfig clientConfig) => shared;
        public override bool UseSDKHttpClientCaching(IClientConfig clientConfig) => false;
        public override bool DisposeHttpClientsAfterUse(IClientConfig clientConfig) => false;
    }
}

[JavaName("com.orn.wrapper.unity.EventCollectionHelper")]
public static class NativeEventClock
{
    /// <summary>Unix seconds with three decimals.</summary>
    public static string getAWSServerTimestamp() => (DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() / 1000m).ToString("0.000", CultureInfo.InvariantCulture);
}
