using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>A list in which the guide can point at one item, also at one that isn't in view yet.</summary>
public interface IGuideScroll
{
    /// <returns>null while the item has no cell.</returns>
    Transform? GetItemByIndex(int index);

    /// <returns>-1 for an object that is no cell in use.</returns>
    int GetIndexByItem(GameObject? go);

    /// <param name="lerpTime">How long the way may take; 0 leaves it to the list.</param>
    void ScrollToIndex(int index, float lerpTime);
}
