using System;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Helps machines without a graphics card, where the processor draws.</summary>
internal static partial class SoftwareRenderer
{
    private const int TrimThreshold = -1, TopPad = -2, MapThreshold = -3;

    /// <summary>Shaders then leave out what only makes a small difference.</summary>
    public static bool IsActive { get; private set; }

    public static void Notice(GL gl)
    {
        IsActive = gl.GetStringS(StringName.Renderer).Contains("llvmpipe", StringComparison.OrdinalIgnoreCase);
        if (IsActive && OperatingSystem.IsLinux())
            KeepMemory();
    }

    /// <summary>
    /// Such a driver takes and returns megabytes for every draw. The C library would fetch them from the system and give
    /// them back each time, which takes longer than the drawing; told to keep them, frames are up to three times as fast.
    /// </summary>
    private static void KeepMemory()
    {
        try
        {
            SetOption(MapThreshold, 32 << 20);
            SetOption(TrimThreshold, 512 << 20);
            SetOption(TopPad, 16 << 20);
        }
        catch (EntryPointNotFoundException)
        {
            // Another C library than the usual one: it has its own ways.
        }
    }

    /// <summary>
    /// Pictures of another size don't fit into the memory that the former ones have left. While a window's edge is dragged, it would grow
    /// by a gigabyte and never shrink.
    /// </summary>
    public static void GiveMemoryBack()
    {
        if (!IsActive || !OperatingSystem.IsLinux())
            return;
        try
        {
            _ = Trim(0);
        }
        catch (EntryPointNotFoundException)
        {
            // As above.
        }
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint left);

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
