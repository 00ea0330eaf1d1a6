/*
 * Learns from shader sources which names can be set in each shader, and answers whether a shader
 * or property exists, with similar names to suggest. Read takes the engine's texts out of its
 * assembly, the constructor collects names from those that are shaders, and then the content's
 * shaders are added and their # lines checked. After that the tables are only looked up.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>The shaders that materials can name, the program's and the content's own, with what can be set in each.</summary>
internal sealed partial class ShaderNames
{
    private const string EngineFile = "Brimhold.Engine.dll", Resources = "shaders/", Ending = ".glsl", TilingEnding = "_ST";

    /// <summary>What the engine reads itself, and what belongs to GLSL.</summary>
    private static readonly string[] lines =
    [
        "shader", "queue", "keywords", "moves-vertices", "property", "pass", "include", "shared", "vertex", "fragment",
        "blend", "cull", "depth", "offset", "color-mask", "stencil",
        "define", "undef", "if", "ifdef", "ifndef", "else", "elif", "endif", "error", "pragma", "extension", "version", "line",
    ];

    /// <summary>
    /// Keys have lost the resource prefix but keep the ending: shaders/a.glsl is stored as a.glsl,
    /// which is what "#include a" looks up.
    /// </summary>
    private readonly Dictionary<string, string> engineTexts;
    // By the names of the shaders. Each name in them is a property if the shader says so, else just taken from outside.
    private readonly Dictionary<string, Dictionary<string, bool>> known = [];

    private ShaderNames(Dictionary<string, string> engineTexts)
    {
        this.engineTexts = engineTexts;
        // Texts without a #shader line are no shaders themselves; their names count where a shader
        // includes them.
        foreach (var text in engineTexts.Values)
        {
            if (Name().Match(text) is { Success: true } shader)
                Collect(text, known[shader.Groups["name"].Value] = [], []);
        }
    }

    /// <returns>null when the program isn't there: most shaders, and parts of the others, come with it.</returns>
    public static ShaderNames? Read(ContentLibrary library, string assemblies)
    {
        var file = Path.Combine(assemblies, EngineFile);
        if (!File.Exists(file))
            return null;
        var names = new ShaderNames(ReadTexts(file));
        foreach (var shader in library.Assets.Where(a => a.Kind == AssetKinds.Shader))
        {
            var text = Encoding.UTF8.GetString(shader.Data.Span);
            // Runs after the engine's shaders are in, so a content shader with the same name
            // replaces the engine's entry.
            names.Collect(text, names.known[shader.Name] = [], []);
            names.CheckLines(text, (line, message) => library.Faults.Add(new ContentFault(shader.File, line, message)));
        }
        return names;
    }

    /// <returns>What is wrong, or null.</returns>
    public string? MissingShader(string name) =>
        known.ContainsKey(name) ? null : $"there is no shader \"{name}\"{NearNames.After(name, known.Keys)}";

    /// <param name="shader">One that is there.</param>
    /// <inheritdoc cref="MissingShader"/>
    public string? MissingProperty(string shader, string name) =>
        Has(known[shader], name) ? null : $"the shader \"{shader}\" has no property \"{name}\"{NearNames.After(name, PropertiesOf(known[shader]))}";

    /// <summary>For whoever can't know the shader.</summary>
    /// <inheritdoc cref="MissingShader"/>
    public string? MissingProperty(string name) =>
        known.Values.Any(s => Has(s, name)) ? null : $"no shader has a property \"{name}\"{NearNames.After(name, known.Values.SelectMany(PropertiesOf), onlyAlike: true)}";

    /// <summary>
    /// A texture brings its tiling along: _MainTex_ST is accepted when _MainTex is known.
    /// </summary>
    private static bool Has(Dictionary<string, bool> names, string name) =>
        names.ContainsKey(name) || name.EndsWith(TilingEnding, StringComparison.Ordinal) && names.ContainsKey(name[..^TilingEnding.Length]);

    /// <summary>
    /// Suggestions come from declared properties alone, though Has accepts the other names, too.
    /// </summary>
    private static IEnumerable<string> PropertiesOf(Dictionary<string, bool> names) => names.Where(n => n.Value).Select(n => n.Key);

    private static Dictionary<string, string> ReadTexts(string file)
    {
        // Reads the file as data without loading the assembly, so none of its code runs.
        using var assembly = new PEReader(File.OpenRead(file));
        var reader = assembly.GetMetadataReader();
        var resources = assembly.GetSectionData(assembly.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress);
        var texts = new Dictionary<string, string>();
        foreach (var resource in reader.ManifestResources.Select(reader.GetManifestResource))
        {
            if (reader.GetString(resource.Name) is not { } name || !name.StartsWith(Resources, StringComparison.Ordinal))
                continue;
            // A resource's offset counts from the start of the resources; there stand four bytes
            // with the length, then the text itself.
            var from = resources.GetReader((int)resource.Offset, resources.Length - (int)resource.Offset);
            texts.Add(name[Resources.Length..], from.ReadUTF8(from.ReadInt32()));
        }
        return texts;
    }

    /// <summary>
    /// Follows includes recursively into the same names. The included set lets each text in once,
    /// so texts that include each other come to an end; one that isn't found is passed over here.
    /// </summary>
    private void Collect(string source, Dictionary<string, bool> names, HashSet<string> included)
    {
        foreach (Match part in Parts().Matches(source))
        {
            // Overwrites an earlier false, while TryAdd below never lowers a true, so the order of
            // mentions doesn't matter: [_Cull] before "#property _Cull" still ends as a property.
            if (part.Groups["property"] is { Success: true, Value: var property })
                names[property] = true;
            // Takes all captures, as a group's value would be just the last: "uniform vec4 _A,
            // _B;" gives vec4, _A and _B.
            foreach (Capture other in part.Groups["other"].Captures)
                names.TryAdd(other.Value, false);
            if (part.Groups["text"] is { Success: true, Value: var text } && engineTexts.TryGetValue(text + Ending, out var more) && included.Add(text))
                Collect(more, names, included);
        }
    }

    private void CheckLines(string text, Action<int, string> fault)
    {
        foreach (Match line in Lines().Matches(text))
        {
            var (word, what) = (line.Groups["word"].Value, line.Groups["what"].Value);
            var message = !lines.Contains(word) ? $"no shader has a line \"#{word}\"{NearNames.After(word, lines)}"
                : word == "include" && !engineTexts.ContainsKey(what + Ending) ? $"there is no text \"{what}\" to include{NearNames.After(what, engineTexts.Keys.Select(k => k[..^Ending.Length]), onlyAlike: true)}"
                : null;
            // Lines in a block comment are left out: there the last opening mark comes after the
            // last closing one. Without any comment both searches give -1, and the fault is
            // reported.
            if (message is not null && text.LastIndexOf("/*", line.Index, StringComparison.Ordinal) <= text.LastIndexOf("*/", line.Index, StringComparison.Ordinal))
                fault(1 + text.AsSpan(0, line.Groups["word"].Index).Count('\n'), message);
        }
    }

    /// <summary>
    /// The name runs to the last visible character of the line, so it may contain spaces, but
    /// blanks at the end are cut off.
    /// </summary>
    [GeneratedRegex(@"^\s*#shader\s+(?<name>.*\S)", RegexOptions.Multiline)]
    private static partial Regex Name();

    /// <summary>
    /// Blanks are matched as spaces and tabs only, so after a bare "#else" the second group stays
    /// empty instead of reaching into the next line.
    /// </summary>
    [GeneratedRegex(@"^[ \t]*#[ \t]*(?<word>[\w-]+)[ \t]*(?<what>\S*)", RegexOptions.Multiline)]
    private static partial Regex Lines();

    /// <summary>What materials can set: properties, numbers of the state, and whatever else the program takes from outside.</summary>
    [GeneratedRegex(@"\#property\s+(?<property>\w+) | \[(?<other>_\w+)\] | \buniform\s(?:[^\w;{]*(?<other>\w+))+ | \#include\s+(?<text>\S+)", RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Parts();
}
