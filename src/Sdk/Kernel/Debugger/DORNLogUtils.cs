using Brimhold.Engine;

namespace ORN.Debugger.Utils;

/// <summary>The debugger's own lines, which go to the console.</summary>
public static class DORNLogUtils
{
    public static bool Disable;

    public static string GetOutput(string tag, string message) => $"[ORNDebugger][{tag}]{message}";

    public static void Debug(string tag, string message) => Write(tag, message, LogKind.Plain);
    public static void Warn(string tag, string message) => Write(tag, message, LogKind.Warning);
    public static void Error(string tag, string message) => Write(tag, message, LogKind.Error);

    private static void Write(string tag, string message, LogKind kind)
    {
        if (!Disable)
            EngineLog.Write(GetOutput(tag, message), kind);
    }
}
