using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Shows this frame's fingers to all active recognisers, and lets the touch cameras follow them.</summary>
internal static class GestureSystem
{
    private static readonly List<Recogniser> active = [];
    private static readonly List<Recogniser> pass = [];
    private static readonly Fingers fingers = new();

    /// <summary>Runs after <see cref="InputSystem.BeginFrame"/> and before the UI gets its events.</summary>
    public static void Process()
    {
        fingers.Update();
        if (!fingers.All.IsEmpty)
            ShowFingers();
        TouchCamera.MoveAll();
    }

    private static void ShowFingers()
    {
        // A report may switch recognisers on and off.
        pass.AddRange(active);
        foreach (var recogniser in pass)
        {
            if (recogniser.IsActiveAndEnabled)
                recogniser.Watch(fingers);
        }
        pass.Clear();
    }

    public static void Add(Recogniser recogniser)
    {
        var index = active.FindIndex(r => r.Turn > recogniser.Turn);
        active.Insert(index < 0 ? active.Count : index, recogniser);
    }

    public static void Remove(Recogniser recogniser) => active.Remove(recogniser);

    public static void Reset()
    {
        active.Clear();
        fingers.Reset();
        TouchCamera.Reset();
    }
}

/// <summary>
/// The fingers of one frame, those that have just left included. Without a touch screen the left mouse button is one,
/// and so is the wheel, for as long as its notches follow each other closely.
/// </summary>
internal sealed class Fingers
{
    public const long Mouse = -1, Wheel = -2;
    private const double LongestPause = 0.3;

    private readonly List<Touch> all = [];
    private bool wheelTurns;
    private double lastNotch;

    /// <summary>As it was in the last frame, while it is a finger.</summary>
    private Touch? mouse;

    public ReadOnlySpan<Touch> All => CollectionsMarshal.AsSpan(all);

    /// <summary>How far the wheel was turned.</summary>
    public float Notches { get; private set; }

    public void Update()
    {
        all.Clear();
        for (var i = 0; i < Input.TouchCount; i++)
            all.Add(Input.Touch(i));
        if (all.Count == 0 && (Input.ButtonHeld(0) || Input.ButtonReleased(0) || InputSystem.Buttons.WasCancelled(0)))
            all.Add(new Touch(Mouse, Input.Pointer, Input.PointerDelta, MousePhase()));
        else if (mouse is { } last) // A touch has taken its place, and whoever follows it has to hear of that.
            all.Add(last with { Delta = default, Phase = TouchPhase.Cancelled });
        mouse = all is [{ FingerId: Mouse } held] && IsLive(held) ? held : null;
        UpdateWheel();
    }

    public void Reset()
    {
        all.Clear();
        mouse = null;
        wheelTurns = false;
    }

    /// <returns>The finger, if it is on the screen and no other is.</returns>
    public Touch? Single()
    {
        Touch? single = null;
        foreach (var finger in all)
        {
            if (!IsLive(finger))
                continue;
            if (single is not null)
                return null;
            single = finger;
        }
        return single;
    }

    public static bool IsLive(in Touch finger) => finger.Phase < TouchPhase.Ended;

    private void UpdateWheel()
    {
        Notches = Input.Wheel.y;
        var touched = all.Exists(static f => f.Phase == TouchPhase.Began);
        if (Notches != 0)
            lastNotch = Time.UnscaledTime;
        if (!wheelTurns && Notches == 0)
            return;
        // Whoever presses right after zooming wants to drag, not to go on zooming.
        var ends = wheelTurns && (touched || Time.UnscaledTime - lastNotch >= LongestPause);
        all.Add(new Touch(Wheel, Input.Pointer, default, ends ? TouchPhase.Ended : wheelTurns ? TouchPhase.Moved : TouchPhase.Began));
        wheelTurns = !ends;
        if (ends)
            Notches = 0;
    }

    private static TouchPhase MousePhase()
    {
        if (Input.ButtonPressed(0))
            return TouchPhase.Began;
        if (Input.ButtonReleased(0))
            return TouchPhase.Ended;
        if (InputSystem.Buttons.WasCancelled(0))
            return TouchPhase.Cancelled;
        return Input.PointerDelta.SqrLength > 0 ? TouchPhase.Moved : TouchPhase.Stationary;
    }
}
