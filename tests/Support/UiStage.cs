using System.Collections.Generic;

namespace Brimhold.Engine.Tests;

/// <summary>A stage with an overlay canvas in screen pixels, and hands that touch it.</summary>
internal sealed class UiStage : System.IDisposable
{
    private readonly Stage stage;

    public UiStage(int width = 0, int height = 0, string? content = null) : this(new Stage(width, height, content))
    {
    }

    public UiStage(Stage stage)
    {
        this.stage = stage;
        Canvas = MakeCanvas("Canvas", null);
        Events = new GameObject("Events").AddComponent<EventSystem>();
        Frame();
    }

    public Stage Stage => stage;

    public Canvas Canvas { get; }

    public EventSystem Events { get; }

    public void Frame(int count = 1, float delta = 1 / 60f) => stage.Frame(count, delta);

    public static Canvas MakeCanvas(string name, Transform? parent)
    {
        var made = new GameObject(name, typeof(RectTransform)) { Layer = Layers.UI };
        made.Transform.SetParent(parent, false);
        var canvas = made.AddComponent<Canvas>();
        made.AddComponent<GraphicRaycaster>();
        return canvas;
    }

    /// <summary>An element whose rectangle is given in pixels from the parent's lower left.</summary>
    public static T Add<T>(Component parent, string name, float x, float y, float width, float height) where T : Component
    {
        var made = new GameObject(name, typeof(RectTransform)) { Layer = Layers.UI };
        Place((RectTransform)made.Transform, parent.Transform, x, y, width, height);
        return made.GetComponent<T>() ?? made.AddComponent<T>();
    }

    public static void Place(Component element, Transform parent, float x, float y, float width, float height)
    {
        var rect = (RectTransform)element.Transform;
        rect.SetParent(parent, false);
        rect.Pivot = rect.AnchorMin = rect.AnchorMax = default;
        rect.AnchoredPosition = new Vector2(x, y);
        rect.SizeDelta = new Vector2(width, height);
    }

    public void Tap(float x, float y)
    {
        InputQueue.PointerMoved(x, y);
        InputQueue.ButtonDown(0, x, y);
        Frame(2);
        InputQueue.ButtonUp(0, x, y);
        Frame();
    }

    /// <summary>Moves the pressed pointer in equal steps, one for each frame, and lets go at the end if asked to.</summary>
    public void Drag(Vector2 from, Vector2 to, int frames, bool release = true)
    {
        InputQueue.ButtonDown(0, from.x, from.y);
        Frame();
        for (var i = 1; i <= frames; i++)
        {
            var point = Vector2.Lerp(from, to, (float)i / frames);
            InputQueue.PointerMoved(point.x, point.y);
            Frame();
        }
        if (!release)
            return;
        InputQueue.ButtonUp(0, to.x, to.y);
        Frame();
    }

    public void Type(string text)
    {
        InputQueue.Text(text);
        Frame();
    }

    public void Press(KeyCode key, KeyModifiers modifiers = KeyModifiers.None)
    {
        InputQueue.KeyDown(key, modifiers);
        InputQueue.KeyUp(key);
        Frame();
    }

    public void Dispose() => stage.Dispose();
}

/// <summary>Notes every event of its object.</summary>
internal class EventProbe : Behaviour, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick, ISelect, IDeselect, ISubmit, IDrop, IScroll
{
    public static readonly List<string> Calls = [];

    public static string Take()
    {
        var text = string.Join(", ", Calls);
        Calls.Clear();
        return text;
    }

    public void OnPointerEntered(PointerEvent e) => Note("enter");
    public void OnPointerLeft(PointerEvent e) => Note("exit");
    public void OnPressed(PointerEvent e) => Note("down");
    public void OnReleased(PointerEvent e) => Note("up");
    public void OnClicked(PointerEvent e) => Note("click");
    public void OnSelected(EventData e) => Note("select");
    public void OnDeselected(EventData e) => Note("deselect");
    public void OnSubmitted(EventData e) => Note("submit");
    public void OnDropped(PointerEvent e) => Note("drop");
    public void OnScrolled(PointerEvent e) => Note($"scroll {e.Scroll.y}");

    protected void Note(string what) => Calls.Add($"{Name} {what}");
}

internal sealed class DragProbe : EventProbe, IPrepareDrag, IBeginDrag, IDrag, IEndDrag
{
    public void OnDragPrepared(PointerEvent e) => Note("prepare");
    public void OnDragBegan(PointerEvent e) => Note("begin");
    public void OnDragged(PointerEvent e) => Note($"drag {e.Delta.x}");
    public void OnDragEnded(PointerEvent e) => Note("end");
}
