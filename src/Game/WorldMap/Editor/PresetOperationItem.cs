/*
 * Shows an operation's nodes as copies of a hidden template row, each with its own PresetNodeItem,
 * and passes the buttons' clicks with the item's ID to callbacks that the owner sets.
 * ShowOperation may come before Start, which then builds the list itself. _ShowNodeList always
 * rebuilds every row from the data, whereas deleting a node takes away just its own row. The rows
 * edit the operation's node objects directly, so nothing has to be copied back.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>A row of the map editor: an operation of a preset with all nodes that it places.</summary>
public class PresetOperationItem : Behaviour
{
    private readonly List<PresetNodeItem> _nodeItemList = [];
    private Presets2UI_Opeartion_Data? _aData;
    private int _itemID, _mode;
    private Text? _Text_Name;
    private GameObject? _Go_NodeList, _Go_NodeItem;
    private Button? _Button_Import;
    private Action<int>? _removeCallback, _newItemCallback, _importCallback, _executeCallback;

    public void SetRemoveCallback(Action<int>? callback) => _removeCallback = callback;

    public void SetNewItemCallback(Action<int>? callback) => _newItemCallback = callback;

    /// <param name="callback">The nodes are shown anew after it.</param>
    public void SetImportCallback(Action<int>? callback) => _importCallback = callback;

    public void SetExecuteCallback(Action<int>? callback) => _executeCallback = callback;

    /// <param name="itemID">Handed to the callbacks.</param>
    /// <param name="mode">0 offers the import.</param>
    public void ShowOperation(Presets2UI_Opeartion_Data aData, int itemID, int mode)
    {
        (_aData, _itemID, _mode) = (aData, itemID, mode);
        // Start finds this label after the list, the template and the import button, so when it is
        // set _ShowNodeList has all that it needs.
        if (_Text_Name)
            _ShowNodeList();
    }

    public void _ShowNodeList()
    {
        _Button_Import!.GameObject.SetActive(_mode == 0);
        _Text_Name!.text = $"编号：{_itemID}";
        _ClearNodeList();
        var nodes = _aData?.nodeList ?? [];
        // Sorts the operation's own list, so the data takes on the shown order too. Shorter names
        // come first, which keeps numbered ones in sequence: "n9" stands before "n10", though
        // plain text order would put it after.
        nodes.Sort(static (a, b) => a.nodeName.Length != b.nodeName.Length
            ? a.nodeName.Length.CompareTo(b.nodeName.Length)
            : string.Compare(a.nodeName, b.nodeName, StringComparison.CurrentCulture));
        foreach (var node in nodes)
        {
            var row = EngineObject.Copy(_Go_NodeItem!, _Go_NodeList!.Transform);
            // The template was deactivated in Start, and its copy has to be switched on.
            row.SetActive(true);
            var item = row.AddComponent<PresetNodeItem>();
            _nodeItemList.Add(item);
            item.ShowNode(node);
            item.SetDeleteCallback(OnItemDelete);
        }
        _Go_NodeList!.Transform.LocalPosition = default;
    }

    public void _ClearNodeList()
    {
        // The old rows are destroyed at once, so that they don't stand in the list beside the new
        // ones that _ShowNodeList adds right afterwards.
        foreach (var item in _nodeItemList)
        {
            if (item)
                EngineObject.DestroyNow(item.GameObject);
        }
        _nodeItemList.Clear();
    }

    public void OnItemDelete(Presets2UI_Node_Data data)
    {
        _aData?.nodeList.Remove(data);
        // Searched by reference, because two nodes may have equal names and positions.
        var at = _nodeItemList.FindIndex(item => ReferenceEquals(item.Node, data));
        if (at < 0)
            return;
        var row = _nodeItemList[at].GameObject;
        _nodeItemList.RemoveAt(at);
        // Hidden first, so the row is out of sight even if Destroy takes effect later. This runs
        // inside a click on the row's own button.
        row.SetActive(false);
        EngineObject.Destroy(row);
    }

    protected override void Start()
    {
        var widgets = new EditorWidgets(this);
        _Go_NodeList = widgets.Find<GameObject>("Go_NodeList");
        _Go_NodeItem = widgets.Find<GameObject>("Go_NodeItem");
        _Button_Import = widgets.Find<Button>("Button_Import");
        widgets.Find<Button>("Button_Remove").Clicked.Add(() => _removeCallback?.Invoke(_itemID));
        widgets.Find<Button>("Button_Add").Clicked.Add(() => _newItemCallback?.Invoke(_itemID));
        widgets.Find<Button>("Button_Excute").Clicked.Add(() => _executeCallback?.Invoke(_itemID));
        _Button_Import.Clicked.Add(() =>
        {
            // The callback has to fill the node list before it returns, since the rows are rebuilt
            // right after it.
            _importCallback?.Invoke(_itemID);
            _ShowNodeList();
        });
        _Text_Name = widgets.Find<Text>("Text_Name");
        _Go_NodeItem.SetActive(false);
        _Button_Import.GameObject.SetActive(_mode != 0);
        // The ID is still 0 when ShowOperation has not been called. IDs below 1 are therefore not
        // shown here, and callers have to count from 1.
        if (_itemID >= 1)
            _ShowNodeList();
    }
}
