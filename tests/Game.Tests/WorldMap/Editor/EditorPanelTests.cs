using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Quarn.Modular.UI;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class EditorPanelTests : IDisposable
{
    private readonly UiStage ui = new(720, 1280);

    public void Dispose() => ui.Dispose();

    [Fact]
    public void AnOperationShowsItsNodesAndTakesWhatIsTyped()
    {
        var operation = new Presets2UI_Opeartion_Data
        {
            nodeList = [.. new[] { "b", "aa", "a" }.Select((name, i) => new Presets2UI_Node_Data { nodeName = name, posX = i })],
        };
        var row = MakeOperation(out var list);
        row.ShowOperation(operation, 1, 1);
        ui.Frame(3);
        PresetNodeItem[] Nodes() => [.. Enumerable.Range(0, list.ChildCount).Select(i => list.GetChild(i).GetComponent<PresetNodeItem>()!)];
        static T In<T>(Component node, string name) where T : class => node.GetComponent<UIHierarchy>()!.GetSerializeComponent<T>(name)!;
        Assert.Equal(["a", "b", "aa"], Nodes().Select(node => In<Text>(node, "Text_NodeName").text));
        Assert.Equal("", operation.nodeList[0].updateNodeName); // only showing changes nothing
        Assert.False(In<Button>(row, "Button_Import").GameObject.ActiveSelf);

        In<InputField>(Nodes()[2], "Input_NodePosX").text = "-7";
        In<InputField>(Nodes()[2], "Input_NodePosY").text = "12x";
        In<InputField>(Nodes()[2], "Input_NodeName").text = "cc";
        In<Button>(Nodes()[1], "Button_Delete").Clicked.Raise();
        ui.Frame();
        Assert.Equal(["a", "aa"], Nodes().Select(node => In<Text>(node, "Text_NodeName").text));
        Assert.Equal([("a", "", 2, 0), ("aa", "cc", -7, 0)], operation.nodeList.Select(n => (n.nodeName, n.updateNodeName, n.posX, n.posY)));

        row.SetImportCallback(_ => operation.nodeList.Add(new() { nodeName = "c" }));
        row.ShowOperation(operation, 2, 0);
        In<Button>(row, "Button_Import").Clicked.Raise();
        ui.Frame();
        Assert.Equal(["a", "c", "aa"], Nodes().Select(node => In<Text>(node, "Text_NodeName").text));
    }

    [Fact]
    public void TheExportAsksAgainForWhatIsNoNumber()
    {
        var panel = WidgetFactory.Panel(ui.Canvas.Transform);
        var names = panel.GameObject.AddComponent<UIHierarchy>();
        names["Dropdown_SelectType"] = WidgetFactory.Dropdown(panel.Transform, "Lua", "Bits");
        var expand = WidgetFactory.InputField(panel.Transform);
        names["Input_Expand"] = expand;
        var ok = WidgetFactory.Button(panel.Transform, "OK");
        (names["Button_OK"], names["Button_Cancel"]) = (ok, WidgetFactory.Button(panel.Transform, "Cancel"));
        panel.GameObject.AddComponent<ExportTypePanelUI>();
        ui.Frame(2);
        expand.text = "two";
        using (new LogLines())
            ok.Clicked.Raise();
        Assert.True(panel.GameObject.ActiveSelf);
        expand.text = "2";
        ok.Clicked.Raise();
        Assert.False(panel.GameObject.ActiveSelf);
    }

    [Fact]
    public void ThePageSavesWhatItShows()
    {
        var usual = MapFiles.AssetFolder;
        MapFiles.AssetFolder = Directory.CreateTempSubdirectory("brimhold-presets-").FullName;
        try
        {
            var page = new PresetPage();
            page.Show(true);
            Click("New");
            Click("Add");
            Click("Add");
            Field("Name").text = "Mill";
            Field("x").text = "12";
            ui.Frame(2);
            ui.Stage.Picture("MapPresets");
            Click("Save");
            page.Show(false);
            EngineObject.DestroyNow(GameObject.Find("Map presets"));

            new PresetPage().Show(true);
            ui.Frame(3);
            Assert.Equal(("Mill", "12"), (Field("Name").text, Field("x").text));
        }
        finally
        {
            Directory.Delete(MapFiles.AssetFolder, true);
            MapFiles.AssetFolder = usual;
        }

        void Click(string name)
        {
            GameObject.FindAll<Button>().Last(button => button.Name == name).Clicked.Raise();
            ui.Frame(3);
        }

        static InputField Field(string hint) => GameObject.FindAll<InputField>().First(field => ((Text)field.Placeholder!).text == hint);
    }

    private PresetOperationItem MakeOperation(out Transform list)
    {
        var row = WidgetFactory.Panel(ui.Canvas.Transform);
        var names = row.GameObject.AddComponent<UIHierarchy>();
        names["Text_Name"] = WidgetFactory.Label(row.Transform, "");
        foreach (var button in new[] { "Button_Remove", "Button_Add", "Button_Import", "Button_Excute" })
            names[button] = WidgetFactory.Button(row.Transform, button);
        list = WidgetFactory.Panel(row.Transform).Transform;
        var node = WidgetFactory.Panel(row.Transform);
        (names["Go_NodeList"], names["Go_NodeItem"]) = (list.GameObject, node.GameObject);
        names = node.GameObject.AddComponent<UIHierarchy>();
        names["Text_NodeName"] = WidgetFactory.Label(node.Transform, "");
        foreach (var field in new[] { "Input_NodeName", "Input_NodePosX", "Input_NodePosY" })
            names[field] = WidgetFactory.InputField(node.Transform);
        names["Button_Delete"] = WidgetFactory.Button(node.Transform, "Delete");
        return row.GameObject.AddComponent<PresetOperationItem>();
    }
}
