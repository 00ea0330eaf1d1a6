namespace Brimhold.Engine;

/// <summary>Shows what is below its object only where the graphic beside it draws. Up to eight lie within each other.</summary>
public class Mask : Behaviour, IMaterialModifier
{
    [Stored] private bool showGraphic = true;

    /// <summary>Whether the mask's own graphic is seen.</summary>
    public bool ShowGraphic { get => showGraphic; set => showGraphic = value; }

    public RectTransform RectTransform => (RectTransform)Transform;

    public virtual Material? Modify(Material? material) => material;
}
