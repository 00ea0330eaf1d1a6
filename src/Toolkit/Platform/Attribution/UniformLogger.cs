using Brimhold.Engine;

namespace Quillon;

/// <summary>The log of the attribution SDK and its vendors, silent unless somebody looks for a fault in them.</summary>
internal static class UniformLogger
{
    private static bool isDebug;

    public static void SetIsDebug(bool flag) => isDebug = flag;

    public static void Info(string tag, string message)
    {
        if (isDebug)
            EngineLog.Write($"[{tag}]:{message}");
    }

    public static void Error(string tag, string message)
    {
        if (isDebug)
            EngineLog.Error($"[{tag}]:{message}");
    }
}
