using System.Collections.Generic;
using System.Collections.ObjectModel;
using System.Text.Json;
using System.Threading.Tasks;

namespace Brimhold.Realm.Services;

/// <summary>What a service says: a status and a text, or nothing at all.</summary>
public sealed record ServiceAnswer(int Status, string Text, string ContentType = "application/json")
{
    public IReadOnlyDictionary<string, string> Headers { get; init; } = ReadOnlyDictionary<string, string>.Empty;

    /// <summary>In place of the text, for what is none.</summary>
    public byte[] Bytes { get; init; } = [];

    /// <summary>When it goes out; null for at once.</summary>
    public Task? After { get; init; }

    /// <summary>The connection stays open without an answer until the client gives up.</summary>
    public static ServiceAnswer Silence { get; } = new(0, "");

    /// <summary>The connection breaks.</summary>
    public static ServiceAnswer Break { get; } = new(1, "");

    public static ServiceAnswer Html { get; } = new(200, "<!doctype html><title>Welcome</title>", "text/html");

    public static ServiceAnswer NotLoggedIn { get; } = Refusal(910, "Nobody is logged in with this token");

    public static ServiceAnswer OfStatus(int status) => new(status, "");

    public static ServiceAnswer Data(object? data, string message = "") => new(200, Envelope(0, message, data));

    /// <summary>A refusal comes with status 200, too.</summary>
    public static ServiceAnswer Refusal(int code, string message, object? data = null) => new(200, Envelope(code, message, data));

    /// <summary>What the gateway itself refuses, before any service has seen it.</summary>
    public static ServiceAnswer OfGateway(int code, string message) =>
        new(401, JsonSerializer.Serialize(new { type = "api_gateway", code, message }));

    private static string Envelope(int code, string message, object? data) => data == null
        ? JsonSerializer.Serialize(new { error = new { code, message } })
        : JsonSerializer.Serialize(new { error = new { code, message }, data });
}
