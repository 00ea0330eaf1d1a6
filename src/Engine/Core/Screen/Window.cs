using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Brimhold.Engine;

/// <summary>The one window with its OpenGL context. Without a display it exists all the same, but is never seen.</summary>
internal sealed unsafe class Window : IDisposable
{
    /// <summary>Smaller ones show nothing that could be read or touched.</summary>
    private const int LeastWidth = 320, LeastHeight = 480;

    /// <summary>What the frame around a window takes of the display's height.</summary>
    private const int FrameHeight = 60;

    /// <summary>Seconds from one full screen or maximised window to the next. On Wayland a window that is still on its way may end the game.</summary>
    private const double Settling = 0.5;

    private const string ScreenSaverLibrary = "libXss.so.1";

    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly KeptSize? keptSize;

    /// <summary>By a person, not by a script.</summary>
    private readonly bool isPlayed;

    private readonly SDL_WindowFlags unseen;
    private readonly WaylandFrames? frames;

    // What the player holds in the window. Scripts have buttons and fingers of their own.
    private readonly HashSet<int> heldButtons = [];
    private readonly Dictionary<long, Vector2> heldFingers = [];

    private SDL_Keycode? fullScreenKey; // Some keys have the code 0.
    private bool turnsFullScreen; // once the window has settled
    private bool opensFull; // by then, whether or not the window manager sees to that itself
    private bool maximisesLater; // once it no longer fills the screen
    private double turned = double.MinValue;
    private Rect? textArea;

