using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Clips what is below its object to its rectangle. Cheaper than a <see cref="Mask"/>, and with soft edges if wanted.</summary>
[Needs(typeof(RectTransform))]
public class RectMask : Behaviour, IRaycastFilter, IPlacementListener
{
    private static int stamps;

    [Stored] private Vector4 padding;
    [Stored] private Vector2 softness;

    private readonly List<IClippable> others = [];

    /// <summary>Moves the edges inwards: left, bottom, right, top.</summary>
    public Vector4 Padding
    {
        get => padding;
        set
        {
            padding = value;
            MarkDirty();
        }
    }

    /// <summary>How far the picture fades out before the edges, in both directions.</summary>
    public Vector2 Softness
    {
        get => softness;
        set
        {
            softness = value;
            Stamp = 0;
            MarkDirty();
        }
    }

    public RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>The next one above that clips this one, too.</summary>
    internal RectMask? Outer { get; set; }

    /// <summary>What is left to see, in the space of the root canvas.</summary>
    internal Box Area { get; private set; }

    /// <summary>Changes with the area; never 0 once there is one.</summary>
    internal int Stamp { get; private set; }

    /// <summary>Also tells the rectangle to something that isn't found as a graphic below.</summary>
    public void Add(IClippable clippable)
    {
        if (others.Contains(clippable))
            return;
        others.Add(clippable);
        if (Stamp != 0)
            Tell(clippable);
    }

    public void Remove(IClippable clippable)
    {
        if (others.Remove(clippable))
            clippable.SetClipRect(default, false);
    }

    public virtual bool Accepts(Vector2 screenPoint, Camera? camera) =>
        !IsActiveAndEnabled || RectTools.Contains(RectTransform, screenPoint, camera);

    protected internal override void OnSwitchedOn()
    {
        RectTransform.clip = this;
        RectTransform.AddPlacementListener(this);
        CanvasSystem.TreeChanged(Transform);
    }

    protected internal override void OnSwitchedOff()
    {
        RectTransform.clip = null;
        RectTransform.RemovePlacementListener(this);
        CanvasSystem.TreeChanged(Transform);
        Stamp = 0;
        foreach (var clippable in others)
            clippable.SetClipRect(default, false);
    }

    void IPlacementListener.PlacementChanged(Transform transform) => MarkDirty();

    internal void MarkDirty() => CanvasSystem.LayerOf(Transform)?.ClipsChanged();

    internal void UpdateArea(in Matrix4x4 toCanvas)
    {
        var rect = RectTransform.Rect;
        rect = Rect.MinMax(rect.XMin + padding.x, rect.YMin + padding.y, rect.XMax - padding.z, rect.YMax - padding.w);
        var matrix = toCanvas * Transform.LocalToWorld;
        var area = Box.Empty;
        Enclose(new Vector3(rect.XMin, rect.YMin, 0));
        Enclose(new Vector3(rect.XMin, rect.YMax, 0));
        Enclose(new Vector3(rect.XMax, rect.YMin, 0));
        Enclose(new Vector3(rect.XMax, rect.YMax, 0));
        if (Outer is not null)
            area = area.Intersect(Outer.Area);
        if (Stamp != 0 && area.Equals(Area))
            return;
        Area = area;
        Stamp = ++stamps;
        foreach (var clippable in others)
            Tell(clippable);

        void Enclose(Vector3 corner)
        {
            var point = matrix.MultiplyPoint3x4(corner);
            area = area.Add(point.x, point.y);
        }
    }

    private void Tell(IClippable clippable)
    {
        clippable.SetClipSoftness(softness);
        clippable.SetClipRect(Area.ToRect(), true);
    }
}
