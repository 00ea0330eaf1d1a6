using System;
using Newtonsoft.Json.Linq;

namespace ORN.Modules.EventCollection.Internal.VO;

/// <summary>Looks whether the server's words about events make sense, before anything follows them.</summary>
internal static class EventCollectionSchema
{
    /// <exception cref="FormatException">Something is missing or out of its range.</exception>
    /// <exception cref="InvalidCastException">Something is of another kind.</exception>
    /// <exception cref="ArgumentException"><inheritdoc cref="InvalidCastException"/></exception>
    public static void Check(JObject? ec, string gameVersion)
    {
        if (ec?["streams"] is not JArray { Count: >= 4 } streams)
            throw new FormatException("streams.length() < 4");
        CheckTexts(streams);
        if (ec["global"] is not JObject { } global || global["edges"] is not JArray)
            throw new FormatException("global has no edges");
        CheckSection(global);
        foreach (var name in (string[])["sdk", EventCollectionConfig.SDKSection, "game", "game-" + gameVersion, "user"])
        {
            if (ec[name] is { } section)
                CheckSection((JObject)section);
        }
        if (ec["vips"] is { } players)
            CheckTexts((JArray)players);
    }

    private static void CheckSection(JObject section)
    {
        if (section["edges"] is { } edges)
        {
            if (((JArray)edges).Count < 3)
                throw new FormatException("edges.length() < 3");
            foreach (var edge in edges)
                _ = (int)edge;
        }
        if (section["discarded"] is { } discarded)
            CheckTexts((JArray)discarded);
        if (section["levels"] is { } levels && (int)levels is not (>= 0 and <= 511))
            throw new FormatException("!(levels >= 0 && levels <= 511)");
    }

    private static void CheckTexts(JArray texts)
    {
        foreach (var text in texts)
            _ = (string?)text ?? throw new FormatException("A text is missing");
    }
}
