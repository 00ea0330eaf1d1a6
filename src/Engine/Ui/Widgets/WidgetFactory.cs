using System;

namespace Brimhold.Engine;

/// <summary>Makes complete widgets in one style, for screens that are built by code. Each has a usual size to begin with.</summary>
public static class WidgetFactory
{
    private const int TextSize = 26;
    private const float Height = 64;

    public static readonly Color Ground = new(0.13f, 0.17f, 0.22f);
    public static readonly Color Raised = new(0.22f, 0.29f, 0.37f);
    public static readonly Color Sunken = new(0.08f, 0.11f, 0.15f);
    public static readonly Color Accent = new(0.89f, 0.66f, 0.26f);
    public static readonly Color Ink = new(0.96f, 0.93f, 0.86f);
    public static readonly Color FaintInk = new(0.62f, 0.66f, 0.7f);

    /// <summary>A canvas over the whole screen whose units fit a phone's screen, together with what it needs to take events.</summary>
    public static Canvas Screen(string name, int order = 0)
    {
        var made = new GameObject(name, typeof(RectTransform)) { Layer = Layers.UI };
        var canvas = made.AddComponent<Canvas>();
        canvas.SortingOrder = order;
        var scaler = made.AddComponent<CanvasScaler>();
        scaler.ScaleMode = ScaleMode.ReferenceSize;
        scaler.ScreenMatch = ScreenMatch.Expand;
        made.AddComponent<GraphicRaycaster>();
        if (!EventSystem.Current)
            new GameObject("Events").AddComponent<EventSystem>();
        return canvas;
    }

    public static Image Panel(Transform parent, string name = "Panel") => Box(parent, name, Ground);

    public static Text Label(Transform parent, string text, int size = TextSize, TextAnchor alignment = TextAnchor.MiddleLeft)
    {
        var label = Add<Text>(parent, "Text", 300, Height);
        label.text = text;
        label.FontSize = size;
        label.Alignment = alignment;
        label.Color = Ink;
        label.RaycastTarget = false;
        return label;
    }

    public static Button Button(Transform parent, string text)
    {
        var box = Box(parent, text, Accent, 240, Height);
        var label = Label(box.Transform, text, TextSize, TextAnchor.MiddleCenter);
        label.FontStyle = FontStyle.Bold;
        label.Color = Sunken;
        Stretch(label, 12, 4, 12, 4);
        return box.GameObject.AddComponent<Button>();
    }

    public static Toggle Toggle(Transform parent, string text)
    {
        var toggle = Add<Toggle>(parent, text, 300, Height);
        var box = Box(toggle.Transform, "Box", Sunken);
        Tie(box, new(0, 0.5f), new(0, 0.5f), new(24, 0), new(44, 44));
        var mark = Shape(box.Transform, "Mark", WidgetShapes.CheckMark, Accent);
        Stretch(mark, 2, 2, 2, 2);
        Stretch(Label(toggle.Transform, text), 60, 0, 0, 0);
        // The whole row takes the click, not the small box alone.
        var area = toggle.GameObject.AddComponent<Image>();
        area.Color = Color.Clear;
        toggle.TargetGraphic = box;
        toggle.Mark = mark;
        return toggle;
    }

    public static Slider Slider(Transform parent)
    {
        var slider = Add<Slider>(parent, "Slider", 300, 40);
        var area = slider.GameObject.AddComponent<Image>();
        area.Color = Color.Clear;
        var track = Box(slider.Transform, "Track", Sunken);
        Tie(track, new(0, 0.5f), new(1, 0.5f), default, new(0, 20));
        var fill = Box(track.Transform, "Fill", Accent);
        Stretch(fill, 0, 0, 0, 0);
        var way = Add<RectTransform>(slider.Transform, "Way", 0, 0);
        Stretch(way, 20, 0, 20, 0);
        var handle = Shape(way, "Handle", WidgetShapes.Circle, Ink);
        Stretch(handle, -20, 0, -20, 0);
        slider.Fill = fill.RectTransform;
        slider.Handle = handle.RectTransform;
        slider.TargetGraphic = handle;
        return slider;
    }

    public static ScrollBar ScrollBar(Transform parent, TrackDirection direction = TrackDirection.BottomToTop)
    {
        var track = Box(parent, "Scroll bar", Sunken, 14, 14);
        var handle = Box(track.Transform, "Handle", Raised);
        Stretch(handle, 0, 0, 0, 0);
        var bar = track.GameObject.AddComponent<ScrollBar>();
        bar.Direction = direction;
        bar.Handle = handle.RectTransform;
        bar.TargetGraphic = handle;
        return bar;
    }

    /// <summary>A list that scrolls up and down.</summary>
    /// <param name="arranged">Whether what is put into its content stands there from top to bottom, with its own height.</param>
    public static ScrollView ScrollView(Transform parent, bool arranged = true)
    {
        var view = Scroller(parent);
        if (!arranged)
            return view;
        var list = view.Content!.GameObject.AddComponent<VerticalGroup>();
        list.Spacing = 8;
        list.ChildControlHeight = false;
        list.ChildForceExpandHeight = false;
        list.GameObject.AddComponent<SizeFitter>().VerticalFit = FitMode.PreferredSize;
        return view;
    }

