namespace Brimhold.Engine;

/// <summary>Clips what is below its object to its rectangle. Cheaper than a <see cref="Mask"/>, and with soft edges if wanted.</summary>
[Needs(typeof(RectTransform))]
public class RectMask : Behaviour
{
    [Stored] private Vector4 padding;
    [Stored] private Vector2 softness;

    /// <summary>Moves the edges inwards: left, bottom, right, top.</summary>
    public Vector4 Padding { get => padding; set => padding = value; }

    /// <summary>How far the picture fades out before the edges, in both directions.</summary>
    public Vector2 Softness { get => softness; set => softness = value; }

    public RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>Clips something that isn't found as a graphic below.</summary>
    public void Add(IClippable clippable)
    {
    }

    public void Remove(IClippable clippable)
    {
    }
}
