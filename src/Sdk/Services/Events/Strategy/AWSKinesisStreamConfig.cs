using Newtonsoft.Json.Linq;
using ORN.Foundation.Log;
using ORN.Modules.EventCollection.Internal.VO;

namespace ORN.Modules.EventCollection.Internal;

/// <summary>The streams that the server names. Both belong to one account.</summary>
public class AWSKinesisStreamConfig
{
    private const string TAG = "AWSKinesisStreamConfig";

    public string? accessKeyId, secretKey, sdkRegion, sdkStreamName, gameRegion, gameStreamName;

    public static AWSKinesisStreamConfig Create(string responseString)
    {
        var config = new AWSKinesisStreamConfig();
        if (EventCollectionConfig.ReadSection(responseString)?["streams"] is not JArray { Count: >= 4 } streams)
            return config;
        (config.accessKeyId, config.secretKey) = ((string?)streams[0], (string?)streams[1]);
        (config.sdkRegion, config.sdkStreamName) = Split((string?)streams[2]);
        (config.gameRegion, config.gameStreamName) = Split((string?)streams[3]);
        return config;
    }

    public StreamConfig GenerateSdkStreamConfig() => Generate(sdkRegion, sdkStreamName, "SDKRecord");
    public StreamConfig GenerateGameStreamConfig() => Generate(gameRegion, gameStreamName, "GameRecord");

    /// <summary>Without the secret key.</summary>
    public override string ToString() => $"accessKeyId={accessKeyId}, sdk={sdkRegion};{sdkStreamName}, game={gameRegion};{gameStreamName}";

    private StreamConfig Generate(string? region, string? name, string recorder) =>
        new() { AccessKeyId = accessKeyId, SecretKey = secretKey, Region = region, StreamName = name, RecorderForKey = recorder };

    private static (string? Region, string? Name) Split(string? text)
    {
        if (text?.Split(';') is [var region, var name, ..])
            return (region, name);
        UniformLogger.Warn(TAG, $"\"{text}\" names no region and stream");
        return default;
    }
}
