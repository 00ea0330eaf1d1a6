using System;
using System.Runtime.InteropServices;

namespace Brimhold.Desktop;

/// <summary>What films, logins and pictures take outside the runtime's own memory.</summary>
internal static class NativeHeap
{
    private const int MapThreshold = -3, ArenaMax = -8; // M_MMAP_THRESHOLD, M_ARENA_MAX
    private const int LargeBlock = 256 * 1024;

    /// <summary>
    /// Has blocks from this size on go back to the system as soon as they are freed. Linux's C library would raise the size with each
    /// large one that it frees, up to 32 MB, and keep what is below. It would also keep a pool of its own for each of the many threads
    /// that a film begins: two are enough for all.
    /// </summary>
    public static void KeepSmall()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = mallopt(MapThreshold, LargeBlock);
            _ = mallopt(ArenaMax, 2);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries than GNU's give large blocks back anyway.
        }
    }

    [DllImport("libc")]
    private static extern int mallopt(int parameter, int value);
}
