using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Shows a texture that a native library has made and fills. It stays the library's, which must outlive this.</summary>
[HiddenFromScripts]
public sealed class ExternalTexture : Texture
{
    private uint handle;

    /// <param name="handle">The texture's name in the graphics library.</param>
    public ExternalTexture(int width, int height, int handle)
    {
        (Width, Height) = (width, height);
        Handle = handle;
    }

    public int Handle
    {
        get => (int)handle;
        set
        {
            handle = (uint)value;
            samplingStale = true;
            Changes++;
        }
    }

    internal override TextureTarget Target => TextureTarget.Texture2D;

    internal override uint GlId
    {
        get
        {
            if (samplingStale)
                ApplySampling(handle, false);
            return handle;
        }
    }
}
