using System;
using System.Collections.Generic;
using Brimhold.Engine;

public static partial class UnityExtension
{
    private static readonly TextGenerator measuring = new();

    /// <summary>Lets the rectangle end where its anchors are.</summary>
    public static void ResetRectTransform(this GameObject? gameObject)
    {
        if (!gameObject || gameObject.Transform is not RectTransform rect)
            return;
        rect.OffsetMin = Vector2.Zero;
        rect.OffsetMax = Vector2.Zero;
    }

    /// <summary>Lets an element of the UI fill its parent.</summary>
    public static void NormalizeMax(this Transform transform)
    {
        if (transform is RectTransform rt)
            rt.NormalizeMax();
    }

    /// <inheritdoc cref="NormalizeMax(Transform)"/>
    public static void NormalizeMax(this RectTransform rt)
    {
        rt.AnchorMin = Vector2.Zero;
        rt.AnchorMax = Vector2.One;
        rt.AnchoredPosition3D = Vector3.Zero;
        rt.SizeDelta = Vector2.Zero;
        rt.LocalScale = Vector3.One;
    }

    public static void RelativeParentSize(this RectTransform rectTransform)
    {
        if (rectTransform.Parent is RectTransform parent)
            rectTransform.SizeDelta = parent.SizeDelta;
    }

    /// <summary>As large as fits into the parent, with the same proportions.</summary>
    public static void RelativeParentSizeScaling(this RectTransform rectTransform)
    {
        var size = rectTransform.SizeDelta;
        if (rectTransform.Parent is RectTransform parent && size.x != 0 && size.y != 0)
            rectTransform.SizeDelta = size * Math.Min(parent.SizeDelta.x / size.x, parent.SizeDelta.y / size.y);
    }

    /// <summary>The rectangle in its parent's space.</summary>
    public static Bounds GetBounds(this RectTransform rectTransform)
    {
        var size = rectTransform.Rect.Size;
        var pivot = rectTransform.Pivot;
        var centre = rectTransform.LocalPosition + new Vector3(size.x / 2 * (1 - 2 * pivot.x), size.y / 2 * (1 - 2 * pivot.y), 0);
        return new Bounds(centre, new Vector3(size.x, size.y, 0));
    }

    public static void ForceRebuildLayoutImmediate(this RectTransform rectTransform) => LayoutRebuilder.RebuildNow(rectTransform);

    public static void ForceRebuildLayoutImmediate(this Transform transform)
    {
        if (transform is RectTransform rect)
            LayoutRebuilder.RebuildNow(rect);
    }

    /// <param name="screenOffset">Moves all four borders to the upper right.</param>
    public static bool IsInCameraView(this Camera camera, float posX, float posY, float posZ, float screenOffset)
    {
        var screen = camera.WorldToScreen(new Vector3(posX, posY, posZ));
        return screen.x >= screenOffset && screen.y >= screenOffset
            && screen.x <= Screen.Width + screenOffset && screen.y <= Screen.Height + screenOffset;
    }

    /// <summary>Shows the text, or as much of it as fits and "…".</summary>
    public static void SetTextWithEllipsis(this Text textComponent, string value)
    {
        measuring.Populate(value, textComponent.GetSettings(), textComponent.RectTransform.Rect.Size);
        textComponent.text = measuring.VisibleCharacters == value.Length ? value : measuring.Shorten();
    }

    /// <summary>The height that another text would need in this label.</summary>
    public static float GetPreferredHeight(this Text textComponent, string value)
    {
        measuring.Populate(value, textComponent.GetSettings(), textComponent.RectTransform.Rect.Size);
        return measuring.PreferredHeight;
    }

    public static void SetTmpGradientColor(this RichText tmp, Color topLeftColor, Color topRightColor, Color bottomLeftColor, Color bottomRightColor) =>
        tmp.SetGradient(topLeftColor, topRightColor, bottomLeftColor, bottomRightColor);

    public static void SetRenderOrder(this GameObject go, int order)
    {
        foreach (var renderer in go.GetComponentsInChildren<Renderer>())
            renderer.SortingOrder = order;
    }

    /// <param name="nameHash">From <see cref="Shader.PropertyId"/>.</param>
    public static void GetVectorEx(this Material mat, int nameHash, out float x, out float y, out float z, out float w)
    {
        var vector = mat.GetVector(nameHash);
        (x, y, z, w) = (vector.x, vector.y, vector.z, vector.w);
    }

    /// <inheritdoc cref="GetVectorEx"/>
    public static void SetVectorEx(this Material mat, int nameHash, float x, float y, float z, float w) =>
        mat.SetVector(nameHash, new Vector4(x, y, z, w));

    public static void SetPoint(this LineRenderer renderer, int index, float x, float y, float z) => renderer.SetPoint(index, new Vector3(x, y, z));

    public static void GetPoint(this LineRenderer renderer, int index, out float x, out float y, out float z) =>
        Split(renderer.GetPoint(index), out x, out y, out z);

    /// <param name="mat">Not used: all grey images share one material.</param>
    public static void SetGray(this Image pImage, Material? mat = null) => SetGray((Graphic)pImage, true);

    /// <inheritdoc cref="SetGray(Image, Material?)"/>
    public static void SetGray(this RawImage pImage, Material? mat = null) => SetGray((Graphic)pImage, true);

    public static void SetGray(this Button button, bool bGray)
    {
        if (button.TargetGraphic is { } graphic)
            SetGray(graphic, bGray);
    }

    public static void SetNormal(this Image pImage) => SetGray((Graphic)pImage, false);

    public static void SetNormal(this RawImage pImage) => SetGray((Graphic)pImage, false);

    public static bool IsGray(this Image pImage) => IsGray((Graphic)pImage);

    public static bool IsGray(this RawImage pImage) => IsGray((Graphic)pImage);

    public static void AddOptionsEx(this Dropdown dropdown, IEnumerable<string> options) => dropdown.AddOptions(options);

    public static void AddTMPOptionsEx(this RichDropdown dropdown, IEnumerable<string> options) => dropdown.AddOptions(options);

    public static void AddListener(this Dropdown dropdown, Action<int> action) => dropdown.ValueChanged.Add(action);

    public static void AddTMPListener(this RichDropdown dropdown, Action<int> action) => dropdown.ValueChanged.Add(action);

    public static void AddListener(this Toggle toggle, Action<bool> action) => toggle.ValueChanged.Add(action);

    public static void AddListener(this InputField input, Action<string> action) => input.ValueChanged.Add(action);

    // Removing tells the remaining listeners the present value once more; scripts rely on it.

    public static void RemoveListener(this Dropdown dropdown, Action<int> action)
    {
        dropdown.ValueChanged.Remove(action);
        dropdown.ValueChanged.Raise(dropdown.Value);
    }

    public static void RemoveTMPListener(this RichDropdown dropdown, Action<int> action) => dropdown.RemoveListener(action);

    public static void RemoveListener(this Toggle toggle, Action<bool> action)
    {
        toggle.ValueChanged.Remove(action);
        toggle.ValueChanged.Raise(toggle.IsOn);
    }

    public static void RemoveListener(this InputField input, Action<string> action)
    {
        input.ValueChanged.Remove(action);
        input.ValueChanged.Raise(input.text);
    }

    internal static void SetGray(this Graphic graphic, bool gray) => graphic.Material = gray ? MaterialMgr.Instance.GetUIGrayMaterial() : null;

    internal static bool IsGray(this Graphic graphic) => graphic.Material == MaterialMgr.Instance.GetUIGrayMaterial();
}
