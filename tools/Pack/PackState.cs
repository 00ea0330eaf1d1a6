using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>
/// Remembers what the last packing started from and what it wrote, in a file beside the output folder. When nothing has
/// changed since, by name, size and time, nothing needs to be done.
/// </summary>
internal sealed class PackState
{
    private readonly string file;
    private readonly string output;
    private readonly string inputs;

    private PackState(string file, string output, string inputs)
    {
        this.file = file;
        this.output = output;
        this.inputs = inputs;
    }

    /// <summary>What the last packing complained about, when it needs no repetition; else null.</summary>
    public IReadOnlyList<string>? UnchangedFaults { get; private set; }

    /// <summary>The files of the last packing, relative to the output folder.</summary>
    public IReadOnlyList<string> Written { get; private set; } = [];

    public static PackState Of(string content, string output, string? assemblies, string? made)
    {
        output = Path.TrimEndingDirectorySeparator(Path.GetFullPath(output));
        var inputs = new StringBuilder();
        Describe(inputs, Path.GetDirectoryName(typeof(PackState).Assembly.Location)!, ["Brimhold.Pack.dll", "Brimhold.Formats.dll"]);
        Describe(inputs, content, ContentLibrary.ListFiles(content));
        if (made is not null)
            Describe(inputs, made, ContentLibrary.ListFiles(made));
        if (assemblies is not null)
            Describe(inputs, assemblies, ClassCatalog.ListFiles(assemblies));
        var state = new PackState(Path.Combine(Path.GetDirectoryName(output)!, $".{Path.GetFileName(output)}.packed"), output, inputs.ToString());
        state.Compare();
        return state;
    }

    public void Save(IEnumerable<string> written, IEnumerable<string> faults)
    {
        var outputs = new StringBuilder();
        Describe(outputs, output, written);
        File.WriteAllText(file, string.Join('\f', inputs, outputs, string.Join('\n', faults)));
    }

    private void Compare()
    {
        if (!File.Exists(file) || File.ReadAllText(file).Split('\f') is not [var oldInputs, var oldOutputs, var faults])
            return;
        Written = [.. oldOutputs.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(l => l.Split('|')[0])];
        var outputs = new StringBuilder();
        Describe(outputs, output, Written);
        if (oldInputs == inputs && oldOutputs == outputs.ToString())
            UnchangedFaults = faults.Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    private static void Describe(StringBuilder text, string folder, IEnumerable<string> files)
    {
        foreach (var name in files)
        {
            var info = new FileInfo(Path.Combine(folder, name));
            text.Append($"{name}|{(info.Exists ? $"{info.Length}|{info.LastWriteTimeUtc.Ticks}" : "gone")}\n");
        }
    }
}
