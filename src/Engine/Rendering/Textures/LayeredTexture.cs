/*
 * Keeps several pictures of one size and format in main memory and sends them to a single graphics
 * texture. SetLayer fills a layer's array and raises its flag; nothing reaches the graphics card
 * until GlId is read, which makes the texture if need be, sends the waiting layers and then
 * applies filter and wrap. The base class holds this flow, while the array and the cube map supply
 * only the target and the two calls that reserve storage and send one layer. A texture array
 * loaded from storage gets its shape late, in AfterLoad, from the pictures it names.
 */
using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Several pictures of one size and format in one texture.</summary>
public abstract unsafe class LayeredTexture : Texture
{
    private byte[]?[] layers = [];
    /// <summary>
    /// Runs parallel to layers, so Shape replaces both together. True means that the layer was set
    /// after it was last sent.
    /// </summary>
    private bool[] changed = [];
    private GpuHandle? handle;

    private protected LayeredTexture()
    {
    }

    private protected LayeredTexture(int width, int height, int count, TextureFormat format, bool mips) => Shape(width, height, count, format, mips);

    /// <summary>
    /// Drops whatever the layers held. It stands apart from the constructor because a stored array
    /// learns its size only after loading.
    /// </summary>
    private protected void Shape(int width, int height, int count, TextureFormat format, bool mips)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(count, 1);
        (Width, Height, Format, HasMips) = (width, height, format, mips);
        layers = new byte[]?[count];
        changed = new bool[count];
    }

    public TextureFormat Format { get; private set; }

    public bool HasMips { get; private set; }

    private protected int LayerCount => layers.Length;

    internal override uint GlId
    {
        get
        {
            // Has to be known before the handle is replaced, since afterwards the handle is valid
            // and Upload could no longer tell that storage is missing.
            var isNew = handle is not { IsValid: true };
            if (isNew)
            {
                handle = new GpuHandle(GpuKind.Texture);
                // Filter and wrap belong to the graphics texture, so a new one has to be given
                // them again.
                samplingStale = true;
            }
            Upload(isNew);
            if (samplingStale)
                ApplySampling(handle!.Id, HasMips);
            return handle!.Id;
        }
    }

    protected override void OnRelease() => handle?.Free();

    /// <summary>Pixels in the texture's own format, rows from below.</summary>
    private protected void SetLayer(int layer, ReadOnlySpan<byte> pixels)
    {
        // For 4 x 4 pixels of Rgba8 this is 4 * 4 * 4 = 64 bytes. Fewer are refused, and bytes
        // beyond that are ignored.
        var size = Width * Height * Format.PixelSize();
        if (pixels.Length < size)
            throw new ArgumentException($"A layer needs {size} bytes, {pixels.Length} were given", nameof(pixels));
        // The bytes are copied into an array that is kept for the layer's later changes, so the
        // caller may reuse its own buffer.
        pixels[..size].CopyTo(layers[layer] ??= new byte[size]);
        changed[layer] = true;
        // There is no separate Apply step here: each call tells the materials at once.
        Changes++;
    }

    private protected void SetLayer(int layer, Texture2D from)
    {
        // The bytes are taken over without conversion, so the format must agree as well as the
        // size.
        if (from.Width != Width || from.Height != Height || from.Format != Format)
        {
            throw new ArgumentException($"\"{from.Name}\" is {from.Width} x {from.Height} of {from.Format}, the layer is {Width} x {Height} of {Format}",
                nameof(from));
        }
        // Reads the picture's copy in memory, so pixels that were written there but not yet
        // applied come along.
        SetLayer(layer, from.RawPixels);
    }

    /// <summary>A layer that was never set is all zero.</summary>
    private protected ReadOnlySpan<byte> GetLayer(int layer) => layers[layer] ??= new byte[Width * Height * Format.PixelSize()];

    private protected abstract void Allocate(GL gl, InternalFormat inside, PixelFormat layout, PixelType type);

    private protected abstract void Send(GL gl, int layer, PixelFormat layout, PixelType type, void* pixels);

    private void Upload(bool isNew)
    {
        // A new texture goes on even when no flag is set, because its storage must be reserved
        // before it can be used.
        if (!isNew && Array.IndexOf(changed, true) < 0)
            return;
        var gl = Gpu.Gl;
        Gpu.EditTexture(Target, handle!.Id);
        var (inside, layout, type) = Format.ToGl();
        if (isNew)
        {
            // Storage and swizzle stay with the graphics texture, so later uploads only replace
            // pixels.
            Allocate(gl, inside, layout, type);
            Format.ApplySwizzle(gl, Target);
        }
        for (var i = 0; i < layers.Length; i++)
        {
            // A new texture takes each layer that has pixels, even with its flag down, because the
            // flag speaks of the texture before it.
            if (layers[i] is not { } pixels || (!isNew && !changed[i]))
                continue;
            fixed (byte* from = pixels)
                Send(gl, i, layout, type, from);
            changed[i] = false;
        }
        // Comes after the loop because it works from the full-size level of all layers; one
        // changed layer therefore renews the mips of the whole texture.
        if (HasMips)
            gl.GenerateMipmap(Target);
    }
}

