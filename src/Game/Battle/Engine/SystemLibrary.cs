using System.Collections.Generic;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>
/// Opens native libraries and finds their functions. Each opening must be undone once; a handle that isn't open is refused, since the
/// system would crash on it.
/// </summary>
[HiddenFromScripts]
public static class SystemLibrary
{
    private const int MostFrees = 1000;

    /// <summary>The open libraries, with how often each was opened.</summary>
    private static readonly Dictionary<nint, (string File, int Count)> open = [];

    /// <returns>0 when it can't be opened</returns>
    public static nint LoadLibrary(string lpFileName)
    {
        if (!NativeLibrary.TryLoad(lpFileName, out var module))
            return 0;
        open[module] = (lpFileName, open.GetValueOrDefault(module).Count + 1);
        return module;
    }

    /// <returns>false when it isn't open</returns>
    public static bool FreeLibrary(nint hModule)
    {
        if (!open.Remove(hModule, out var known))
            return false;
        if (known.Count > 1)
            open[hModule] = (known.File, known.Count - 1);
        NativeLibrary.Free(hModule);
        return true;
    }

    /// <returns>0 when there is no such function</returns>
    public static nint GetProcAddress(nint hModule, string procedureName) =>
        open.ContainsKey(hModule) && NativeLibrary.TryGetExport(hModule, procedureName, out var function) ? function : 0;

    /// <summary>The system's number of the last error.</summary>
    public static int GetLastError() => Marshal.GetLastSystemError();

    /// <summary>Closes a library however often it was opened.</summary>
    public static void UnloadModule(string moduleName)
    {
        foreach (var (module, (file, _)) in open)
        {
            if (Path.GetFileName(file) != moduleName)
                continue;
            for (var i = 0; i < MostFrees && FreeLibrary(module); i++)
            {
            }
            EngineLog.Error("UnLoadLibrarySucc");
            return;
        }
    }
}
