using System;

namespace Brimhold.Engine;

/// <summary>
/// Pointer, wheel, keys and fingers as they are in this frame; nothing changes until the next one.
/// A press and its release never share a frame, however short the tap was.
/// </summary>
public static class Input
{
    /// <summary>The mouse, or the first finger; pixels from the lower left.</summary>
    public static Vector2 Pointer => InputSystem.Pointer;

    public static Vector2 PointerDelta => InputSystem.PointerDelta;

    /// <summary>Notches turned since the last frame; up and right are positive.</summary>
    public static Vector2 Wheel => InputSystem.Wheel;

    /// <param name="button">0 left or first finger, 1 right, 2 middle.</param>
    public static bool ButtonHeld(int button) => InputSystem.Buttons.IsHeld(button);

    public static bool ButtonPressed(int button) => InputSystem.Buttons.WasPressed(button);

    public static bool ButtonReleased(int button) => InputSystem.Buttons.WasReleased(button);

    /// <summary>Escape is also the phone's back key.</summary>
    public static bool KeyHeld(KeyCode key) => InputSystem.Keys.IsHeld((int)key);

    public static bool KeyPressed(KeyCode key) => InputSystem.Keys.WasPressed((int)key);

    public static bool KeyReleased(KeyCode key) => InputSystem.Keys.WasReleased((int)key);

    /// <summary>Takes a press for the caller: for the rest of the frame the key doesn't count as pressed.</summary>
    public static void UseKey(KeyCode key) => InputSystem.Keys.Use((int)key);

    /// <summary>What was typed since the last frame, repeats of held keys included. Valid within the frame.</summary>
    public static ReadOnlySpan<KeyEvent> KeyEvents => InputSystem.KeyEvents;

    /// <summary>Characters that an input method still works on; they belong to no text yet.</summary>
    public static string Composition => InputSystem.Composition;

    /// <summary>
    /// Where text is being typed, in screen pixels; null while nobody types.
    /// The window sends characters, and shows the input method's choices beside this place, only while it is set.
    /// </summary>
    public static Rect? TextArea
    {
        get;
        set
        {
            field = value;
            HasLeftField |= value is null;
        }
    }

    /// <summary>Somebody has stopped to type, and may have begun elsewhere in the same frame.</summary>
    internal static bool HasLeftField { get; set; }

    /// <summary>A desktop has a keyboard, so none covers the screen.</summary>
    public static bool SoftKeyboardVisible => false;

    /// <summary>Whether the machine tells how it is held and moved. Off, or without a sensor, gravity and acceleration are zero.</summary>
    public static bool SensesMotion
    {
        get;
        set
        {
            field = value;
            if (!value)
                InputSystem.ForgetMotion();
        }
    }

    /// <summary>
    /// Where down is for somebody who looks at the screen: (0, -1, 0) while it stands upright, (0, 0, -1) while it lies on a table.
    /// </summary>
    public static Vector3 Gravity => InputSystem.Gravity;

    /// <summary>Gravity and the machine's own movement together, in multiples of gravity.</summary>
    public static Vector3 Acceleration => InputSystem.Acceleration;

    public static int TouchCount => InputSystem.Touches.Length;

    /// <summary>The mouse alone gives no touch.</summary>
    public static Touch Touch(int index) => InputSystem.Touches[index];

    /// <summary>
    /// <c>Horizontal</c> and <c>Vertical</c> follow the arrow keys and WASD within -1..1 and take a third of a second for the way,
    /// but stay 0 while somebody types;
    /// <c>Mouse X</c> and <c>Mouse Y</c> are the pointer's pixels, <c>Mouse ScrollWheel</c> its notches of this frame.
    /// </summary>
    public static float Axis(string name) => name switch
    {
        "Horizontal" => InputSystem.SmoothDirection.x,
        "Vertical" => InputSystem.SmoothDirection.y,
        _ => RawAxis(name),
    };

    /// <summary>The same axes, the keys' without a way between -1, 0 and 1.</summary>
    public static float RawAxis(string name) => name switch
    {
        "Horizontal" => InputSystem.Direction.x,
        "Vertical" => InputSystem.Direction.y,
        "Mouse X" => PointerDelta.x,
        "Mouse Y" => PointerDelta.y,
        "Mouse ScrollWheel" => Wheel.y,
        _ => throw new ArgumentException($"There is no input axis \"{name}\""),
    };
}
