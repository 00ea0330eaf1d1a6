using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>One choice of a drop-down list.</summary>
public sealed class DropdownOption
{
    public string text = "";
    public Sprite? image;
}

/// <summary>
/// Shows the chosen one of several options and, after a click, a list of all. The list is a copy of <see cref="Template"/>,
/// a scroll view with one <see cref="DropdownItem"/> in its content; the drop-down stacks the rows itself.
/// </summary>
public class Dropdown : Selectable, IPointerClick, ISubmit, ICancel
{
    private const int ListOrder = 32000;

    [Stored] private RectTransform? template;
    [Stored] private TextGraphic? captionLabel;
    [Stored] private Image? captionImage;
    [Stored] private List<DropdownOption> options = [];
    [Stored] private int value;

    private GameObject? list;
    private GameObject? blocker;

    /// <summary>The index of the chosen option; raised inside the set, and only on a real change.</summary>
    public UiEvent<int> ValueChanged { get; } = new();

    /// <summary>The list as it will open; inactive.</summary>
    public RectTransform? Template { get => template; set => template = value; }

    public TextGraphic? CaptionLabel
    {
        get => captionLabel;
        set
        {
            captionLabel = value;
            ShowValue();
        }
    }

    public Image? CaptionImage
    {
        get => captionImage;
        set
        {
            captionImage = value;
            ShowValue();
        }
    }

    /// <summary>After changes in the list itself call <see cref="ShowValue"/>.</summary>
    public List<DropdownOption> Options
    {
        get => options;
        set
        {
            options = value;
            ShowValue();
        }
    }

    public int Value { get => value; set => Set(value, true); }

    public bool IsOpen => list;

    public void AddOptions(IEnumerable<string> texts)
    {
        foreach (var text in texts)
            options.Add(new DropdownOption { text = text });
        ShowValue();
    }

    public void ClearOptions()
    {
        options.Clear();
        value = 0;
        ShowValue();
    }

    /// <summary>Changes the value and what is seen of it, without an event.</summary>
    public void SetSilently(int value) => Set(value, false);

    /// <summary>Brings the caption up to date with the options.</summary>
    public void ShowValue()
    {
        var option = value >= 0 && value < options.Count ? options[value] : null;
        if (captionLabel)
            captionLabel.text = option?.text ?? "";
        if (!captionImage)
            return;
        captionImage.Sprite = option?.image;
        captionImage.enabled = option?.image;
    }

    public void Open()
    {
        if (list || !template || !IsActiveAndEnabled || !IsInteractable() || GetComponentInParent<Canvas>() is not { } canvas)
            return;
        list = Copy(template.GameObject, template.Parent);
        list.Name = "List";
        var rect = (RectTransform)list.Transform;
        if (!FillList(list))
        {
            DestroyNow(list);
            return;
        }
        list.SetActive(true);
        PutOnTop(list, canvas, ListOrder);
        KeepInside(rect, canvas.RootCanvas.RectTransform);
        if (options.Count > 1 && list.GetComponent<ScrollView>() is { } scroll)
            scroll.VerticalPosition = 1 - value / (options.Count - 1f);
        blocker = CreateBlocker(canvas.RootCanvas);
    }

    public void Close()
    {
        if (!list)
            return;
        Destroy(list);
        list = null;
        if (blocker)
            DestroyBlocker(blocker);
        blocker = null;
        if (IsActiveAndEnabled)
            Select();
    }

    public virtual void OnClicked(PointerEvent e)
    {
        if (e.Button == 0)
            Open();
    }

    public virtual void OnSubmitted(EventData e) => Open();

    public virtual void OnCancelled(EventData e)
    {
        if (IsOpen)
            Input.UseKey(KeyCode.Escape);
        Close();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (template)
            template.GameObject.SetActive(false);
        ShowValue();
    }

    protected internal override void OnDisable()
    {
        Close();
        base.OnDisable();
    }

    /// <summary>Covers the screen below the open list, so that a click elsewhere only closes it.</summary>
    protected virtual GameObject CreateBlocker(Canvas root)
    {
        var made = new GameObject("Blocker", typeof(RectTransform)) { Layer = root.GameObject.Layer };
        var rect = (RectTransform)made.Transform;
        rect.SetParent(root.Transform, false);
        rect.AnchorMin = default;
        rect.AnchorMax = Vector2.One;
        rect.OffsetMin = rect.OffsetMax = default;
        PutOnTop(made, root, ListOrder - 1);
        made.AddComponent<Image>().Color = Color.Clear;
        var button = made.AddComponent<Button>();
        button.Transition = StateTransition.None;
        button.Clicked.Add(Close);
        return made;
    }

    protected virtual void DestroyBlocker(GameObject blocker) => Destroy(blocker);

    private void Set(int wanted, bool tell)
    {
        wanted = Math.Clamp(wanted, 0, Math.Max(0, options.Count - 1));
        var changed = wanted != value;
        value = wanted;
        ShowValue();
        if (changed && tell)
            ValueChanged.Raise(wanted);
    }

    private bool FillList(GameObject target)
    {
        var sample = target.GetComponentInChildren<DropdownItem>(true);
        if (!sample || sample.Transform.Parent is not RectTransform content)
        {
            EngineLog.Error($"The list of the drop-down \"{Name}\" has no item to copy");
            return false;
        }
        var height = sample.RectTransform.Rect.height;
        for (var i = 0; i < options.Count; i++)
        {
            var item = Copy(sample, content);
            item.GameObject.Name = $"Item {i}: {options[i].text}";
            item.GameObject.SetActive(true);
            item.Show(options[i], i == value);
            item.RectTransform.PlaceByEdge(RectEdge.Top, i * height, height);
            var index = i;
            item.Clicked.Add(() => Choose(index));
        }
        DestroyNow(sample.GameObject);
        content.SetSize(RectAxis.Vertical, options.Count * height);
        var rect = (RectTransform)target.Transform;
        var edges = rect.Rect.height - (target.GetComponent<ScrollView>()?.Viewport.Rect.height ?? rect.Rect.height);
        rect.SetSize(RectAxis.Vertical, Math.Min(rect.Rect.height, options.Count * height + edges));
        return true;
    }

    private void Choose(int index)
    {
        Close();
        Value = index;
    }

    private static void PutOnTop(GameObject target, Canvas near, int order)
    {
        var canvas = target.GetComponent<Canvas>() ?? target.AddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingLayer = near.RootCanvas.SortingLayer;
        canvas.SortingOrder = order;
        if (!target.GetComponent<GraphicRaycaster>())
            target.AddComponent<GraphicRaycaster>();
    }

    /// <summary>A list that would leave the canvas at the bottom opens upwards, if there is room.</summary>
    private void KeepInside(RectTransform rect, RectTransform root)
    {
        var (bottom, top) = HeightsIn(root, rect);
        var step = HeightsIn(root, RectTransform).Top - bottom;
        if (bottom < root.Rect.YMin && top + step <= root.Rect.YMax)
            rect.Position += root.TransformVector(new Vector3(0, step, 0));
    }

    private static (float Bottom, float Top) HeightsIn(RectTransform root, RectTransform rect)
    {
        var own = rect.Rect;
        return (root.InverseTransformPoint(rect.TransformPoint(new Vector3(0, own.YMin, 0))).y,
            root.InverseTransformPoint(rect.TransformPoint(new Vector3(0, own.YMax, 0))).y);
    }
}

/// <summary>A drop-down list whose labels are rich texts.</summary>
public class RichDropdown : Dropdown;
