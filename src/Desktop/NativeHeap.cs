using System;
using System.Runtime.InteropServices;

namespace Brimhold.Desktop;

/// <summary>What films, logins and pictures take outside the runtime's own memory.</summary>
internal static class NativeHeap
{
    private const int MapThreshold = -3; // M_MMAP_THRESHOLD
    private const int LargeBlock = 256 * 1024;

    /// <summary>
    /// Has blocks from this size on go back to the system as soon as they are freed. Linux's C library would raise the size with each
    /// large one that it frees, up to 32 MB, and keep what is below.
    /// </summary>
    public static void GiveBackLargeBlocks()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = mallopt(MapThreshold, LargeBlock);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries than GNU's give large blocks back anyway.
        }
    }

    [DllImport("libc")]
    private static extern int mallopt(int parameter, int value);
}
