using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Where one reads from right to left, what stands first elsewhere stands last.</summary>
internal static class RightToLeft
{
    public static bool IsOn => ORNUIFramework.Instance.GetCurrentLanguage() == "ar";

    public static void PlaceLast(Transform? at, bool isLast)
    {
        if (isLast)
            at?.SetAsLastSibling();
        else
            at?.SetAsFirstSibling();
    }

    /// <summary>A label and what it says change their places.</summary>
    public static void PlaceInOrder(Component? label, Component? value)
    {
        foreach (var part in (Component?[])[label, value])
            PlaceLast(part?.Transform, !IsOn);
    }
}
