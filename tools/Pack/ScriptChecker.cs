using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using KeraLua;

namespace Brimhold.Pack;

/// <summary>
/// Compiles all scripts and runs none: one that can't be read, or that requires what isn't there, takes all those along that require it.
/// </summary>
internal static partial class ScriptChecker
{
    /// <summary>What <c>require</c> finds in the program.</summary>
    private static readonly string[] modules = ["pb", "lsqlite3", "_G", "coroutine", "debug", "io", "math", "os", "package", "string", "table", "utf8"];

    public static void Run(ContentLibrary library, ShaderNames? shaders)
    {
        using var lua = new Lua(openLibs: false);
        var known = library.Assets.Where(a => a.Kind == AssetKinds.Text).Select(a => a.Name).Concat(modules).ToHashSet();
        foreach (var script in library.Assets.Where(a => a.File.EndsWith(".lua", StringComparison.OrdinalIgnoreCase)))
        {
            // Editors may mark a text as UTF-8, which the program passes over.
            var code = script.Data.Span.StartsWith("\uFEFF"u8) ? script.Data[3..] : script.Data;
            // With "=" the message begins with the bare name: "script:12: what".
            if (lua.LoadBuffer(code.ToArray(), "=script", "t") != LuaStatus.OK)
            {
                var parts = lua.ToString(-1).Split(':', 3);
                library.Faults.Add(parts.Length == 3 && int.TryParse(parts[1], out var line)
                    ? new ContentFault(script.File, line, parts[2].Trim())
                    : new ContentFault(script.File, 0, string.Join(':', parts)));
            }
            lua.SetTop(0);
            CheckNames(library, script, known, shaders);
        }
    }

    private static void CheckNames(ContentLibrary library, ContentAsset script, HashSet<string> known, ShaderNames? shaders)
    {
        var text = Encoding.UTF8.GetString(script.Data.Span);
        foreach (Match part in Parts().Matches(text))
        {
            if (part.Groups["name"] is { Success: true, Value: var name } && !known.Contains(name))
                Add(part, $"there is no script \"{name}\"{NearNames.After(name, known, onlyAlike: true)}");
            else if (part.Groups["property"] is { Success: true, Value: var property } && shaders?.MissingProperty(property) is { } missing)
                Add(part, missing);
        }

        void Add(Match part, string message) =>
            library.Faults.Add(new ContentFault(script.File, 1 + text.AsSpan(0, part.Index).Count('\n'), message));
    }

    /// <summary>
    /// Finds whole names that are required, and those of what is set in materials; comments and other texts are taken as a whole, so that
    /// nothing is found in them.
    /// </summary>
    [GeneratedRegex("""
        --\[(?<c>=*)\[.*?\]\k<c>\] | --[^\n]* | \[(?<t>=*)\[.*?\]\k<t>\]
        | (?<![\w.:])require\s*\(?\s*(?<q>["'])(?<name>[^"'\\\n]+)\k<q>(?!\s*\.\.)
        | (?::[SG]et|:Has|\bShader\.(?:[SG]etGlobal)?)(?:Float|Int|Vector|Color|Matrix|Texture|Property)\w*\s*\(?\s*(?<p>["'])(?<property>_\w+)\k<p>(?!\s*\.\.)
        | "(?:\\.|[^"\\])*" | '(?:\\.|[^'\\])*'
        """, RegexOptions.IgnorePatternWhitespace | RegexOptions.Singleline)]
    private static partial Regex Parts();
}
