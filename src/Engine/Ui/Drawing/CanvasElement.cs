using System;

namespace Brimhold.Engine;

/// <summary>How an element that is neither turned nor scaled meets the pixels of the screen.</summary>
internal enum PixelFit
{
    /// <summary>The edges of its rectangle lie on whole pixels.</summary>
    Edges,
    /// <summary>Its pivot does, and its size stays: glyphs are made for whole pixels already.</summary>
    Pivot,
}

/// <summary>
/// What one graphic draws: its mesh in its own space, and what the canvas needs to know to draw it.
/// The canvas's copy is made anew only when the mesh, the place or the colour has changed.
/// </summary>
internal sealed class CanvasElement(Component owner) : IPlacementListener
{
    public readonly RectTransform Transform = (RectTransform)owner.Transform;
    public readonly Graphic? Graphic = owner as Graphic;
    public readonly IClippable? Clippable = owner as IClippable;

    /// <summary>The next element on the same object.</summary>
    public CanvasElement? Next;

    private Vector2? place;
    private int movedAt = -10;

    // Set by the owner.
    public DrawVertex[] Vertices = [];
    /// <summary>null while no vertex has more than position, colour and the first texture coordinates.</summary>
    public DrawVertexExtra[]? Extras;
    public int VertexCount;
    public int[] Indices = [];
    public MeshBuilder.Run[] Runs = [];
    public int RunCount;
    public Material? Material;
    public Texture? Texture;
    /// <summary>A mask's mesh is drawn once more with it, after everything below the mask.</summary>
    public Material? PopMaterial;
    public PixelFit Fit;
    /// <summary>At alpha 0 it needn't be drawn at all. Masks and effects may still do something then.</summary>
    public bool MayVanish = true;
    public Color Tint = Color.White;

    // Set by the layer when it walks its tree.
    public CanvasLayer? Layer;
    public int Visit;
    public float InheritedAlpha = 1;
    public int MaskDepth;
    public RectMask? ClipOwner;
    public int ClipStamp;

    public bool IsClipped;
    public Box Clip;
    public Vector2 ClipSoftness;

    // The layer's copy.
    public bool BakeQueued;
    public bool MeshChanged;
    /// <summary>It has moved in this frame and in the one before.</summary>
    public bool Glides;
    public int Slot;
    public int SlotSize;
    /// <summary>What it covers, in the space of the root canvas.</summary>
    public Box Bounds;
    /// <summary>false when it leaves the canvas's plane: then no box tells what it covers.</summary>
    public bool IsFlat;
    public bool IsSeen;
    /// <summary>Within these bounds the batches stay right.</summary>
    public Box BatchedBounds;
    /// <summary>-1 while it is in no batch.</summary>
    public int FirstPiece = -1;

    /// <summary>The part of the canvas that it may change.</summary>
    public Box Cover => CoverWithin(0);

    /// <summary>The same for wherever it goes within some distance.</summary>
    public Box CoverWithin(float distance)
    {
        if (!IsFlat)
            return Box.Everywhere;
        var box = new Box(Bounds.Left - distance, Bounds.Bottom - distance, Bounds.Right + distance, Bounds.Top + distance);
        return IsClipped ? box.Intersect(Clip) : box;
    }

    public Texture TextureOf(int run) => Runs[run].Texture ?? Texture ?? Texture2D.White;

    public void NotePlace(Vector2 now)
    {
        var frame = Time.FrameCount;
        var before = movedAt;
        if (place is null || (now - place.Value).SqrLength > 1e-4f)
        {
            if (place is not null)
                movedAt = frame;
            place = now;
        }
        Glides = movedAt == frame && before >= frame - 1;
    }

    void IPlacementListener.PlacementChanged(Transform moved) => Layer?.QueueBake(this);

    public void SetMesh(MeshBuilder builder)
    {
        var source = builder.Vertices;
        VertexCount = source.Length;
        if (Vertices.Length < source.Length)
            Vertices = new DrawVertex[source.Length];
        var extra = false;
        for (var i = 0; i < source.Length; i++)
        {
            ref readonly var from = ref source[i];
            Vertices[i] = new DrawVertex { Position = from.Position, Color = from.Color, Uv = from.Uv0 };
            extra |= DrawVertexExtra.IsNeeded(from);
        }
        SetExtras(extra ? source : default);

        if (Indices.Length < builder.IndexCount)
            Indices = new int[builder.IndexCount];
        builder.Indices.CopyTo(Indices);
        var runs = builder.Runs;
        if (Runs.Length < runs.Count)
            Runs = new MeshBuilder.Run[runs.Count];
        runs.CopyTo(Runs);
        RunCount = runs.Count;
        MeshChanged = true;
        Layer?.QueueBake(this);
    }

    public void SetClip(Box clip, bool valid)
    {
        if (IsClipped == valid && (!valid || Clip.Equals(clip)))
            return;
        IsClipped = valid;
        Clip = clip;
        Layer?.LookChanged(this);
    }

    public void SetSoftness(Vector2 softness)
    {
        if (ClipSoftness.Equals(softness))
            return;
        ClipSoftness = softness;
        Layer?.LookChanged(this);
    }

    /// <summary>Writes the copy that is drawn and measures it.</summary>
    /// <returns>false when all of it is transparent.</returns>
    public bool Bake(in Matrix4x4 toCanvas, Span<DrawVertex> target)
    {
        var bounds = Box.Empty;
        float depth = 0;
        var alpha = 0;
        var plain = Tint == Color.White && InheritedAlpha >= 1;
        // In 1/256, so that 1 leaves a byte as it is.
        int red = Share(Tint.r), green = Share(Tint.g), blue = Share(Tint.b), opacity = Share(Tint.a * InheritedAlpha);
        for (var i = 0; i < target.Length; i++)
        {
            ref readonly var from = ref Vertices[i];
            ref var to = ref target[i];
            var position = toCanvas.MultiplyPoint3x4(from.Position);
            var color = from.Color;
            if (!plain)
                color = new Color32((byte)(color.r * red >> 8), (byte)(color.g * green >> 8), (byte)(color.b * blue >> 8), (byte)(color.a * opacity >> 8));
            to.Position = position;
            to.Color = color;
            to.Uv = from.Uv;
            alpha |= color.a;
            bounds.Left = Math.Min(bounds.Left, position.x);
            bounds.Right = Math.Max(bounds.Right, position.x);
            bounds.Bottom = Math.Min(bounds.Bottom, position.y);
            bounds.Top = Math.Max(bounds.Top, position.y);
            depth = Math.Max(depth, Math.Abs(position.z));
        }
        Bounds = bounds;
        IsFlat = depth < 0.01f;
        return alpha > 0;
    }

    private static int Share(float value) => (int)(Maths.Clamp01(value) * 256 + 0.5f);

    private void SetExtras(ReadOnlySpan<UiVertex> source)
    {
        if (source.IsEmpty)
        {
            Extras = null;
            return;
        }
        if (Extras is null || Extras.Length < source.Length)
            Extras = new DrawVertexExtra[source.Length];
        for (var i = 0; i < source.Length; i++)
            Extras[i] = new DrawVertexExtra(source[i]);
    }
}
