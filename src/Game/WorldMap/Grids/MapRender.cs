using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Sets of marks on maps of the interface, by their numbers. An unknown number does nothing.</summary>
public class MapRender
{
    private readonly Dictionary<int, MapRenderItem> _renderMap = [];
    private int _count;

    static MapRender() => GameSession.Ending += Instance.Clear;

    public static MapRender Instance { get; } = new();

    /// <param name="meshGraphic">Shows the marks. Without one the set stays empty.</param>
    /// <returns>The set's number, from 0 on.</returns>
    public int Init(UIMeshGraphic? meshGraphic, int atlasID, int stencilComp)
    {
        var made = new MapRenderItem();
        made.Init(meshGraphic, atlasID, stencilComp);
        _renderMap.Add(_count, made);
        return _count++;
    }

    /// <summary>Ends the set.</summary>
    public void ClearByKey(int key)
    {
        if (_renderMap.Remove(key, out var marks))
            marks.Clear();
    }

    /// <summary>Empties the set and keeps it.</summary>
    public void ClearData(int key) => Find(key)?.ClearData();

    /// <inheritdoc cref="MapRenderItem.SetMarkData"/>
    public void SetMarkData(int key, float x, float y, int spriteId, string? color, float offsetX, float offsetY) =>
        Find(key)?.SetMarkData(x, y, spriteId, color, offsetX, offsetY);

    /// <inheritdoc cref="MapRenderItem.RebuildMesh"/>
    public void RebuildMesh(int key, float scale) => Find(key)?.RebuildMesh(scale);

    public void Clear()
    {
        foreach (var marks in _renderMap.Values)
            marks.Clear();
        _renderMap.Clear();
        _count = 0;
    }

    private MapRenderItem? Find(int key) => _renderMap.GetValueOrDefault(key);
}

/// <summary>Marks in one element of the interface. Changes are seen after <see cref="RebuildMesh"/>.</summary>
public class MapRenderItem
{
    private static readonly Dictionary<string, Color32> _colorDic = [];

    private readonly List<HUDVertex> _vertexList = [];
    private UIMeshGraphic? _meshGraphic;
    private HUDMesh? _hudMesh;

    public void Init(UIMeshGraphic? meshGraphic, int atlasID, int stencilComp)
    {
        if (!meshGraphic)
            return;
        (_meshGraphic, _hudMesh) = (meshGraphic, new HUDMesh());
        _hudMesh.SetAtlasIDForMapHud(atlasID, stencilComp);
    }

    /// <summary>Adds a mark, also where there is one.</summary>
    /// <param name="x">With <paramref name="y"/> the place in the element.</param>
    /// <param name="color">See <see cref="HexToColor"/>.</param>
    /// <param name="offsetX">With <paramref name="offsetY"/> the point of the picture that lies there, in parts of its size.</param>
    public void SetMarkData(float x, float y, int spriteId, string? color, float offsetX, float offsetY)
    {
        if (_hudMesh == null)
            return;
        var tint = HexToColor(color);
        var mark = HUDVertex.QueryVertex();
        (mark.WorldPos, mark.hudMesh, mark.SpriteID) = (new Vector3(x, y, 0), _hudMesh, spriteId);
        mark.InitSprite(0, 0, true);
        mark.Offset = new Vector2(-offsetX * mark.width, -offsetY * mark.height);
        mark.SetColor(tint);
        _vertexList.Add(mark);
        _hudMesh.PushHUDVertex(mark);
    }

    /// <summary>Shows what was changed, and the element with it. One that has gone with its window shows nothing.</summary>
    /// <param name="scale">Of all marks.</param>
    public void RebuildMesh(float scale)
    {
        if (_hudMesh == null || !_meshGraphic)
            return;
        foreach (var mark in _vertexList)
            mark.Scale = scale;
        _hudMesh.VertexDirty();
        _hudMesh.UpdateLogic();
        _meshGraphic.m_DrawMesh = _hudMesh;
        // It draws anew when it appears.
        _meshGraphic.GameObject.SetActive(false);
        _meshGraphic.GameObject.SetActive(true);
    }

    public void ClearVertex()
    {
        for (var i = _vertexList.Count - 1; i >= 0; i--)
            HUDVertex.Drop(_vertexList[i]);
        _vertexList.Clear();
    }

    public void ClearData()
    {
        ClearVertex();
        _hudMesh?.CleanAllVertex();
    }

    /// <summary>Ends the set. The element keeps the empty mesh, since without one it would be a plain image.</summary>
    public void Clear()
    {
        ClearVertex();
        _hudMesh?.Release();
        if (_meshGraphic && _meshGraphic.m_DrawMesh == _hudMesh)
            _meshGraphic.MarkAllDirty();
        (_meshGraphic, _hudMesh) = (null, null);
    }

    /// <param name="hex">Two digits each for red, green and blue, and for alpha if it isn't full; "#" doesn't count. A short text is white.</param>
    public static Color32 HexToColor(string? hex)
    {
        if (hex is not { Length: >= 6 })
            return new Color32(255, 255, 255);
        if (_colorDic.TryGetValue(hex, out var color))
            return color;
        var digits = hex.Replace("#", "", StringComparison.Ordinal);
        if (digits.Length < 6)
            throw new FormatException($"\"{hex}\" is no colour");
        var parts = Convert.FromHexString(digits.AsSpan(0, digits.Length == 8 ? 8 : 6));
        color = new Color32(parts[0], parts[1], parts[2], parts.Length > 3 ? parts[3] : (byte)255);
        _colorDic.Add(hex, color);
        return color;
    }
}
