namespace Brimhold.Engine;

/// <summary>
/// Shows what is below its object only where the graphic beside it draws. Up to eight lie within each other:
/// each marks its shape with a bit of its own, where all those above have marked theirs.
/// </summary>
[Needs(typeof(RectTransform))]
public class Mask : Behaviour, IMaterialModifier, IRaycastFilter
{
    [Stored] private bool showGraphic = true;
    private Material? pushMaterial;

    /// <summary>Whether the mask's own graphic is seen.</summary>
    public bool ShowGraphic
    {
        get => showGraphic;
        set
        {
            if (showGraphic == value)
                return;
            showGraphic = value;
            Graphic?.MarkMaterialDirty();
        }
    }

    public RectTransform RectTransform => (RectTransform)Transform;

    public Graphic? Graphic => GetComponent<Graphic>();

    /// <summary>How many masks lie above this one, up to the nearest canvas with an order of its own.</summary>
    public int Depth
    {
        get
        {
            var depth = 0;
            for (var at = Transform; at is not null; at = at.parent)
            {
                if (at is not RectTransform rect)
                    continue;
                if (rect.mask is { } mask && rect.elements is not null && !ReferenceEquals(mask, this))
                    depth++;
                if (rect.canvas is { OverrideSorting: true })
                    break;
            }
            return depth;
        }
    }

    /// <summary>Takes the mark back once everything below has been drawn; null leaves it there.</summary>
    internal Material? PopMaterial { get; private set; }

    public virtual Material? Modify(Material? material)
    {
        var (oldPush, oldPop) = (pushMaterial, PopMaterial);
        pushMaterial = PopMaterial = null;
        var depth = Depth;
        if (depth >= StencilMaterials.MostMasks)
            EngineLog.Error($"\"{Name}\" lies below {depth} masks already and can't mask: the most is {StencilMaterials.MostMasks}");
        else if (material is not null && IsActiveAndEnabled)
        {
            var bit = 1 << depth;
            var above = bit - 1;
            var test = above == 0 ? CompareFunction.Always : CompareFunction.Equal;
            pushMaterial = StencilMaterials.Take(material,
                new StencilValues(bit | above, StencilOperation.Replace, test, above, bit, showGraphic ? 15 : 0));
            PopMaterial = StencilMaterials.Take(material, new StencilValues(above, StencilOperation.Replace, test, above, bit, 0));
        }
        StencilMaterials.Return(oldPush);
        StencilMaterials.Return(oldPop);
        return pushMaterial ?? material;
    }

    /// <summary>How what is drawn below tests for the mark. A mask that marks its shape in another way says so here.</summary>
    /// <param name="masksAbove">Those above the element, this one included.</param>
    protected internal virtual StencilValues TestBelow(int masksAbove) => StencilMaterials.Inside(masksAbove);

    public virtual bool Accepts(Vector2 screenPoint, Camera? camera) =>
        !IsActiveAndEnabled || RectTools.Contains(RectTransform, screenPoint, camera);

    protected internal override void OnSwitchedOn()
    {
        RectTransform.mask = this;
        Changed();
    }

    protected internal override void OnSwitchedOff()
    {
        RectTransform.mask = null;
        StencilMaterials.Return(pushMaterial);
        StencilMaterials.Return(PopMaterial);
        pushMaterial = PopMaterial = null;
        Changed();
    }

    private void Changed()
    {
        Graphic?.MarkMaterialDirty();
        CanvasSystem.TreeChanged(Transform);
    }
}
