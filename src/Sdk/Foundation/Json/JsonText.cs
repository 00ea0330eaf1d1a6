using System.Buffers;
using System.IO;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace ORN.Base.Foundation.ORNObject;

/// <summary>
/// The one place where the SDK reads JSON. Texts stay as they are: those that look like dates would otherwise come back changed,
/// and receipts and version stamps with them.
/// </summary>
internal static class JsonText
{
    /// <summary>Nobody asks a value for its place in the text.</summary>
    private static readonly JsonLoadSettings settings = new() { LineInfoHandling = LineInfoHandling.Ignore };

    public static JObject ParseObject(string text) => Parse(text) as JObject ?? throw new JsonReaderException("The text is no JSON object");

    public static JArray ParseArray(string text) => Parse(text) as JArray ?? throw new JsonReaderException("The text is no JSON array");

    /// <exception cref="JsonException">The text is no JSON, or more follows after it.</exception>
    public static JToken Parse(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None, ArrayPool = SharedBuffers.Instance };
        var token = JToken.ReadFrom(reader, settings);
        while (reader.Read())
        {
            if (reader.TokenType != JsonToken.Comment)
                throw new JsonReaderException("More text follows after the JSON");
        }
        return token;
    }

    /// <summary>Most texts are far shorter than the buffer that each reader needs.</summary>
    private sealed class SharedBuffers : IArrayPool<char>
    {
        public static readonly SharedBuffers Instance = new();

        public char[] Rent(int minimumLength) => ArrayPool<char>.Shared.Rent(minimumLength);

        public void Return(char[]? array)
        {
            if (array != null)
                ArrayPool<char>.Shared.Return(array);
        }
    }
}
