/*
 * Builds its canvas in code and reads the presets from their file when the tab is first shown or
 * hidden, not when it is registered. ShowAll makes an item for each operation and gives it
 * callbacks that change the presets in memory; only Save writes them to the file. The items find
 * their elements by name, so MakeOperation and MakeNode have to fill the name tables with exactly
 * the names and types that PresetOperationItem and PresetNodeItem look up. Place adds an
 * operation's nodes to the map that is shown.
 */
using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Console;
using Quarn.Modular.UI;

namespace Brimhold.Game.WorldMap;

/// <summary>A page of the developers' panel on which presets of the map are made, tried on the shown map and saved.</summary>
public sealed class PresetPage
{
    private const string PresetFile = "/Res/LODMapEditor/MapEditor/EditorRes/Presets.bytes";
    private const float RowHeight = 60;

    private Canvas? page;
    /// <summary>
    /// Set by MakePage, which therefore has to run before Read, whose ShowAll fills it.
    /// </summary>
    private Transform list = null!;

    /// <summary>null when the stored ones are damaged: they aren't replaced then.</summary>
    private Presets2UI_Data? presets;

    /// <summary>Adds the page to the panel.</summary>
    public static void Register() => DebugConsoleHost.AddTab("Presets", new PresetPage().Show);

    /// <param name="isShown">Whether the page can be seen now.</param>
    public void Show(bool isShown)
    {
        if (!page)
        {
            page = MakePage();
            Read();
        }
        page.GameObject.SetActive(isShown);
    }

    private static string FilePath => MapFiles.AssetFolder + PresetFile;

    private Canvas MakePage()
    {
        var made = WidgetFactory.Screen("Map presets", 32001);
        var view = WidgetFactory.ScrollView(made.Transform);
        WidgetFactory.Stretch(view, 20, 100, 20, 120);
        list = view.Content!;
        Arrange(list.GetComponent<VerticalGroup>()!);
        var foot = Row(made.Transform);
        WidgetFactory.Stretch(foot, 20, 20, 20, 0);
        foot.RectTransform.AnchorMax = new Vector2(1, 0);
        // With the upper anchor on the lower edge, the foot's top lies 20 + 60 = 80 units above
        // the bottom.
        foot.RectTransform.OffsetMax = new Vector2(-20, 20 + RowHeight);
        WidgetFactory.Button(foot.Transform, "New").Clicked.Add(() =>
        {
            // Does nothing while the presets are null, so no operation can be added to damaged
            // ones.
            presets?.operationList.Add(new());
            ShowAll();
        });
        WidgetFactory.Button(foot.Transform, "Save").Clicked.Add(Save);
        return made;
    }

    private void Read()
    {
        try
        {
            // A null result starts an empty set, which Save may write. Damaged data throws instead
            // and leaves the field null.
            presets = MapFiles.ReadStored<Presets2UI_Data>(FilePath, SerializeClass.GetInstance().Read_Presets2UI_Data) ?? new();
        }
        catch (InvalidDataException e)
        {
            EngineLog.Error(e.Message);
        }
        ShowAll();
    }

    private void Save()
    {
        if (presets != null)
            SerializeClass.GetInstance().Save_Presets2UI_Data(FilePath, presets);
    }

    private void ShowAll()
    {
        // Runs backwards, so the indices still to come stay right even if a child leaves the list
        // at once.
        for (var i = list.ChildCount - 1; i >= 0; i--)
            EngineObject.Destroy(list.GetChild(i).GameObject);
        // With null presets the comparison is false, and the list stays empty.
        for (var i = 0; i < presets?.operationList.Count; i++)
        {
            var operation = presets.operationList[i];
            var item = MakeOperation();
            // Numbers start at 1 because PresetOperationItem doesn't show an ID of 0 in its Start.
            // Mode 1 hides the import, for which no callback is set here.
            item.ShowOperation(operation, i + 1, 1);
            // The callbacks ignore the number and use the captured operation. Removing the second
            // of three makes the third number 2, so ShowAll rebuilds all items.
            item.SetRemoveCallback(_ =>
            {
                presets.operationList.Remove(operation);
                ShowAll();
            });
            item.SetNewItemCallback(_ =>
            {
                operation.nodeList.Add(new());
                // Just this item's rows are rebuilt; the other operations are unchanged.
                item._ShowNodeList();
            });
            item.SetExecuteCallback(_ => Place(operation));
        }
    }

