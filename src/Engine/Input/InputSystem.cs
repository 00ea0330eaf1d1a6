using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Turns the queued events into the state of one frame. <see cref="Input"/> shows it.</summary>
internal static class InputSystem
{
    public static readonly SwitchStates Buttons = new(8);
    public static readonly SwitchStates Keys = new(512);

    /// <summary>Where the pointer is until a mouse or finger has been seen: over nothing.</summary>
    private static readonly Vector2 nowhere = new(-1, -1);

    private const float StandardGravity = 9.80665f;

    /// <summary>Each click takes two frames. Of more than these, the oldest are left out, or the game would go on clicking for seconds.</summary>
    private const int MostClicks = 4;

    private static readonly List<Touch> touches = [];
    private static readonly List<KeyEvent> keyEvents = [];
    private static bool buttonTurned;
    private static long? leadingFinger;

    public static Vector2 Pointer { get; private set; } = nowhere;

    /// <summary>The pointer is where a finger is or was last; no mouse hovers there.</summary>
    public static bool PointerIsFinger { get; private set; }

    public static Vector2 PointerDelta { get; private set; }

    public static Vector2 Wheel { get; private set; }

    public static string Composition { get; private set; } = "";

    public static Vector3 Acceleration { get; private set; }

    public static Vector3 Gravity { get; private set; }

    public static Vector2 SmoothDirection { get; private set; }

    public static ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(touches);

    public static ReadOnlySpan<KeyEvent> KeyEvents => CollectionsMarshal.AsSpan(keyEvents);

    public static Vector2 Direction => Input.TextArea is not null ? default : new Vector2(
        Way(KeyCode.Right, KeyCode.D) - Way(KeyCode.Left, KeyCode.A),
        Way(KeyCode.Up, KeyCode.W) - Way(KeyCode.Down, KeyCode.S));

    public static void BeginFrame()
    {
        var before = Pointer;
        Buttons.BeginFrame();
        Keys.BeginFrame();
        keyEvents.Clear();
        Wheel = default;
        buttonTurned = false;
        SettleTouches();

        InputScript.Feed();
        while (InputQueue.TryPeek(out var next))
        {
            // What follows a press that nobody has seen changes nothing.
            var isLeftOut = next.Kind is InputKind.ButtonDown or InputKind.TouchBegan && InputQueue.Clicks > MostClicks;
            if (!isLeftOut && MustWait(next))
                break;
            InputQueue.Skip();
            if (!isLeftOut)
                Apply(next);
        }
        PointerDelta = Pointer - before;
        // Gravity is what stays when the shaking has been smoothed away.
        Gravity = Gravity == Vector3.Zero ? Acceleration : Vector3.Lerp(Gravity, Acceleration, 1 - MathF.Exp(-8 * Time.UnscaledDeltaTime));

        var step = 3 * Time.UnscaledDeltaTime;
        SmoothDirection = new Vector2(Approach(SmoothDirection.x, Direction.x, step), Approach(SmoothDirection.y, Direction.y, step));
    }

    public static void Reset()
    {
        InputScript.Reset();
        InputQueue.Clear();
        Buttons.Clear();
        Keys.Clear();
        touches.Clear();
        keyEvents.Clear();
        leadingFinger = null;
        PointerIsFinger = false;
        Pointer = nowhere;
        PointerDelta = Wheel = SmoothDirection = default;
        Composition = "";
        Input.TextArea = null;
        Input.SensesMotion = false;
    }

    public static void ForgetMotion() => Gravity = Acceleration = default;

    /// <summary>
    /// Whoever asks once per frame must see every press at its own place. So whatever the pointer does after a press or a
    /// release belongs to the next frame, and all later events with it. What was typed before a press also gets a frame of
    /// its own, so that it reaches the text field that was selected then.
    /// </summary>
    private static bool MustWait(in InputEvent next)
    {
        switch (next.Kind)
        {
            case InputKind.ButtonDown or InputKind.TouchBegan when keyEvents.Count > 0 || (buttonTurned && leadingFinger is null):
                return true;
            case InputKind.PointerMoved or InputKind.ButtonDown or InputKind.ButtonUp or InputKind.ButtonCancelled:
                return buttonTurned;
            case InputKind.TouchBegan or InputKind.TouchMoved or InputKind.TouchEnded or InputKind.TouchCancelled:
                var index = IndexOfTouch(next.Id);
                return index >= 0 && touches[index].Phase is not (TouchPhase.Stationary or TouchPhase.Moved);
            default:
                return false;
        }
    }

