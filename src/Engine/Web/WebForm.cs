using System;
using System.Collections.Generic;
using System.IO;
using System.Text;

namespace Brimhold.Engine;

/// <summary>The fields of a POST in order of adding. It goes out URL-encoded, or as a multipart body when a file is among them.</summary>
public sealed class WebForm
{
    private readonly record struct Part(string Name, byte[] Bytes, string? FileName, string? Kind);

    private readonly List<Part> parts = [];

    /// <summary>Set once there is a file: most forms need none.</summary>
    private string? boundary;

    public void AddField(string name, string? value) => parts.Add(new(name, Encoding.UTF8.GetBytes(value ?? ""), null, null));

    public void AddField(string name, int value) => AddField(name, value.ToString(System.Globalization.CultureInfo.InvariantCulture));

    /// <param name="fileName">null takes the field's name</param>
    /// <param name="kind">The content type.</param>
    public void AddFile(string name, byte[] bytes, string? fileName = null, string kind = "application/octet-stream")
    {
        boundary ??= $"brimhold-{Guid.NewGuid():N}";
        parts.Add(new(name, bytes, fileName ?? name, kind));
    }

    public string ContentType => boundary != null ? $"multipart/form-data; boundary={boundary}" : "application/x-www-form-urlencoded";

    /// <summary>What is sent, byte for byte.</summary>
    public byte[] ToBytes()
    {
        if (boundary == null)
        {
            return Encoding.ASCII.GetBytes(string.Join('&',
                parts.ConvertAll(p => $"{WebText.EscapeForm(p.Name)}={WebText.EscapeForm(Encoding.UTF8.GetString(p.Bytes))}")));
        }
        var body = new MemoryStream();
        foreach (var part in parts)
        {
            body.Write(Encoding.UTF8.GetBytes($"--{boundary}\r\nContent-Disposition: form-data; name=\"{Quoted(part.Name)}\""));
            if (part.FileName != null)
                body.Write(Encoding.UTF8.GetBytes($"; filename=\"{Quoted(part.FileName)}\""));
            body.Write(Encoding.UTF8.GetBytes($"\r\nContent-Type: {part.Kind ?? "text/plain; charset=utf-8"}\r\n\r\n"));
            body.Write(part.Bytes);
            body.Write("\r\n"u8);
        }
        body.Write(Encoding.ASCII.GetBytes($"--{boundary}--\r\n"));
        return body.ToArray();
    }

    // As browsers do it, so that a name can't end its quotes or its line.
    private static string Quoted(string name) => name.Replace("\"", "%22").Replace("\r", "%0D").Replace("\n", "%0A");
}
