using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>One level of detail on the screen: its layers below one object. Layer ids beyond the layers are ignored.</summary>
public class MapLevelShow
{
    private readonly List<MapLevelShow_Cell> _layerShowList = [];
    private readonly int _mapID;
    private readonly GameObject _mapLevel;

    public MapLevelShow(int mapID, int levelID, GameObject mapRoot)
    {
        (_mapID, LevelID) = (mapID, levelID);
        _mapLevel = new GameObject($"mapLevel{levelID}");
        _mapLevel.SetActive(false);
        _mapLevel.Transform.SetParent(mapRoot.Transform, false);
    }

    public int LevelID { get; }

    /// <summary>Builds the layers. The scripts hear of the parts of the first.</summary>
    /// <param name="seamless">1: all layers go on at the map's other side, 2: none, 0: all but the first.</param>
    public void SetMapLayerInfo(MapDetailInfo data, Vector2Int boundaryMin, Vector2Int boundaryMax, byte seamless, float CellSize)
    {
        foreach (var layer in data.LayerList)
        {
            var layerID = _layerShowList.Count;
            var show = new MapLevelShow_Cell(layer, _mapLevel, _mapID, LevelID, layerID, layerID == 0);
            show.SetMapLayerInfo(layer.CellWidth, boundaryMin, boundaryMax, seamless == 1 || (seamless != 2 && layerID != 0), CellSize);
            _layerShowList.Add(show);
        }
    }

    public void RefreshLandCameraBoundDifference(int layerID, Vector2[] difference) => Layer(layerID)?.RefreshLandCameraBoundDifference(difference);

    /// <summary>Brings all layers up to date at once, the last one first.</summary>
    public void RefreshMap(Vector2[] bound)
    {
        for (var i = _layerShowList.Count - 1; i >= 0; i--)
            _layerShowList[i].RefreshMap(bound);
    }

    public void RefreshMap(Vector2[] bound, int layerID) => Layer(layerID)?.RefreshMap(bound);

    /// <summary>Brings all layers up to date in the time that the manager gives them, the last one first.</summary>
    public IEnumerator RefreshMapCoroutine(LODMapMgr lodMapMgr, Vector2[] bound)
    {
        for (var i = _layerShowList.Count - 1; i >= 0; i--)
        {
            var layer = RefreshMapCoroutine(lodMapMgr, bound, i);
            while (layer.MoveNext())
                yield return layer.Current;
        }
    }

    public IEnumerator RefreshMapCoroutine(LODMapMgr lodMapMgr, Vector2[] bound, int layerID) =>
        Layer(layerID)?.RefreshMapCoroutine(lodMapMgr, bound) ?? System.Array.Empty<object>().GetEnumerator();

    public void Show() => _mapLevel.SetActive(true);

    public void Hide() => _mapLevel.SetActive(false);

    public void ShowLayer()
    {
        foreach (var layer in _layerShowList)
            layer.ShowLayer();
    }

    public void HideLayer()
    {
        foreach (var layer in _layerShowList)
            layer.HideLayer();
    }

    public void ShowLayer(int layerID) => Layer(layerID)?.ShowLayer();

    public void HideLayer(int layerID) => Layer(layerID)?.HideLayer();

    /// <returns>Whether any layer is switched on.</returns>
    public bool GetVisible() => _layerShowList.Exists(static layer => layer.GetVisible());

    /// <returns>true for a layer that there isn't.</returns>
    public bool GetVisible(int layerID) => Layer(layerID)?.GetVisible() ?? true;

    /// <returns>How many loads the shown parts still wait for.</returns>
    public int GetLoadingCount()
    {
        var count = 0;
        foreach (var layer in _layerShowList)
            count += layer.GetLoadingCount();
        return count;
    }

    public int GetLoadingCount(int layerID) => Layer(layerID)?.GetLoadingCount() ?? 0;

    public int GetLayerCount() => _layerShowList.Count;

    public void ShowNode(int layerID, Vector2Int cellPos, int groupID, int childID) => _layerShowList[layerID].ShowNode(cellPos, groupID, childID);

    public void HideNode(int layerID, int groupID, int childID) => _layerShowList[layerID].HideNode(groupID, childID);

    public List<GameObject?> GetNodeDataByGroupID(int layerID, int groupID) => _layerShowList[layerID].GetNodeDataByGroupID(groupID);

    public void RemoveGroup(int layerID, HashSet<int> groupIDList) => _layerShowList[layerID].RemoveGroup(groupIDList);

    /// <summary>Forgets all that is shown; the next refresh shows it afresh.</summary>
    public void ForceReset()
    {
        foreach (var layer in _layerShowList)
            layer.ForceReset();
    }

    /// <summary>The end of the level.</summary>
    /// <param name="destory">false leaves its objects in the scene.</param>
    public void Clear(bool destory = true)
    {
        foreach (var layer in _layerShowList)
            layer.Clear(destory);
        _layerShowList.Clear();
        if (destory)
            EngineObject.Destroy(_mapLevel);
    }

    private MapLevelShow_Cell? Layer(int layerID) => (uint)layerID < _layerShowList.Count ? _layerShowList[layerID] : null;
}
