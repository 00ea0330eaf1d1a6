using System;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.MiniArea;

// What scripts do with the territories: their look, their owners, their borders.
public partial class MiniAreaMgr
{
    private Color _defalutColor = new(0.25f, 0.45f, 0.47f, 1);
    private int _hideDefaultColor;
    private int _schemeID;

    /// <param name="v">1 leaves land that nobody owns without a colour.</param>
    public void HideDefaultColor(int v)
    {
        _hideDefaultColor = v;
        _material?.SetInt("_HideDefaultColor", v);
    }

    public void SetSchemeID(int schemeID)
    {
        _schemeID = schemeID;
        _material?.SetInt("_SchemeType", schemeID);
    }

    /// <summary>The colour of land that nobody owns.</summary>
    public void SetDefaultColor(Color color)
    {
        _defalutColor = color;
        _material?.SetColor("_DefaultColor", color);
    }

    /// <summary>Lasts until the territories are loaded anew, and does nothing before they are there.</summary>
    public void SetLineWidth(float w) => _material?.SetFloat("_lineWidth", w);

    /// <inheritdoc cref="MiniAreaToolBase.GetAreaType"/>
    public short GetAreaTypeID(int x, int y) => _miniAreaTool.GetAreaType(x, y);

    /// <inheritdoc cref="MiniAreaToolBase.CheckAreaArrive"/>
    public bool CheckAreaArrive(int x, int y, short TypeID) => _miniAreaTool.CheckAreaArrive(x, y, TypeID);

    /// <inheritdoc cref="MiniAreaToolBase.SetAreaType(int, int, short, Color, bool)"/>
    public bool SetAreaType(int x, int y, short typeID, Color color, bool refreshAreaMap) => _miniAreaTool.SetAreaType(x, y, typeID, color, refreshAreaMap);

    /// <inheritdoc cref="MiniAreaToolBase.SetAreaType(int, short, Color, bool, bool)"/>
    public bool SetAreaType(int areaID, short typeID, Color color, bool refreshAreaMap, bool apply) =>
        _miniAreaTool.SetAreaType(areaID, typeID, color, refreshAreaMap, apply);

    public void HideLine(int lineID, bool apply) => _miniAreaTool.HideLine(lineID, apply);

    /// <inheritdoc cref="MiniAreaToolBase.SetPointType"/>
    public void SetPointType(int x, int y, short flag) => _miniAreaTool.SetPointType(x, y, flag);

    public void ApplyColorMap() => _miniAreaTool.ApplyColorMap();

    public void ApplyLineMap() => _miniAreaTool.ApplyLineMap();

    /// <summary>Does nothing.</summary>
    public void HighlightMiniArea(int x, int y, int colorType)
    {
    }

    /// <summary>Does nothing.</summary>
    public void ClearHighlight()
    {
    }

    /// <inheritdoc cref="AreaMapInfoMgr.ForeachAreaCells"/>
    public bool ForeachLineCells(int lineID, Func<short, short, bool> callback) => _areaMapInfoMgr.ForeachLineCells(lineID, callback);

    /// <inheritdoc cref="AreaMapInfoMgr.ForeachAreaCells"/>
    public bool ForeachAreaCells(int areaID, Func<short, short, bool> callback) => _areaMapInfoMgr.ForeachAreaCells(areaID, callback);

    /// <inheritdoc cref="AreaMapInfoMgr.GetAreaInfo"/>
    public MiniAreaInfo? GetAreaInfo(int areaID) => _areaMapInfoMgr.GetAreaInfo(areaID);

    /// <inheritdoc cref="AreaMapInfoMgr.GetAreaID"/>
    public int GetAreaID(int x, int y) => _areaMapInfoMgr.GetAreaID(x, y);

    /// <inheritdoc cref="AreaMapInfoMgr.GetAreaInfo"/>
    public AdjacentInfo? GetAdjacentInfo(int areaID) => _areaMapInfoMgr.GetAdjacentInfo(areaID);

    private void ApplyLook()
    {
        HideDefaultColor(_hideDefaultColor);
        SetDefaultColor(_defalutColor);
        SetSchemeID(_schemeID);
    }
}
