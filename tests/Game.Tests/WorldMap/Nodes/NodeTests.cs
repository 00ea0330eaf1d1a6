using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class NodeTests : IDisposable
{
    private readonly MapViewStage stage;
    private readonly LogLines log = new();
    private readonly GameObject layer;

    public NodeTests()
    {
        stage = new MapViewStage(write: WriteLight);
        layer = new GameObject("layer");
    }

    public void Dispose()
    {
        log.Dispose();
        stage.Dispose();
    }

    [Fact]
    public void TheScriptsFollowTheNodesOfTheFirstLayerAndReachThem()
    {
        var manager = NodeMgr.GetInstance();
        var told = new List<string>();
        manager.AddOnAddNode((player, group, id, type) => told.Add($"add {group} {type} {manager.GetNode(player, group, id)?.Name}"));
        manager.AddOnNodeLoaded((player, id) => told.Add($"loaded {manager.GetNode(player, 0, id)!.Name}"));
        manager.AddOnRemoveNode((player, group, id, _) => told.Add($"remove {group} {manager.GetNode(player, group, id)!.ActiveSelf}"));
        var silent = new NodePlayer(layer, false, 0);
        var player = new NodePlayer(layer, true, 0);
        Assert.Equal(silent.GetHashCode() + 1, player.GetHashCode());
        silent.Hide(silent.Show(Group(MapViewStage.House), 0, default, 3)!);
        Assert.Null(player.Show(Group(999), 0, default, 3));

        var house = player.Show(Group(MapViewStage.House, 4), 0, new(1, 2, 3), 7)!;
        Loaded(player);
        var node = player.GetNode(house)!;
        manager.ModifyNodePositionY(player.GetHashCode(), 0, house.ShowingID, 1.5f);
        manager.ModifyNodePositionY(player.GetHashCode(), 0, house.ShowingID, 1.5f);
        manager.ModifyNodeScale(player.GetHashCode(), 0, house.ShowingID, 3);
        Assert.Equal((new Vector3(1, 5, 3), new Vector3(3, 3, 3)), (node.Transform.Position, node.Transform.LocalScale));
        player.Hide(house);
        Assert.Equal(["add 7 4 ", "loaded House(Clone)", "remove 7 True"], told);

        // The object serves again at once; what has no scale of its own is as large as its template.
        var second = player.Show(Group(MapViewStage.House, scale: 0), 0, default, 8)!;
        Assert.Same(node, player.GetNode(second));
        Assert.Equal(new Vector3(2, 2, 2), node.Transform.LocalScale);
        Assert.True(node.ActiveSelf);
        player.Remove();
        Assert.Null(manager.GetNode(player.GetHashCode(), 0, second.ShowingID));
    }

    [Fact]
    public void CopiesWaitForTheirTemplateAndABrokenOneEndsTheWait()
    {
        InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>().AddNodeInfo(50, "Bare", (int)NodeShowType.Instancing);
        var player = new NodePlayer(layer, false, 0);
        var trees = Enumerable.Range(0, 3).Select(i => player.Show(Group(MapViewStage.Tree), 0, new(i, 0, 0), i)!).ToArray();
        player.Show(Group(MapViewStage.Ghost), 0, default, 4);
        player.Show(Group(50), 0, default, 5);
        Assert.Equal(3, player.GetLoadingCount());
        player.Hide(trees[1]);
        Loaded(player);
        Assert.Null(player.GetNode(trees[0]));
        Assert.Contains(log.Lines, line => line.Contains("\"Missing\" has no template"));
        Assert.Contains(log.Lines, line => line.Contains("\"Bare\" has no mesh"));
        player.Hide(player.Show(Group(50), 0, default, 6)!);
        Assert.Equal(0, player.GetLoadingCount());
    }

    [Fact]
    public void PartsWaitForTheirLightAndAreShownWithoutWhenThereIsNone()
    {
        const uint lit = (uint)NodeCustomType.back;
        var near = new NodePlayer(layer, true, 0);
        var far = new NodePlayer(layer, false, 1);
        near.ShowLayer();
        far.ShowLayer();
        var castle = near.Show(Group(MapViewStage.House, lit, name: "Castle"), 0, default, 1)!;
        var distant = far.Show(Group(MapViewStage.House, lit, name: "Castle"), 0, default, 1)!;
        var hut = near.Show(Group(MapViewStage.House, lit, name: "Hut"), 0, default, 2)!;
        stage.Stage.Until(() =>
        {
            // Never seen before its light is there.
            foreach (var (player, part) in ((NodePlayer, NodePlayerData)[])[(near, castle), (far, distant)])
                Assert.True(player.GetNode(part) is not { ActiveSelf: true } node || LightOf(node) != null);
            return ((NodePlayer, NodePlayerData)[])[(near, castle), (far, distant), (near, hut)] is var all
                && all.All(p => p.Item1.GetNode(p.Item2) is { ActiveSelf: true });
        });
        Assert.Equal("Castle_lightmap_1_0", LightOf(near.GetNode(castle)!)!.Name);
        Assert.Equal("Castle_lightmap_2_0", LightOf(far.GetNode(distant)!)!.Name);
        Assert.Equal(new Vector4(1, 1, 0, 0), near.GetNode(castle)!.GetComponent<Renderer>()!.LightmapScaleOffset);
        Assert.Null(LightOf(near.GetNode(hut)!));
        Assert.Contains(log.Lines, line => line.Contains("Hut_lightmap_1.bytes is missing"));

        // An object that has stood in the light is used where there is none.
        near.Hide(castle);
        var second = near.Show(Group(MapViewStage.House, lit, name: "Hut"), 0, default, 3)!;
        Assert.Null(LightOf(near.GetNode(second)!));
        far.Hide(distant);
        Assert.Null(LightOf(far.GetNode(far.Show(Group(MapViewStage.House), 0, default, 4)!)!));

        bool? answer = null;
        var statue = new GameObject("statue");
        new GameObject("statue_1").Transform.SetParent(statue.Transform);
        var part = new GameObject("wall", typeof(MeshRenderer));
        part.Transform.SetParent(statue.Transform.GetChild(0));
        new LightmapImporter().ConnectLightmap(statue.Transform, "Castle", done => answer = done);
        stage.Stage.Until(() => answer != null);
        Assert.True(answer!.Value && statue.ActiveSelf);
        Assert.Equal("Castle_lightmap_1_0", LightOf(part)!.Name);
        answer = null;
        new LightmapImporter().ConnectLightmap(part.Transform, "Castle", done => answer = done);
        Assert.False(answer);

        // The map is left while somebody waits for light.
        answer = null;
        LightmapMgr.GetInstance().LoadAllLightmap("Tower", 0, light => answer = light != null);
        LightmapMgr.GetInstance().Clear();
        Assert.False(answer);
    }

    private static Texture2D? LightOf(GameObject node) =>
        node.GetComponent<Renderer>()!.LightmapIndex is >= 0 and var index ? Lightmaps.Colors[index] : null;

    private static GroupInfo Group(int node, uint type = 0, float scale = 1, string name = "Group") =>
        new() { GroupName = name, Children = { new() { NodeID = node, CustomType = type, Scale = new(scale, scale, scale) } } };

    private static void WriteLight(Resources.BundleStage stage)
    {
        var light = new NodeLightMapInfoCollection { ImageCount = 1 };
        var renderers = new ChildLightMapInfo { NodeLightMapInfoList = { [-1] = new() { lightmapOffsetScale = new(1, 1, 0, 0) } } };
        light.ChildLightMapInfoList.Add(0, renderers);
        foreach (var level in (int[])[1, 2])
        {
            SerializeClass.GetInstance().Save_NodeLightMapInfoCollection(Path.Combine(stage.Content.Path, "map", $"Castle_lightmap_{level}.bytes"), light);
            stage.Content.Write($"map/Castle_lightmap_{level}_0.png", ContentFolder.Png(4, 4));
        }
    }

    private void Loaded(NodePlayer player) => stage.Stage.Until(() => player.GetLoadingCount() == 0);
}
