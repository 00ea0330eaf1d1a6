using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Tells widgets with the same guide number apart: those on its object and below it have its name as their tag.</summary>
public class GuideTag : Behaviour
{
    private static readonly HashSet<GuideTag> ms_Tags = new(8);

    /// <summary>Empty for the object's name.</summary>
    public string tagName = "";

    /// <summary>The nearest one on the widget or above it.</summary>
    public static GuideTag? GetTag(GuideGuid? guide)
    {
        if (!guide)
            return null;
        GuideTag? nearest = null;
        var least = int.MaxValue;
        foreach (var tag in ms_Tags)
        {
            var steps = GetParentLayerCnt(guide.Transform, tag.Transform);
            if (steps < 0 || steps >= least)
                continue;
            (nearest, least) = (tag, steps);
            if (steps == 0)
                break;
        }
        return nearest;
    }

    /// <returns>How many steps up lead from one to the other; -1 if none do.</returns>
    public static int GetParentLayerCnt(Transform? src, Transform? dst)
    {
        var steps = 0;
        for (var at = src; at; at = at.Parent, steps++)
        {
            if (at == dst)
                return steps;
        }
        return -1;
    }

    public void SetTag(string tag) => tagName = tag;

    /// <param name="bOnly">The tag alone, even if it is empty.</param>
    public string GetTag(bool bOnly) => bOnly || !string.IsNullOrEmpty(tagName) ? tagName : GameObject.Name;

    protected override void Awake() => ms_Tags.Add(this);

    protected override void OnEnable() => ms_Tags.Add(this);

    protected override void OnDestroy() => ms_Tags.Remove(this);
}
