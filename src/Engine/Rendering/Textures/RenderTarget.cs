namespace Brimhold.Engine;

/// <summary>A texture that cameras and passes draw into.</summary>
public sealed class RenderTarget : Texture
{
    public RenderTarget(int width, int height)
    {
        Width = width;
        Height = height;
    }

    internal override uint GlId => 0;
}
