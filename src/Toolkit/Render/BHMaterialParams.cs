using Brimhold.Engine;

namespace Brimhold.Game.HexMap;

/// <summary>Overrides values of a material for single objects. Stand-in: has the one that the interface needs.</summary>
public static class BHMaterialParams
{
    private static readonly MaterialBlock Block = new();

    public static void SetObjectColor(Renderer? renderer, string propertyName, Color colour)
    {
        if (!renderer)
            return;
        renderer.GetBlock(Block);
        Block.SetColor(Shader.PropertyId(propertyName), colour);
        renderer.SetBlock(Block);
    }
}
