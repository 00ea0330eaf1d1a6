using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// Makes a piece of ground from its file for authoring tools, without a map's layers. Remembers the last file and its textures, which
/// arrive later and stay until the map is closed.
/// </summary>
public class TerrainBrushManager
{
    private static TerrainBrushManager? made;

    static TerrainBrushManager() => GameSession.Ended += static () => made = null;

    public static TerrainBrushManager instance => made ??= new TerrainBrushManager();

    public TerrainFile Parameters { get; private set; } = new();

    public TextureArray? TerrainAlbedoArray { get; private set; }

    public TextureArray? TerrainNormalRoughnessAOArray { get; private set; }

    public Texture2D? SplatTexture { get; private set; }

    public Texture2D? NormalRGTex { get; private set; }

    /// <param name="reader">Its rest is the file.</param>
    /// <param name="isEditor">The caller gives the object its mesh and material.</param>
    /// <exception cref="IOException">The data is no such file.</exception>
    public GameObject CreateTerrainChunkFromBinaryFile(BinaryReader reader, bool isEditor)
    {
        var file = TerrainFile.Read(reader.ReadBytes((int)(reader.BaseStream.Length - reader.BaseStream.Position)));
        Parameters = file;
        (TerrainAlbedoArray, TerrainNormalRoughnessAOArray, SplatTexture, NormalRGTex) = (null, null, null, null);
        var chunk = new GameObject(file.chunkName);
        chunk.AddComponent<MeshCollider>();
        var shape = chunk.AddComponent<MeshFilter>();
        var renderer = chunk.AddComponent<MeshRenderer>();
        (renderer.CastShadows, renderer.ReceiveShadows) = (false, false);
        Material? material = null;
        if (!isEditor && HexTileMap.TerrainDebug)
        {
            shape.Mesh = CreateInitMesh();
            renderer.SharedMaterial = material = new Material(HexTileMap.TerrainDebug);
            file.Paint(material);
        }
        LoadTextures(file, material);
        return chunk;
    }

    public Mesh CreateInitMesh() => Parameters.CreateMesh();

    /// <summary>Whatever comes belongs to its own piece, also when another file has been read meanwhile.</summary>
    private void LoadTextures(TerrainFile file, Material? material)
    {
        var loader = ResLoadManager.Instance;
        Load<TextureArray>(file.TerrainAlbedoArrayPath, "_BaseMapLayer", texture => TerrainAlbedoArray = texture);
        Load<TextureArray>(file.TerrainNormalRoughnessAOArrayPath, "_NormalMapRoughnessAOLayer", texture => TerrainNormalRoughnessAOArray = texture);
        Load<Texture2D>(file.SplatTexturePath, "_SplatTex", texture =>
        {
            SplatTexture = texture;
            if (!texture)
                Log.Warn("Chunk({0}) Load SplatTexture Failed from {1}", file.chunkName, file.SplatTexturePath);
        });
        Load<Texture2D>(file.NormalRGTexPath, "_NormalRGTex", texture => NormalRGTex = texture);

        void Load<T>(string path, string property, System.Action<T?> keep)
            where T : Texture
        {
            if (path.Length == 0)
                return;
            loader.LoadAssetAtPath<T>(path, texture =>
            {
                if (ReferenceEquals(file, Parameters))
                    keep(texture);
                material?.SetTexture(property, texture);
            }, ResourceLoadMethod.ASync);
        }
    }
}
