using System;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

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
    private float scale = 1;

    /// <summary>How much larger than its canvas says it stands on the screen; at least 1.</summary>
    public float Enlarged { get; private set; } = 1;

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
        var box = distance > 0 ? Bounds.Grow(distance) : Bounds;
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

    /// <summary>
    /// Has glyphs made for the size at which the element rests. A panel that grows keeps those that it has, else each frame would need new ones.
    /// </summary>
    /// <returns>Whether the scale has changed since the last call, so that another look is due.</returns>
    public bool NoteScale(in Matrix4x4 toCanvas)
    {
        var now = new Vector3(toCanvas.m01, toCanvas.m11, toCanvas.m21).Length;
        var changes = Math.Abs(now - scale) > 1e-4f * scale;
        scale = now;
        var wanted = now > 1 + 1e-3f ? now : 1;
        if (changes || Math.Abs(wanted - Enlarged) <= 1e-3f)
            return changes;
        Enlarged = wanted;
        Graphic?.MarkVerticesDirty();
        return false;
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
        Vector128<float> right = Vector128.LoadUnsafe(in toCanvas.m00), up = Vector128.LoadUnsafe(in toCanvas.m01);
        Vector128<float> forward = Vector128.LoadUnsafe(in toCanvas.m02), origin = Vector128.LoadUnsafe(in toCanvas.m03);
        var min = Vector128.Create(float.PositiveInfinity);
        var max = -min;
        var colors = 0u;
        var tints = Tint != Color.White || InheritedAlpha < 1;
        // In 1/256, so that 1 leaves a byte as it is.
        uint red = Share(Tint.r), green = Share(Tint.g), blue = Share(Tint.b), alpha = Share(Tint.a * InheritedAlpha);
        for (var i = 0; i < target.Length; i++)
        {
            ref readonly var from = ref Vertices[i];
            var place = right * from.Position.x + up * from.Position.y + forward * from.Position.z + origin;
            min = Vector128.Min(min, place);
            max = Vector128.Max(max, place);
            var color = Unsafe.BitCast<Color32, uint>(from.Color);
            if (tints)
            {
                color = (color & 0xFF) * red >> 8 | ((color >> 8 & 0xFF) * green >> 8) << 8
                    | ((color >> 16 & 0xFF) * blue >> 8) << 16 | ((color >> 24) * alpha >> 8) << 24;
            }
            colors |= color;
            // Position and colour lie together in the vertex and are written in one go.
            place.AsUInt32().WithElement(3, color).StoreUnsafe(ref Unsafe.As<DrawVertex, uint>(ref target[i]));
            target[i].Uv = from.Uv;
        }
        Bounds = new Box(min[0], min[1], max[0], max[1]);
        IsFlat = min[2] > -0.01f && max[2] < 0.01f;
        return colors >> 24 > 0;
    }

    private static uint Share(float value) => (uint)(Maths.Clamp01(value) * 256 + 0.5f);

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
