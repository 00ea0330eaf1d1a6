using System;
using System.Linq;
using Brimhold.Formats.Content;
using KeraLua;

namespace Brimhold.Pack;

/// <summary>Compiles all scripts and runs none: one that can't be read takes all those along that require it.</summary>
internal static class ScriptChecker
{
    public static void Run(ContentLibrary library)
    {
        using var lua = new Lua(openLibs: false);
        foreach (var script in library.Assets.Where(a => a.File.EndsWith(".lua", StringComparison.OrdinalIgnoreCase)))
        {
            // With "=" the message begins with the bare name: "script:12: what".
            if (lua.LoadBuffer(script.Data.ToArray(), "=script", "t") != LuaStatus.OK)
            {
                var parts = lua.ToString(-1).Split(':', 3);
                library.Faults.Add(parts.Length == 3 && int.TryParse(parts[1], out var line)
                    ? new ContentFault(script.File, line, parts[2].Trim())
                    : new ContentFault(script.File, 0, string.Join(':', parts)));
            }
            lua.SetTop(0);
        }
    }
}
