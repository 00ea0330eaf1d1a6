using System;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using Quarn.Runtime;

namespace OpenScripts.GameApp.LODMap.MiniArea;

/// <summary>
/// Colours the land of the shown map by its owners. Scripts start it with <see cref="InitMap"/> once the map has been entered, give areas
/// to owners, and end it with <see cref="Clear"/>. Owners and colours outlive that until another map comes.
/// </summary>
public partial class MiniAreaMgr : Singleton<MiniAreaMgr>
{
    private const string GridMapPrefrab = "Assets/Res/LODMap/MiniArea/MiniAreaGridMap_{0}.asset";
    private const string LineMapPrefrab = "Assets/Res/LODMap/MiniArea/MiniLine_{0}.asset";
    private const string AreaPrefrab = "Assets/Res/LODMap/MiniArea/MiniArea_{0}_{1}.prefab";
    private const string ColorMapPrefrab = "Assets/Res/LODMap/MiniArea/MiniAreaColorMap_{0}.asset";
    private const string MiniAreaOccupyPrefab = "Assets/Res/LODMap/MiniArea/MiniAreaOccupy_{0}.prefab";

    private readonly MiniAreaTool _miniAreaTool = new MiniAreaTool2();
    private readonly AreaMapInfoMgr _areaMapInfoMgr = new();
    private int _mapID;
    private Action? _mapInitCallback;

    private GameObjectLoader? areaLoad;
    private GameObject? _miniArea;
    private Material? _material;

    private GameObjectLoader? occupyLoad;
    private GameObject? _miniAreaOccupy;
    private Material? _miniAreaOccupyMaterial;
    private bool isOccupyWanted;
    private int occupyCycle;

    // Copies of this map's pictures, which the tool paints.
    private Texture2D? _gridMap, _areaLineMap, _areaColorMap, _lineMap;

    static MiniAreaMgr() => GameSession.Ending += static () =>
    {
        GetInstance().Clear();
        GetInstance().ClearMap();
        Release();
    };

    public MiniAreaMgr() => _miniAreaTool.SetAreaMapInfoMgr(_areaMapInfoMgr);

    /// <param name="callback">Called whenever a map's territories are ready.</param>
    public void SetMapInitCallback(Action? callback) => _mapInitCallback = callback;

    public void RemoveMapCallback() => _mapInitCallback = null;

    /// <summary>Shows a map's territories. For the same map they are loaded anew, but keep their owners.</summary>
    public void InitMap(int mapID)
    {
        if (mapID != _mapID)
        {
            _mapID = mapID;
            ClearMap();
            ClearOccupy();
        }
        ClearArea();
        areaLoad = Load(string.Format(null, AreaPrefrab, mapID, GraphicsFeatures.TextureArrays ? 1 : 2), OnLoaded);
        _areaMapInfoMgr.InitMap(mapID, CheckMapInit);
    }

    /// <summary>Forgets the map's areas and who owns them.</summary>
    public void ClearMap()
    {
        _areaMapInfoMgr.Clear();
        _miniAreaTool.Clear();
        foreach (var picture in (Texture2D?[])[_gridMap, _areaLineMap, _areaColorMap, _lineMap])
            EngineObject.Destroy(picture);
        _gridMap = _areaLineMap = _areaColorMap = _lineMap = null;
    }

    /// <summary>Takes the territories off the scene.</summary>
    public void Clear()
    {
        ClearArea();
        ClearOccupy();
        _mapInitCallback = null;
    }

    public bool IsMapInit() => _areaLineMap != null && _areaColorMap != null && _areaMapInfoMgr.IsInit();

    /// <summary>Shows in which land armies stand. The first call loads it.</summary>
    public void ShowMiniAreaOccupy()
    {
        isOccupyWanted = true;
        if (_miniAreaOccupy)
            _miniAreaOccupy.SetActive(true);
        else if (occupyLoad == null || occupyCycle != ResourceMgr.GetInstance().Cycle)
        {
            // What was asked for before the map was cleared never comes.
            occupyLoad?.Dispose();
            occupyCycle = ResourceMgr.GetInstance().Cycle;
            occupyLoad = Load(string.Format(null, MiniAreaOccupyPrefab, _mapID), OnMiniAreaOccupyLoaded);
        }
    }

    public void HideMiniAreaOccupy()
    {
        isOccupyWanted = false;
        if (_miniAreaOccupy)
            _miniAreaOccupy.SetActive(false);
    }

    private static GameObjectLoader Load(string name, Action<string, GameObject?> arrived)
    {
        var loader = new GameObjectLoader();
        loader.LoadGameObject(name, (_, _, made) =>
        {
            loader.Dispose();
            arrived(name, made);
        });
        return loader;
    }