    private static void Place(Presets2UI_Opeartion_Data operation)
    {
        if (SceneMgr.GetInstance().GetLODMapDataBridge() is not { } map)
        {
            EngineLog.Warn("No map is shown on which a preset could be placed");
            return;
        }
        foreach (var node in operation.nodeList)
        {
            // A changed name wins: a node "a" with the updateNodeName "b" is added as "b".
            var name = node.updateNodeName != "" ? node.updateNodeName : node.nodeName;
            map.AddNode(node.posX, node.posY, name, null, 0, true, 0);
        }
    }

    private PresetOperationItem MakeOperation()
    {
        var ground = WidgetFactory.Panel(list, "Operation");
        var rows = ground.GameObject.AddComponent<VerticalGroup>();
        Arrange(rows);
        rows.Padding = new Padding(10, 10, 10, 10);
        // The table sits on the same object as the PresetOperationItem, because EditorWidgets
        // looks for it there. A missing name or a wrong type makes Start throw.
        var names = ground.GameObject.AddComponent<UIHierarchy>();
        var head = Row(ground.Transform).Transform;
        names["Text_Name"] = WidgetFactory.Label(head, "");
        foreach (var (name, text) in (ReadOnlySpan<(string, string)>)[("Button_Add", "Add"), ("Button_Import", "Import"), ("Button_Excute", "Place"), ("Button_Remove", "Remove")])
            names[name] = WidgetFactory.Button(head, text);
        var nodes = new GameObject("Nodes", typeof(RectTransform)) { Layer = Layers.UI };
        nodes.Transform.SetParent(ground.Transform, false);
        Arrange(nodes.AddComponent<VerticalGroup>());
        names["Go_NodeList"] = nodes;
        // The template lies beside the node list, not in it, so clearing the rows leaves it alone.
        // It has no PresetNodeItem; each copy gets its own.
        names["Go_NodeItem"] = MakeNode(ground.Transform);
        // Added last, when the table is complete, since the item's Start reads it.
        return ground.GameObject.AddComponent<PresetOperationItem>();
    }

    private static GameObject MakeNode(Transform parent)
    {
        var row = Row(parent);
        var names = row.GameObject.AddComponent<UIHierarchy>();
        names["Text_NodeName"] = WidgetFactory.Label(row.Transform, "");
        names["Input_NodeName"] = WidgetFactory.InputField(row.Transform, "Name");
        names["Input_NodePosX"] = WidgetFactory.InputField(row.Transform, "x");
        names["Input_NodePosY"] = WidgetFactory.InputField(row.Transform, "y");
        names["Button_Delete"] = WidgetFactory.Button(row.Transform, "Delete");
        return row.GameObject;
    }

    /// <summary>Elements beside each other, all of one width.</summary>
    private static HorizontalGroup Row(Transform parent)
    {
        var row = new GameObject("Row", typeof(RectTransform)) { Layer = Layers.UI };
        row.Transform.SetParent(parent, false);
        row.AddComponent<LayoutElement>().PreferredHeight = RowHeight;
        var group = row.AddComponent<HorizontalGroup>();
        Arrange(group);
        return group;
    }

    private static void Arrange(LinearGroup group)
    {
        group.Spacing = 8;
        // The group sets its children's sizes, which lets a row's preferred height count in the
        // list around it.
        group.ChildControlWidth = group.ChildControlHeight = true;
    }
}
