namespace Brimhold.Engine;

/// <summary>Draws meshes without objects. What is handed over is copied at the call and lasts one frame.</summary>
public static class Draw
{
    /// <summary>The most copies that one call takes.</summary>
    public const int MaxCopies = 1023;

    /// <param name="camera">null: every camera that sees the layer.</param>
    public static void Mesh(Mesh mesh, in Matrix4x4 matrix, Material material, int subMesh = 0, int layer = 0,
        Camera? camera = null, MaterialBlock? block = null, bool castShadows = true, bool receiveShadows = true)
    {
    }

    /// <summary>Only the first <paramref name="count"/> matrices count.</summary>
    public static void Instanced(Mesh mesh, int subMesh, Material material, Matrix4x4[] matrices, int count,
        MaterialBlock? block = null, int layer = 0, Camera? camera = null, bool castShadows = true, bool receiveShadows = true)
    {
    }
}
