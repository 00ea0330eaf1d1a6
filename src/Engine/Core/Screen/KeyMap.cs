/*
 * Translates SDL key codes and modifier bits to the engine's own enums, keeping no state and
 * giving None for what has no counterpart here.
 */
using SDL;

namespace Brimhold.Engine;

/// <summary>From the window library's key numbers to ours.</summary>
internal static class KeyMap
{
    public static KeyCode Of(SDL_Keycode key)
    {
        var number = (int)key;
        // These codes pass by number, so KeyCode must keep the ASCII values: SDL's code for the A
        // key is 97 and becomes (KeyCode)97. 0, SDL's unknown key, goes on to the switch and ends
        // as None.
        if (number is > 0 and <= 127)
            return (KeyCode)number;
        // The two ranges need both enums to number their keys in a row: F3 lies 2 above F1 and
        // becomes KeyCode.F1 + 2. Keypad 0 has its own arm because SDL numbers it after keypad 9.
        return key switch
        {
            SDL_Keycode.SDLK_UP => KeyCode.Up,
            SDL_Keycode.SDLK_DOWN => KeyCode.Down,
            SDL_Keycode.SDLK_LEFT => KeyCode.Left,
            SDL_Keycode.SDLK_RIGHT => KeyCode.Right,
            SDL_Keycode.SDLK_INSERT => KeyCode.Insert,
            SDL_Keycode.SDLK_HOME => KeyCode.Home,
            SDL_Keycode.SDLK_END => KeyCode.End,
            SDL_Keycode.SDLK_PAGEUP => KeyCode.PageUp,
            SDL_Keycode.SDLK_PAGEDOWN => KeyCode.PageDown,
            >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => KeyCode.F1 + (short)(key - SDL_Keycode.SDLK_F1),
            SDL_Keycode.SDLK_KP_0 => KeyCode.Pad0,
            >= SDL_Keycode.SDLK_KP_1 and <= SDL_Keycode.SDLK_KP_9 => KeyCode.Pad1 + (short)(key - SDL_Keycode.SDLK_KP_1),
            SDL_Keycode.SDLK_KP_PERIOD => KeyCode.PadPeriod,
            SDL_Keycode.SDLK_KP_DIVIDE => KeyCode.PadDivide,
            SDL_Keycode.SDLK_KP_MULTIPLY => KeyCode.PadMultiply,
            SDL_Keycode.SDLK_KP_MINUS => KeyCode.PadMinus,
            SDL_Keycode.SDLK_KP_PLUS => KeyCode.PadPlus,
            SDL_Keycode.SDLK_KP_ENTER => KeyCode.PadEnter,
            SDL_Keycode.SDLK_KP_EQUALS => KeyCode.PadEqual,
            SDL_Keycode.SDLK_CAPSLOCK => KeyCode.CapsLock,
            SDL_Keycode.SDLK_RSHIFT => KeyCode.RightShift,
            SDL_Keycode.SDLK_LSHIFT => KeyCode.LeftShift,
            SDL_Keycode.SDLK_RCTRL => KeyCode.RightControl,
            SDL_Keycode.SDLK_LCTRL => KeyCode.LeftControl,
            SDL_Keycode.SDLK_RALT => KeyCode.RightAlt,
            SDL_Keycode.SDLK_LALT => KeyCode.LeftAlt,
            _ => KeyCode.None,
        };
    }

    public static KeyModifiers Of(SDL_Keymod held)
    {
        // Each mask joins the bits of the left and the right key, so one shared bit is enough.
        // Left Shift with right Ctrl gives Shift | Control.
        var found = KeyModifiers.None;
        if ((held & SDL_Keymod.SDL_KMOD_SHIFT) != 0)
            found |= KeyModifiers.Shift;
        if ((held & SDL_Keymod.SDL_KMOD_CTRL) != 0)
            found |= KeyModifiers.Control;
        if ((held & SDL_Keymod.SDL_KMOD_ALT) != 0)
            found |= KeyModifiers.Alt;
        if ((held & SDL_Keymod.SDL_KMOD_GUI) != 0)
            found |= KeyModifiers.System;
        return found;
    }
}
