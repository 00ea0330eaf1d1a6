/*
 * Tells from unanswered frame callbacks that a Wayland window is probably not seen. Ask sends one
 * callback request for the surface, and the library calls Answered once the desktop wants another
 * picture. AreUnwanted turns true when that answer is overdue. At most one question is open at a
 * time, and its answer arrives through native memory that lives until Dispose.
 */
using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Brimhold.Engine;

/// <summary>
/// Whether anybody sees a window on Wayland. Only newer desktops say so; the others just don't ask a window that is minimised or covered
/// for its next picture.
/// </summary>
internal sealed unsafe class WaylandFrames : IDisposable
{
    private const string Library = "libwayland-client.so.0";

    /// <summary>wl_surface.frame</summary>
    private const uint FrameRequest = 3;

    /// <summary>Seconds. Some desktops ask covered windows once a second.</summary>
    private const double Patience = 2;

    private readonly nint surface, answerType;
    /// <summary>
    /// The library keeps pointers to both fields, so they lie in native memory, which the garbage
    /// collector never moves.
    /// </summary>
    private readonly State* state = (State*)NativeMemory.AllocZeroed((nuint)sizeof(State));
    private nint question;
    private double asked;

    private WaylandFrames(nint surface)
    {
        this.surface = surface;
        answerType = NativeLibrary.GetExport(NativeLibrary.Load(Library), "wl_callback_interface");
        // A callback's listener is a table of one function pointer, so the address of this field
        // can serve as the table.
        state->Done = &Answered;
    }

    /// <summary>
    /// Asked at 10.0 and still unanswered at 12.1, the window counts as unseen; a request that
    /// could not be made never does.
    /// </summary>
    public bool AreUnwanted => question != 0 && !state->IsAnswered && Time.RealTime - asked > Patience;

    /// <returns>null on other systems</returns>
    public static WaylandFrames? Of(SDL_Window* window) =>
        SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WAYLAND_SURFACE_POINTER, 0) is var surface and not 0
            ? new WaylandFrames(surface)
            : null;

    /// <summary>Before each picture: it carries the question.</summary>
    public void Ask()
    {
        // An open question keeps its first time; asking anew for each picture would restart the
        // wait, and Patience would never run out.
        if (question != 0 && !state->IsAnswered)
            return;
        Forget();
        state->IsAnswered = false;
        // One argument slot, for the new callback's id, which the library fills in itself.
        nint argument = 0;
        question = wl_proxy_marshal_array_constructor(surface, FrameRequest, &argument, answerType);
        if (question != 0)
            _ = wl_proxy_add_listener(question, &state->Done, &state->IsAnswered);
        asked = Time.RealTime;
    }

    public void Dispose()
    {
        // The callback goes before the memory, since a late answer would write into it.
        Forget();
        NativeMemory.Free(state);
    }

    private void Forget()
    {
        if (question != 0)
            wl_proxy_destroy(question);
        question = 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Answered(bool* isAnswered, nint question, uint time) => *isAnswered = true;

    [DllImport(Library)]
    private static extern nint wl_proxy_marshal_array_constructor(nint proxy, uint request, nint* arguments, nint type);

    [DllImport(Library)]
    private static extern int wl_proxy_add_listener(nint proxy, void* listener, void* data);

    [DllImport(Library)]
    private static extern void wl_proxy_destroy(nint proxy);

    private struct State
    {
        public delegate* unmanaged[Cdecl]<bool*, nint, uint, void> Done;
        public bool IsAnswered;
    }
}
