using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text.RegularExpressions;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Device;

/// <summary>The game's activity and native objects, bound at the first use, and reports of the scripts' failures to the crash client.</summary>
[HiddenFromScripts]
public static class AndroidHelper
{
    private const string UnknownFile = "<filename unknown>";
    private const string FrameArgsRegex = @"\s?\(.*\)";
    private const string FrameRegexWithoutFileInfo = @"(?<class>[^\s]+)\.(?<method>[^\s\.]+)" + FrameArgsRegex;
    private const string FrameRegexWithFileInfo = FrameRegexWithoutFileInfo + @" .*[/|\\](?<file>.+):(?<line>\d+)";

    private static JavaClass? system;
    private static JavaObject? activityContext;
    private static JavaObject? plugin;
    private static JavaObject? sdkPlugin;

    public static JavaObject? GetPlugin()
    {
        Bind();
        return plugin;
    }

    public static JavaObject GetActivity()
    {
        Bind();
        return activityContext!;
    }

    public static JavaObject? GetSDKPlugin()
    {
        Bind();
        return sdkPlugin;
    }

    /// <summary>Loads a native library.</summary>
    public static void LoadSo(string path)
    {
        Bind();
        EngineLog.Write($"Load so:{path}");
        system!.CallStatic("load", path);
    }

    /// <summary>The private folder for native libraries.</summary>
    public static string GetSODir()
    {
        using var folder = GetActivity().Call<JavaObject?>("getDir", "libs", 0);
        return folder?.Call<string>("getAbsolutePath") ?? "";
    }

    /// <summary>Hands a failure of a script to the crash client as an exception of the platform.</summary>
    public static void RecordException(string name, string reason, string? stackTraceString)
    {
        Bind();
        var frames = ParseStackTraceString(stackTraceString ?? "")
            .Select(f => new JavaObject("java.lang.StackTraceElement", f["class"], f["method"], f["file"],
                int.TryParse(f["line"], CultureInfo.InvariantCulture, out var line) ? line : 0))
            .ToArray();
        using var exception = new JavaObject("java.lang.Exception", $"{name} : {reason}");
        exception.Call("setStackTrace", (object)frames);
        using var crashes = new JavaClass(NativeClasses.CrashReporter);
        crashes.CallStatic("logException", exception);
        foreach (var frame in frames)
            frame.Dispose();
    }

    /// <summary>The first line decides whether the text tells files and lines. Lines that are no frames are left out.</summary>
    internal static List<Dictionary<string, string>> ParseStackTraceString(string stackTraceString)
    {
        var lines = stackTraceString.Split('\n', StringSplitOptions.TrimEntries);
        // Scripts can log anything, so the patterns run in linear time.
        var regex = new[] { FrameRegexWithFileInfo, FrameRegexWithoutFileInfo }
            .Select(pattern => new Regex(pattern, RegexOptions.NonBacktracking))
            .FirstOrDefault(r => r.Count(lines[0]) == 1);
        return regex == null ? [] : lines.Select(line => ParseFrameString(regex, line)).OfType<Dictionary<string, string>>().ToList();
    }

    private static Dictionary<string, string>? ParseFrameString(Regex regex, string line)
    {
        var match = regex.Match(line);
        if (!match.Success)
            return null;
        var frame = new Dictionary<string, string>
        {
            ["class"] = match.Groups["class"].Value,
            ["method"] = match.Groups["method"].Value,
            ["file"] = match.Groups["file"].Value,
            ["line"] = match.Groups["line"].Value,
        };
        if (frame["file"] is "" or UnknownFile)
        {
            frame["file"] = frame["class"];
            frame["line"] = "0";
        }
        return frame;
    }

    private static void Bind()
    {
        if (activityContext != null)
            return;
        JavaClasses.AddFrom(typeof(AndroidHelper).Assembly);
        system = new JavaClass("java.lang.System");
        using var game = new JavaClass(GameActivity.GameClass);
        var activity = game.GetStatic<JavaObject>("currentActivity");
        using (var pluginClass = new JavaClass(NativeClasses.Plugin))
            plugin = pluginClass.CallStatic<JavaObject?>("instance");
        using (var sdkClass = new JavaClass(NativeClasses.SdkPlugin))
            sdkPlugin = sdkClass.CallStatic<JavaObject?>("getInstance");
        if (sdkPlugin != null)
            activity.Call("runOnUiThread", new Start(sdkPlugin, activity));
        activityContext = activity;
    }

    private sealed class Start(JavaObject sdk, JavaObject activity) : JavaProxy("java.lang.Runnable")
    {
        public void run() => sdk.Call("init", activity);
    }
}
