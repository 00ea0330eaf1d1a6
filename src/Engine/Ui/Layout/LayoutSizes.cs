using System;

namespace Brimhold.Engine;

/// <summary>What the components of an object together ask for. Of those with an opinion the highest priority wins, then the largest value.</summary>
public static class LayoutSizes
{
    public static float Min(RectTransform rect, RectAxis axis) =>
        Math.Max(0, Ask(rect, axis == RectAxis.Horizontal ? static e => e.MinWidth : static e => e.MinHeight));

    /// <summary>Never below the minimum.</summary>
    public static float Preferred(RectTransform rect, RectAxis axis) => Math.Max(
        Min(rect, axis),
        Ask(rect, axis == RectAxis.Horizontal ? static e => e.PreferredWidth : static e => e.PreferredHeight));

    public static float Flexible(RectTransform rect, RectAxis axis) =>
        Math.Max(0, Ask(rect, axis == RectAxis.Horizontal ? static e => e.FlexibleWidth : static e => e.FlexibleHeight));

    private static float Ask(RectTransform rect, Func<ILayoutElement, float> question)
    {
        var owner = rect.GameObject;
        var best = -1f;
        var bestPriority = int.MinValue;
        for (var i = 0; i < owner.ComponentCount; i++)
        {
            if (owner.ComponentAt(i) is not ILayoutElement element || !owner.ComponentAt(i).isOn || element.LayoutPriority < bestPriority)
                continue;
            var answer = question(element);
            if (answer < 0 || (element.LayoutPriority == bestPriority && answer <= best))
                continue;
            best = answer;
            bestPriority = element.LayoutPriority;
        }
        return best;
    }
}
