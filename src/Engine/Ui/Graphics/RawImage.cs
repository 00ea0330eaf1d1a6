namespace Brimhold.Engine;

/// <summary>Draws any texture, or a part of it, in its rectangle.</summary>
public class RawImage : MaskableGraphic
{
    [Stored] private Texture? texture;
    [Stored] private Rect uvRect = new(0, 0, 1, 1);

    public Texture? Texture { get => texture; set => texture = value; }

    public Rect UvRect { get => uvRect; set => uvRect = value; }
}
