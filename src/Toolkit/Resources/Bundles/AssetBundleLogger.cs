/*
 * Formats bundle messages and hands them to the engine log, the three public methods differing
 * only in the kind they pass to Write.
 */
using System.Globalization;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>Tells what happens to bundles while <see cref="AssetBundleConfig.AssetbundleLogger"/> is on.</summary>
public static class AssetBundleLogger
{
    public static void Log(string format, params object?[] args) => Write(LogKind.Plain, format, args);

    public static void LogWar(string format, params object?[] args) => Write(LogKind.Warning, format, args);

    public static void LogErr(string format, params object?[] args) => Write(LogKind.Error, format, args);

    private static void Write(LogKind kind, string format, object?[] args)
    {
        // A format that doesn't fit its args throws only while the switch is on.
        if (AssetBundleConfig.AssetbundleLogger)
            EngineLog.Write(string.Format(CultureInfo.InvariantCulture, format, args), kind);
    }
}