    public Window(HostOptions options, bool offscreen)
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, offscreen ? "offscreen" : "wayland,x11,windows,cocoa");
        // Touches come as touches; the mouse alone makes mouse events.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new GraphicsUnavailableException($"No window can be opened: {SDL_GetError()}");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
        isPlayed = !offscreen && !options.IsScripted;
        // Some desktops tell only the second, also of a window that was minimised.
        unseen = SDL_WindowFlags.SDL_WINDOW_MINIMIZED | (isPlayed ? SDL_WindowFlags.SDL_WINDOW_OCCLUDED : 0);
        var (width, height, isMaximised) = (options.Width, options.Height, false);
        if (width <= 0 || height <= 0)
        {
            (width, height, isMaximised) = UsualSize(isPlayed);
            if (isPlayed && KeptSize.ReadFull())
                (opensFull, turned) = (true, Time.UnscaledTime);
        }
        keptSize = isPlayed ? new KeptSize(opensFull) : null;
        window = SDL_CreateWindow(options.Title, width, height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window is null)
            throw Unavailable("No window can be opened");
        if (!offscreen)
        {
            SDL_SetWindowMinimumSize(window, Math.Min(width, LeastWidth), Math.Min(height, LeastHeight));
            // Only now, because the least size gives the window its plain size once more. On Wayland that ends the game.
            if (isMaximised)
                SDL_MaximizeWindow(window);
            ShowIcon(options.Icon);
        }
        frames = isPlayed ? WaylandFrames.Of(window) : null;
        context = SDL_GL_CreateContext(window);
        if (context is null)
            throw Unavailable("The client needs OpenGL 3.3");
        Gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        var major = Gl.GetInteger(GetPName.MajorVersion);
        var minor = Gl.GetInteger(GetPName.MinorVersion);
        if (major * 10 + minor < 33)
            throw Unavailable($"The client needs OpenGL 3.3, this machine offers {major}.{minor}");
        IsOffscreen = offscreen;
        Measure();
    }

    public GL Gl { get; }

    public bool IsOffscreen { get; }

    /// <summary>In pixels; a minimised window keeps its last size.</summary>
    public int Width { get; private set; }

    public int Height { get; private set; }

    public bool IsMinimised => Has(unseen) || frames?.AreUnwanted == true;

    public bool CloseRequested { get; private set; }

    /// <summary>The player has gone over to another window. One that has never had the focus waits for nobody.</summary>
    public bool HasLostFocus { get; private set; }

    /// <summary>In pixels from the lower left.</summary>
    public Rect SafeArea
    {
        get
        {
            SDL_Rect area;
            if (IsOffscreen || !SDL_GetWindowSafeArea(window, &area) || area.w <= 0 || area.h <= 0)
                return new Rect(0, 0, Width, Height);
            var density = Density;
            return new Rect(area.x * density, Height - (area.y + area.h) * density, area.w * density, area.h * density);
        }
    }

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>
    /// Where text is being typed, in pixels from the lower left. Characters are only asked for while it is set,
    /// so that an input method leaves the keys alone otherwise; it shows its choices beside this place.
    /// </summary>
    public Rect? TextArea
    {
        set
        {
            if (value == textArea)
                return;
            if (value is { } area)
            {
                var density = Density;
                var place = new SDL_Rect
                {
                    x = (int)(area.x / density),
                    y = (int)((Height - area.YMax) / density),
                    w = (int)MathF.Ceiling(area.width / density),
                    h = (int)MathF.Ceiling(area.height / density),
                };
                SDL_SetTextInputArea(window, &place, 0);
                if (textArea is null)
                    SDL_StartTextInput(window);
            }
            else
            {
                SDL_StopTextInput(window);
                // An input method that drops what it worked on may tell so too late to be heard, and the next field would wait for it.
                InputQueue.Composition("");
            }
            textArea = value;
        }
    }

    public bool VerticalSync
    {
        set => SDL_GL_SetSwapInterval(value ? 1 : 0);
    }

    public bool NeverSleeps
    {
        private get;
        set
        {
            field = value;
            KeepAwake(!IsMinimised);
        }
    }

    /// <summary>Nobody looks at a minimised window, so the display may go dark meanwhile.</summary>
    public void KeepAwake(bool isSeen)
    {
        if (isSeen && NeverSleeps)
        {
            SDL_DisableScreenSaver();
            return;
        }
        SDL_EnableScreenSaver();
        // On desktops without a service for this SDL has asked the X server, and doesn't take that back.
        if (SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0) is var display and not 0
            && NativeLibrary.TryLoad(ScreenSaverLibrary, out _))
            XScreenSaverSuspend(display, 0);
    }

    public void SetSize(int width, int height)
    {
        SDL_SetWindowSize(window, (int)MathF.Round(width / Density), (int)MathF.Round(height / Density));
        SDL_SyncWindow(window);
        Measure();
    }

    public void PumpEvents()
    {
        SDL_Event e;
        while (Poll(&e))
            Handle(e);
        if (Time.UnscaledTime - turned > Settling)
        {
            turnsFullScreen ^= opensFull && !Has(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
            opensFull = false;
            if (turnsFullScreen)
                TurnFullScreen();
        }
        KeepSize();
    }

    /// <summary>Lets the next start open a window like this one.</summary>
    /// <param name="isLast">The window closes.</param>
    public void KeepSize(bool isLast = false)
    {
        int width, height;
        // Neither full screen nor a minimised window tells of the plain one.
        if (keptSize is null || IsMinimised)
            return;
        var fillsScreen = Has(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
        if (isLast || Time.UnscaledTime - turned > Settling)
            keptSize.FollowFull((fillsScreen || opensFull) != turnsFullScreen);
        if (fillsScreen || !SDL_GetWindowSize(window, &width, &height))
            return;
        keptSize.Follow(width, height, Has(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED), Time.UnscaledTime, isLast);
    }

    public void Show()
    {
        frames?.Ask();
        SDL_GL_SwapWindow(window);
    }

    public void Dispose()
    {
        MotionSensor.IsWanted = false;
        frames?.Dispose();
        if (context is not null)
            SDL_GL_DestroyContext(context);
        if (window is not null)
            SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    private float Density => SDL_GetWindowPixelDensity(window) is var density and > 0 ? density : 1;

    private GraphicsUnavailableException Unavailable(string what)
    {
        var reason = SDL_GetError();
        Dispose();
        return new GraphicsUnavailableException(string.IsNullOrEmpty(reason) ? what : $"{what}: {reason}");
    }

    private bool Has(SDL_WindowFlags any) => (SDL_GetWindowFlags(window) & any) != 0;

    /// <summary>That of the last time, if it is kept, else a phone's shape; both with their frames no larger than the display.</summary>
    private static (int Width, int Height, bool IsMaximised) UsualSize(bool isKept)
    {
        SDL_Rect usable;
        var isKnown = SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &usable) && usable.h >= 320;
        var (widest, tallest) = isKnown ? (usable.w, usable.h - FrameHeight) : (int.MaxValue, int.MaxValue);
        var (width, height, isMaximised) = isKept ? KeptSize.Read() : default;
        if (width > 0 && height > 0)
            return (Math.Min(width, widest), Math.Min(height, tallest), isMaximised);
        height = Math.Min(1280, tallest);
        return (height * 9 / 16, height, isMaximised);
    }

    private void ShowIcon(byte[]? picture)
    {
        if (picture is null)
            return;
        fixed (byte* bytes = picture)
        {
            var icon = SDL_LoadPNG_IO(SDL_IOFromConstMem((nint)bytes, (nuint)picture.Length), true);
            SDL_SetWindowIcon(window, icon);
            SDL_DestroySurface(icon);
        }
    }

    private static bool Poll(SDL_Event* e)
    {
        lock (SoundOutput.Polling)
            return SDL_PollEvent(e);
    }

    private void Measure()
    {
        int width, height;
        if (!SDL_GetWindowSizeInPixels(window, &width, &height) || width <= 0 || height <= 0)
            return;
        (Width, Height) = (width, height);
    }

    private void Handle(in SDL_Event e)
    {
        var density = Density;
        // Without a window manager nobody gives the focus back.
        if (e.Type is SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_FINGER_DOWN or SDL_EventType.SDL_EVENT_KEY_DOWN)
            HasLostFocus = false;
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
            case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                CloseRequested = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
            case SDL_EventType.SDL_EVENT_WINDOW_RESIZED:
                Measure();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                // Another window gets what follows, the releases included.
                LetGo();
                HasLostFocus = isPlayed;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                HasLostFocus = false;
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when !e.adevice.recording:
                SoundEngine.DeviceAdded();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED when !e.adevice.recording:
                SoundEngine.DeviceRemoved(e.adevice.which);
                break;
            case SDL_EventType.SDL_EVENT_SENSOR_UPDATE:
                InputQueue.Accelerated(e.sensor.data[0], e.sensor.data[1], e.sensor.data[2]);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                InputQueue.PointerMoved(e.motion.x * density, Height - e.motion.y * density);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when ButtonOf(e.button.button) is var button and >= 0:
                heldButtons.Add(button);
                InputQueue.ButtonDown(button, e.button.x * density, Height - e.button.y * density);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when ButtonOf(e.button.button) is var button and >= 0:
                heldButtons.Remove(button);
                InputQueue.ButtonUp(button, e.button.x * density, Height - e.button.y * density);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                InputQueue.Wheel(e.wheel.x, e.wheel.y);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when TurnsFullScreen(e.key):
                turnsFullScreen ^= !e.key.repeat;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN when maximisesLater:
                maximisesLater = false;
                SDL_MaximizeWindow(window);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                turned = Time.UnscaledTime;
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when KeyMap.Of(e.key.key) is var key and not KeyCode.None:
                InputQueue.KeyDown(key, KeyMap.Of(e.key.mod));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP when KeyMap.Of(e.key.key) is var key and not KeyCode.None:
                InputQueue.KeyUp(key);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                InputQueue.Text(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                InputQueue.Composition(e.edit.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                Report(e.tfinger, InputQueue.TouchBegan);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                Report(e.tfinger, InputQueue.TouchMoved);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Report(e.tfinger, InputQueue.TouchEnded, isHeld: false);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Report(e.tfinger, InputQueue.TouchCancelled, isHeld: false);
                break;
        }
    }

    private void TurnFullScreen()
    {
        turnsFullScreen = false;
        turned = Time.UnscaledTime;
        // The pointer lies elsewhere in the new window, which isn't a drag.
        LetGo();
        var fills = !Has(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
        // On Wayland the way from full screen straight to a maximised window may end the game: what draws the frame forgets the title bar.
        if (fills && Has(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) && SDL_GetCurrentVideoDriver() == "wayland")
        {
            maximisesLater = true;
            SDL_RestoreWindow(window);
        }
        SDL_SetWindowFullscreen(window, fills);
    }

    private void Report(in SDL_TouchFingerEvent finger, Action<long, float, float> to, bool isHeld = true)
    {
        var (id, place) = ((long)finger.fingerID, new Vector2(finger.x * Width, (1 - finger.y) * Height));
        if (isHeld)
            heldFingers[id] = place;
        else
            heldFingers.Remove(id);
        to(id, place.x, place.y);
    }

    /// <summary>Ends what is held, without a click or a drop. A release that still comes does nothing.</summary>
    private void LetGo()
    {
        foreach (var button in heldButtons)
            InputQueue.ButtonCancelled(button);
        heldButtons.Clear();
        foreach (var (finger, place) in heldFingers)
            InputQueue.TouchCancelled(finger, place.x, place.y);
        heldFingers.Clear();
    }

    /// <summary>
    /// F11, and Enter with Alt. The game doesn't hear of them, or Enter would also press a button or send a line; neither does it when
    /// Alt is let go first and Enter repeats.
    /// </summary>
    private bool TurnsFullScreen(in SDL_KeyboardEvent key)
    {
        if (!key.repeat)
        {
            var isMeant = key.key == SDL_Keycode.SDLK_F11
                || (key.key is SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0);
            fullScreenKey = isMeant ? key.key : null;
        }
        return key.key == fullScreenKey;
    }

    private static int ButtonOf(byte button) => button switch { 1 => 0, 3 => 1, 2 => 2, _ => -1 };

    [DllImport(ScreenSaverLibrary)]
    private static extern void XScreenSaverSuspend(nint display, int suspends);
}