    public static Dropdown Dropdown(Transform parent, params ReadOnlySpan<string> options)
    {
        var box = Box(parent, "Drop-down", Raised, 300, Height);
        var dropdown = box.GameObject.AddComponent<Dropdown>();
        var caption = Label(box.Transform, "");
        Stretch(caption, 18, 0, 60, 0);
        var arrow = Shape(box.Transform, "Arrow", WidgetShapes.ArrowDown, Ink);
        Tie(arrow, new(1, 0.5f), new(1, 0.5f), new(-30, 0), new(32, 32));

        var list = Scroller(box.Transform);
        list.GameObject.Name = "Template";
        list.GetComponent<Image>()!.Color = Raised;
        list.GameObject.SetActive(false);
        var rect = list.RectTransform;
        rect.Pivot = new Vector2(0.5f, 1);
        rect.AnchorMin = default;
        rect.AnchorMax = new Vector2(1, 0);
        rect.AnchoredPosition = new Vector2(0, -4);
        rect.SizeDelta = new Vector2(0, 5 * Height);
        DropdownRow(list.Content!);

        dropdown.Template = rect;
        dropdown.CaptionLabel = caption;
        foreach (var option in options)
            dropdown.Options.Add(new DropdownOption { text = option });
        dropdown.ShowValue();
        return dropdown;
    }

    public static InputField InputField(Transform parent, string placeholder = "")
    {
        var box = Box(parent, "Input field", Sunken, 300, Height);
        var field = box.GameObject.AddComponent<InputField>();
        var hint = Label(box.Transform, placeholder);
        hint.Color = FaintInk;
        Stretch(hint, 18, 6, 18, 6);
        var label = Label(box.Transform, "");
        Stretch(label, 18, 6, 18, 6);
        field.CursorColor = Accent;
        field.Placeholder = hint;
        field.Label = label;
        return field;
    }

    /// <summary>Ties a rectangle to all edges of its parent, at these distances.</summary>
    public static void Stretch(Component element, float left, float bottom, float right, float top)
    {
        var rect = (RectTransform)element.Transform;
        rect.AnchorMin = default;
        rect.AnchorMax = Vector2.One;
        rect.OffsetMin = new Vector2(left, bottom);
        rect.OffsetMax = new Vector2(-right, -top);
    }

    private static ScrollView Scroller(Transform parent)
    {
        var ground = Box(parent, "Scroll view", Sunken, 400, 400);
        var view = ground.GameObject.AddComponent<ScrollView>();
        var window = Add<RectMask>(ground.Transform, "Viewport", 0, 0);
        Stretch(window, 10, 10, 30, 10);
        var content = Add<RectTransform>(window.Transform, "Content", 0, 0);
        content.Pivot = new Vector2(0.5f, 1);
        Tie(content, new(0, 1), Vector2.One, default, default);
        var bar = ScrollBar(ground.Transform);
        Tie(bar, new(1, 0), new(1, 1), new(-15, 0), new(12, -20));
        view.Horizontal = false;
        view.Viewport = window.RectTransform;
        view.Content = content;
        view.VerticalBarVisibility = BarVisibility.AutoHide;
        view.VerticalBar = bar;
        return view;
    }

    private static void DropdownRow(RectTransform content)
    {
        var row = Box(content, "Item", Ink);
        Tie(row, new(0, 1), Vector2.One, default, new(0, Height));
        var item = row.GameObject.AddComponent<DropdownItem>();
        item.Colors = new StateColors
        {
            normal = Clear(0),
            selected = Clear(0),
            highlighted = Clear(0.1f),
            pressed = Clear(0.2f),
        };
        var mark = Shape(row.Transform, "Mark", WidgetShapes.CheckMark, Accent);
        Tie(mark, new(1, 0.5f), new(1, 0.5f), new(-24, 0), new(32, 32));
        var label = Label(row.Transform, "");
        Stretch(label, 10, 0, 44, 0);
        item.Label = label;
        item.Mark = mark;
    }

    private static Color Clear(float alpha) => new(1, 1, 1, alpha);

    private static void Tie(Component element, Vector2 anchorMin, Vector2 anchorMax, Vector2 position, Vector2 size)
    {
        var rect = (RectTransform)element.Transform;
        rect.AnchorMin = anchorMin;
        rect.AnchorMax = anchorMax;
        rect.AnchoredPosition = position;
        rect.SizeDelta = size;
    }

    private static Image Box(Transform parent, string name, Color color, float width = 100, float height = 100)
    {
        var image = Add<Image>(parent, name, width, height);
        image.Sprite = WidgetShapes.Box;
        image.Type = ImageType.Sliced;
        image.Color = color;
        return image;
    }

    private static Image Shape(Transform parent, string name, Sprite sprite, Color color)
    {
        var image = Add<Image>(parent, name, 0, 0);
        image.Sprite = sprite;
        image.PreserveAspect = true;
        image.RaycastTarget = false;
        image.Color = color;
        return image;
    }

    private static T Add<T>(Transform parent, string name, float width, float height) where T : Component
    {
        var made = new GameObject(name, typeof(RectTransform)) { Layer = parent.GameObject.Layer };
        var rect = (RectTransform)made.Transform;
        rect.SetParent(parent, false);
        rect.SizeDelta = new Vector2(width, height);
        return made.GetComponent<T>() ?? made.AddComponent<T>();
    }
}
