/*
 * Writes one terrain record to memory and builds a chunk from it twice, once as the editor does
 * and once as the game does, to compare what each gets.
 */
using System.IO;
using Brimhold.Engine;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Decor;

public sealed class BrushTests
{
    [Fact]
    public void APieceOfGroundIsMadeFromItsFileWithOrWithoutItsLook()
    {
        using var stage = new MapStage(""", "TerrainDebug": { "builtin": "Lit/Colour" }""");
        stage.Show();
        var bytes = new MemoryStream();
        new TerrainFile { chunkName = "Meadow", TerrainPosSize = new Vector2(40, 20), layer1_ST = new Vector4(2, 2), _BumpScale = 3 }.Write(new BinaryWriter(bytes));
        foreach (var isEditor in new[] { true, false })
        {
            // Both rounds read the same stream, so it must be wound back first.
            bytes.Position = 0;
            var chunk = TerrainBrushManager.instance.CreateTerrainChunkFromBinaryFile(new BinaryReader(bytes), isEditor);
            var material = chunk.GetComponent<MeshRenderer>()!.SharedMaterial;
            // For the editor the chunk comes without a material, so the checks of the look below
            // are skipped.
            Assert.Equal(("Meadow", isEditor), (chunk.Name, material == null));
            if (isEditor)
                continue;
            // Extents are half the size: 40 by 20 becomes 20 along x and 10 along z.
            Assert.Equal(new Vector3(20, 0, 10), chunk.GetComponent<MeshFilter>()!.Mesh!.Bounds.Extents);
            Assert.Equal((new Vector4(2, 2), 3f), (material!.GetVector("_Layer1_ST"), material.GetFloat("_BumpScale")));
        }
    }
}
