/*
 * Turns the bytes of one ground piece's file into settings, a mesh and shader values. Read and
 * Write share one fixed binary layout without field names, so a change to one has to be made at
 * the same place in the other. CreateMesh builds from the grid, offset, size and texture scale,
 * while Paint hands the layer numbers to a material. TerrainNode calls Read first, loads the
 * textures named in the result, then calls CreateMesh and Paint.
 */
using System;
using System.IO;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>What the file of one piece of ground says: a flat grid, and the textures and numbers that its shader mixes.</summary>
public class TerrainFile
{
    /// <summary>
    /// These remain in force where a file ends before the number in question, so changing one
    /// changes how such files look.
    /// </summary>
    public const float UsualBumpScale = 1.8f, UsualLayerBumpScale = 1, UsualTilingFar = 1.8f;

    /// <summary>
    /// Bounds what CreateMesh allocates: 1000 x 1000 cells already give 1001 * 1001 = 1,002,001
    /// vertices and 6,000,000 triangle indexes.
    /// </summary>
    private const int MaxCells = 1000;

    public string chunkName = "";
    public Vector2Int LayerSplatResolution = new(256, 256);

    /// <summary>The mesh's centre, seen from that of its place, and its size.</summary>
    public Vector2 TerrainPosOffset, TerrainPosSize = Vector2.One;

    /// <summary>The grid's cells along x and z.</summary>
    public Vector2Int TerrainUVStep = new(1, 1);

    /// <summary>Of the mesh's texture coordinates: scale, then offset.</summary>
    public Vector4 Terrain_ST = new(1, 1, 0, 0);

    /// <summary>For each of the four layers how often its texture repeats, then the offset.</summary>
    public Vector4 layer0_ST, layer1_ST, layer2_ST, layer3_ST;

    // Texture names; any may be empty.
    public string TerrainAlbedoArrayPath = "", TerrainNormalRoughnessAOArrayPath = "", SplatTexturePath = "", NormalRGTexPath = "";

    public float _BumpScale = UsualBumpScale;
    public float _BumpScale0 = UsualLayerBumpScale, _BumpScale1 = UsualLayerBumpScale;
    public float _BumpScale2 = UsualLayerBumpScale, _BumpScale3 = UsualLayerBumpScale;
    public float _NormalTilingFar = UsualTilingFar;

