using System;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>
/// One kind of content of the map, on a scene object below the map's own. A layer starts hidden; while it is shown, the map
/// tells it whenever the view has moved and once a frame.
/// </summary>
public class HexMapLayer : Behaviour
{
    public LayerType LayerType;

    public bool isVisible;

    /// <summary>The first and the last level of detail at which the layer shows.</summary>
    public int lodLevel_b, lodLevel_e;

    public HexTileMap worldMap = null!;

    public float BufferRange = 0.5f;

    public HexMapData? mapData => worldMap.HexMapData;

    public virtual void SetVisible(bool isShow)
    {
    }

    /// <param name="bForce">Builds also what was in view before.</param>
    public virtual void UpdateChunksByCameraView(bool bForce)
    {
    }

    public virtual void MapUpdate(bool bForce)
    {
    }

    /// <summary>Ends what the layer has running and gives back what it has borrowed. The map calls it while its services still live.</summary>
    public virtual void Release()
    {
    }

    /// <summary>Shows what is in view, unless the map or its filter keeps the layer hidden.</summary>
    /// <param name="recycle">Gives back what was shown.</param>
    protected void ShowUnlessBarred(bool isShow, Action recycle)
    {
        if (isShow && (HexTileMap.layerFilter?.Invoke(this) == false || worldMap.IsLockInvisibleLayer(LayerType)))
            return;
        isVisible = isShow;
        if (isShow)
            UpdateChunksByCameraView(false);
        else
            recycle();
        GameObject.SetActive(isShow);
    }

    /// <summary>Makes a layer on a new scene object below the map's.</summary>
    protected static T Create<T>(HexTileMap worldMap, string name, float buffRange) where T : HexMapLayer
    {
        var layer = AddChild(worldMap.Transform, name).AddComponent<T>();
        layer.worldMap = worldMap;
        layer.BufferRange = buffRange;
        return layer;
    }

    protected static GameObject AddChild(Transform parent, string name)
    {
        var child = new GameObject(name);
        child.Transform.SetParent(parent, false);
        return child;
    }
}
