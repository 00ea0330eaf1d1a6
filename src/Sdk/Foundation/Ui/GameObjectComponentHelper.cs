using Brimhold.Engine;

namespace ORN.Base.Foundation.UIHelper;

/// <summary>Finds and adds the components of an object, which may be missing, and makes simple elements.</summary>
public static class GameObjectComponentHelper
{
    private const string TAG = "GameObjectComponentHelper";

    /// <returns>the one that is there, else a new one</returns>
    public static T? AddComponent<T>(GameObject? obj) where T : Component => obj ? obj.GetComponent<T>() ?? obj.AddComponent<T>() : null;

    public static T? GetAttachedScript<T>(GameObject? gameObject) where T : class
    {
        if (gameObject == null)
            return null;
        foreach (var component in gameObject.GetComponents<Component>())
        {
            FoundationLog.Debug(TAG, "component name:" + component.GetType().Name);
            if (component is T found)
                return found;
        }
        return null;
    }

    public static T? GetAttachedScript<T>(Transform? transform) where T : class => GetAttachedScript<T>(transform ? transform.GameObject : null);

    public static T? TryAttachingScript<T>(GameObject? gameObj) where T : Component => GetAttachedScript<T>(gameObj) ?? (gameObj ? gameObj.AddComponent<T>() : null);

    public static T? TryAttachingScript<T>(Transform? transform) where T : Component => TryAttachingScript<T>(transform ? transform.GameObject : null);

    /// <summary>The children keep their sizes unless the group is told to set them.</summary>
    public static void AddVerticalLayoutGroup(GameObject? obj, Padding padding, TextAnchor alignment, float spacing,
        bool childSizeW, bool childSizeH, bool childExpandW, bool childExpandH)
    {
        if (AddComponent<VerticalGroup>(obj) is { } group)
            Arrange(group, padding, alignment, spacing, childSizeW, childSizeH, childExpandW, childExpandH);
        else
            FoundationLog.Warn(TAG, "Could not add component: VerticalLayoutGroup");
    }

    /// <inheritdoc cref="AddVerticalLayoutGroup"/>
    public static void AddHorizontalLayoutGroup(GameObject? obj, Padding padding, TextAnchor alignment, float spacing,
        bool childSizeW, bool childSizeH, bool childExpandW, bool childExpandH)
    {
        if (AddComponent<HorizontalGroup>(obj) is { } group)
            Arrange(group, padding, alignment, spacing, childSizeW, childSizeH, childExpandW, childExpandH);
        else
            FoundationLog.Warn(TAG, "Could not add component: HorizontalLayoutGroup");
    }

    /// <summary>A rectangle in one colour that fades with all it holds.</summary>
    public static GameObject CreatePanel(string name, Color color)
    {
        var made = new GameObject(name, typeof(RectTransform), typeof(Image), typeof(CanvasGroup)) { Layer = Layers.UI };
        made.GetComponent<Image>()!.Color = color;
        return made;
    }

    private static void Arrange(LinearGroup group, Padding padding, TextAnchor alignment, float spacing,
        bool childSizeW, bool childSizeH, bool childExpandW, bool childExpandH)
    {
        group.Padding = padding;
        group.ChildAlignment = alignment;
        group.ChildForceExpandWidth = childExpandW;
        group.ChildForceExpandHeight = childExpandH;
        group.ChildControlHeight = childSizeH;
        group.ChildControlWidth = childSizeW;
        group.Spacing = spacing;
    }
}
