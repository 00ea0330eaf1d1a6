/*
 * Keeps a picture's pixels in a byte array and brings them to the graphics card in two steps.
 * Writing methods widen the changed area, Apply moves that area to pending and raises Changes, and
 * the next read of GlId uploads it. Where size, format or the graphics texture itself is new, the
 * reshaped flag has the whole array sent instead. LoadImage and Adopt exchange the array, and
 * PixelsAs and RawPixels give it to other textures.
 */
using System;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// A picture made by code or decoded from a file. Rows run from the lower left.
/// Pixels are written to a copy in memory; <see cref="Apply"/> sends what has changed to the graphics card.
/// </summary>
public sealed unsafe class Texture2D : Texture
{
    /// <summary>
    /// Holds Width * Height * PixelSize bytes, lowest row first. Upload reads it through a raw
    /// pointer, so length, size and format must change together.
    /// </summary>
    private byte[] pixels;
    private GpuHandle? handle;
    /// <summary>
    /// The first covers what was written since the last Apply, the second what was applied but not
    /// yet uploaded.
    /// </summary>
    private Area changed, pending;
    /// <summary>
    /// True when the graphics texture has no storage of the present size and format.
    /// </summary>
    private bool reshaped = true;

    public Texture2D(int width, int height, TextureFormat format = TextureFormat.Rgba8, bool mips = false)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        Width = width;
        Height = height;
        Format = format;
        HasMips = mips;
        // Without the check, 32768 x 32768 pixels of four bytes would wrap round to a length of 0;
        // now this throws.
        pixels = new byte[checked(width * height * PixelSize)];
    }

    public static Texture2D White { get; } = Plain("White", new Color32(255, 255, 255, 255));

    public static Texture2D Black { get; } = Plain("Black", new Color32(0, 0, 0, 255));

    public static Texture2D Grey { get; } = Plain("Grey", new Color32(128, 128, 128, 255));

    /// <summary>Fully transparent.</summary>
    public static Texture2D Clear { get; } = Plain("Clear", new Color32(0, 0, 0, 0));

    /// <summary>A normal map without any relief.</summary>
    public static Texture2D Flat { get; } = Plain("Flat", new Color32(128, 128, 255, 255));

    public TextureFormat Format { get; private set; }

    public bool HasMips { get; }

    private int PixelSize => Format.PixelSize();

    internal override TextureTarget Target => TextureTarget.Texture2D;

    internal override uint GlId
    {
        get
        {
            if (handle is not { IsValid: true })
            {
                handle = new GpuHandle(GpuKind.Texture);
                // The new texture has neither storage nor sampling, so even a picture without
                // pending changes is sent in full.
                reshaped = samplingStale = true;
            }
            if (reshaped || !pending.IsEmpty)
                Upload();
            if (samplingStale)
                ApplySampling(handle.Id, HasMips);
            return handle.Id;
        }
    }

    /// <summary>Decodes a picture file; the texture takes its size.</summary>
    /// <returns>false when the bytes are no picture; the texture then stays as it was.</returns>
    public bool LoadImage(ReadOnlySpan<byte> file)
    {
        // Decoding comes before any field is touched, which is what leaves the texture intact on
        // failure.
        if (PictureFile.Decode(file) is not { } picture)
            return false;
        pixels = picture.Pixels;
        Width = picture.Width;
        Height = picture.Height;
        Format = TextureFormat.Rgba8;
        // Edits not yet applied belonged to the old array and have gone with it.
        changed = default;
        Reshape();
        return true;
    }

    public void SetPixels32(ReadOnlySpan<Color32> colors) => SetPixels32(0, 0, Width, Height, colors);

    public void SetPixels32(int x, int y, int width, int height, ReadOnlySpan<Color32> colors)
    {
        if (Format == TextureFormat.Rgba8)
        {
            // Color32 already has the byte layout of Rgba8, so whole rows can be copied instead of
            // converting each pixel.
            SetBlock(x, y, width, height, MemoryMarshal.AsBytes(colors));
            return;
        }
        // Checks the whole block first, so that a wrong size throws before a single pixel is
        // written.
        CheckBlock(x, y, width, height, colors.Length, width * height);
        // In a block 3 wide, entry 5 goes to column 5 % 3 = 2 and row 5 / 3 = 1 of the block.
        for (var i = 0; i < width * height; i++)
            SetPixel(x + i % width, y + i / width, colors[i]);
    }

    public void SetPixel(int x, int y, Color color)
    {
        CheckBlock(x, y, 1, 1, 1, 1);
        Format.Write(pixels.AsSpan((y * Width + x) * PixelSize), color);
        changed.Include(x, y, 1, 1);
    }

    /// <summary>Writes a block of pixels in the texture's own format, unchanged.</summary>
    public void SetBlock(int x, int y, int width, int height, ReadOnlySpan<byte> data)
    {
        var row = width * PixelSize;
        CheckBlock(x, y, width, height, data.Length, row * height);
        // Rows follow each other closely in the data but lie a full texture width apart in the
        // picture, so each is copied by itself.
        for (var i = 0; i < height; i++)
            data.Slice(i * row, row).CopyTo(pixels.AsSpan(((y + i) * Width + x) * PixelSize));
        changed.Include(x, y, width, height);
    }

    /// <summary>All pixels in the texture's own format, rows from below.</summary>
    public ReadOnlySpan<byte> RawPixels => pixels;

    internal ReadOnlySpan<byte> PixelsAs(TextureFormat wanted)
    {
        // In the same format this is the texture's own memory, not a copy, and later writes show
        // through it. Otherwise the result is a new array.
        if (wanted == Format)
            return pixels;
        int from = PixelSize, to = wanted.PixelSize();
        var result = new byte[Width * Height * to];
        // Red and green lie first in all formats of bytes.
        if (Format == TextureFormat.Rgba8 && wanted is TextureFormat.R8 or TextureFormat.Rg8)
        {
            // For Rg8, two bytes are taken from each four: result bytes 2 and 3 come from source
            // bytes 4 and 5.
            for (int i = 0, at = 0; i < result.Length; i += to, at += from)
                pixels.AsSpan(at, to).CopyTo(result.AsSpan(i));
            return result;
        }
        for (int i = 0, at = 0; i < result.Length; i += to, at += from)
            wanted.Write(result.AsSpan(i), Format.Read(pixels.AsSpan(at)));
        return result;
    }

    /// <summary>A place outside the texture reads its nearest edge.</summary>
    public Color GetPixel(int x, int y)
    {
        x = Math.Clamp(x, 0, Width - 1);
        y = Math.Clamp(y, 0, Height - 1);
        return Format.Read(pixels.AsSpan((y * Width + x) * PixelSize));
    }

    public Color32[] GetPixels32() => GetPixels32(0, 0, Width, Height);

    public Color32[] GetPixels32(int x, int y, int width, int height)
    {
        // Only the position is tested here; with nothing given and nothing needed the second test
        // passes.
        CheckBlock(x, y, width, height, 0, 0);
        var result = new Color32[width * height];
        for (var i = 0; i < result.Length; i++)
            result[i] = GetPixel(x + i % width, y + i / width);
        return result;
    }

    /// <summary>Makes all changes since the last call visible.</summary>
    public void Apply()
    {
        RequireAlive();
        if (changed.IsEmpty)
            return;
        // Adds to what is waiting, because Apply may be called several times before GlId is read.
        pending.Include(changed.X, changed.Y, changed.Width, changed.Height);
        changed = default;
        Changes++;
    }

    public byte[] EncodePng() => PictureFile.EncodePng(GetPixels32(), Width, Height);

    protected override EngineObject CloneAsset()
    {
        var copy = new Texture2D(Width, Height, Format, HasMips) { Filter = Filter, Wrap = Wrap };
        // The copy is new and thus sent in full at first use, so it needs no Apply.
        pixels.CopyTo(copy.pixels, 0);
        return copy;
    }

    protected override void OnRelease() => handle?.Free();

    /// <summary>Takes over pixels without copying them.</summary>
    internal void Adopt(byte[] data, int width, int height, TextureFormat format)
    {
        // The length must match exactly. The array now belongs to the texture, and a caller that
        // goes on writing to it changes the picture without the changed area knowing.
        if (data.Length != width * height * format.PixelSize())
            throw new ArgumentException($"{data.Length} bytes are no {width} x {height} pixels of {format}", nameof(data));
        (pixels, Width, Height, Format) = (data, width, height, format);
        changed = default;
        Reshape();
    }

    private void Reshape()
    {
        reshaped = true;
        // The old area may lie outside the new size, and the full upload covers it anyway.
        pending = default;
        Changes++;
    }

    private void CheckBlock(int x, int y, int width, int height, int given, int needed)
    {
        // Comparing with Width - width can't overflow, as both are at least 0 by then. At width 4,
        // a block 2 wide may start at 2 but not at 3.
        if (x < 0 || y < 0 || width < 0 || height < 0 || x > Width - width || y > Height - height)
            throw new ArgumentOutOfRangeException(nameof(x), $"The block {x}, {y}, {width} x {height} lies outside the {Width} x {Height} texture \"{Name}\"");
        if (given < needed)
            throw new ArgumentException($"The block needs {needed} entries, {given} were given");
    }

    private void Upload()
    {
        var gl = Gpu.Gl;
        Gpu.EditTexture(TextureTarget.Texture2D, handle!.Id);
        var (inside, layout, type) = Format.ToGl();
        fixed (byte* from = pixels)
        {
            if (reshaped)
            {
                gl.TexImage2D(TextureTarget.Texture2D, 0, inside, (uint)Width, (uint)Height, 0, layout, type, from);
                Format.ApplySwizzle(gl, TextureTarget.Texture2D);
            }
            else
            {
                // Tells OpenGL that rows in memory are a full picture width apart though the block
                // is narrower. The setting holds for later uploads of other textures too, so it is
                // put back to 0 below.
                gl.PixelStore(PixelStoreParameter.UnpackRowLength, Width);
                gl.TexSubImage2D(TextureTarget.Texture2D, 0, pending.X, pending.Y, (uint)pending.Width, (uint)pending.Height,
                    layout, type, from + (pending.Y * Width + pending.X) * PixelSize);
                gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
            }
        }
        // MipLevels works on pixels of four bytes, so other formats leave the mips to the driver
        // even with the software renderer. Either way all levels are renewed, however small the
        // pending block.
        if (HasMips && SoftwareRenderer.IsActive && Format == TextureFormat.Rgba8)
            MipLevels.Send(gl, pixels, Width, Height);
        else if (HasMips)
            gl.GenerateMipmap(TextureTarget.Texture2D);
        reshaped = false;
        pending = default;
    }

    private static Texture2D Plain(string name, Color32 color)
    {
        var texture = new Texture2D(1, 1) { Name = name, Flags = ObjectFlags.KeepWhenUnused };
        // No Apply is needed, since a texture that was never uploaded is sent whole.
        texture.SetPixels32([color]);
        return texture;
    }

    /// <summary>The smallest rectangle around several ones.</summary>
    private struct Area
    {
        public int X, Y, Width, Height;

        public readonly bool IsEmpty => Width == 0 || Height == 0;

        public void Include(int x, int y, int width, int height)
        {
            if (width == 0 || height == 0)
                return;
            if (IsEmpty)
            {
                (X, Y, Width, Height) = (x, y, width, height);
                return;
            }
            // Both far edges are worked out before X and Y move. A pixel at 2, 2 joined by a 2 x 1
            // block at 5, 3 gives right 7 and top 4, so the area becomes 5 x 2 from 2, 2,
            // including pixels between them that didn't change.
            int right = Math.Max(X + Width, x + width), top = Math.Max(Y + Height, y + height);
            X = Math.Min(X, x);
            Y = Math.Min(Y, y);
            Width = right - X;
            Height = top - Y;
        }
    }
}