/// <summary>Pictures by number, for shaders that choose one for each pixel. Content names the pictures that it is made of.</summary>
public sealed unsafe class TextureArray : LayeredTexture, IStoredHooks
{
    /// <summary>
    /// These fields carry the stored form only. AfterLoad turns them into layers and properties,
    /// and the rest of the class works with those.
    /// </summary>
    [Stored] private Texture2D?[] slices = [];
    [Stored] private TextureFormat format;
    [Stored] private TextureFilter filter = TextureFilter.Linear;
    [Stored] private TextureWrap wrap = TextureWrap.Clamp;
    [Stored] private bool mips;

    public TextureArray(int width, int height, int count, TextureFormat format = TextureFormat.Rgba8, bool mips = false)
        : base(width, height, count, format, mips)
    {
    }

    private TextureArray()
    {
    }

    public int Count => LayerCount;

    internal override TextureTarget Target => TextureTarget.Texture2DArray;

    public void SetSlice(int slice, ReadOnlySpan<byte> pixels) => SetLayer(slice, pixels);

    /// <summary>Copies a texture of the same size and format.</summary>
    public void SetSlice(int slice, Texture2D from) => SetLayer(slice, from);

    /// <summary>The slice's pixels in the texture's own format, rows from below.</summary>
    public ReadOnlySpan<byte> GetSlice(int slice) => GetLayer(slice);

    /// <summary>A picture of its own with the slice's pixels, sampled in the same way.</summary>
    public Texture2D CopySlice(int slice)
    {
        var copy = new Texture2D(Width, Height, Format, HasMips) { Name = Name, Filter = Filter, Wrap = Wrap };
        copy.SetBlock(0, 0, Width, Height, GetLayer(slice));
        copy.Apply();
        return copy;
    }

    protected override EngineObject CloneAsset()
    {
        var copy = new TextureArray(Width, Height, Count, Format, HasMips) { Filter = Filter, Wrap = Wrap };
        // GetSlice gives zeros for a slice that was never set, so the copy ends up with each slice
        // set.
        for (var i = 0; i < Count; i++)
            copy.SetSlice(i, GetSlice(i));
        return copy;
    }

    void IStoredHooks.BeforeSave()
    {
    }

    void IStoredHooks.AfterLoad()
    {
        // The first usable picture decides the size. For an empty slot, a 64 x 64 and a 32 x 32
        // picture the array becomes 64 x 64 with three layers, of which only the second is filled.
        // Without any picture it is 1 x 1, with at least one layer, as Shape refuses zero.
        var first = Array.Find(slices, s => s);
        Shape(first?.Width ?? 1, first?.Height ?? 1, Math.Max(1, slices.Length), format, mips);
        (Filter, Wrap) = (filter, wrap);
        for (var i = 0; i < slices.Length; i++)
        {
            // A slot that fails is logged and left unset, so the pictures after it keep the
            // numbers that shaders use. Another format is no failure, since PixelsAs converts it.
            if (slices[i] is not { destroyed: false } slice)
                EngineLog.Error($"Slice {i} of a texture array has no picture");
            else if (slice.Width != Width || slice.Height != Height)
                EngineLog.Error($"\"{slice.Name}\" is {slice.Width} x {slice.Height}, the texture array's first picture {Width} x {Height}");
            else
                SetLayer(i, slice.PixelsAs(format));
        }
        // The pictures themselves aren't needed any more.
        slices = [];
    }

    /// <summary>
    /// The null pointer reserves room for all layers without sending pixels; the layer count is the
    /// depth of the image.
    /// </summary>
    private protected override void Allocate(GL gl, InternalFormat inside, PixelFormat layout, PixelType type) =>
        gl.TexImage3D(Target, 0, inside, (uint)Width, (uint)Height, (uint)LayerCount, 0, layout, type, null);

    private protected override void Send(GL gl, int layer, PixelFormat layout, PixelType type, void* pixels) =>
        gl.TexSubImage3D(Target, 0, 0, 0, layer, (uint)Width, (uint)Height, 1, layout, type, pixels);
}

/// <summary>
/// The numbers serve both as layer indexes and as offsets from the positive X target, so they must
/// keep OpenGL's order: +X, -X, +Y, -Y, +Z, -Z. Up, for instance, is 2 and lands on +Y.
/// </summary>
public enum CubeFace
{
    Right = 0,
    Left = 1,
    Up = 2,
    Down = 3,
    Forward = 4,
    Back = 5,
}

/// <summary>What is seen from one place in all directions, for reflections.</summary>
public sealed unsafe class CubeMap(int size, TextureFormat format = TextureFormat.Rgba8, bool mips = false) : LayeredTexture(size, size, 6, format, mips)
{
    internal override TextureTarget Target => TextureTarget.TextureCubeMap;

    public void SetFace(CubeFace face, ReadOnlySpan<byte> pixels) => SetLayer((int)face, pixels);

    public void SetFace(CubeFace face, Texture2D from) => SetLayer((int)face, from);

    private protected override void Allocate(GL gl, InternalFormat inside, PixelFormat layout, PixelType type)
    {
        // Each face is an image with a target of its own, unlike the array, where one call
        // reserves all layers.
        for (var face = 0; face < 6; face++)
            gl.TexImage2D(TextureTarget.TextureCubeMapPositiveX + face, 0, inside, (uint)Width, (uint)Height, 0, layout, type, null);
    }

    private protected override void Send(GL gl, int layer, PixelFormat layout, PixelType type, void* pixels) =>
        gl.TexSubImage2D(TextureTarget.TextureCubeMapPositiveX + layer, 0, 0, 0, (uint)Width, (uint)Height, layout, type, pixels);
}
