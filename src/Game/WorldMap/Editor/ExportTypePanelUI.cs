/*
 * Keeps the map, the ID and the area info that Export hands over, and lets the user confirm or
 * cancel. Start finds the elements by name and ties OK to Confirm, which closes the panel only
 * when the expansion is a whole number. Cancel closes it without that check, and closing merely
 * deactivates the object.
 */
using System.Globalization;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Asks the map editor's user how to export a map's areas. Nothing is exported yet.</summary>
public class ExportTypePanelUI : Behaviour
{
    private int _mapID, _customID;
    private MapEditorAreaInfo? _mapEditorAreaInfo;
    private MapEditorExport? _MapEditorExport;
    private Dropdown? _Dropdown_SelectType;
    private InputField? _Input_Expand;

    public void Export(int mapID, int customID, MapEditorAreaInfo? areaInfo) =>
        (_mapID, _customID, _mapEditorAreaInfo) = (mapID, customID, areaInfo);

    public void ExportGridInfo_Lua()
    {
    }

    public void ExportGridInfo_Bit(int expand)
    {
    }

    public void ExportGridInfo_Server()
    {
    }

    public void ExportRangeInfo_Lua(int expend)
    {
    }

    protected override void Start()
    {
        var widgets = new EditorWidgets(this);
        _MapEditorExport = new MapEditorExport();
        _Input_Expand = widgets.Find<InputField>("Input_Expand");
        _Dropdown_SelectType = widgets.Find<Dropdown>("Dropdown_SelectType");
        // Added after the input field is found, because Confirm reads that field without a null
        // check.
        widgets.Find<Button>("Button_OK").Clicked.Add(Confirm);
        widgets.Find<Button>("Button_Cancel").Clicked.Add(() => GameObject.SetActive(false));
    }

    private void Confirm()
    {
        // A sign and surrounding spaces pass, so " -3 " is accepted; "", "1.5" and "1,000" are
        // not.
        if (!int.TryParse(_Input_Expand!.text, NumberStyles.Integer, CultureInfo.InvariantCulture, out _))
        {
            EngineLog.Error($"The expansion \"{_Input_Expand.text}\" is no number");
            return;
        }
        GameObject.SetActive(false);
    }
}
