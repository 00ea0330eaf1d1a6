using System.Collections.Generic;
using System.Threading;

namespace Brimhold.Engine;

internal enum InputKind : byte
{
    PointerMoved, ButtonDown, ButtonUp, ButtonCancelled, Wheel,
    KeyDown, KeyUp, Text, Composition,
    TouchBegan, TouchMoved, TouchEnded, TouchCancelled,
    Accelerated,
}

/// <param name="Id">Mouse button, <see cref="KeyCode"/> or finger id.</param>
internal readonly record struct InputEvent(InputKind Kind, float X = 0, float Y = 0, long Id = 0, KeyModifiers Modifiers = 0, string? Text = null, float Z = 0);

/// <summary>
/// What the window, a script of timed events or a test reports, in the order of happening. Open to all threads.
/// Points are screen pixels from the lower left. The next frames turn the queue into the state that <see cref="Input"/> shows.
/// </summary>
public static class InputQueue
{
    private static readonly Lock gate = new();
    private static readonly Queue<InputEvent> events = new();

    /// <summary>Releases that wait, which is as many as there are whole clicks.</summary>
    internal static int Clicks { get; private set; }

    public static void PointerMoved(float x, float y) => Add(new(InputKind.PointerMoved, x, y));

    /// <param name="button">0 left, 1 right, 2 middle.</param>
    public static void ButtonDown(int button, float x, float y) => Add(new(InputKind.ButtonDown, x, y, button));

    public static void ButtonUp(int button, float x, float y) => Add(new(InputKind.ButtonUp, x, y, button));

    /// <summary>The window no longer hears of a button that was held. Like a finger that was cancelled, it clicks and drops nothing.</summary>
    public static void ButtonCancelled(int button) => Add(new(InputKind.ButtonCancelled, Id: button));

    /// <summary>Notches; up and right are positive.</summary>
    public static void Wheel(float dx, float dy) => Add(new(InputKind.Wheel, dx, dy));

    /// <summary>Also called for each repeat of a key that is held.</summary>
    public static void KeyDown(KeyCode key, KeyModifiers modifiers = KeyModifiers.None) =>
        Add(new(InputKind.KeyDown, Id: (long)key, Modifiers: modifiers));

    public static void KeyUp(KeyCode key) => Add(new(InputKind.KeyUp, Id: (long)key));

    /// <summary>Characters that are final, from the keyboard or from an input method.</summary>
    public static void Text(string text) => Add(new(InputKind.Text, Text: text));

    /// <summary>Characters that an input method still works on; an empty text ends the composition.</summary>
    public static void Composition(string text) => Add(new(InputKind.Composition, Text: text));

    /// <summary>The first finger also moves the pointer, so the window must not report mouse events for touches.</summary>
    public static void TouchBegan(long finger, float x, float y) => Add(new(InputKind.TouchBegan, x, y, finger));

    public static void TouchMoved(long finger, float x, float y) => Add(new(InputKind.TouchMoved, x, y, finger));

    public static void TouchEnded(long finger, float x, float y) => Add(new(InputKind.TouchEnded, x, y, finger));

    public static void TouchCancelled(long finger, float x, float y) => Add(new(InputKind.TouchCancelled, x, y, finger));

    /// <summary>What holds the machine up, in m/s² to the right, upwards and towards the viewer: 9.8 upwards while it stands still.</summary>
    public static void Accelerated(float x, float y, float z) => Add(new(InputKind.Accelerated, x, y, Z: z));

    internal static bool TryPeek(out InputEvent next)
    {
        lock (gate)
            return events.TryPeek(out next);
    }

    internal static void Skip()
    {
        lock (gate)
        {
            if (EndsClick(events.Dequeue()))
                Clicks--;
        }
    }

    internal static void Clear()
    {
        lock (gate)
        {
            events.Clear();
            Clicks = 0;
        }
    }

    private static void Add(InputEvent happened)
    {
        lock (gate)
        {
            events.Enqueue(happened);
            if (EndsClick(happened))
                Clicks++;
        }
    }

    private static bool EndsClick(in InputEvent happened) =>
        happened.Kind is InputKind.ButtonUp or InputKind.ButtonCancelled or InputKind.TouchEnded or InputKind.TouchCancelled;
}
