using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Moves content that is longer than its window to its end and back by itself. The player can't move it.</summary>
public class UIAutoScroll : ScrollView
{
    /// <summary>Seconds of rest at each end.</summary>
    [Stored] private float waitTime = 1;

    [Stored] private bool horizontalScroll = true;

    /// <summary>Whether the pace is given by <see cref="speed"/>, in units of the interface a second, else by the time of a whole way.</summary>
    [Stored] private bool useSpeed;
    [Stored] private float completeTotalTime = 1;
    [Stored] private float speed = 1;

    /// <summary>Whether it jumps back to the start.</summary>
    [Stored] private bool noBackScroll;

    private float totalTime;
    private float scrollSign = 1;
    private float tmpCompleteTime = 1;
    private Vector2 tmpVector2;

    public override void OnDragBegan(PointerEvent e)
    {
    }

    public override void OnDragged(PointerEvent e)
    {
    }

    public override void OnDragEnded(PointerEvent e)
    {
    }

    public override void OnScrolled(PointerEvent e)
    {
    }

    protected override void Update()
    {
        var hidden = Content ? (Content.Rect.Size - Viewport.Rect.Size)[horizontalScroll ? 0 : 1] : 0;
        if (hidden <= 0)
            return;
        tmpCompleteTime = useSpeed && speed > 0 ? hidden / speed : completeTotalTime;
        var cycle = tmpCompleteTime + 2 * waitTime;
        if (totalTime > cycle && noBackScroll)
        {
            totalTime = 0;
            Show(0);
        }
        else if (totalTime > cycle)
            (totalTime, scrollSign) = (cycle, -1);
        else if (totalTime < 0)
            (totalTime, scrollSign) = (0, 1);
        totalTime += scrollSign * Time.DeltaTime;
        var way = totalTime - waitTime;
        if (way > 0 && way < tmpCompleteTime)
            Show(way / tmpCompleteTime);
    }

    /// <param name="part">Of the way from the content's start, which is its left or its upper end.</param>
    private void Show(float part)
    {
        tmpVector2 = horizontalScroll ? new Vector2(part, 0) : new Vector2(0, 1 - part);
        NormalizedPosition = tmpVector2;
    }
}
