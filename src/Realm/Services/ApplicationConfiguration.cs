using System;
using System.Collections.Generic;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Brimhold.Realm.Services;

/// <summary>
/// The platform's document for its clients: who may play where, and, enciphered, what the SDK alone needs to know. A client that has it
/// already is only told so. Open to all threads.
/// </summary>
public sealed class ApplicationConfiguration
{
    public const string Name = "server_config";

    // One node, on this machine, has it from its own store.
    private const string Origin = "1,1,{0},21,hold;t={1};ip={2}";

    private readonly byte[] start = RandomNumberGenerator.GetBytes(16);

    /// <summary>Without the SDK's part.</summary>
    internal Func<ServiceRequest, JsonObject> Document { private get; set; } = _ => [];

    /// <summary>The SDK's part. Each change reaches the clients at their next start.</summary>
    public JsonObject Meta { get; set; } = new()
    {
        ["flags"] = new JsonObject { ["sdk"] = 0 },
        ["ec"] = new JsonObject
        {
            ["v1"] = new JsonObject
            {
                ["streams"] = new JsonArray(EventStreams.AccessKeyId, EventStreams.SecretKey, "eu-central-1;sdk", "eu-central-1;game"),
                // Each event comes at once, so that whoever looks at the reports sees them all.
                ["global"] = new JsonObject { ["edges"] = new JsonArray(1, 5, 30) },
            },
        },
        ["cpd"] = new JsonObject { ["sdk"] = new JsonObject { ["public"] = new JsonObject { ["lines"] = new JsonArray(IPAddress.Loopback.ToString()) } } },
        ["ums_rr"] = new JsonObject { ["prefixes"] = new JsonArray("https://members.brimhold.example") },
    };

    internal ServiceAnswer Answer(ServiceRequest request)
    {
        var document = Document(request);
        document["ProtocolInfo"] = new JsonObject { ["version"] = "2" };
        document["_"] = Encipher(Meta.ToJsonString());
        return Answer(request, document.ToJsonString());
    }

    /// <summary>One of the platform's documents.</summary>
    internal static ServiceAnswer Answer(ServiceRequest request, string text)
    {
        var tag = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
        var now = DateTimeOffset.UtcNow;
        var origin = string.Format(Origin, now.ToString("yyyy-MM-dd"), now.ToUnixTimeSeconds(), 127 << 24 | 1);
        var isKnown = request.Headers["X-If-None-Match"] == tag;
        return new ServiceAnswer(200, isKnown ? "" : text)
        {
            Headers = isKnown ? new Dictionary<string, string> { ["x-status"] = "304", ["x-orn-meta"] = origin } : new Dictionary<string, string> { ["x-etag"] = tag, ["x-orn-meta"] = origin },
        };
    }

    /// <summary>The same start each time: an unchanged document keeps its tag.</summary>
    private string Encipher(string text)
    {
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(SampleGame.MetaKey);
        return Convert.ToBase64String([.. start, .. aes.EncryptCbc(Encoding.UTF8.GetBytes(text), start)]);
    }
}
