/*
 * Stretches a texture, or white without one, over the element's rectangle as a single quad; the
 * setters mark only the material or the vertices as outdated, and BuildMesh reads the current
 * state.
 */
namespace Brimhold.Engine;

/// <summary>Draws any texture, or a part of it, in its rectangle.</summary>
public class RawImage : MaskableGraphic
{
    [Stored] private Texture? texture;
    [Stored] private Rect uvRect = new(0, 0, 1, 1);

    public Texture? Texture
    {
        get => texture;
        set
        {
            if (ReferenceEquals(texture, value))
                return;
            texture = value;
            // The vertices hold fractions of the texture, not pixels, so they stay valid for a new
            // one.
            MarkMaterialDirty();
        }
    }

    /// <summary>The part of the texture that is shown, (0, 0, 1, 1) being all of it.</summary>
    public Rect UvRect
    {
        get => uvRect;
        set
        {
            if (uvRect.Equals(value))
                return;
            uvRect = value;
            MarkVerticesDirty();
        }
    }

    public override Texture MainTexture => texture ? texture : Texture2D.White;

    public override void SetNativeSize()
    {
        if (!texture)
            return;
        RectTransform.AnchorMax = RectTransform.AnchorMin;
        // Counts only the part shown: a 256 by 128 texture with a uvRect 0.5 wide and 1 high gives
        // 128 by 128.
        RectTransform.SizeDelta = new Vector2(texture.Width * uvRect.width, texture.Height * uvRect.height);
    }

    protected override void BuildMesh(MeshBuilder builder) =>
        builder.AddQuad(RectTransform.Rect, Color, new Vector4(uvRect.XMin, uvRect.YMin, uvRect.XMax, uvRect.YMax));
}