    private static void Apply(in InputEvent next)
    {
        var point = new Vector2(next.X, next.Y);
        // A mouse that is nudged while a finger is on the screen doesn't take its place.
        if (next.Kind is InputKind.PointerMoved or InputKind.ButtonDown)
            PointerIsFinger &= touches.Count > 0;
        switch (next.Kind)
        {
            case InputKind.PointerMoved when !PointerIsFinger:
                Pointer = point;
                break;
            case InputKind.ButtonDown:
                TurnButton((int)next.Id, true, point);
                break;
            case InputKind.ButtonUp:
                TurnButton((int)next.Id, false, point);
                break;
            case InputKind.ButtonCancelled:
                buttonTurned |= Buttons.Cancel((int)next.Id);
                break;
            case InputKind.Wheel:
                Wheel += point;
                break;
            case InputKind.KeyDown:
                keyEvents.Add(new KeyEvent((KeyCode)next.Id, '\0', next.Modifiers, !Keys.Set((int)next.Id, true)));
                break;
            case InputKind.KeyUp:
                Keys.Set((int)next.Id, false);
                break;
            case InputKind.Text:
                foreach (var character in next.Text!)
                    keyEvents.Add(new KeyEvent(KeyCode.None, character, KeyModifiers.None));
                Composition = "";
                break;
            case InputKind.Composition:
                Composition = next.Text!;
                break;
            case InputKind.Accelerated when Input.SensesMotion:
                Acceleration = new Vector3(next.X, next.Y, next.Z) / -StandardGravity;
                break;
            case InputKind.TouchBegan:
                touches.Add(new Touch(next.Id, point, default, TouchPhase.Began));
                if (leadingFinger is null)
                {
                    leadingFinger = next.Id;
                    PointerIsFinger = true;
                    TurnButton(0, true, point);
                }
                break;
            case InputKind.TouchMoved:
                MoveTouch(next.Id, point, TouchPhase.Moved);
                break;
            case InputKind.TouchEnded:
                MoveTouch(next.Id, point, TouchPhase.Ended);
                break;
            case InputKind.TouchCancelled:
                MoveTouch(next.Id, point, TouchPhase.Cancelled);
                break;
        }
    }

    private static void TurnButton(int button, bool held, Vector2 point)
    {
        Pointer = point;
        buttonTurned |= Buttons.Set(button, held);
    }

    private static void MoveTouch(long finger, Vector2 point, TouchPhase phase)
    {
        var index = IndexOfTouch(finger);
        if (index < 0)
            return;
        var touch = touches[index];
        touches[index] = touch with { Position = point, Delta = touch.Delta + point - touch.Position, Phase = phase };
        if (finger != leadingFinger)
            return;
        Pointer = point;
        if (phase == TouchPhase.Moved)
            return;
        leadingFinger = null;
        if (phase == TouchPhase.Cancelled)
            buttonTurned |= Buttons.Cancel(0);
        else
            TurnButton(0, false, point);
    }

    private static void SettleTouches()
    {
        for (var i = touches.Count - 1; i >= 0; i--)
        {
            if (touches[i].Phase is TouchPhase.Ended or TouchPhase.Cancelled)
                touches.RemoveAt(i);
            else
                touches[i] = touches[i] with { Delta = default, Phase = TouchPhase.Stationary };
        }
    }

    private static int IndexOfTouch(long finger)
    {
        for (var i = 0; i < touches.Count; i++)
        {
            if (touches[i].FingerId == finger)
                return i;
        }
        return -1;
    }

    private static float Way(KeyCode a, KeyCode b) => Keys.IsHeld((int)a) || Keys.IsHeld((int)b) ? 1 : 0;

    /// <summary>Turning round starts from the middle, so that a character doesn't slide on the old way.</summary>
    private static float Approach(float value, float goal, float step)
    {
        if (value * goal < 0)
            value = 0;
        return Maths.MoveTowards(value, goal, step);
    }
}

/// <summary>Keys or buttons: which are held, and which were pressed or released in this frame.</summary>
internal sealed class SwitchStates(int count)
{
    [Flags]
    private enum State : byte
    {
        Held = 1,
        Pressed = 2,
        Released = 4,
        Cancelled = 8,
    }

    private readonly State[] states = new State[count];
    private readonly List<int> turned = [];

    /// <summary>A key that was tapped within the frame counts as held in it.</summary>
    public bool IsHeld(int index) => Has(index, State.Held | State.Pressed);

    public bool WasPressed(int index) => Has(index, State.Pressed);

    public bool WasReleased(int index) => Has(index, State.Released);

    /// <summary>It is no longer held, though nobody has released it.</summary>
    public bool WasCancelled(int index) => Has(index, State.Cancelled);

    /// <returns>false when it was so already, or there is no such switch.</returns>
    public bool Set(int index, bool held) => Turn(index, held, held ? State.Pressed : State.Released);

    /// <inheritdoc cref="Set"/>
    public bool Cancel(int index) => Turn(index, false, State.Cancelled);

    public void Use(int index)
    {
        if ((uint)index < (uint)states.Length)
            states[index] &= ~State.Pressed;
    }

    public void BeginFrame()
    {
        foreach (var index in turned)
            states[index] &= State.Held;
        turned.Clear();
    }

    public void Clear()
    {
        Array.Clear(states);
        turned.Clear();
    }

    private bool Turn(int index, bool held, State told)
    {
        if ((uint)index >= (uint)states.Length || held == ((states[index] & State.Held) != 0))
            return false;
        states[index] = (held ? states[index] | State.Held : states[index] & ~State.Held) | told;
        turned.Add(index);
        return true;
    }

    private bool Has(int index, State any) => (uint)index < (uint)states.Length && (states[index] & any) != 0;
}
