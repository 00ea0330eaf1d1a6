using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

// Scrolling by code.
public partial class UIWarpContent
{
    private Tween? jump;

    public void ResetPosition() => MoveTo(0, 0);

    public void ResetYPostion() => MoveTo(null, 0);

    public void SetXPosition(float offset_x) => MoveTo(offset_x, null);

    public void SetYPosition(float offset_y) => MoveTo(null, offset_y);

    /// <summary>Shows the end of the list.</summary>
    public void SetWarpLast()
    {
        jump?.Kill();
        if (content)
            SetScrolled(End);
    }

    /// <summary>Brings a row, counted from 1, to the start of the view, even when the list doesn't reach that far.</summary>
    public void SetWarpPosByIndex(int index)
    {
        jump?.Kill();
        SetScrolled(LineOf(index) * LineStep);
    }

    /// <summary>Brings a row, counted from 1, as near to the start of the view as the list's end allows.</summary>
    /// <param name="isTween">How many seconds the way takes; 0 leaps. A drag by the player ends it.</param>
    public void SetWarpPosByIndexEx(int index, float isTween)
    {
        if (!content)
            return;
        jump?.Kill();
        var target = Math.Min(LineOf(index) * LineStep, End);
        if (isTween > 0)
        {
            scrollRect?.StopMovement();
            jump = Tweens.Value(JumpStep, Scrolled, target, isTween);
        }
        else
        {
            JumpStep(target);
        }
    }

    private int LineOf(int index) => Math.Max(0, index - 1) / _maxPerLine;

    /// <summary>How far the list can be scrolled.</summary>
    private float End => Math.Max(0, content!.Rect.Size[IsVertical ? 1 : 0] - ViewLength);

    private float Scrolled => IsVertical ? content!.AnchoredPosition.y : -content!.AnchoredPosition.x;

    private void JumpStep(float scrolled)
    {
        // Code moves the content without speed.
        if (jump is { IsPlaying: true } && scrollRect && scrollRect.Velocity != default)
        {
            jump.Kill();
            return;
        }
        // The list may have become shorter on the way.
        SetScrolled(Math.Min(scrolled, End));
        UpdateCells();
    }

    private void SetScrolled(float scrolled)
    {
        if (!content)
            return;
        var position = content.AnchoredPosition;
        content.AnchoredPosition = IsVertical ? new Vector2(position.x, scrolled) : new Vector2(-scrolled, position.y);
    }

    private void MoveTo(float? x, float? y)
    {
        if (!content)
            return;
        jump?.Kill();
        scrollRect?.StopMovement();
        content.AnchoredPosition = new Vector2(x ?? content.AnchoredPosition.x, y ?? content.AnchoredPosition.y);
        UpdateCells();
    }
}
