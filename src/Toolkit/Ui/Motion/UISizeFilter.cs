using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets an element grow to another size and back to the one that it was drawn with.</summary>
public class UISizeFilter : Behaviour
{
    [Stored] private float speed = 1;

    /// <summary>A direction in which it is smaller than the element's own size stays as it is.</summary>
    public Vector2 TargetSize;

    private Action? updateFunc;
    private Action? completeFunc;
    private Vector2 defaultSize;
    private bool _isDoMove;
    private bool _toward;

    /// <summary>Each step is the whole way times this, divided by the frame's seconds. In usual frames the first one is all the way.</summary>
    public float Speed { get => speed; set => speed = value; }

    /// <summary>Called after each step.</summary>
    public Action? UpdateFunc { get => updateFunc; set => updateFunc = value; }

    /// <summary>Called once, at the end of the move.</summary>
    public Action? CompleteFunc { get => completeFunc; set => completeFunc = value; }

    /// <summary>Goes to the other size.</summary>
    public void DoMove()
    {
        _toward = !_toward;
        _isDoMove = true;
    }

    /// <param name="flag">Whether to go to <see cref="TargetSize"/>, else back.</param>
    /// <param name="completeFunc">One that still waits for an earlier move is called at once.</param>
    public void DoMove(bool flag, Action? completeFunc)
    {
        TakeCompleteFunc()?.Invoke();
        this.completeFunc = completeFunc;
        _toward = flag;
        _isDoMove = true;
    }

    protected override void Start() => defaultSize = ((RectTransform)Transform).Rect.Size;

    protected override void Update()
    {
        if (!_isDoMove)
            return;
        var rect = (RectTransform)Transform;
        var size = rect.Rect.Size;
        var largest = Vector2.Max(TargetSize, defaultSize);
        var goal = _toward ? largest : defaultSize;
        // What hangs on both sides of its parent gets its size with a rounding error.
        if (MathF.Abs(size.x - goal.x) < 0.01f && MathF.Abs(size.y - goal.y) < 0.01f)
        {
            _isDoMove = false;
            TakeCompleteFunc()?.Invoke();
            return;
        }
        // Time that stands still moves nothing.
        if (Time.DeltaTime <= 0)
            return;
        var step = (largest - defaultSize) * (speed / Time.DeltaTime);
        size = _toward ? Vector2.Min(size + step, largest) : Vector2.Max(size - step, defaultSize);
        rect.SetSize(RectAxis.Horizontal, size.x);
        rect.SetSize(RectAxis.Vertical, size.y);
        updateFunc?.Invoke();
    }

    private Action? TakeCompleteFunc()
    {
        var waiting = completeFunc;
        completeFunc = null;
        return waiting;
    }
}
