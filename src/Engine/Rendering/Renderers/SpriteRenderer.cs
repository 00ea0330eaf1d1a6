/*
 * Shows a sprite as a single quad, in a mesh that this renderer makes and destroys itself.
 * Switching on and changes to the sprite, colour or flips run Build, which rewrites corners,
 * texture coordinates and tint and puts the sprite's texture into the material block, so the
 * material can stay shared. Culling and drawing only read that mesh.
 */
namespace Brimhold.Engine;

/// <summary>Stands a sprite in the world, seen from both sides. The sprite's pivot is the object's place.</summary>
public sealed class SpriteRenderer : Renderer
{
    private static readonly int mainTexture = Shader.PropertyId("_MainTex");

    [Stored] private Sprite? sprite;
    [Stored] private Color color = Color.White;
    [Stored] private bool flipX;
    [Stored] private bool flipY;
    private Mesh? mesh;

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value))
                return;
            sprite = value;
            Build();
        }
    }

    public Color Color
    {
        get => color;
        set
        {
            color = value;
            Build();
        }
    }

    /// <summary>Mirrors left and right about the pivot.</summary>
    public bool FlipX
    {
        get => flipX;
        set
        {
            if (flipX == value)
                return;
            flipX = value;
            Build();
        }
    }

    public bool FlipY
    {
        get => flipY;
        set
        {
            if (flipY == value)
                return;
            flipY = value;
            Build();
        }
    }

    protected internal override void OnSwitchedOn()
    {
        if (!SharedMaterial)
            SharedMaterial = Canvas.DefaultMaterial;
        // The mesh is not stored, so it is built here from the stored fields; the base call then
        // queues the box.
        Build();
        base.OnSwitchedOn();
    }

    protected override void OnRelease()
    {
        DestroyNow(mesh);
        base.OnRelease();
    }

    /// <summary>
    /// The mesh outlives a sprite set to null, so both are tested; without them the box shrinks to
    /// a point.
    /// </summary>
    private protected override Bounds ComputeBounds() =>
        sprite && mesh ? mesh.Bounds.Transformed(Transform.LocalToWorld) : new Bounds(Transform.Position, default);

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        if (sprite && mesh)
            Add(list, mesh, Transform.LocalToWorld, distance);
    }

    private void Build()
    {
        // Comes before the early return so that removing the sprite also renews the box, which is
        // computed later, from the new corners.
        PlacementChanged(Transform);
        if (!sprite)
            return;
        if (!mesh)
        {
            mesh = new Mesh { Name = "Sprite" };
            mesh.SetPositions(new Vector3[4]);
            mesh.SetTriangles([0, 1, 2, 2, 3, 0]);
        }
        // 64 pixels at 32 per unit give x = 2; pivot 0.25 puts the edges at -0.5 and 1.5, or
        // flipped at 0.5 and -1.5.
        var x = sprite.Rect.width / sprite.PixelsPerUnit * (flipX ? -1 : 1);
        var y = sprite.Rect.height / sprite.PixelsPerUnit * (flipY ? -1 : 1);
        var (left, bottom) = (-sprite.Pivot.x * x, -sprite.Pivot.y * y);
        mesh.SetPositions([new(left, bottom, 0), new(left, bottom + y, 0), new(left + x, bottom + y, 0), new(left + x, bottom, 0)]);
        var uv = sprite.OuterUv;
        mesh.SetUvs(0, [new Vector2(uv.x, uv.y), new Vector2(uv.x, uv.w), new Vector2(uv.z, uv.w), new Vector2(uv.z, uv.y)]);
        Color32 tint = color;
        mesh.SetColors([tint, tint, tint, tint]);

        // SetBlock replaces all overrides, so the present ones are read first and kept.
        var block = new MaterialBlock();
        GetBlock(block);
        block.SetTexture(mainTexture, sprite.Texture);
        SetBlock(block);
    }
}
