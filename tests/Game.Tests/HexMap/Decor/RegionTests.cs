/*
 * Runs a whole map stage over region files made in memory and checks which trees and ribbons are
 * there as the view moves. Start writes the regions through BundleStageFiles, with hooks for what
 * a test wants to add or spoil, and creates the stage. Trees come from the lent things, ribbons
 * are found as RamSpline objects in the scene. Loading is spread over frames, so the tests move
 * the view and then wait with Until for a state instead of counting frames.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Framework.Serialize;
using Brimhold.Toolkit.Resources;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Decor;

/// <summary>A land of 60 x 60 cells with trees, a road, a hole and a bank, and trees beyond its left edge.</summary>
public sealed class RegionTests : IDisposable
{
    /// <summary>
    /// Null until Start has run, which has to be the first call of a test.
    /// </summary>
    private MapStage stage = null!;
    /// <summary>
    /// Counts on over the regions, so a plant of the border never shares an id with one of the
    /// land.
    /// </summary>
    private int lastId;

    public void Dispose() => stage.Dispose();

    /// <summary>What is lent, but for the mark of the cell in the middle.</summary>
    private string[] Trees => [.. stage.Things.Lent.Where(name => name != "mapoutline")];

    /// <summary>
    /// The hooks plants and net run while their region is being filled, so they can add units to
    /// it. The hook more runs after the three regions are written, so it can read them from Last
    /// and write over them.
    /// </summary>
    private void Start(string profile = "", Action<SceneRegionCfg>? plants = null, Action<SceneRegionCfg>? net = null, Action<BundleStageFiles>? more = null) =>
        stage = new MapStage(profile, files: files =>
        {
            var write = new BundleStageFiles((name, bytes) => files.Content.Write($"scene/land/{name}", bytes));
            write.Region("plant_0_0", cfg =>
            {
                Plant(cfg, "Oak", 20, 20);
                Plant(cfg, "Pine", 50, 50);
                plants?.Invoke(cfg);
            });
            write.Region("border_0", cfg => Plant(cfg, "Birch", -2, 20));
            write.Region("river_0_0", cfg =>
            {
                // The three ribbons share one way and one place, but each goes into the dictionary
                // of its own type.
                Lay(cfg.RoadUnitProtoDict, SceneUnit.SceneUnitType.Road, new NewRoadUnitProto { controlPoints = Way }, cfg);
                Lay(cfg.HoleSplineUnitProtoDict, SceneUnit.SceneUnitType.HoleSpline, new NewHoleSplineUnitProto { controlPoints = Way }, cfg);
                Lay(cfg.BankUnitProtoDict, SceneUnit.SceneUnitType.RBank, new NewBankUnitProto { controlPoints = Way, width = 12 }, cfg);
                net?.Invoke(cfg);
            });
            more?.Invoke(write);
        });

    /// <summary>
    /// Control points hold the position in x, y, z and the width in w: 20 long, 6 wide, with a
    /// slight bend in the middle.
    /// </summary>
    private static Vector4[] Way => [new(0, 0, -10, 6), new(2, 0, 0, 6), new(0, 0, 10, 6)];

    /// <summary>
    /// Adds a plant in three places that must agree: its asset name, its record and the list of the
    /// tile it stands on.
    /// </summary>
    private void Plant(SceneRegionCfg cfg, string name, int column, int row)
    {
        // The count before adding is the next free index: 0 for Oak, 1 for Pine. It starts again
        // in each region.
        var asset = (short)cfg.PrefabNameDict.Count;
        cfg.PrefabNameDict[asset] = name;
        var place = HexCoords.CreateFromOffset(column, row).GetPositionVector(8);
        cfg.SceneUnitProtoDict[++lastId] = new NewSceneUnitProto
        {
            position = place, center = place, size = new Vector3(4, 9, 4), localScale = Vector3.One * 2, rotation = Quaternion.Identity, assetIdx = asset,
        };
        List(cfg, lastId, column, row);
    }

    /// <summary>Near the oak.</summary>
    private void Lay<T>(Dictionary<int, T> units, SceneUnit.SceneUnitType type, T proto, SceneRegionCfg cfg)
        where T : NewUnitProto
    {
        proto.position = proto.center = HexCoords.CreateFromOffset(20, 20).GetPositionVector(8);
        proto.size = new Vector3(8, 1, 20);
        // The type is part of the id, so the road, the hole and the bank can all have the number 1
        // without clashing.
        var id = SceneUnit.GetSceneUnitType((int)type, 1);
        units[id] = proto;
        // Rows 20 and 19 belong to tiles 2 and 1, so the ribbon is listed twice. It must still be
        // shown once, which is why the tests expect exactly three ribbons.
        List(cfg, id, 20, 20);
        List(cfg, id, 20, 19);
    }

    private static void List(SceneRegionCfg cfg, int id, int column, int row)
    {
        // A tile is ten cells wide. Column -2 has to fall into tile -1, but a division of whole
        // numbers would give 0 and put the birch on the land, hence the floor.
        var key = Utils.MakeBitInt((int)MathF.Floor(column / 10f), (int)MathF.Floor(row / 10f));
        // The tile is replaced by a new one, so the units listed before must be carried over.
        var before = cfg.SceneTileProtoDict.GetValueOrDefault(key)?.units ?? [];
        cfg.SceneTileProtoDict[key] = new NewSceneTileProto { units = [.. before, id] };
    }

    /// <summary>What is shown of the roads, banks and holes.</summary>
    private static string[] Ribbons() => [.. GameObject.FindAll<RamSpline>().Select(s => s.Transform.Root == s.Transform ? "lost" : TopOf(s).Name).Order()];

    /// <summary>
    /// A ribbon may keep its spline in a child called RamSpline, as the bank does; then the name to
    /// compare is that of the parent.
    /// </summary>
    private static Transform TopOf(RamSpline spline) => spline.Name == "RamSpline" ? spline.Transform.Parent! : spline.Transform;

    /// <summary>
    /// Goes through the life of the map: shown, looked away from, looked at again, hidden, shown
    /// again, destroyed. At each stage the oak with its three ribbons, or the pine alone, must be
    /// what is left.
    /// </summary>
    [Fact]
    public void WhatStandsOnTheLandFollowsTheViewAndNothingStaysBehind()
    {
        Start();
        stage.Show();
        stage.Files.Until(() => Trees is ["Oak"] && Ribbons().Length == 3);
        Assert.Equal(["HoleSpline", "RBank", "Road"], Ribbons());
        var oak = stage.Things.Find("Oak").Transform;
        Assert.Equal((HexCoords.CreateFromOffset(20, 20).GetPositionVector(8), Vector3.One * 2), (oak.Position, oak.LocalScale));

        stage.LookAt(50, 50);
        stage.Files.Until(() => Trees is ["Pine"] && Ribbons().Length == 0);
        stage.LookAt(20, 20);
        stage.Files.Until(() => Trees is ["Oak"] && Ribbons().Length == 3);
        stage.Map.Hide();
        // No frame passes after Hide, so the trees have to be given back at once.
        Assert.Empty(Trees);
        stage.Map.Show();
        stage.Map.SetLayerVisible(LayerType.Plant, true);
        stage.Map.SetLayerVisible(LayerType.RiverNet, true);
        stage.Files.Until(() => Trees is ["Oak"] && Ribbons().Length == 3);
        stage.Map.Destroy();
        stage.Frame(3);
        Assert.Empty(Trees);
        // Inactive objects count too, so a ribbon that was only switched off would be found.
        Assert.Empty(GameObject.FindAll<RamSpline>(includeInactive: true));
    }

    [Fact]
    public void DecorationsMoveWithTheMapAlsoThoseThatAreStillToCome()
    {
        Start();
        stage.Show();
        stage.Files.Until(() => Trees is ["Oak"] && Ribbons().Length == 3);
        stage.Map.position = new Vector3(700, 0, -300);
        // The first round checks what stood before the map moved, the other two check what is
        // created after it.
        foreach (var (tree, cell) in new[] { ("Oak", 20), ("Pine", 50), ("Oak", 20) })
        {
            stage.LookAt(cell, cell);
            stage.Files.Until(() => Trees.SequenceEqual([tree]) && Ribbons().Length == (tree == "Oak" ? 3 : 0));
            var place = stage.Map.HexPositionToWorldPosition(HexCoords.CreateFromOffset(cell, cell));
            Assert.All([stage.Things.Find(tree).Transform, .. GameObject.FindAll<RamSpline>().Select(s => s.Transform)],
                thing => Assert.Equal(0, (thing.Position - place).Length, 1e-2f));
        }
    }

    /// <summary>
    /// The birch at column -2 lies in a region of its own, border_0. The view moves off a little,
    /// returns and then goes far away, and the birch must be able to come back before its region is
    /// dropped.
    /// </summary>
    [Fact]
    public void ARegionStaysAsLongAsOneOfItsTilesDoes()
    {
        Start(""", "PlantBufferRange": 1""");
        stage.LookAt(0, 20);
        stage.Show();
        stage.Files.Until(() => Trees.Contains("Birch") && stage.Things.Find("Birch").ActiveSelf);
        // The strip beyond the edge is out of reach, but its tile stays a little longer.
        stage.LookAt(16, 20);
        // Given back or just switched off are both fine here. Further away, at column 40, it must
        // really be given back.
        stage.Files.Until(() => !Trees.Contains("Birch") || !stage.Things.Find("Birch").ActiveSelf);
        stage.LookAt(0, 20);
        stage.Files.Until(() => Trees.Contains("Birch") && stage.Things.Find("Birch").ActiveSelf);
        stage.LookAt(40, 20);
        stage.Files.Until(() => !Trees.Contains("Birch"));
    }

    /// <summary>
    /// Things are held back until Deliver, so the oak arrives when the view is already at the pine.
    /// It must be returned, not put up.
    /// </summary>
    [Fact]
    public void ATreeThatComesTooLateGoesBack()
    {
        Start();
        stage.Things.IsLate = true;
        stage.Show();
        stage.Files.Until(() => stage.Things.Awaited.Contains("Oak"));
        stage.LookAt(50, 50);
        stage.Files.Until(() => stage.Things.Awaited.Contains("Pine"));
        stage.Things.Deliver();
        stage.Frame(5);
        Assert.Equal(["Pine"], Trees);
    }

    [Fact]
    public void AQuickViewOverManyRegionsKeepsNoFileOpen()
    {
        Start();
        stage.Show();
        stage.Files.Until(() => Trees is ["Oak"]);
        EngineObject? file = null;
        // The test holds the plant file itself. Once it lets go at the end, the file is destroyed
        // only if no region still holds it.
        ResLoadManager.Instance.LoadMapAssetAtPath("plant_0_0", asset => file = asset, ResourceLoadMethod.Sync, typeof(TextAsset));
        Assert.True(file);
        for (var i = 0; i < 12; i++)
        {
            // The column swings between 2 and 52. The view is updated and the layer switched off
            // and on without a frame between, so loads are broken off while under way.
            stage.LookAt(i % 2 * 50 + 2, 20);
            MapTrapezoidManager.Instance.UpdateCameraView(true);
            stage.Map.SetLayerVisible(LayerType.Plant, false);
            stage.Map.SetLayerVisible(LayerType.Plant, true);
        }
        stage.LookAt(50, 50);
        stage.Files.Until(() => Trees is ["Pine"]);
        stage.Frame(5);
        ResLoadManager.Instance.UnLoadConfigAsset("plant_0_0", file);
        stage.Frame();
        // The reference is still set, but a destroyed engine object compares equal to null.
        Assert.True(file == null);
    }

    [Fact]
    public void ManyTreesAreShownOverSeveralFramesAndThenNothingIsDoneAnyMore()
    {
        Start(plants: cfg =>
        {
            for (var i = 0; i < 200; i++)
                Plant(cfg, "Bush", 20, 20);
        });
        stage.Show();
        var before = 0;
        stage.Files.Until(() =>
        {
            var (last, now) = (before, Trees.Length);
            // Between two looks no more trees may appear than CheckUnitPreTime allows, so the 200
            // bushes and the oak are spread over frames.
            Assert.InRange(now - last, 0, CommonDefine.MapConfig.CheckUnitPreTime);
            before = now;
            return now == 201;
        });
        stage.Frame(4);
        foreach (var layer in new[] { LayerType.Plant, LayerType.RiverNet })
        {
            // With everything in place an update must not allocate a single byte. It is measured
            // twice, with a frame between, so that a frame's own work doesn't bring allocations
            // back.
            Assert.Equal(0, Stage.Allocated(() => stage.Map.GetMapLayer(layer)!.MapUpdate(false)));
            stage.Frame();
            Assert.Equal(0, Stage.Allocated(() => stage.Map.GetMapLayer(layer)!.MapUpdate(false)));
        }
    }

    /// <summary>
    /// The number is how many bytes of the river file are kept; -1 replaces the file by 500 bytes
    /// of a fixed pattern.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    [InlineData(90)]
    [InlineData(-1)]
    public void ADamagedRegionLacksWhatItsFileLacks(int bytes)
    {
        Start(more: files =>
        {
            var whole = files.Last["river_0_0"];
            // The pattern gives values from 0 to 15, beginning with 0, 5, 10, and is the same in
            // each run.
            var damaged = bytes < 0 ? [.. Enumerable.Range(0, 500).Select(i => (byte)(i * 37 % 251 & 15))] : whole[..bytes];
            // Takes the place of the good file that Start wrote just before.
            files.Write("config/river_0_0.bytes", damaged);
        });
        stage.Show();
        // The plants come from another file and must appear all the same.
        stage.Files.Until(() => Trees is ["Oak"]);
        stage.Frame(10);
        // Only the bank is ruled out; whether the road or the hole is there is left open.
        Assert.DoesNotContain("RBank", Ribbons());
    }

    /// <summary>
    /// The elm is added after the bad entries, so seeing it proves that they don't stop the rest of
    /// the tile. The lake in the river region has an id in the list but no record.
    /// </summary>
    [Fact]
    public void UnitsThatTheFileLacksOrThatDontBelongThereAreLeftOut()
    {
        Start(plants: cfg =>
        {
            List(cfg, 2_000_001, 20, 20); // a road among the plants
            List(cfg, 77, 20, 20); // described nowhere
            Plant(cfg, "", 20, 20);
            Plant(cfg, "Elm", 20, 20);
        }, net: cfg => List(cfg, SceneUnit.GetSceneUnitType((int)SceneUnit.SceneUnitType.Lake, 1), 20, 20));
        using var log = new LogLines();
        stage.Show();
        stage.Files.Until(() => Trees is ["Elm", "Oak"] && Ribbons().Length == 3);
        stage.LookAt(50, 50);
        stage.Files.Until(() => Trees is ["Pine"]);
    }

    /// <summary>
    /// Follows one splat texture that the terrain and the bank both use. It must outlive the bank
    /// while the terrain shows it, and be destroyed when the terrain goes as well.
    /// </summary>
    [Fact]
    public void ABankLooksLikeTheGroundAroundItAndGivesItsPicturesBack()
    {
        Start(""", "ShowMapTerrain": true, "TerrainBufferRange": 1, "TerrainSize": 500, "TerrainDebug": { "builtin": "Lit/Colour" }, "TerrainObject": { "builtin": "Lit/Colour" }""", more: files =>
        {
            var bytes = new MemoryStream();
            new TerrainFile { chunkName = "Ground", layer2_ST = new Vector4(3, 4, 5, 6), SplatTexturePath = "Splat" }.Write(new BinaryWriter(bytes));
            files.Write("config/d_1_1.bytes", bytes.ToArray());
            files.Write("texture/Splat.png", ContentFolder.Png(2, 2));
        });
        stage.Show();
        // Gives null as long as any link is missing, so it can be asked while the bank is still
        // loading.
        Material? Bank() => GameObject.Find("RBank/RamSpline")?.GetComponent<MeshRenderer>()?.SharedMaterial;
        stage.Files.Until(() => Bank()?.GetVector("_Layer2_ST") == new Vector4(3, 4, 5, 6));
        Assert.Equal(new Vector4(500, 500), Bank()!.GetVector("_TerrainBlockST"));
        var splat = Bank()!.GetTexture("_SplatTex");
        Assert.True(splat);

        // Asked for once more, and gone before it comes.
        stage.Frame(5);
        var river = stage.Map.GetMapLayer(LayerType.RiverNet)!;
        river.SetVisible(false);
        river.SetVisible(true);
        // The test now drives the river layer by hand, so it can hide the bank as soon as the
        // ribbons are there.
        stage.Map.enabled = false;
        stage.Files.Until(() =>
        {
            river.MapUpdate(false);
            return Ribbons().Length == 3;
        });
        river.SetVisible(false);
        stage.Frame(5);
        // The terrain still shows the texture, so giving back the bank's share must not destroy
        // it.
        Assert.True(splat);
        stage.Map.SetLayerVisible(LayerType.Terrain, false);
        stage.Frame(5);
        // A hold left over from the request that was broken off would keep the texture alive here.
        Assert.False(splat);
    }

    private sealed class BundleStageFiles(Action<string, byte[]> write)
    {
        /// <summary>
        /// Keeps the bytes of each region by name, so that a test can cut them and write them
        /// again.
        /// </summary>
        public Dictionary<string, byte[]> Last { get; } = [];

        public void Write(string name, byte[] bytes) => write(name, bytes);

        public void Region(string name, Action<SceneRegionCfg> fill)
        {
            var cfg = new SceneRegionCfg();
            fill(cfg);
            var archive = CSerialize.WriteStream();
            cfg.Serialize(archive);
            // The buffer can be longer than what was written, so only the used part is kept.
            Last[name] = archive.GetBuffer()[..archive.GetBufferSize()];
            Write($"config/{name}.bytes", Last[name]);
        }
    }
}
