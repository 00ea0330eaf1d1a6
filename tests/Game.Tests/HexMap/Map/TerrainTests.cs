using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Map;

/// <summary>A land of 5 x 4 squares of ground and what lies beside it, each with a texture of its own and water below.</summary>
public sealed class TerrainTests : IDisposable
{
    private const string Ground = """, "ShowMapTerrain": true, "TerrainSize": 100, "TerrainDebug": { "builtin": "Lit/Colour" }""";
    private const string Water = """, "ShowWater": true, "WaterAreaAssetPath": "Sea" """;

    private MapStage stage = null!;

    public void Dispose() => stage.Dispose();

    /// <param name="end">Where a file is cut off.</param>
    private void Start(string profile, Action<TerrainFile, int, int>? write = null, Func<int, int, Index>? end = null) => stage = new MapStage(profile, files: files =>
    {
        files.Content.Write("scene/land/texture/Splat.png", ContentFolder.Png(2, 2));
        for (var x = 0; x < 6; x++)
        {
            for (var z = 0; z < 6; z++)
            {
                var ground = new TerrainFile { chunkName = "Ground", TerrainPosSize = new Vector2(100, 100), SplatTexturePath = "Splat" };
                write?.Invoke(ground, x, z);
                var bytes = new MemoryStream();
                ground.Write(new BinaryWriter(bytes));
                files.Content.Write($"scene/land/config/d_{x}_{z}.bytes", bytes.ToArray()[..(end?.Invoke(x, z) ?? ^0)]);
            }
        }
    });

    /// <summary>The squares that are shown, by the numbers in their names.</summary>
    private string[] Squares() => [.. stage.Map.GetComponentsInChildren<MeshCollider>().Select(g => g.Name["Ground".Length..]).Order()];

    private Vector3[] Seas() => [.. GameObject.FindAll<Transform>().Where(t => t.Name == "Sea").Select(t => t.LocalPosition).OrderBy(p => (p.x, p.z))];

    private void WaitForSquares(params string[] squares) => stage.Files.Until(() => Squares().SequenceEqual(squares), string.Join(" ", squares));

    [Theory]
    [InlineData(Ground + Water)]
    [InlineData(Water + """, "TerrainSize": 100""")]
    public void GroundAndWaterFollowTheViewAndNothingStaysBehind(string profile)
    {
        Start(profile + """, "TerrainBufferRange": 1""");
        stage.Show();
        var hasGround = profile.StartsWith(Ground, StringComparison.Ordinal);
        void Expect(params string[] squares)
        {
            WaitForSquares(hasGround ? squares : []);
            Assert.Equal(squares, Seas().Select(p => $"({p.x / 100 + 0.5f},{p.z / 100 + 0.5f})"));
        }
        // The view reaches from z 97 to 143.
        Expect("(2,1)", "(2,2)");
        stage.LookAt(50, 50);
        stage.Frame();
        Expect("(4,3)", "(4,4)");
        // Water that arrives when its square has left the view goes back.
        stage.Things.IsLate = true;
        stage.LookAt(20, 20);
        stage.Frame();
        stage.LookAt(50, 50);
        stage.Frame();
        stage.Things.Deliver();
        Expect("(4,3)", "(4,4)");
        // So does what arrives when the layer is hidden.
        stage.LookAt(20, 20);
        stage.Frame();
        stage.Map.SetLayerVisible((ushort)LayerType.Terrain, false);
        stage.Things.Deliver();
        Assert.DoesNotContain("Sea", stage.Things.Lent);
        stage.Things.IsLate = false;
        stage.Map.SetLayerVisible((ushort)LayerType.Terrain, true);
        Expect("(2,1)", "(2,2)");
    }

    [Fact]
    public void AChunkWearsWhatItsFileSaysAndNothingOfTheLastOne()
    {
        // The squares of the first place have other numbers than the shader's usual ones.
        Start(Ground + """, "TerrainBufferRange": 1""", (ground, x, _) =>
        {
            if (x == 2)
                (ground._BumpScale, ground._BumpScale2, ground._NormalTilingFar, ground.layer1_ST) = (5, 6, 7, new Vector4(8, 8, 0, 0));
        }, (x, _) => x == 2 ? ^0 : ^24);
        stage.Show();
        float[] Numbers()
        {
            var material = stage.Map.GetComponentInChildren<MeshCollider>()!.GetComponent<MeshRenderer>()!.SharedMaterial!;
            Assert.Equal("Splat", material.GetTexture("_SplatTex")!.Name);
            return [material.GetFloat("_BumpScale"), material.GetFloat("_BumpScale2"), material.GetFloat("_NormalTilingFar"), material.GetVector("_Layer1_ST").x];
        }
        WaitForSquares("(2,1)", "(2,2)");
        Assert.Equal([5, 6, 7, 8], Numbers());
        stage.LookAt(50, 50);
        WaitForSquares("(4,3)", "(4,4)");
        Assert.Equal([1.8f, 1, 1.8f, 0], Numbers());
    }

    [Fact]
    public void AMoveToAnotherPlaceEndsWhenItsGroundIsThere()
    {
        Start(Ground + """, "TerrainBufferRange": 1""");
        stage.Show();
        WaitForSquares("(2,1)", "(2,2)");
        stage.LookAt(50, 50);
        string[] shown = [];
        var hasEnded = false;
        stage.Map.SetLocation(progress => (hasEnded, shown) = (progress == 1, Squares()));
        stage.Files.Until(() => hasEnded);
        Assert.Superset(new HashSet<string> { "(4,3)", "(4,4)" }, new HashSet<string>(shown)); // the old ones stay for a moment
    }

    [Fact]
    public void DamagedFilesLeaveTheirPlaceEmptyAndTheMapLoads()
    {
        Start(Ground + """, "TerrainBufferRange": 9""", (ground, x, z) => ground.TerrainUVStep = (x, z) switch
        {
            (1, 1) => new Vector2Int(0, 1),
            (2, 1) => new Vector2Int(1, -1),
            (3, 1) => new Vector2Int(1001, 1),
            (4, 1) => new Vector2Int(int.MaxValue, int.MaxValue),
            (1, 2) => new Vector2Int(2, 3),
            _ => new Vector2Int(1, 1),
        }, (x, z) => (x, z) switch
        {
            (3, 3) => 0,
            (3, 4) => 1,
            (3, 5) => 100,
            _ => ^0,
        });
        stage.Show();
        stage.Files.Until(() => Squares().Length >= 29);
        stage.Frame(10);
        Assert.Equal(36 - 7, Squares().Length);
        var grid = stage.Map.GetComponentsInChildren<MeshCollider>().First(g => g.Name == "Ground(1,2)").Mesh!;
        Assert.Equal((12, 36, new Vector3(-50, 0, -50), new Vector3(0, 1, 0)), (grid.VertexCount, grid.GetTriangles().Length, grid.Positions[0], grid.Normals[0]));
    }
}
