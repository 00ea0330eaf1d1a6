using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class WarFogTests
{
    [Fact]
    public void OpenedLandIsSeenAndCountedOnce()
    {
        using var stage = new FogStage();
        using var log = new LogLines();
        var fog = new GameObject("Fog").AddComponent<WarFog>();
        fog.InitWarFogSystem(8, new byte[8]);
        Assert.Equal((128, 0), Seen(3, 4));
        fog.OpenFog(3, 4);
        fog.CreateFadeGroup(0, WarFogDefine.FADE_TYPE_CLICK);
        fog.RemoveFadeGroupById(0); // writes, too, without asking to be seen
        stage.Frame();
        Assert.Equal((0, 0), Seen(3, 4));
        Assert.Equal((128, 0), Seen(4, 3));

        fog.OpenFog(8, 0);
        fog.CloseFog(-1, 0);
        Assert.Equal(["位置不在地图范围内", "位置不在地图范围内"], log.Errors);
        Assert.True(fog.HasFogAt(0, 0));
        for (var tile = 0; tile < 64; tile++)
        {
            Assert.False(fog.IsAllFogOpen());
            fog.OpenFog(tile / 8, tile % 8);
            fog.OpenFog(tile / 8, tile % 8);
        }
        Assert.True(fog.IsAllFogOpen());
        fog.CloseFog(1, 1);
        fog.CloseFog(1, 1);
        fog.OpenFog(1, 1);
        Assert.True(fog.IsAllFogOpen());

        // Laid anew, without any.
        fog.InitWarFogSystem(8, new byte[8]);
        Assert.Equal((128, 0), Seen(3, 4));
        fog.InitWarFogSystem(8, [.. Enumerable.Repeat((byte)255, 8)]);
        Assert.Equal((0, 0), Seen(3, 4));

        // The two masks that shaders see.
        (int Fog, int Highlight) Seen(int x, int y) =>
            (FogStage.Read(fog.FogMaskAlphaTex, x * 2 + 1, y * 2 + 1).a, FogStage.Read(fog.FogMaskTex, x * 2, y * 2).a);
    }

    [Fact]
    public void LandGrowsFromWhereItIsOpenAlready()
    {
        using var stage = new Stage();
        var fog = new GameObject("Fog").AddComponent<WarFog>();
        fog.InitWarFogSystem(20, new byte[50]);
        Assert.Equal(1, fog.CanExploreTile(7, 7)); // nobody has looked yet
        fog.OpenFog(7, 7);
        fog.OpenFog(7, 10); // an island
        fog.BuildConnections(7, 7);
        Assert.Equal([1, 2, 0, 0], new[] { (7, 7), (7, 8), (7, 9), (7, 10) }.Select(t => (int)fog.GetConnection(t.Item1, t.Item2)));
        Assert.Equal((2, 1, 0), (fog.CanExploreTile(5, 9), fog.CanExploreTile(7, 7), fog.CanExploreTile(12, 7)));
        fog.OpenFog(7, 8);
        fog.OpenFog(7, 9); // reaches the island
        Assert.Equal([1, 1, 1, 2], new[] { (7, 8), (7, 9), (7, 10), (7, 11) }.Select(t => (int)fog.GetConnection(t.Item1, t.Item2)));

        // Other land, of another size.
        fog.InitWarFogSystem(0, [255, 255]);
        Assert.True(fog.IsAllFogClear());
        fog.InitWarFogSystem(30, new byte[113]);
        Assert.Equal(60, fog.FogMaskTex!.Width);
        Assert.True(fog.HasFogAt(29, 29));
        Assert.Throws<ArgumentException>(() => fog.InitWarFogSystem(31, new byte[113]));
    }

    [Fact]
    public void APressAtTheEdgeOfTheExploredLandOpensABlock()
    {
        using var stage = new BundleStage();
        stage.Content.Write("fog/WarFog.template.json", """{ "objects": [ { "name": "WarFog", "components": [ { "type": "Transform" }, { "type": "WarFog" } ] } ] }""");
        stage.Content.Write("fog/打开迷雾的特效.template.json", """
            { "objects": [ { "name": "Puff", "components": [ { "type": "Transform" }, { "type": "ParticleRenderer" },
              { "type": "ParticleSystem", "fields": { "inWorld": false, "loop": false, "rate": 0, "bursts": [{ "count": { "min": 1, "max": 1 } }],
                "startSpeed": { "min": 0, "max": 0 }, "shape": { "origin": "Point" } } } ] } ] }
            """);
        stage.Start();
        var manager = WarFogMgr.Instance;
        manager.InitWarFogSystem();
        stage.Until(() => manager.WarFog != null);
        var fog = manager.WarFog!;
        Press(100, 100); // far from all that is known: a highlight only
        Assert.True(fog.HasFogAt(100, 100));
        Assert.Equal(100 + 100 * WarFog.ID_FORMATER, Assert.Single(fog.Groups).Key);
        Press(203, 201);
        Assert.Equal(25, Enumerable.Range(0, 400 * 400).Count(id => !fog.HasFogAt(id / 400, id % 400)));
        stage.Until(() => Effects() == 1);
        stage.Frame(20);
        Assert.Equal(1, Effects());
        var puff = GameObject.FindFirst<ParticleRenderer>()!;
        Assert.Equal(1, puff.GetComponent<ParticleSystem>()!.ParticleCount);
        Assert.InRange((puff.Bounds.Center - manager.TileToWorldPos(204, 204)).Length, 0, 1);
        Press(206, 200); // the next block
        Assert.False(fog.HasFogAt(209, 204));

        // What the player has explored comes from the server later.
        fog.InitWarFogSystem(400, new byte[20000]);
        Press(206, 200);
        Assert.True(fog.HasFogAt(206, 200));
        Press(200, 200);
        Assert.False(fog.HasFogAt(200, 200));

        manager.InitWarFogSystem();
        stage.Until(() => manager.WarFog != fog);
        stage.Frame();
        Assert.Single(GameObject.FindAll<WarFog>());
        Assert.Single(InputDispatcher.Instance.SceneGesture.onDownAction!.GetInvocationList());
        manager.Dispose();
        stage.Frame();
        Assert.Null(InputDispatcher.Instance.SceneGesture.onDownAction);
        Assert.Equal((0, 0), (GameObject.FindAll<WarFog>().Length, Effects()));

        void Press(int x, int y) =>
            InputDispatcher.Instance.SceneGesture.onDownAction!(new InputClickData { pos = manager.TileToWorldPos(x, y) });

        static int Effects() => GameObject.FindAll<Transform>().Count(t => t.Name.StartsWith("打开", StringComparison.Ordinal));
    }
}
