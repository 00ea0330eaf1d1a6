using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class MapViewTests : IDisposable
{
    private readonly MapViewStage stage = new();

    private LODMapMgr View => stage.View;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void APartInSeveralBlocksIsShownOnceAndGoesWithTheLast()
    {
        var level = MapViewStage.Level(0);
        MapViewStage.Place(level, 1, MapViewStage.House, 10, 10, new(1, 2), new(2, 2));
        MapViewStage.Place(level, 2, MapViewStage.House, 80, 80, new Vector2Short(16, 16));
        stage.Show(MapViewStage.Map(1, 2, level));
        stage.Look(105, 105);
        stage.Settle();
        var house = Assert.Single(MapViewStage.Seen("House"));
        Assert.Equal(new Vector3(105, 0, 105), house.Transform.Position);

        stage.Look(805, 805);
        stage.Settle();
        // The same object serves again, without a load.
        Assert.Same(house, Assert.Single(MapViewStage.Seen("House")));
        Assert.Equal(new Vector3(805, 0, 805), house.Transform.Position);
        stage.Look(500, 500);
        stage.Settle();
        Assert.Empty(MapViewStage.Seen("House"));
    }

    [Fact]
    public void WhatAScriptHasRaisedStaysUpWhenAnotherOfItsBlocksComesIntoView()
    {
        var level = MapViewStage.Level(0);
        MapViewStage.Place(level, 1, MapViewStage.House, 10, 10, new(2, 2), new(3, 2));
        var nodes = NodeMgr.GetInstance();
        var (player, showing, updates) = (0, 0, 0);
        nodes.AddOnAddNode((playerID, _, showingID, _) => (player, showing) = (playerID, showingID));
        nodes.AddOnNodeUpdate((_, _, _, _) => updates++);
        stage.Show(MapViewStage.Map(1, 2, level));
        stage.Look(105, 105);
        stage.Settle();
        nodes.ModifyNodePositionY(player, 1, showing, 7);
        stage.Look(150, 105);
        stage.Settle();
        Assert.Equal((new Vector3(105, 7, 105), 0), (Assert.Single(MapViewStage.Seen("House")).Transform.Position, updates));

        // Shown anew, it stands on the ground.
        stage.Look(500, 500);
        stage.Settle();
        stage.Look(105, 105);
        stage.Settle();
        Assert.Equal(new Vector3(105, 0, 105), Assert.Single(MapViewStage.Seen("House")).Transform.Position);
    }

    [Fact]
    public void TheOldLevelStaysUntilTheNewOneHasLoaded()
    {
        MapLevelInfo near = MapViewStage.Level(0), far = MapViewStage.Level(300);
        near.DetailInfo.LayerList.Add(new() { CellWidth = 50 });
        MapViewStage.Place(near, 1, MapViewStage.House, 50, 50, new Vector2Short(10, 10));
        MapViewStage.Place(far, 1, MapViewStage.House, 50, 50, new Vector2Short(10, 10));
        var levels = new List<int>();
        View.AddLODChangedAction(levels.Add);
        stage.Show(MapViewStage.Map(1, 2, near, far));
        stage.Look(505, 505);
        stage.Settle();
        for (var zoom = 100f; zoom < 400; zoom += 40)
        {
            View.SetZoom(zoom);
            for (var i = 0; i < 4; i++)
            {
                stage.Frame();
                Assert.NotEmpty(MapViewStage.Seen("House"));
            }
        }
        stage.Settle();
        Assert.Equal([0, 1], levels);
        Assert.Equal("layer0", Assert.Single(MapViewStage.Seen("House")).Transform.Parent!.Name);
        Assert.Equal("mapLevel1", MapViewStage.Seen("House")[0].Transform.Parent!.Parent!.Name);
        Assert.DoesNotContain(GameObject.FindAll<Transform>(), t => t.Name == "layer1");

        // Leaving in the midst of a change must not hinder the next map.
        View.SetZoom(100);
        stage.Frame();
        var next = MapViewStage.Level(0);
        MapViewStage.Place(next, 7, MapViewStage.House, 50, 52, new Vector2Short(10, 10));
        stage.Show(MapViewStage.Map(2, 2, next));
        stage.Look(505, 505);
        stage.Settle();
        Assert.Equal(525, Assert.Single(MapViewStage.Seen("House")).Transform.Position.z);
    }

    [Fact]
    public void WhoeverRisesQuicklyDoesNotSeeAllTheLandInDetail()
    {
        MapLevelInfo near = MapViewStage.Level(0), far = MapViewStage.Level(300);
        for (var i = 0; i < 400; i++)
            MapViewStage.Place(near, i + 1, MapViewStage.House, 2 + i % 20 * 5, 2 + i / 20 * 5, new Vector2Short(i % 20, i / 20));
        MapViewStage.Place(far, 1, MapViewStage.Tree, 50, 50, new Vector2Short(10, 10));
        stage.Show(MapViewStage.Map(1, 2, near, far));
        stage.Look(505, 505);
        stage.Settle();
        var before = MapViewStage.Seen("House").Length;
        Assert.InRange(before, 1, 40);
        View.SetZoom(900);
        stage.Frame(20);
        // Nor are the houses loaded for a level that is about to go.
        Assert.Equal(before, GameObject.FindAll<MeshRenderer>(includeInactive: true).Count(r => r.Name.StartsWith("House", StringComparison.Ordinal)));
    }

    [Fact]
    public void AMapWithoutAnEdgeGoesOnAtItsOtherSide()
    {
        var level = MapViewStage.Level(0);
        MapViewStage.Place(level, 1, MapViewStage.House, 97, 50, new Vector2Short(19, 10));
        var moved = new List<int>();
        var removed = new List<int>();
        NodeMgr.GetInstance().AddOnNodeUpdate((_, group, _, _) => moved.Add(group));
        NodeMgr.GetInstance().AddOnRemoveNode((_, group, _, _) => removed.Add(group));
        stage.Show(MapViewStage.Map(1, 1, level));
        stage.Look(0, 505);
        stage.Settle();
        var house = Assert.Single(MapViewStage.Seen("House"));
        Assert.Equal(-25, house.Transform.Position.x, 0.01f);

        // A drag that ends beyond the edge: within that very frame the house is where the camera now looks.
        var shifts = new List<Vector2>();
        View.OnSeamless += shifts.Add;
        stage.Look(-20, 505);
        stage.Frame();
        var before = stage.Camera.WorldToScreen(house.Transform.Position);
        View.DoDragStop();
        Assert.Equal(new Vector2(1000, 0), Assert.Single(shifts));
        Assert.Same(house, Assert.Single(MapViewStage.Seen("House")));
        Assert.Equal(975, house.Transform.Position.x, 0.01f);
        Assert.Equal(before.x, stage.Camera.WorldToScreen(house.Transform.Position).x, 0.1f);
        Assert.Equal([1], moved.Distinct());
        Assert.Empty(removed);

        // And it still goes when it is left behind, also on the lower side, where rows are negative.
        stage.Look(500, 0);
        stage.Settle();
        Assert.Empty(MapViewStage.Seen("House"));
        Assert.Equal([1], removed);
    }

    [Fact]
    public void ChangesOfTheMapAreShownWhereItIsSeen()
    {
        var level = MapViewStage.Level(0);
        MapViewStage.Place(level, 1, MapViewStage.House, 50, 50, new(10, 10), new(9, 10));
        stage.Show(MapViewStage.Map(1, 2, level));
        stage.Look(505, 505);
        stage.Settle();
        var changes = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().ModifyNodeList;

        // Its record serves another part at once; the blocks that listed it must not take that one along.
        changes.Add(new() { groupID = 1, RemoveGroup = true });
        level.DetailInfo.LayerList[0].GroupPosList.Remove(1);
        level.DetailInfo.LayerList[0].GroupPosList[-4] = new() { pos = new(0, 50), GroupInfoID = MapViewStage.House };
        level.DetailInfo.LayerList[0].GroupPosList[5] = new() { pos = new(51, 50), GroupInfoID = MapViewStage.House };
        level.DetailInfo.LayerList[0].CellInfoList[new(10, 10)] = new() { GroupIDList = { 5 }, Nodes = { default } };
        changes.Add(new() { levelID = 8 });
        changes.Add(new() { AddOrRemove = true, groupID = 5, cells = [new(10, 10), new(99, 99)] });
        stage.Frame();
        Assert.Empty(changes);
        stage.Settle();
        Assert.Equal(515, Assert.Single(MapViewStage.Seen("House")).Transform.Position.x);
        stage.Look(560, 505);
        stage.Settle();
        Assert.Single(MapViewStage.Seen("House"));

        // Groups of the scripts stand in the middle of their cell in the first column, too.
        stage.Look(5, 505);
        stage.Settle();
        changes.Add(new() { AddOrRemove = true, groupID = -4, cells = [new(0, 10)] });
        stage.Settle();
        Assert.Equal(new Vector3(5, 0, 505), Assert.Single(MapViewStage.Seen("House")).Transform.Position);

        // Building everything anew leaves no frame without it.
        View.ForceRefresh();
        level.DetailInfo.LayerList[0].CellInfoList[new(0, 10)] = new() { GroupIDList = { -4 }, Nodes = { default } };
        stage.Frame();
        Assert.Single(MapViewStage.Seen("House"));
    }

    [Fact]
    public void AScriptMayLeaveTheMapWhenItHearsOfAPart()
    {
        var level = MapViewStage.Level(0);
        MapViewStage.Place(level, 1, MapViewStage.House, 49, 50, new Vector2Short(9, 10));
        stage.Show(MapViewStage.Map(1, 2, level));
        stage.Look(505, 505);
        stage.Settle();
        MapViewStage.Place(level, 2, MapViewStage.House, 50, 50);
        var maps = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
        for (var child = 0; child < 2; child++)
            maps.ModifyNodeList.Add(new() { AddOrRemove = true, groupID = 2, cells = [new(10, 10), new(10, 9)] });
        maps.ModifyNodeList.Add(new() { groupID = 1, RemoveGroup = true });
        NodeMgr.GetInstance().AddOnAddNode((_, _, _, _) => View.ClearMap());
        View.RefreshModifyNodes();
        stage.Frame(3);
        Assert.Empty(MapViewStage.Seen("House"));
    }

    [Fact]
    public void TheMapCatchesUpWithACameraThatItDidNotFollow()
    {
        MapLevelInfo near = MapViewStage.Level(0), far = MapViewStage.Level(300);
        MapViewStage.Place(far, 1, MapViewStage.House, 80, 80, new Vector2Short(16, 16));
        stage.Show(MapViewStage.Map(1, 2, near, far));
        stage.Settle();
        var zooms = new List<float>();
        View.AddOnMapZoomChanged(zooms.Add);
        View.SetRefreshMapEnable(false);
        View.SetZoom(400);
        stage.Look(805, 805);
        Assert.Empty(zooms);
        View.SetRefreshMapEnable(true);
        View.SetRefreshMapEnable(true);
        Assert.Equal(400, Assert.Single(zooms), 0.1f);
        stage.Settle();
        Assert.Single(MapViewStage.Seen("House"));

        zooms.Clear();
        foreach (var zoom in (float[])[400.5f, 401.2f, 401.9f])
            View.SetZoom(zoom);
        Assert.Equal(401.2f, Assert.Single(zooms), 0.01f);
        View.SetBoundaryCacheWidth(300);
        View.CameraTranslationToCenter();
        Assert.Equal(500, View.ScreenPointToMapPoint(Screen.Width / 2f, Screen.Height / 2f).x, 0.5f);
    }

    [Fact]
    public void FingersDragAndPinchAndASwitchedOffTouchEndsWhatItDid()
    {
        stage.Show(MapViewStage.Map(1, 1, MapViewStage.Level(0)));
        stage.Look(500, 500);
        stage.Settle();
        var told = new List<string>();
        View.OnCellClick += (x, y) => told.Add($"cell {x} {y}");
        View.OnMapClick += _ => told.Add("click");
        View.OnMapDragStart += _ => told.Add("drag");
        View.OnMapDragEnd += (_, _) => told.Add("end");
        View.OnMapPinchEnd += () => told.Add("apart");
        var middle = new Vector2(Screen.Width, Screen.Height) / 2 + Vector2.One;
        InputQueue.TouchBegan(1, middle.x, middle.y);
        InputQueue.TouchEnded(1, middle.x, middle.y);
        stage.Frame(2);
        Assert.Equal(["cell 50 50", "click"], told);
        told.Clear();

        InputQueue.TouchBegan(1, middle.x, middle.y);
        stage.Frame();
        InputQueue.TouchMoved(1, middle.x + 50, middle.y);
        stage.Frame();
        InputQueue.TouchMoved(1, middle.x + 200, middle.y);
        stage.Frame(20);
        Assert.True(View.GetCameraPos().x < 500);
        View.SetTouchEnable(false);
        Assert.Equal(["drag", "end"], told);
        InputQueue.TouchEnded(1, middle.x, middle.y);
        stage.Frame();
        View.SetTouchEnable(true);

        var zoom = View.GetZoom();
        InputQueue.TouchBegan(2, middle.x - 100, middle.y);
        InputQueue.TouchBegan(3, middle.x + 100, middle.y);
        stage.Frame();
        InputQueue.TouchMoved(2, middle.x - 50, middle.y);
        InputQueue.TouchMoved(3, middle.x + 50, middle.y);
        stage.Frame(60);
        Assert.Equal(zoom * 2, View.GetZoom(), 2f);
        View.ResetData();
        Assert.Equal("apart", told[^1]);
    }

    [Fact]
    public void ACameraThatIsSentSomewhereStaysThere()
    {
        stage.Show(MapViewStage.Map(1, 2, MapViewStage.Level(0)));
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;
        foreach (var send in (Action<Vector3>[])[place => View.CameraTranslationTo(place), place => View.SetCameraPosition(View.WorldPositionToCameraPosition(place))])
        {
            stage.Look(500, 500);
            InputQueue.ButtonDown(0, middle.x, middle.y);
            for (var step = 0; step < 6; step++)
            {
                InputQueue.PointerMoved(middle.x + step * 40, middle.y);
                stage.Frame();
            }
            InputQueue.ButtonUp(0, middle.x + 200, middle.y);
            stage.Frame(2);
            Assert.True(View.IsAutoScrolling());
            send(new Vector3(300, 0, 700));
            stage.Frame(30);
            AssertLooksAt(300, 700);

            InputQueue.Wheel(0, 1);
            stage.Frame();
            send(new Vector3(600, 0, 400));
            stage.Frame(30);
            AssertLooksAt(600, 400);
        }

        void AssertLooksAt(float x, float z) => Assert.InRange((View.ScreenPointToMapPoint(middle.x, middle.y) - new Vector3(x, 0, z)).Length, 0, 0.5f);
    }

    [Fact]
    public void AStandingCameraCostsNothing()
    {
        var level = MapViewStage.Level(0);
        for (var i = 0; i < 50; i++)
            MapViewStage.Place(level, i + 1, MapViewStage.Tree, 45 + i % 10, 48 + i / 10, new Vector2Short(9 + i % 10 / 5, 9 + i / 25));
        stage.Show(MapViewStage.Map(1, 1, level));
        stage.Look(500, 500);
        stage.Settle();
        Assert.Equal(0, Engine.Tests.Stage.Allocated(() =>
        {
            for (var i = 0; i < 10; i++)
            {
                GPUInstanceMgr.GetInstance().Update(0);
                View.Update(0);
                View.LateUpdate(0);
            }
        }));
    }
}
