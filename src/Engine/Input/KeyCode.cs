using System;

namespace Brimhold.Engine;

/// <summary>
/// Keys by meaning, not by place. A key that makes a character has that (unshifted) character's number;
/// the others follow from 256 on. Text fields of the client compare the numbers.
/// </summary>
public enum KeyCode : short
{
    None = 0,
    Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32,
    Quote = 39, Comma = 44, Minus = 45, Period = 46, Slash = 47,
    D0 = 48, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    Semicolon = 59, Equal = 61, LeftBracket = 91, Backslash = 92, RightBracket = 93, Backquote = 96,
    A = 97, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Delete = 127,
    Pad0 = 256, Pad1, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9,
    PadPeriod = 266, PadDivide, PadMultiply, PadMinus, PadPlus, PadEnter, PadEqual,
    Up = 273, Down, Right, Left, Insert, Home, End, PageUp, PageDown,
    F1 = 282, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    CapsLock = 301,
    RightShift = 303, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt,
}

[Flags]
public enum KeyModifiers : byte
{
    None = 0,
    Shift = 1,
    Control = 2,
    Alt = 4,
    /// <summary>The key with the system's emblem; the command key where there is one.</summary>
    System = 8,
}

/// <summary>
/// One step of typing, for text fields: a key that went down (or repeats), then the characters that it made.
/// A character event has the key <see cref="KeyCode.None"/>, because an input method may make many of them from one key.
/// </summary>
/// <param name="IsRepeat">The key was held already.</param>
public readonly record struct KeyEvent(KeyCode Key, char Character, KeyModifiers Modifiers, bool IsRepeat = false);
