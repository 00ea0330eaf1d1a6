namespace Brimhold.Engine;

/// <summary>Asks everything from an object up to the root whether a pointer may meet the object.</summary>
internal static class RaycastFilters
{
    public static bool Accept(Transform from, Vector2 screenPoint, Camera? camera)
    {
        var groupsCount = true;
        var masksCount = true;
        for (var at = from; at is not null; at = at.parent)
        {
            var owner = at.GameObject;
            for (var i = 0; i < owner.ComponentCount; i++)
            {
                var component = owner.ComponentAt(i);
                if (!component.isOn)
                    continue;
                if (component is CanvasGroup group && groupsCount)
                {
                    if (!group.BlocksRaycasts)
                        return false;
                    groupsCount = !group.IgnoreParentGroups;
                }
                else if (component is IRaycastFilter filter && (masksCount || component is not (Mask or RectMask))
                    && !filter.Accepts(screenPoint, camera))
                    return false;
            }
            // Masks don't cut what a canvas with an order of its own draws.
            if (at is RectTransform { canvas.OverrideSorting: true })
                masksCount = false;
        }
        return true;
    }
}
