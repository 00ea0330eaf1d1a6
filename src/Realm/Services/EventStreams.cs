using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Threading;

namespace Brimhold.Realm.Services;

/// <summary>An event that a client has reported.</summary>
/// <param name="Text">The whole packet as JSON.</param>
public sealed record StreamEvent(string Stream, string Name, string Text);

/// <summary>Takes what clients report into data streams, and shows the latest. Open to all threads.</summary>
public sealed class EventStreams
{
    public const string AccessKeyId = "brimhold-events", SecretKey = "sample-only";

    private const string Json = "application/x-amz-json-1.1";
    private const int Kept = 20000, Shown = 300;
    private const long MostText = 64 << 20;

    private long taken, length;

    /// <summary>The oldest first.</summary>
    public ConcurrentQueue<StreamEvent> Events { get; } = new();

    internal ServiceAnswer Take(ServiceRequest request)
    {
        if (!IsSigned(request))
            return Refuse("InvalidSignatureException", "The signature is wrong");
        try
        {
            using var records = JsonDocument.Parse(request.Body);
            var stream = records.RootElement.GetProperty("StreamName").GetString() ?? "";
            // All of them are read before one is taken: the sender splits what was refused, and sends it again.
            StreamEvent[] events = [.. records.RootElement.GetProperty("Records").EnumerateArray().Select(record => Read(stream, record))];
            foreach (var one in events)
            {
                Events.Enqueue(one);
                Interlocked.Add(ref length, one.Text.Length);
            }
            while ((Events.Count > Kept || Interlocked.Read(ref length) > MostText) && Events.TryDequeue(out var oldest))
                Interlocked.Add(ref length, -oldest.Text.Length);
            var places = events.Select(_ => new { ShardId = "shardId-000000000000", SequenceNumber = $"{Interlocked.Increment(ref taken)}" });
            return new ServiceAnswer(200, JsonSerializer.Serialize(new { FailedRecordCount = 0, Records = places }), Json);
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException or FormatException)
        {
            return Refuse("InvalidArgumentException", "This is no event");
        }
    }

    private static StreamEvent Read(string stream, JsonElement record)
    {
        var text = Encoding.UTF8.GetString(record.GetProperty("Data").GetBytesFromBase64());
        using var packet = JsonDocument.Parse(text);
        return new StreamEvent(stream, packet.RootElement.GetProperty("event").GetProperty("name").GetString() ?? "", text);
    }

    /// <summary>A page for whoever wants to see what the client tells.</summary>
    internal ServiceAnswer Show(ServiceRequest request)
    {
        var rows = Events.Reverse().Take(Shown).Select(one => $"<h3>{WebUtility.HtmlEncode(one.Name)}</h3><p>{WebUtility.HtmlEncode(Describe(one.Text))}</p>");
        return ServicePages.Page("What the scouts report", string.Concat(rows));
    }

    private static string Describe(string packet)
    {
        using var document = JsonDocument.Parse(packet);
        return document.RootElement.GetProperty("event").TryGetProperty("value", out var value) ? value.GetRawText() : "";
    }

    private static ServiceAnswer Refuse(string type, string message) => new(400, JsonSerializer.Serialize(new { __type = type, message }), Json);

    /// <summary>Such as <c>AWS4-HMAC-SHA256 Credential=id/20261231/region/kinesis/aws4_request, SignedHeaders=host;x-amz-date, Signature=…</c>.</summary>
    private static bool IsSigned(ServiceRequest request)
    {
        var parts = request.Headers.Authorization.ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(part => part.TrimEnd(',').Split('=', 2)).Where(part => part.Length == 2).ToDictionary(part => part[0], part => part[1]);
        if (!parts.TryGetValue("Credential", out var credential) || !parts.TryGetValue("SignedHeaders", out var names) || !parts.TryGetValue("Signature", out var signature)
            || credential.Split('/', 2) is not [AccessKeyId, var scope])
            return false;
        var headers = string.Concat(names.Split(';').Select(name => $"{name}:{request.Headers[name].ToString().Trim()}\n"));
        var canonical = $"{request.Method}\n/\n\n{headers}\n{names}\n{Hash(request.Body)}";
        var text = $"AWS4-HMAC-SHA256\n{request.Headers["X-Amz-Date"]}\n{scope}\n{Hash(Encoding.UTF8.GetBytes(canonical))}";
        var key = scope.Split('/').Aggregate(Encoding.UTF8.GetBytes("AWS4" + SecretKey), (key, part) => HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(part)));
        return signature == Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(text)));
    }

    private static string Hash(byte[] data) => Convert.ToHexStringLower(SHA256.HashData(data));
}
