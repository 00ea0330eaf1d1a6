using System;
using System.Diagnostics;
using System.Net.NetworkInformation;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>The program as a whole: what it is called, how it ends, and its door to the player's browser.</summary>
public static class Application
{
    public const string Id = "game.brimhold.client";
    public const string ProductName = "Brimhold";
    public const string EngineName = "Brimhold Engine";

    /// <summary>Such as <c>1.0.0</c>.</summary>
    public static string Version { get; } = VersionOf(Assembly.GetEntryAssembly() ?? typeof(Application).Assembly);
    public static string EngineVersion { get; } = VersionOf(typeof(Application).Assembly);

    public static bool IsDebugBuild =>
#if DEBUG
        true;
#else
        false;
#endif

    public static bool IsNetworkReachable => NetworkInterface.GetIsNetworkAvailable();

    /// <summary>Ends the program after this frame. Open to all threads.</summary>
    public static void Quit(int code = 0)
    {
        if (MainThread.IsCurrent)
            EngineHost.Current?.Quit(code);
        else
            MainThread.Post(() => EngineHost.Current?.Quit(code));
    }

    /// <summary>Shows a page in the player's browser.</summary>
    /// <returns>false for anything but a whole http or https address, and when there is no browser</returns>
    public static bool OpenAddress(string? address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
        {
            EngineLog.Warn($"Only web pages can be opened, not \"{address}\"");
            return false;
        }
        try
        {
            // The address is one argument of its own, and as a parsed one it can't pass for an option.
            ProcessStartInfo start = OperatingSystem.IsWindows() ? new("explorer.exe") : new(OperatingSystem.IsMacOS() ? "open" : "xdg-open");
            start.ArgumentList.Add(uri.AbsoluteUri);
            start.UseShellExecute = false;
            using var browser = Process.Start(start);
            return browser != null;
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            // What follows the path may let whoever reads it log in as the player.
            EngineLog.Warn($"{uri.GetLeftPart(UriPartial.Path)} can't be opened in a browser: {e.Message}");
            return false;
        }
    }

    private static string VersionOf(Assembly assembly) => assembly.GetName().Version?.ToString(3) ?? "1.0.0";
}

/// <summary>The system's clipboard. Without a window the text stays inside the program.</summary>
public static class Clipboard
{
    private static string text = "";

    public static string Text
    {
        get => EngineHost.Current?.Window?.Clipboard ?? text;
        set
        {
            text = value ?? "";
            if (EngineHost.Current?.Window is { } window)
                window.Clipboard = text;
        }
    }
}
