/*
 * Binds one node's data to a label, three input fields and a delete button. ShowNode may come
 * before Start: the node is then only kept, and Start shows it once the elements are found. After
 * that, each edit goes through Change straight into the same data object, while deletion is left
 * to the callback.
 */
using System;
using System.Globalization;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>A row of the map editor: a node that an operation places, and where. What is typed goes into the node's data at once.</summary>
public class PresetNodeItem : Behaviour
{
    private Presets2UI_Node_Data? _nodeData;
    private Text? _Text_NodeName;
    private InputField? _Input_NodeName, _Input_NodePosX, _Input_NodePosY;
    private Action<Presets2UI_Node_Data>? _deleteCallback;

    internal Presets2UI_Node_Data? Node => _nodeData;

    public void SetDeleteCallback(Action<Presets2UI_Node_Data>? callback) => _deleteCallback = callback;

    public void ShowNode(Presets2UI_Node_Data aData)
    {
        _nodeData = aData;
        // Start assigns this label after the three input fields, so once it is set _ShowNode can
        // use them all.
        if (_Text_NodeName)
            _ShowNode();
    }

    public void _ShowNode()
    {
        if (_nodeData is not { } node)
            return;
        _Text_NodeName!.text = node.nodeName;
        // What is shown has not been changed.
        _Input_NodeName!.SetSilently(string.IsNullOrEmpty(node.updateNodeName) ? node.nodeName : node.updateNodeName);
        _Input_NodePosX!.SetSilently(node.posX.ToString(CultureInfo.InvariantCulture));
        _Input_NodePosY!.SetSilently(node.posY.ToString(CultureInfo.InvariantCulture));
    }

    protected override void Start()
    {
        var widgets = new EditorWidgets(this);
        _Input_NodeName = widgets.Find<InputField>("Input_NodeName");
        _Input_NodePosX = widgets.Find<InputField>("Input_NodePosX");
        _Input_NodePosY = widgets.Find<InputField>("Input_NodePosY");
        var delete = widgets.Find<Button>("Button_Delete");
        _Text_NodeName = widgets.Find<Text>("Text_NodeName");
        _Input_NodeName.ValueChanged.Add(text => Change(node => node.updateNodeName = text));
        _Input_NodePosX.ValueChanged.Add(text => Change(node => node.posX = Number(text)));
        _Input_NodePosY.ValueChanged.Add(text => Change(node => node.posY = Number(text)));
        // The callback is read at the click, so it may be set or replaced after Start.
        delete.Clicked.Add(() => Change(node => _deleteCallback?.Invoke(node)));
        _ShowNode();
    }

    /// <summary>
    /// Text that is no int counts as 0, so while "-5" is typed the position is 0 after "-" and -5
    /// after the next key. The field keeps what was typed.
    /// </summary>
    private static int Number(string text) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;

    private void Change(Action<Presets2UI_Node_Data> change)
    {
        // Without a node there is nothing to write to, and the input is dropped.
        if (_nodeData is { } node)
            change(node);
    }
}
