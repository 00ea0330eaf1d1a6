/*
 * Drives the placing of houses on the world map the way scripts do: directly through the map's
 * data bridge, and through the manager that keeps a map's list of places. Each test builds its own
 * `SceneStage`, writes any special files before the first entry, enters map 1 and only then acts.
 * Placing finishes in later frames, so results are awaited with `Until`, and the tests of places
 * then count the visible "House" objects. Map 1 brings one house of its own, which is why expected
 * counts read as 1 plus what was placed. The last two tests turn to saving over damaged files and
 * to the table of occupied cells.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class PlacingTests
{
    /// <summary>
    /// Runs the same sequence with different stage, priority and visibility settings, since the
    /// result must not depend on them. The count of 4 is the map's own house, one for the inn and
    /// two that are still there at the end.
    /// </summary>
    [Theory]
    [InlineData(false, -1, true), InlineData(true, 0, true), InlineData(true, 300, true), InlineData(false, 0, false)]
    public void WhatScriptsPlaceAppearsAndGoes(bool routines, int priority, bool showsItself)
    {
        using var stage = new SceneStage(routines);
        stage.EnterAndWait(1);
        var bridge = stage.Scenes.GetLODMapDataBridge()!;
        List<int> groups = [];
        bridge.AddNode(51, 50, "Inn", groups.Add, 0, showsItself, priority);
        bridge.AddNode(49, 50, "Mill_", groups.Add, 0, showsItself, priority);
        bridge.AddNode(49, 50, "Castle", groups.Add, 0, showsItself, priority);
        stage.Stage.Until(() => groups.Count == 3);
        stage.Stage.Until(() => SceneStage.Seen("House").Length == 4);
        // Sorted, so the test doesn't rely on the order in which the three requests report. Two of
        // them get negative numbers of their own and one gets 0.
        Assert.Equal([-1001, -1000, 0], groups.Order());
        // 0 is left out because as a group it names the map's own house, not one that was placed
        // here.
        var inn = groups.Single(group => group != 0 && bridge.GetNodePos(group, 0) == new Vector2Int(51, 50));
        // Cells are 10 units wide and a house stands in the middle of its cell: 51 * 10 + 5 = 515
        // and 50 * 10 + 5 = 505.
        Assert.Contains(SceneStage.Seen("House"), house => (house.Transform.Position - new Vector3(515, 0, 505)).Length < 0.1f);

        bridge.RemoveNode(inn, 0, showsItself);
        stage.Stage.Until(() => SceneStage.Seen("House").Length == 3);
        bridge.RemoveNode(0, 0, showsItself); // the map's own house
        stage.Stage.Until(() => SceneStage.Seen("House").Length == 2);
        // `Until` stops at the first frame with the right count, so a house that comes back later
        // would be missed without these further frames.
        stage.Stage.Frame(10);
        Assert.Equal(2, SceneStage.Seen("House").Length);
        // It stays so when the player comes back.
        stage.EnterAndWait(2);
        // Map 1 is left for map 2 and entered again, so both removals and the remaining placement
        // must outlast the visit.
        stage.EnterAndWait(1);
        stage.Stage.Frame(5);
        Assert.Equal(2, SceneStage.Seen("House").Length);
    }

    /// <summary>Only the first layer is loaded in pieces.</summary>
    [Theory]
    [InlineData(false, -1, true), InlineData(true, 0, true), InlineData(true, 300, false), InlineData(false, 0, false)]
    public void ScriptsAlsoPlaceOnOtherLayers(bool routines, int priority, bool showsItself)
    {
        using var stage = new SceneStage(routines);
        stage.EnterAndWait(1);
        var levels = stage.Scenes.GetMapInfo()!.LODList;
        // Changes the map info that is already loaded. The layers count only from the next entry,
        // which is why map 1 is entered a second time below.
        foreach (var level in levels)
            level.DetailInfo.LayerList.AddRange([new() { CellWidth = 50 }, new() { CellWidth = 50 }]);
        // A house of the map's own, with the same number as that of the first layer.
        var second = new MapLevelInfo { DetailInfo = { LayerList = { levels[0].DetailInfo.LayerList[1] } } };
        // `second` wraps the very layer object that `levels[0]` holds as layer 1, so the house put
        // into its only layer lands in the real map.
        MapViewStage.Place(second, 0, 1, 50, 49, new Vector2Short(10, 9));
        stage.EnterAndWait(1);
        See(2);

        var bridge = stage.Scenes.GetLODMapDataBridge()!;
        var group = 0;
        bridge.AddNode(51, 50, "Inn", placed => group = placed, 1, showsItself, priority);
        See(3);
        // Group numbers count per layer: 0 is the house at (50, 49) on layer 1, while on layer 0
        // the same number means the one at (50, 50).
        Assert.Equal((new Vector2Int(51, 50), new Vector2Int(50, 49)), (bridge.GetNodePos(group, 1), bridge.GetNodePos(0, 1)));
        Assert.Equal(new Vector2Short(50, 49), stage.Scenes.GetLODMapMgr()!.GetGroupNodePos(0, 1, 0));
        bridge.AddNode(49, 50, "Inn", null, 2, showsItself, priority);
        See(4);
        // It stays so when the player comes back.
        stage.EnterAndWait(2);
        stage.EnterAndWait(1);
        See(4);
        bridge.RemoveNode(group, 1, showsItself);
        See(3);
        bridge.RemoveNode(0, 1, showsItself);
        See(2);
        // Removing group 0 from layer 1 must leave group 0 of layer 0 where it was.
        Assert.Equal(new Vector2Int(50, 50), bridge.GetNodePos(0, 0));

        // Waits for the count, then checks it again ten frames later, so that a house that comes
        // or goes late fails the test too.
        void See(int houses)
        {
            stage.Stage.Until(() => SceneStage.Seen("House").Length == houses, $"{houses} houses");
            stage.Stage.Frame(10);
            Assert.Equal(houses, SceneStage.Seen("House").Length);
        }
    }

    [Fact]
    public void WhatWaitedForALargePlaceIsSeenAsWell()
    {
        const int Parts = 40; // whose cells can't all be found in one frame
        // The ground spans 960 by 960 units, which is 96 by 96 cells of 10, and the place below
        // repeats it 40 times.
        var ground = new NodeChildInfo { NodeID = 1, Scale = Vector3.One, Bound1 = new(-480, 0, -480), Bound2 = new(480, 0, -480), Bound3 = new(480, 0, 480), Bound4 = new(-480, 0, 480) };
        var plain = new NodeEditorInfo { NodeName = "Plain_", NodeLevelList = { [1] = new() { Children = [.. Enumerable.Repeat(ground, Parts)] } } };
        // The file has to exist before the stage first looks for it, so it is written in the
        // callback and not after the stage is built.
        using var stage = new SceneStage(true, _ => SerializeClass.GetInstance().Save_NodeEditorInfo($"{MapFiles.AssetFolder}{NodeEditorInfoMgr.FILE_PATH}Plain_.bytes", plain));
        stage.EnterAndWait(1);
        var bridge = stage.Scenes.GetLODMapDataBridge()!;
        List<int> groups = [];
        bridge.AddNode(50, 50, "Plain_", groups.Add, 0, false, 200);
        stage.Stage.Until(() => groups.Count == 1);
        // The inn is asked for only once the large place has reported its group, and with another
        // priority. Both must be seen in the end: the map's own house, 40 parts and the inn make
        // 42.
        bridge.AddNode(51, 50, "Inn", groups.Add, 0, false, 0);
        stage.Stage.Until(() => SceneStage.Seen("House").Length == 1 + Parts + 1);
    }

    [Fact]
    public void WhatCameAndWentForHoursLeavesRoomForTheNext()
    {
        using var stage = new SceneStage();
        stage.EnterAndWait(1);
        var maps = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
        var map = maps.GetMapInfo(1)!;
        // Adds nodes numbered -9001 down to -49000, each number once, so the run goes well below
        // -32768, the least a 16-bit number can hold. The inn placed afterwards must still appear.
        for (var gone = 1; gone <= 40000; gone++)
            maps.AddNodeToLayer2(map, map.LODList[0].DetailInfo.LayerList[0], new(10, 10), default, -gone - 9000, 0, 0);
        stage.Scenes.GetLODMapDataBridge()!.AddNode(51, 50, "Inn", null, 0, true, -1);
        stage.Stage.Until(() => SceneStage.Seen("House").Length == 2);
        // The whole block is listed anew when it comes into view again.
        foreach (var (x, houses) in ((float, int)[])[(5, 0), (505, 2)])
        {
            // `x` serves for both axes: (5, 5) is far from the houses, so none is seen, and (505,
            // 505) brings back the map's own house and the inn.
            stage.Scenes.GetLODMapMgr()!.CameraTranslationTo(new Vector3(x, 0, x));
            stage.Stage.Until(() => SceneStage.Seen("House").Length == houses, $"{houses} houses");
        }
    }

    [Fact]
    public void APlaceThatChangesWhileItIsPlacedStandsThereOnce()
    {
        using var stage = new SceneStage(true);
        stage.EnterAndWait(1, initBusiness: true);
        var places = Singleton<LODMapBusinessMgr>.GetInstance();
        Assert.Equal("Inn 2", places.GetNodeDesc(2));

        List<int> told = [];
        // No frame passes between these calls, so the second show, both moves and the removal all
        // meet a placement that has not finished.
        places.ShowNode(2, told.Add, 0);
        places.ShowNode(2, told.Add, 0);
        places.ModifyNodePos(2, 52, 50);
        places.ModifyNodePos(2, 52, 51);
        places.ShowNode(3, told.Add, 0);
        places.RemoveNode(3);
        // Three shows were asked for with a callback, and each must report even if it was
        // overtaken. A report of 0 among them stands for a show that placed nothing.
        stage.Stage.Until(() => told.Count >= 3);
        Settle(1 + 1);
        Assert.Contains(0, told);
        // `GetNodePos` gives the cell of the last move, while the place's info keeps its own
        // `CellX` of 50, so moving does not write into it.
        Assert.Equal((new Vector2Int(52, 51), (short)50), (places.GetNodePos(2), places.GetNodeInfo(2)!.CellX));
        Assert.Equal(2, places.GetNodeIDByGroupID(places.GetGroupID(2)));

        places.ModifyNode(2, "Mill");
        places.ModifyNode(2, "Inn");
        // Three changes in one frame: only the last may show, so the one house of the inn gives
        // way to the two of the mill.
        places.ModifyNode(2, "Mill"); // of two parts
        Settle(1 + 2);
        places.ShowAllNode();
        // Showing everything twice in a row must not double any house.
        places.ShowAllNode();
        Settle(1 + 3);
        places.RemoveAllNode();
        Settle(1);

        void Settle(int houses)
        {
            stage.Stage.Until(() => SceneStage.Seen("House").Length == houses, $"{houses} houses");
            stage.Stage.Frame(15);
            Assert.Equal(houses, SceneStage.Seen("House").Length);
        }
    }

    /// <summary>Whatever scripts do while places load, in the end each stands there as it was wanted last, or not at all.</summary>
    [Fact]
    public void OnlyTheLastWishForAPlaceStays()
    {
        // Plays 60 rounds of six random steps on place 1 and keeps in `wanted` what should be left
        // at the end. The fixed seed 4 makes a failing round come again in the next run.
        using var stage = new SceneStage(true);
        stage.EnterAndWait(1, initBusiness: true);
        var places = Singleton<LODMapBusinessMgr>.GetInstance();
        var random = new Random(4);
        for (var round = 0; round < 60; round++)
        {
            Singleton<NodeEditorInfoMgr>.Release(); // so that they load anew
            // `asked` and `told` count shows and their reports, and `steps` records the sequence
            // so that a failure names it.
            var (asked, told, steps) = (0, 0, "");
            (bool IsShown, string Name, int X) wanted = (false, "Inn", 49);
            for (var step = 0; step < 6; step++)
            {
                switch (random.Next(5))
                {
                    case 0 or 1:
                        steps += "show ";
                        wanted.IsShown = true;
                        asked++;
                        places.ShowNode(1, _ => told++, 0);
                        break;
                    case 2:
                        steps += "remove ";
                        // Removing also undoes earlier changes: the place is an inn at column 49
                        // again when it is next shown.
                        wanted = (false, "Inn", 49);
                        places.RemoveNode(1);
                        break;
                    case 3:
                        wanted.Name = random.Next(2) == 0 ? "Inn" : "Mill"; // of two parts
                        steps += wanted.Name + " ";
                        // Name and position are kept in `wanted` even while the place is hidden,
                        // because a later show must use them.
                        places.ModifyNode(1, wanted.Name);
                        break;
                    default:
                        wanted.X = 49 + random.Next(3);
                        steps += wanted.X + " ";
                        places.ModifyNodePos(1, wanted.X, 48);
                        break;
                }
                // Lets 0, 1 or 2 frames pass, so steps meet a load before, during or after its
                // end.
                stage.Stage.Frame(random.Next(3));
            }
            // The map's own house plus none, one for the inn or two for the mill.
            var houses = !wanted.IsShown ? 1 : wanted.Name == "Inn" ? 2 : 3;
            // Each show must report exactly once, also when a removal or a later change has
            // overtaken it.
            stage.Stage.Until(() => told == asked && SceneStage.Seen("House").Length == houses, steps);
            stage.Stage.Frame(10);
            var group = places.GetGroupID(1);
            // `steps` stands on both sides, so it never decides the result but appears in the
            // message.
            Assert.Equal((steps, wanted.IsShown, houses), (steps, group != 0, SceneStage.Seen("House").Length));
            if (wanted.IsShown)
                Assert.Equal((steps, wanted.X), (steps, stage.Scenes.GetLODMapDataBridge()!.GetNodePos(group, 0).x));
            // Brings the place back to hidden, inn, column 49, which is what `wanted` starts from
            // in the next round.
            places.RemoveNode(1);
        }
    }

    [Fact]
    public void PlacesAlsoChangeWhileTheirMapIsNotShown()
    {
        // Gives map 2 a file of places with nothing in it, so entering it with `initBusiness`
        // finds a valid but empty list.
        using var stage = new SceneStage(true, _ => SerializeClass.GetInstance().Save_LODMapBusinessInfo(MapFiles.AssetFolder + LODMapBusinessInfoMgr.GetFileName(2), new()));
        stage.EnterAndWait(1, initBusiness: true);
        var places = Singleton<LODMapBusinessMgr>.GetInstance();
        places.ShowAllNode();
        Settle(1 + 3);
        stage.Scenes.ExitScene(true);
        // No map is shown now, so these changes only alter what is remembered. The next entry
        // shows the map's own house, two for the mill and one for place 3.
        places.RemoveNode(1);
        places.ModifyNode(2, "Mill"); // of two parts
        stage.EnterAndWait(1, initBusiness: true);
        Settle(1 + 2 + 1);

        // The next map has no such places, and what is asked for there is none of theirs.
        stage.EnterAndWait(2);
        Assert.Null(places.GetNodeInfo(2));
        // Asked for while map 2 is shown, so it must not touch the places of map 1, which are all
        // back further down.
        places.RemoveAllNode();
        places.ShowNode(1, _ => Assert.Fail("The map has no places"), 0);
        Settle(1);
        stage.EnterAndWait(1, initBusiness: true);
        Settle(1 + 2 + 1);
        places.ShowNode(1, null, 0);
        // Left in the same frame as the request. The wish is kept, and the next entry shows place
        // 1 as well.
        stage.Scenes.ExitScene(true); // before it stood
        stage.EnterAndWait(1, initBusiness: true);
        Settle(1 + 2 + 1 + 1);
        stage.Scenes.ExitScene(true);
        places.RemoveAllNode();
        stage.EnterAndWait(1, initBusiness: true);
        Settle(1);

        // It stands after the next map was chosen, and before that one is shown.
        NodeEditorInfoMgr.LoadNodeEditorInfo("Mill_", _ => { });
        stage.Stage.Frame(10);
        // Released so that the description must be loaded again, and place 3 is still on its way
        // when map 2 is entered.
        Singleton<NodeEditorInfoMgr>.Release();
        places.ShowNode(3, null, 0);
        stage.EnterAndWait(2, initBusiness: true);
        stage.EnterAndWait(1, initBusiness: true);
        Settle(1 + 1);

        void Settle(int houses)
        {
            stage.Stage.Until(() => SceneStage.Seen("House").Length == houses, $"{houses} houses");
            stage.Stage.Frame(15);
            Assert.Equal(houses, SceneStage.Seen("House").Length);
        }
    }

    [Theory]
    [InlineData("Res/LODMap/Business/Business_1.bytes"), InlineData("Res/LODMapEditor/MapEditor/EditorRes/MapInfo/BusinessEditorInfo_1.bytes")]
    public void ADamagedFileOfPlacesIsNotReplacedByWhatIsLeftOfIt(string damaged)
    {
        // Either file alone is damaged, and the path is the same one that is read back below.
        using var stage = new SceneStage(write: s => s.Content.Write(damaged, new byte[] { 9, 9, 9 }));
        stage.EnterAndWait(1, initBusiness: true);
        var places = Singleton<LODMapBusinessMgr>.GetInstance();
        places.LoadLODMapBusinessEditorInfo();
        stage.Stage.Until(() => places.GetLODMapBusinessEditorInfo() != null);
        places.AddNodeForEdit("Inn", 51, 50);
        // Saving must fail before it writes, or the damaged bytes would be replaced by a list
        // holding little more than the new inn.
        Assert.Throws<InvalidDataException>(() => places.SaveBusinessInfo());
        Assert.Equal([9, 9, 9], File.ReadAllBytes($"{MapFiles.AssetFolder}/{damaged}"));

        File.Delete($"{MapFiles.AssetFolder}/{damaged}");
        // A missing file, unlike a damaged one, is no obstacle: saving creates it anew and returns
        // a path that exists.
        Assert.True(File.Exists(places.SaveBusinessInfo()));
    }

    [Fact]
    public void OccupiedCellsAreThoseOfTheFile()
    {
        // Five bytes come before the cells, then one bit for each of 100 * 100 cells. The last 10
        // bytes are left off, so the final 80 cells have no data.
        var bits = new byte[5 + 100 * 100 / 8 - 10];
        // Cell (3, 1) has index 1 * 100 + 3 = 103, so it is in byte 5 + 12 = 17. Bits count from
        // the highest, and 7 - 103 % 8 = 0 gives the lowest bit.
        bits[5 + 103 / 8] = 1 << (7 - 103 % 8); // cell (3, 1)
        using var stage = new SceneStage(write: s => s.Content.Write("map/OccupiedCells_1.bytes", bits));
        stage.EnterAndWait(1);
        var bridge = stage.Scenes.GetLODMapDataBridge()!;
        // Until the file is loaded, a cell counts as occupied.
        Assert.True(bridge.CellOccupied(5, 5));
        bool? loaded = null;
        bridge.LoadOccupiedCells(found => loaded = found);
        stage.Stage.Until(() => loaded != null);
        Assert.True(loaded);
        // Both neighbours of (3, 1) are free, while cells outside the map and (99, 99), whose bit
        // was left off, count as occupied.
        foreach (var (x, y, expected) in ((int, int, bool)[])[(3, 1, true), (2, 1, false), (4, 1, false), (-1, 0, true), (100, 0, true), (0, 100, true), (99, 99, true)])
            Assert.Equal((x, y, expected), (x, y, bridge.CellOccupied(x, y)));
        // Left and entered again while the file is on its way: both visits wait for it.
        stage.EnterAndWait(1);
        stage.Scenes.GetLODMapDataBridge()!.LoadOccupiedCells(_ => Assert.Fail("The map was left"));
        stage.Scenes.ExitScene(true);
        stage.Enter(1);
        loaded = null;
        stage.Scenes.GetLODMapDataBridge()!.LoadOccupiedCells(found => loaded = found);
        stage.Stage.Until(() => loaded != null);
        Assert.True(loaded);
        stage.EnterAndWait(2);
        stage.Scenes.GetLODMapDataBridge()!.LoadOccupiedCells(found => loaded = found);
        // `loaded` is still true from the visit before, so this waits for the new report. No file
        // was written for map 2, and its cells stay occupied.
        stage.Stage.Until(() => loaded == false);
        Assert.True(stage.Scenes.GetLODMapDataBridge()!.CellOccupied(2, 1));
    }
}
