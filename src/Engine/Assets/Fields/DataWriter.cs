using System;
using System.IO;
using Newtonsoft.Json;

namespace Brimhold.Engine;

/// <summary>Writes JSON without blanks, and ends with a clear error where data leads back to itself.</summary>
internal sealed class DataWriter(TextWriter text) : JsonTextWriter(text)
{
    private const int DeepestNesting = 64;
    private int depth;

    public override void WriteStartObject()
    {
        if (++depth > DeepestNesting)
            throw new InvalidOperationException($"The data is nested more than {DeepestNesting} deep at {Path}; a field that leads back must be marked as not stored");
        base.WriteStartObject();
    }

    public override void WriteEndObject()
    {
        depth--;
        base.WriteEndObject();
    }
}
