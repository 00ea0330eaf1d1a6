using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Tests.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.City;

public sealed class ExploreFogTests : IDisposable
{
    private readonly FogStage stage = new();

    private static ExploreFogGridRender Fog => ExploreFogGridRender.Instance;

    public void Dispose()
    {
        Fog.Clear();
        stage.Dispose();
    }

    [Fact]
    public void AreasThinOverTwentyFramesOrAtOnceWhereNobodyLooks()
    {
        Lay();
        Assert.Equal([255, 255, 128, 0, 0], Row());
        // Its texture coordinates lead to the pixels of the tiles below.
        var plane = Assert.Single(GameObject.FindAll<MeshFilter>());
        var corner = Array.FindIndex(plane.Mesh!.GetUvs(0), uv => (uv.x, uv.y) == (0, 0));
        Assert.True((plane.Transform.TransformPoint(plane.Mesh.Positions[corner]) - new Vector3(0, 1, 0)).Length < 0.01f);
        Fog.ChangeFogState(1, default, E_AnimationType.Transparent);
        Fog.ChangeFogState(1, default, E_AnimationType.Transparent);
        stage.Frame(11);
        Assert.InRange(Row()[0], 180, 200);
        stage.Frame(12);
        Assert.Equal([128, 128, 128, 0, 0], Row());
        Fog.ChangeFogState(1, default, E_AnimationType.Disappear);
        stage.Frame(5);
        Assert.InRange(Row()[1], 90, 115);
        stage.Frame(20);
        Assert.Equal([0, 0, 128, 0, 0], Row());
        Assert.NotNull(Fog.AddTileData(1, 0, 0, false)); // the area had gone with its fog
        Assert.Null(Fog.AddTileData(1, 0, 0, false));

        Fog.SetVisible(0, false);
        Fog.ChangeFogState(2, default, E_AnimationType.Opaque);
        Assert.Equal(255, Row()[2]);
        Fog.ChangeFogState(2, default, E_AnimationType.Disappear);
        Assert.Equal(0, Row()[2]);
        // Hidden when the player left: the next time it is there.
        Fog.Clear();
        Lay();
        Assert.Single(GameObject.FindAll<MeshRenderer>());

        // Laid anew while a fade was under way.
        Fog.Clear();
        Lay();
        Fog.ChangeFogState(1, default, E_AnimationType.Transparent);
        stage.Frame(3);
        Fog.Clear();
        Lay();
        stage.Frame(10);
        Assert.Equal([255, 255, 128, 0, 0], Row());
        Assert.Single(GameObject.FindAll<MeshRenderer>());

        // A new connection in the middle of a fade.
        Fog.ChangeFogState(1, default, E_AnimationType.Transparent);
        stage.Frame(3);
        LuaHelper.OnConnectClearWorld();
        Fog.ChangeFogState(1, default, E_AnimationType.Transparent);
        stage.Frame(25);
        Assert.Equal([128, 128, 128, 0, 0], Row());
    }

    /// <summary>A grid of 5 x 3 tiles whose lowest row has two tiles of one area and one of another.</summary>
    private static void Lay() => Fog.Init(new() { [1] = [0, 1], [2] = [2] }, new() { [1] = 1, [2] = 2 }, 7, 5, 3);

    private static int[] Row() => [.. Enumerable.Range(0, 5).Select(q => (int)FogStage.Read(Fog.Mask, q, 0).r)];
}