    /// <returns>null when the object hasn't come or has nothing to paint, which is logged here.</returns>
    private static Material? MaterialOf(string name, GameObject? made)
    {
        var area = made == null ? null : made.Transform.Find("Area");
        var material = area == null ? null : area.GetComponent<Renderer>()?.Material;
        if (material == null)
            EngineLog.Error($"The territories {name} {(made == null ? "could not be loaded" : "have no \"Area\" with a material")}");
        return material;
    }

    private void ClearArea()
    {
        areaLoad?.Dispose();
        EngineObject.Destroy(_miniArea);
        (areaLoad, _miniArea, _material) = (null, null, null);
    }

    private void ClearOccupy()
    {
        occupyLoad?.Dispose();
        EngineObject.Destroy(_miniAreaOccupy);
        (occupyLoad, _miniAreaOccupy, _miniAreaOccupyMaterial, isOccupyWanted) = (null, null, null, false);
    }

    private void OnLoaded(string name, GameObject? made)
    {
        areaLoad = null;
        _miniArea = made;
        _material = MaterialOf(name, made);
        if (_material == null)
            return;
        ApplyLook();
        if (GraphicsFeatures.TextureArrays)
            TakeGridMap(_material.GetTexture("_GridImage"));
        else
        {
            Prepare(_gridMap, GridMapPrefrab, TakeGridMap);
            Prepare(_lineMap, LineMapPrefrab, picture => _material?.SetTexture("_LineImage", _lineMap ??= Copy(picture, LineMapPrefrab)));
        }
        Prepare(_areaColorMap, ColorMapPrefrab, TakeColorMap);
    }

    private void OnMiniAreaOccupyLoaded(string name, GameObject? made)
    {
        _miniAreaOccupy = made;
        _miniAreaOccupyMaterial = MaterialOf(name, made);
        if (made == null)
            return;
        // A missing one isn't asked for again on this map.
        occupyLoad = null;
        made.SetActive(isOccupyWanted);
        if (_areaColorMap != null)
            _miniAreaOccupyMaterial?.SetTexture("_ColorImage", _areaColorMap);
    }

    /// <summary>Uses a picture that is there already, or loads it first.</summary>
    private void Prepare(Texture2D? known, string format, Action<Texture?> take)
    {
        if (known != null)
        {
            take(null);
            return;
        }
        var asked = _mapID;
        ResourceMgr.GetInstance().LoadAsset(string.Format(null, format, asked), asset =>
        {
            // The answer may come after the map, or its object, has gone.
            if (asked == _mapID && _miniArea)
                take(asset as Texture);
            ResourceMgr.GetInstance().Unload(asset);
        }, true);
    }

    /// <summary>The first picture of an array as one that can be painted.</summary>
    private Texture2D? Copy(Texture? source, string format)
    {
        if (source is not TextureArray pictures)
        {
            EngineLog.Error($"The territories' picture {string.Format(null, format, _mapID)} is missing");
            return null;
        }
        var copy = pictures.CopySlice(0);
        (copy.Filter, copy.Wrap) = (TextureFilter.Point, TextureWrap.Clamp);
        return copy;
    }

    private void TakeGridMap(Texture? source)
    {
        if (_gridMap == null)
        {
            _gridMap = Copy(source, GridMapPrefrab);
            if (_gridMap == null)
                return;
            _miniAreaTool.SetGridMap(_gridMap);
        }
        if (!GraphicsFeatures.TextureArrays)
            _material?.SetTexture("_GridImage", _gridMap);
        var isNew = _areaLineMap == null;
        if (_areaLineMap == null)
        {
            _areaLineMap = new Texture2D(_gridMap.Width, _gridMap.Height, TextureFormat.Rg8) { Filter = TextureFilter.Point, Wrap = TextureWrap.Clamp };
            if (_gridMap.Format == TextureFormat.Rg8)
                _areaLineMap.SetBlock(0, 0, _gridMap.Width, _gridMap.Height, _gridMap.RawPixels);
            else
                _areaLineMap.SetPixels32(_gridMap.GetPixels32());
            _areaLineMap.Apply();
        }
        _material?.SetTexture("_AreaImage", _areaLineMap);
        _miniAreaTool.SetAreaLineMap(_areaLineMap);
        if (isNew)
            CheckMapInit();
    }

    private void TakeColorMap(Texture? source)
    {
        var isNew = _areaColorMap == null;
        _areaColorMap ??= Copy(source, ColorMapPrefrab);
        if (_areaColorMap == null)
            return;
        _miniAreaTool.SetAreaColorMap(_areaColorMap);
        _material?.SetTexture("_ColorImage", _areaColorMap);
        _miniAreaOccupyMaterial?.SetTexture("_ColorImage", _areaColorMap);
        if (isNew)
            CheckMapInit();
    }

    private void CheckMapInit()
    {
        if (IsMapInit())
            _mapInitCallback?.Invoke();
    }
}
