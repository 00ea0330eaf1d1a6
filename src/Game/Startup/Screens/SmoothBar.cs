using System;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Lets a bar flow after another one that moves in steps. A step back is taken at once.</summary>
public class SmoothBar : Behaviour
{
    /// <summary>Part of the way that is left after a second.</summary>
    private const float LeftAfterSecond = 0.004f;

    private int said = -1;

    [Stored] private Image? wanted;
    [Stored] private Image? shown;

    /// <summary>Follows the end of the bar.</summary>
    [Stored] private RectTransform? head;

    /// <summary>Says how full the bar looks.</summary>
    [Stored] private Text? percent;

    protected override void LateUpdate()
    {
        if (wanted == null || shown == null)
            return;
        var left = wanted.FillAmount - shown.FillAmount;
        // At least a little in each frame, so that the bar arrives.
        var step = MathF.Max(left * (1 - MathF.Pow(LeftAfterSecond, Time.UnscaledDeltaTime)), 0.0005f);
        shown.FillAmount = left <= step ? wanted.FillAmount : shown.FillAmount + step;
        if (percent != null && (int)(shown.FillAmount * 100) is var now && now != said)
            percent.text = (said = now) + "%";
        if (head != null)
            head.AnchorMin = head.AnchorMax = new Vector2(shown.FillAmount, 0.5f);
    }
}
