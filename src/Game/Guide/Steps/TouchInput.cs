/*
 * Polls the engine's input and turns it into down, move and up events. Update reads the fingers,
 * or the mouse if there are none, and passes each to CheckTocuh, which compares it with the state
 * remembered in its slot. Fingers and mouse buttons share the slots, and a grab count can suspend
 * the polling.
 */
using System;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Tells where fingers land, move and lift while a guide runs; without fingers, mouse buttons. Polled once per frame.</summary>
public class TouchInput
{
    public enum EState
    {
        None = 0,
        Down = 1,
        Up = 2,
    }

    /// <summary>One finger or mouse button. Positions are pixels.</summary>
    public struct TouchData
    {
        /// <summary>The finger, or the number of the mouse button; -1 for none.</summary>
        public int touchID;
        public EState status;
        public Vector2 position;
        public Vector2 lastPosition;
        public Vector2 deltaPosition;

        /// <summary>The finger was over the interface.</summary>
        public bool isUITouched;

        /// <summary>
        /// Leaves deltaPosition as it is; the next press overwrites it before anyone is told.
        /// </summary>
        public void Clear()
        {
            touchID = -1;
            status = EState.None;
            position = lastPosition = default;
            isUITouched = false;
        }
    }

    public Action<TouchData>? OnMouseDown;
    public Action<TouchData>? OnMouseUp;
    public Action<TouchData>? OnMouseMove;
    public Action<float, Vector2>? OnMouseWheel;

    private readonly TouchData[] m_vTouchs = new TouchData[5];
    private int m_nForbidTouchCnt;

    public bool isUITouch
    {
        get
        {
            if (EventSystem.Current is not { } events)
                return false;
            // A selected object, or one set to be selected first, counts as well, wherever the
            // pointer is.
            if (events.IsPointerOverUi() || events.IsSelecting || events.Selected || events.FirstSelected)
                return true;
            // One finger over the interface is enough, so the answer holds for all touches
            // together and not for a particular one.
            for (var i = 0; i < Input.TouchCount; i++)
            {
                if (events.IsPointerOverUi(Input.Touch(i).FingerId))
                    return true;
            }
            return false;
        }
    }

    public void Init()
    {
        Array.Clear(m_vTouchs);
        // Zeroing alone would leave touchID at 0, which is a valid button; Clear makes it -1. The
        // loop goes by reference because the entries are structs.
        foreach (ref var touch in m_vTouchs.AsSpan())
            touch.Clear();
        m_nForbidTouchCnt = 0;
    }

    /// <summary>Nothing is told until as many calls of <see cref="ReleaseTouchCnt"/> have followed.</summary>
    public void GrabTouchCnt() => m_nForbidTouchCnt++;

    /// <summary>
    /// Stops at 0, so a surplus release doesn't cancel out a later grab.
    /// </summary>
    public void ReleaseTouchCnt() => m_nForbidTouchCnt = Math.Max(0, m_nForbidTouchCnt - 1);

    public void ResetRuntime() => m_nForbidTouchCnt = 0;

    public void DoWheel(float wheel, Vector2 position0, Vector2 position1) => OnMouseWheel?.Invoke(wheel, position0);

    public void Update(float fFrame)
    {
        // Slots keep their state meanwhile: a touch lifted during a grab can be reported as up
        // only by a later poll.
        if (m_nForbidTouchCnt >= 1)
            return;
        if (Input.TouchCount < 1)
        {
            PollMouse();
            return;
        }
        for (var i = 0; i < Input.TouchCount && i < m_vTouchs.Length; i++)
        {
            var touch = Input.Touch(i);
            var isHeld = touch.Phase is TouchPhase.Began or TouchPhase.Stationary;
            var moves = touch.Phase == TouchPhase.Moved;
            // A held slot takes every phase, and any but began, stationary or moved releases it. A
            // free slot is taken only by a finger that began or rests, not by one already moving.
            if (m_vTouchs[i].status == EState.Down)
                CheckTocuh(ref m_vTouchs[i], isHeld || moves, (int)touch.FingerId, touch.Position, touch.Delta, moves);
            else if (isHeld)
                CheckTocuh(ref m_vTouchs[i], true, (int)touch.FingerId, touch.Position, touch.Delta, false);
        }
    }

    private void PollMouse()
    {
        var delta = new Vector2(Input.Axis("Mouse X"), Input.Axis("Mouse Y"));
        for (var button = 0; button < 3; button++)
            CheckTocuh(ref m_vTouchs[button], Input.ButtonHeld(button), button, Input.Pointer, delta, delta.SqrLength > 0);
        var wheel = Input.Axis("Mouse ScrollWheel");
        if (wheel != 0)
            OnMouseWheel?.Invoke(wheel, Input.Pointer);
    }

    private void CheckTocuh(ref TouchData touch, bool pressed, int touchID, Vector2 position, Vector2 delta, bool moved)
    {
        if (!pressed)
        {
            if (touch.status == EState.None)
                return;
            // The copy keeps the finger's number and last pressed position for the handlers, while
            // the slot is already free when they run.
            var released = touch;
            touch.Clear();
            OnMouseUp?.Invoke(released);
            return;
        }
        touch.lastPosition = touch.position;
        (touch.touchID, touch.deltaPosition, touch.position, touch.isUITouched) = (touchID, delta, position, isUITouch);
        // The first pressed poll tells only of the press, even if the pointer moved. Held for
        // three polls with movement in each, a button gives down, move, move, and then up once it
        // is let go.
        if (touch.status == EState.None)
        {
            touch.status = EState.Down;
            OnMouseDown?.Invoke(touch);
        }
        else if (moved)
            OnMouseMove?.Invoke(touch);
    }
}
