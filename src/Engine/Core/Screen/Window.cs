using System;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Brimhold.Engine;

/// <summary>The one window with its OpenGL context. Without a display it exists all the same, but is never seen.</summary>
internal sealed unsafe class Window : IDisposable
{
    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private Rect? textArea;

    public Window(string title, int width, int height, bool offscreen)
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
        if (width <= 0 || height <= 0)
            (width, height) = PhoneSize();
        window = SDL_CreateWindow(title, width, height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window is null)
            throw Unavailable("No window can be opened");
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

    public bool IsMinimised { get; private set; }

    public bool CloseRequested { get; private set; }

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
        set
        {
            if (value)
                SDL_DisableScreenSaver();
            else
                SDL_EnableScreenSaver();
        }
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
        while (SDL_PollEvent(&e))
            Handle(e);
    }

    public void Show() => SDL_GL_SwapWindow(window);

    public void Dispose()
    {
        MotionSensor.IsWanted = false;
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

    /// <summary>A phone's shape, as tall as the display allows.</summary>
    private static (int Width, int Height) PhoneSize()
    {
        SDL_Rect usable;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &usable) || usable.h < 320)
            return (720, 1280);
        var height = Math.Min(1280, usable.h - 60);
        return (height * 9 / 16, height);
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
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                IsMinimised = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
            case SDL_EventType.SDL_EVENT_WINDOW_SHOWN:
            case SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                IsMinimised = false;
                break;
            case SDL_EventType.SDL_EVENT_SENSOR_UPDATE:
                InputQueue.Accelerated(e.sensor.data[0], e.sensor.data[1], e.sensor.data[2]);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                InputQueue.PointerMoved(e.motion.x * density, Height - e.motion.y * density);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when ButtonOf(e.button.button) is var button and >= 0:
                InputQueue.ButtonDown(button, e.button.x * density, Height - e.button.y * density);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when ButtonOf(e.button.button) is var button and >= 0:
                InputQueue.ButtonUp(button, e.button.x * density, Height - e.button.y * density);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                InputQueue.Wheel(e.wheel.x, e.wheel.y);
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
                InputQueue.TouchBegan((long)e.tfinger.fingerID, e.tfinger.x * Width, (1 - e.tfinger.y) * Height);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                InputQueue.TouchMoved((long)e.tfinger.fingerID, e.tfinger.x * Width, (1 - e.tfinger.y) * Height);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                InputQueue.TouchEnded((long)e.tfinger.fingerID, e.tfinger.x * Width, (1 - e.tfinger.y) * Height);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                InputQueue.TouchCancelled((long)e.tfinger.fingerID, e.tfinger.x * Width, (1 - e.tfinger.y) * Height);
                break;
        }
    }

    private static int ButtonOf(byte button) => button switch { 1 => 0, 3 => 1, 2 => 2, _ => -1 };
}
