using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Toolkit.Hud;

/// <summary>Makes the materials of the head-up display from the shaders that content brings.</summary>
internal static class HudMaterials
{
    private static ResourceLoader? loader;

    /// <summary>A material without a shader when there is none of the name.</summary>
    public static Material Make(string shaderName)
    {
        var shader = Shader.Find(shaderName);
        if (!shader)
        {
            // The last one's bundles may have been closed behind its back.
            ResourceLoader.Destroy(loader);
            loader = ResourceLoader.Create();
            loader.LoadAsset(shaderName, asset => shader = asset as Shader, ResourceLoadMethod.Sync);
        }
        if (!shader)
            CAtlasMng.instance.TellOnce($"The shader {shaderName} of the head-up display is missing");
        return new Material(shader) { Flags = ObjectFlags.KeepWhenUnused };
    }
}
