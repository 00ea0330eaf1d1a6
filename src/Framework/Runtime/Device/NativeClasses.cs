using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Device;

/// <summary>The Java names of the game's own native classes, which the classes below answer for on a desktop.</summary>
internal static class NativeClasses
{
    public const string Plugin = "game.brimhold.client.UnityPlugin";
    public const string SdkPlugin = "game.brimhold.client.SDKPlugin";
    public const string CrashReporter = "game.brimhold.client.CrashReporter";
}

/// <summary>Does nothing on a desktop.</summary>
[JavaName(NativeClasses.Plugin)]
public sealed class UnityPlugin
{
    private static readonly UnityPlugin only = new();

    public static UnityPlugin instance() => only;
}

/// <summary>A desktop has none.</summary>
[JavaName(NativeClasses.SdkPlugin)]
public static class SDKPlugin
{
    public static object? getInstance() => null;
}

/// <summary>Reports end in the console: nothing leaves the machine.</summary>
[JavaName(NativeClasses.CrashReporter)]
public static class CrashReporter
{
    public static void logException(JavaThrowable failure) => EngineLog.Write(failure.ToString(), LogKind.Exception, false);
}