    /// <exception cref="IOException">The data is no such file.</exception>
    public static TerrainFile Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes, false));
        try
        {
            return Read(reader);
        }
        catch (FormatException e)
        {
            // A malformed string length makes ReadString throw FormatException, while data that
            // ends too soon throws EndOfStreamException, which is an IOException already. Wrapping
            // the first lets callers catch one type, as TerrainNode does.
            throw new IOException(e.Message, e);
        }
    }

    /// <summary>
    /// Writes the tail that Read treats as optional in full, so no usual value is needed on reading
    /// back. Read accepts the result only if both grid counts are from 1 to 1000.
    /// </summary>
    public void Write(BinaryWriter writer)
    {
        writer.Write(chunkName);
        Write(writer, LayerSplatResolution);
        Write(writer, TerrainPosOffset);
        Write(writer, TerrainPosSize);
        Write(writer, TerrainUVStep);
        // Each vector goes out as two pairs, x y and then z w, which matches the four floats in a
        // row that ReadVector takes.
        foreach (var vector in (ReadOnlySpan<Vector4>)[Terrain_ST, layer0_ST, layer1_ST, layer2_ST, layer3_ST])
        {
            Write(writer, new Vector2(vector.x, vector.y));
            Write(writer, new Vector2(vector.z, vector.w));
        }
        foreach (var name in (ReadOnlySpan<string>)[TerrainAlbedoArrayPath, TerrainNormalRoughnessAOArrayPath, SplatTexturePath, NormalRGTexPath])
            writer.Write(name);
        foreach (var number in (ReadOnlySpan<float>)[_BumpScale, _BumpScale0, _BumpScale1, _BumpScale2, _BumpScale3, _NormalTilingFar])
            writer.Write(number);
    }

    /// <summary>A flat grid at height 0.</summary>
    public Mesh CreateMesh()
    {
        // Both counts must be at least 1 because they are divided by below; Read guarantees that.
        var (columns, rows) = (TerrainUVStep.x, TerrainUVStep.y);
        var positions = new Vector3[(columns + 1) * (rows + 1)];
        var uvs = new Vector2[positions.Length];
        // The offset is that of the centre, so half the size is taken off to reach the low corner:
        // offset (0, 0) and size (100, 100) start at (-50, -50).
        var corner = TerrainPosOffset - TerrainPosSize * 0.5f;
        for (int j = 0, at = 0; j <= rows; j++)
        {
            for (var i = 0; i <= columns; i++, at++)
            {
                // Fractions from 0 to 1, both included. Without the casts, whole-number division
                // would give 0 everywhere but at the far edge.
                var (x, z) = ((float)i / columns, (float)j / rows);
                positions[at] = new Vector3(corner.x + TerrainPosSize.x * x, 0, corner.y + TerrainPosSize.y * z);
                uvs[at] = new Vector2(Terrain_ST.z + Terrain_ST.x * x, Terrain_ST.w + Terrain_ST.y * z);
            }
        }
        var triangles = new int[columns * rows * 6];
        for (int j = 0, at = 0; j < rows; j++)
        {
            for (var i = 0; i < columns; i++, at += 6)
            {
                // The cell's low corner; b is the vertex one row further. With 2 columns, cell (1,
                // 0) has a = 1 and b = 4, which gives the triangles 1, 4, 2 and 2, 4, 5. Both run
                // the same way round, so they face the same side.
                var a = i + j * (columns + 1);
                var b = a + columns + 1;
                ((ReadOnlySpan<int>)[a, b, a + 1, a + 1, b, b + 1]).CopyTo(triangles.AsSpan(at));
            }
        }
        var mesh = new Mesh { Name = chunkName };
        mesh.SetPositions(positions);
        mesh.SetUvs(0, uvs);
        mesh.SetTriangles(triangles);
        mesh.RecalculateNormals();
        mesh.RecalculateBounds();
        return mesh;
    }

    /// <summary>Gives the material the numbers, but not the textures.</summary>
    public void Paint(Material material)
    {
        material.SetVector("_Layer0_ST", layer0_ST);
        material.SetVector("_Layer1_ST", layer1_ST);
        material.SetVector("_Layer2_ST", layer2_ST);
        material.SetVector("_Layer3_ST", layer3_ST);
        material.SetFloat("_BumpScale", _BumpScale);
        material.SetFloat("_BumpScale0", _BumpScale0);
        material.SetFloat("_BumpScale1", _BumpScale1);
        material.SetFloat("_BumpScale2", _BumpScale2);
        material.SetFloat("_BumpScale3", _BumpScale3);
        material.SetFloat("_NormalTilingFar", _NormalTilingFar);
    }

    private static TerrainFile Read(BinaryReader reader)
    {
        // The initializers run from top to bottom and each takes the next bytes of the stream, so
        // the order of these lines is the file format.
        var file = new TerrainFile
        {
            chunkName = reader.ReadString(),
            LayerSplatResolution = ReadInts(reader),
            TerrainPosOffset = ReadPair(reader),
            TerrainPosSize = ReadPair(reader),
            TerrainUVStep = ReadInts(reader),
            Terrain_ST = ReadVector(reader),
            layer0_ST = ReadVector(reader),
            layer1_ST = ReadVector(reader),
            layer2_ST = ReadVector(reader),
            layer3_ST = ReadVector(reader),
            TerrainAlbedoArrayPath = reader.ReadString(),
            TerrainNormalRoughnessAOArrayPath = reader.ReadString(),
            SplatTexturePath = reader.ReadString(),
            NormalRGTexPath = reader.ReadString(),
        };
        // Checked before CreateMesh can size its arrays by these counts; zero and negative ones
        // are refused as well.
        if (file.TerrainUVStep is not { x: >= 1 and <= MaxCells, y: >= 1 and <= MaxCells })
            throw new IOException($"A grid of {file.TerrainUVStep.x} x {file.TerrainUVStep.y} cells");
        // Older files end earlier.
        if (HasMore(reader, 1))
            file._BumpScale = reader.ReadSingle();
        // The four are read together or not at all: with fewer than 16 bytes left, all of them
        // keep their usual value.
        if (HasMore(reader, 4))
        {
            file._BumpScale0 = reader.ReadSingle();
            file._BumpScale1 = reader.ReadSingle();
            file._BumpScale2 = reader.ReadSingle();
            file._BumpScale3 = reader.ReadSingle();
        }
        if (HasMore(reader, 1))
            file._NormalTilingFar = reader.ReadSingle();
        return file;
    }

    /// <summary>
    /// Only looks at the remaining length and consumes nothing. The stream must know its length, as
    /// the MemoryStream in Read does.
    /// </summary>
    private static bool HasMore(BinaryReader reader, int floats) =>
        reader.BaseStream.Length - reader.BaseStream.Position >= floats * sizeof(float);

    private static Vector2Int ReadInts(BinaryReader reader) => new(reader.ReadInt32(), reader.ReadInt32());

    private static Vector2 ReadPair(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle());

    private static Vector4 ReadVector(BinaryReader reader) =>
        new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());

    private static void Write(BinaryWriter writer, Vector2Int value)
    {
        writer.Write(value.x);
        writer.Write(value.y);
    }

    private static void Write(BinaryWriter writer, Vector2 value)
    {
        writer.Write(value.x);
        writer.Write(value.y);
    }
}
