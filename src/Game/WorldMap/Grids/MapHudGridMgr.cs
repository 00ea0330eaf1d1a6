using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>What scripts show on the tiles of the world map: captured land, and the grid of the fields.</summary>
public static class MapHudGridMgr
{
    private const int FieldSprite = 359;

    private static FieldGridRender Fields => FieldGridRender.Instance;

    /// <summary>Makes both grids below <paramref name="go"/>.</summary>
    /// <returns>The number of the grid of captured land in <see cref="TileGridRender"/>.</returns>
    public static int Init(GameObject go)
    {
        var index = TileGridRender.Instance.Init(MakeChild(go, "CapTure Grid", 0.039f), 1);
        Fields.Init(MakeChild(go, "Field Grid", 0.04f), 3);
        return index;
    }

    public static void AddTileGrid(int index, int q, int r, int spriteId, float alpha) => TileGridRender.Instance.AddTileData(index, q, r, spriteId, alpha);

    public static void RemoveTileGrid(int index, int q, int r) => TileGridRender.Instance.RemoveTileData(index, q, r);

    public static void AddFieldGrid(int q, int r) => Fields.AddFieldData(q, r, FieldSprite);

    public static void RemoveFieldGrid(int q, int r) => Fields.RemoveFieldData(q, r);

    /// <summary>Shows what was changed in both.</summary>
    public static void RebuildMesh(int index)
    {
        TileGridRender.Instance.RebuildMesh(index);
        Fields.RebuildMesh();
    }

    /// <summary>Ends both, with their scene objects.</summary>
    public static void ClearData(int index)
    {
        TileGridRender.Instance.ClearByKey(index);
        Fields.Clear();
    }

    public static void SetVisible(int index, bool value) => TileGridRender.Instance.SetVisible(index, value);

    public static void SetFieldGridVisible(bool value) => Fields.SetVisible(value);

    private static GameObject MakeChild(GameObject parent, string name, float height)
    {
        var made = new GameObject(name, typeof(MeshFilter), typeof(MeshRenderer));
        made.Transform.SetParent(parent.Transform, false);
        made.Transform.LocalPosition = new Vector3(0, height, 0);
        return made;
    }
}
