using System;
using System.Runtime.InteropServices;
using LibVLCSharp.Shared;

namespace Brimhold.Engine;

/// <summary>The system's libVLC. It is loaded with the first film, which takes a moment, and stays.</summary>
internal static class VideoLibrary
{
    /// <summary>Why no film plays without it.</summary>
    public const string Missing = "libVLC 3 is missing or incomplete. Debian's packages are libvlc5 and vlc-plugin-base.";

    private static readonly Lazy<LibVLC?> loaded = new(Load);

    /// <summary>Null when the machine has none.</summary>
    public static LibVLC? Get() => loaded.Value;

    private static LibVLC? Load()
    {
        try
        {
            // Without its development files the library has only its full name.
            NativeLibrary.SetDllImportResolver(typeof(LibVLC).Assembly, static (name, _, _) =>
                name == "libvlc" && NativeLibrary.TryLoad("libvlc.so.5", out var library) ? library : 0);
            return new LibVLC("--no-xlib", "--quiet", "--no-video-title-show", "--no-stats", "--no-lua");
        }
        catch (Exception e) when (e is DllNotFoundException or VLCException or EntryPointNotFoundException)
        {
            return null;
        }
    }
}
