/*
 * Hands event texts to EventRecords, which keeps them in files and calls Send back with the events
 * of one file at a time. Send puts them to the Kinesis stream and returns one Delivery for each
 * event, in the same order; by these EventRecords deletes events, keeps them or tries again later.
 * Recorders with the same cacheDir share one EventRecords. NativeEventClock stands apart and only
 * formats the time.
 */
using System;
using System.Globalization;
using System.IO;
using System.Linq;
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
        // Built at the first request, inside the try of Send, so that a failure here counts as
        // Unreachable and doesn't reach the constructor's caller.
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
    public void hold() => records.Hold();
    public int diskBytesUsed() => (int)records.Bytes;
    /// <summary>
    /// Waits up to a second for the disk, not for the stream.
    /// </summary>
    public void close() => records.Settle();

    private async Task<Delivery[]> Send(byte[][] events)
    {
        try
        {
            var answer = await client.Value.PutRecordsAsync(new PutRecordsRequest
            {
                StreamName = streamName,
                Records = [.. events.Select(data => new PutRecordsRequestEntry { PartitionKey = PartitionKey, Data = new MemoryStream(data) })],
            }).ConfigureAwait(false);
            // Answers match events by position: an ErrorCode on the second of three gives Taken,
            // Refused, Taken. A missing answer counts as Refused, which keeps the event.
            return [.. events.Select((_, i) => answer.Records?.ElementAtOrDefault(i) is { ErrorCode: null or "" } ? Delivery.Taken : Delivery.Refused)];
        }
        catch (AmazonServiceException e) when (events.Length > 1 && e.ErrorCode is ("InvalidArgumentException" or "ValidationException"))
        {
            // A single bad event has cost all the others their way.
            var half = events.Length / 2;
            // Halves until the bad event is alone and goes to the next catch: one among 8 costs 7
            // requests. The order must stay, since deliveries are matched by index.
            return [.. await Send(events[..half]).ConfigureAwait(false), .. await Send(events[half..]).ConfigureAwait(false)];
        }
        catch (AmazonServiceException e) when (e.StatusCode != 0)
        {
            if (!hasRefused)
                EngineLog.Warn($"The stream {streamName} refuses events, such as one of {events[0].Length} bytes: {e.Message}");
            hasRefused = true;
            // After Refused the next file still gets its turn; Unreachable ends the round until a
            // retry.
            return Outcome(Delivery.Refused);
        }
        catch (Exception e)
        {
            EngineLog.Write($"Events wait, since the stream {streamName} can't be reached: {e.Message}");
            return Outcome(Delivery.Unreachable);
        }

        Delivery[] Outcome(Delivery all) => [.. Enumerable.Repeat(all, events.Length)];
    }

    /// <summary>Follows the client's own ways to the hosts.</summary>
    private sealed class Connections : HttpClientFactory
    {
        private static readonly HttpClient shared = new(WebHosts.NewHandler()) { Timeout = TimeSpan.FromSeconds(15) };

        public override HttpClient CreateHttpClient(IClientConfig clientConfig) => shared;
        public override bool UseSDKHttpClientCaching(IClientConfig clientConfig) => false;
        /// <summary>
        /// The one HttpClient serves all recorders, so the SDK mustn't dispose it after a request.
        /// </summary>
        public override bool DisposeHttpClientsAfterUse(IClientConfig clientConfig) => false;
    }
}

/// <summary>
/// Reads the local clock; 1700000000123 ms becomes "1700000000.123", with a point in every culture.
/// </summary>
[JavaName("com.orn.wrapper.unity.EventCollectionHelper")]
public static class NativeEventClock
{
    /// <summary>Unix seconds with three decimals.</summary>
    public static string getAWSServerTimestamp() => (DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() / 1000m).ToString("0.000", CultureInfo.InvariantCulture);
}
