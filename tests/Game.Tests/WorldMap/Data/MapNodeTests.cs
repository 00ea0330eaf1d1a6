using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class MapNodeTests : IDisposable
{
    private readonly MapStage stage = new();

    private static NodeInfoMgr Nodes => InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>();

    public void Dispose() => stage.Dispose();

    [Theory, InlineData("there", 1), InlineData("missing", 0), InlineData("damaged", 0)]
    public void DefinitionsAlwaysAnswer(string file, int expected)
    {
        var path = stage.PathOf("/Res/NodeCollection.bytes");
        SerializeClass.GetInstance().Save_NodeCollection(path, new() { NodeDic = { [3] = new() { NodeID = 3, PrefabName = "Oak" } } });
        if (file == "missing")
            File.Delete(path);
        else if (file == "damaged")
            File.WriteAllBytes(path, [9, 0, 0, 0, 1]);
        stage.Start();
        var answers = 0;
        Nodes.LoadNodeInfoFile(() => answers++);
        stage.Stage.Until(() => answers == 1);
        Assert.Equal(expected == 1, Nodes.IsLoaded);
        Assert.Equal(expected == 1 ? "Oak" : null, Nodes.GetNodeInfo(3)?.PrefabName);
    }

    [Fact]
    public void ANameKeepsItsNodeId()
    {
        var names = NodeEditorInfoMgr.GetInstance();
        var seen = new List<(bool, int)>();
        Add("Oak", 0);
        Add("Elm", 0);
        Add("Oak", 0);
        Add("Oak", 1);
        Nodes.RemoveNode(0);
        Add("Oak", 1);
        Assert.Equal([(true, 0), (true, 1), (false, 0), (true, 0), (true, 2)], seen);
        Assert.Equal((2, 0), (names.GetNodeIDByNodeName("Oak"), names.GetNodeIDByNodeName("Ash")));

        void Add(string name, int showType) => seen.Add((names.AddNode(name, showType, out var id), id));
    }

    /// <summary>Tools change lists of which the loader hasn't brought the stored part yet, or never will.</summary>
    [Fact]
    public void ChangingAListKeepsWhatIsStoredInIt()
    {
        var files = SerializeClass.GetInstance();
        var names = NodeEditorInfoMgr.GetInstance();
        var index = names.GetFileName("NodeEditorInfoIndex");
        files.Save_NodeEditorInfoIndex(index, new() { NodeIDCache = 8, NodeList = { ["Oak"] = 7 } });
        Nodes.AddNodeInfo(7, "Oak", 0);
        Assert.Equal((false, 7), (names.AddNode("Oak", 0, out var id), id));
        Assert.Equal((true, 8), (names.AddNode("Elm", 0, out id), id));

        stage.Write(MapStage.SmallMap(1));
        files.Save_NodeCollection(stage.PathOf("/Res/NodeCollection.bytes"), new() { NodeDic = { [3] = new() { NodeID = 3, PrefabName = "Ash" } } });
        stage.Start();
        stage.Maps.AddMapInfo(MapStage.SmallMap(2), false);
        stage.Maps.SaveMapCollection();
        Singleton<InfoMgr>.Release();
        Assert.Equal(3, stage.Maps.GetNewMapID());
        stage.Maps.DeleteMapInfo(2);
        Singleton<InfoMgr>.Release();
        Assert.Equal(2, stage.Maps.GetNewMapID());

        // A definition that is added first doesn't pass for the file.
        Nodes.AddNodeInfo(4, "Fir", 0);
        Assert.False(Nodes.IsLoaded);
        Nodes.LoadNodeInfoFile(null);
        stage.Stage.Until(() => Nodes.IsLoaded);
        Assert.Equal(("Ash", "Fir"), (Nodes.GetNodeInfo(3)!.PrefabName, Nodes.GetNodeInfo(4)!.PrefabName));

        File.WriteAllBytes(index, [9, 0, 0, 0, 1]);
        Singleton<NodeEditorInfoMgr>.Release();
        Assert.Throws<InvalidDataException>(() => NodeEditorInfoMgr.GetInstance().AddNode("Yew", 0, out _));
        Assert.Throws<InvalidDataException>(NodeEditorInfoMgr.GetInstance().SaveNodeEditorInfoIndex);
    }

    [Fact]
    public void SavedNodesAreListedAndLoadedByTheirNames()
    {
        var names = NodeEditorInfoMgr.GetInstance();
        Assert.Empty(names.GetNodeNameList());
        names.SaveNodeEditorInfo("Mill", new() { NodeName = "Mill" });
        File.WriteAllText(names.GetFileName("Mill") + ".meta", "");
        File.WriteAllText(names.GetFileName("NodeEditorInfoIndex"), "");
        Assert.Equal(["Mill"], names.GetNodeNameList());
        Assert.Throws<ArgumentException>(() => names.SaveNodeEditorInfo("../Mill", new()));
        File.Delete(names.GetFileName("Mill") + ".meta");

        stage.Start();
        var answers = new List<NodeEditorInfo?>();
        names.GetNodeEditorInfo("Mill", answers.Add);
        names.GetNodeEditorInfo("Inn", answers.Add);
        stage.Stage.Until(() => answers.Count == 2);
        Assert.Equal(["Mill"], answers.OfType<NodeEditorInfo>().Select(node => node.NodeName));
        Assert.Equal("Mill", names.GetNodeEditorInfo("Mill")!.NodeName);
    }

    [Fact]
    public void CellsThatAScriptTookOutOfAnAreaStayOut()
    {
        SerializeClass.GetInstance().Save_MapEditorAreaExportInfo(
            stage.PathOf("/Res/CustomAreaCells_Map3_Type2_Bit.bytes"), new() { areaList = { [5] = new() { cellList = [7, 8, 9] } } });
        stage.Start();
        var areas = CustomAreaInfoMgr.GetInstance();
        areas.LoadAreaInfo(3, 2);
        areas.LoadAreaInfo(3, 2);
        stage.Stage.Until(() => areas._areaTypeList.ContainsKey(3000002));
        using var host = new LuaHost();
        host.AddAssembly(typeof(CustomAreaInfoMgr).Assembly);
        const string Take = "local areas = cs.CustomAreaInfoMgr.GetInstance() return areas:RemoveCellID(3, 2, 5, 7), ";
        Assert.Equal([true, 2L], host.Run(Take + "areas._areaTypeList[areas:GetNewID(3, 2)].areaList[5].cellList.Count", "take"));
        stage.Stage.Frame(10);
        Assert.Equal([false, 2L, 0L, 0L], host.Run(Take + "areas:RemoveAll(3, 2, 5), areas:RemoveAll(3, 2, 5), areas:RemoveAll(3, 1, 5)", "take"));
    }
}
