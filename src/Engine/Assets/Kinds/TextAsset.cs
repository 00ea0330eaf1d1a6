using System;
using System.Text;

namespace Brimhold.Engine;

/// <summary>A file of the content as it is: text, or bytes that only the reader understands.</summary>
public sealed class TextAsset : EngineObject
{
    private readonly byte[] bytes;
    private string? text;

    public TextAsset(byte[] bytes) => this.bytes = bytes;

    public TextAsset(string text) : this(Encoding.UTF8.GetBytes(text)) => this.text = text;

    /// <summary>The file's own bytes, not a copy: callers must not write to them.</summary>
    public byte[] Bytes => bytes;

    /// <summary>The bytes read as UTF-8, without a byte order mark.</summary>
    public string Text => text ??= Decode(bytes);

    public override string ToString() => Text;

    private static string Decode(ReadOnlySpan<byte> bytes)
    {
        if (bytes.StartsWith("\uFEFF"u8))
            bytes = bytes[3..];
        return Encoding.UTF8.GetString(bytes);
    }
}
