using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Makes layers of the interface, each with a place of its own in the drawing order.</summary>
public static class UILayers
{
    private const string RootPath = "GameApp/UICamera/UINewRoot";

    private static GameObject? root;

    /// <summary>What the layers hang in; null until the root canvas is there.</summary>
    public static GameObject? Root => root != null ? root : root = GameObject.Find(RootPath);

    public static GameObject Create(string name, int sortLayerValue)
    {
        var layer = new GameObject(name, typeof(RectTransform));
        if (Root is { } parent)
            layer.Transform.SetParent(parent.Transform, false);
        layer.Layer = Layers.UI;
        var canvas = layer.AddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = sortLayerValue;
        layer.AddComponent<GraphicRaycaster>();
        layer.Transform.NormalizeMax();
        return layer;
    }
}
