using System;

namespace Brimhold.Engine;

public enum ParticleForm
{
    /// <summary>Pictures that face the camera.</summary>
    Facing = 0,
    /// <summary>Pictures that lie along the particle's way, longer the faster it is.</summary>
    Stretched = 1,
    /// <summary>Pictures that lie on the ground.</summary>
    Flat = 2,
    /// <summary>Pictures that stand upright and turn towards the camera.</summary>
    Upright = 3,
    /// <summary>Small solid things, each turning about an axis of its own.</summary>
    Mesh = 4,
}

/// <summary>Draws the particles of the system on the same object. The second material, if there is one, is for their trails.</summary>
public sealed class ParticleRenderer : Renderer
{
    private static readonly int mainTexture = Shader.PropertyId("_MainTex"), copyColor = Shader.PropertyId("_Color");
    private static Material? usual;

    [Stored] private ParticleForm form;
    /// <summary>How much longer a stretched one gets with each unit of speed.</summary>
    [Stored] private float stretch = 0.1f;
    [Stored] private Mesh? mesh;
    /// <summary>Pictures on the texture, which follow one another over a particle's life.</summary>
    [Stored] private int columns = 1;
    [Stored] private int rows = 1;
    /// <summary>Each particle keeps one of the pictures.</summary>
    [Stored] private bool onePicture;
    /// <summary>Draws the farthest first, for thick smoke. Else it is the oldest.</summary>
    [Stored] private bool sorted;

    private readonly ParticlePainter painter = new();
    private ParticleSystem? system;
    private MaterialBlock? copies;

    public ParticleRenderer() => CastShadows = false;

    /// <summary>A soft white dot.</summary>
    internal static Material DefaultMaterial
    {
        get
        {
            if (usual is { destroyed: false })
                return usual;
            usual = new Material("Effects/Particle") { Name = "Particle", Flags = ObjectFlags.KeepWhenUnused };
            usual.SetTexture(mainTexture, MakeDot());
            return usual;
        }
    }

    public ParticleForm Form { get => form; set => form = value; }

    public float Stretch { get => stretch; set => stretch = value; }

    public Mesh? Mesh { get => mesh; set => mesh = value; }

    /// <summary>It may be added after the renderer.</summary>
    private ParticleSystem? System => system is { destroyed: false } ? system : system = GetComponent<ParticleSystem>();

    internal void ParticlesMoved() => PlacementChanged(Transform);

    protected internal override void OnSwitchedOn()
    {
        if (!SharedMaterial)
            SharedMaterial = DefaultMaterial;
        base.OnSwitchedOn();
    }

    private protected override Bounds ComputeBounds()
    {
        if (System is not { Particles.Count: > 0 } shown)
            return new Bounds(Transform.Position, default);
        var (min, max) = shown.Particles.Extent();
        var margin = shown.Margin(form == ParticleForm.Stretched ? stretch : 0);
        var reach = new Vector3(margin, margin, margin);
        var box = Bounds.MinMax(min - reach, max + reach);
        return shown.InWorld ? box : box.Transformed(Transform.LocalToWorld);
    }

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        if (System is not { Particles.Count: > 0 } shown)
            return;
        if (shown.Trails)
            CollectTrails(shown, camera, list, distance);
        if (MaterialAt(0) is not { } material)
            return;
        painter.Begin(shown, camera, sorted);
        if (form == ParticleForm.Mesh)
        {
            CollectMeshes(list, material, distance);
            return;
        }
        var part = QuadStream.Write(shown.Particles.Count, out var corners);
        var look = new ParticleLook(form, stretch, columns, rows, onePicture);
        QuadStream.Shorten(painter.WriteQuads(look, corners));
        Add(list, material, QuadStream.Quads, part, Matrix4x4.Identity, distance);
    }

    private void CollectMeshes(DrawList list, Material material, float distance)
    {
        if (!mesh)
            return;
        var first = Copies.Reserve(painter.Count, out var places);
        var colors = painter.WritePlaces(places);
        if (colors.IsEmpty)
            return;
        ref var item = ref Add(list, material, mesh, 0, Matrix4x4.Identity, distance);
        (item.FirstCopy, item.CopyCount) = (first, colors.Length);
        // Shaders that give each copy a colour of its own find it here.
        copies ??= new MaterialBlock();
        GetBlock(copies);
        copies.SetVectors(copyColor, colors);
        item.Block = copies;
    }

    private void CollectTrails(ParticleSystem shown, Camera camera, DrawList list, float distance)
    {
        if ((MaterialAt(1) ?? MaterialAt(0)) is not { } material)
            return;
        var part = QuadStream.Write(shown.Particles.Count * ParticleTracks.Length, out var corners);
        QuadStream.Shorten(ParticlePainter.WriteTrails(shown, camera, corners));
        Add(list, material, QuadStream.Quads, part, Matrix4x4.Identity, distance);
    }

    private static Texture2D MakeDot()
    {
        const int size = 64;
        var dot = new Texture2D(size, size) { Name = "Dot", Flags = ObjectFlags.KeepWhenUnused };
        var pixels = new Color32[size * size];
        for (var i = 0; i < pixels.Length; i++)
        {
            var from = new Vector2(i % size - size / 2f + 0.5f, i / size - size / 2f + 0.5f) / (size / 2f);
            var light = Math.Clamp(1 - from.Length, 0, 1);
            pixels[i] = new Color32(255, 255, 255, (byte)(255 * light * light * (3 - 2 * light)));
        }
        dot.SetPixels32(pixels);
        dot.Apply();
        return dot;
    }
}
