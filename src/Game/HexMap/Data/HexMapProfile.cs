using Brimhold.Engine;

namespace HexTiles;

/// <summary>What counts as seen: all in the rectangle around the view, or only what its trapezoid touches.</summary>
public enum CullMode
{
    Rect = 0,
    Trapezoid = 1,
}

/// <summary>The settings of one map.</summary>
public class HexMapProfile : DataAsset
{
    public MapCellLayout Layout = MapCellLayout.Hex;

    /// <summary>From corner to opposite corner, in world units.</summary>
    public float tileDiameter = 8;

    /// <summary>Cells along one side of a piece of drawn grid.</summary>
    public int chunkSize = 10;

    public string? mapID;
    public string? summary;
    public int mapWidth = 1500;
    public int mapHeight = 1500;

    /// <summary>The map whose configuration completes this one's; likewise for textures.</summary>
    public string? PatchCfgAB;
    public string? PatchTexAB;

    public int MapLod1Range = 6;
    public int MapLod2Range = 10;
    public MapResData? resProtoDic;
    public MapLandformData? surfaceProtoDic;

    /// <summary>Whether there are files that tell what lies on each cell.</summary>
    public bool HaveTileData;

    public bool ShowMapView;
    public bool ShowAllUnit;

    public float TerrainBufferRange;
    public float RiverNetBufferRange;
    public float GridBufferRange;
    public float MountainBufferRange;
    public float ResBufferRange;
    public float PlantBufferRange;
    public float OutLineBufferRange;

    public CullMode CullMode = CullMode.Rect;

    // For the view that colours cells by their kind.
    public Material? TileType;
    public Color CityColor = new(0, 1, 36 / 255f, 1);
    public Color WaterColor = new(60 / 255f, 142 / 255f, 214 / 255f, 1);
    public Color MountainColor = new(1, 0, 0, 0);
    public Color SignMountainColor = new(1, 0, 1, 1);
    public Color RoadColor = new(232 / 255f, 142 / 255f, 14 / 255f, 1);
    public Color LakeColor = new(0, 0, 1, 1);
    public Color CanyonColor = new(0.1f, 0.1f, 0.1f, 1);

    public Material? NormalMaterial;
    public Material? SurfaceMapview;
    public bool ShowMapTerrain;

    /// <summary>One side of a terrain node, in world units.</summary>
    public float TerrainSize = 500;

    public Material? TerrainObject;
    public Material? HoleMask;
    public Material? TerrainDebug;
    public bool ShowMapGrid;
    public string? MapGridAssetName;
    public bool ShowMapEditGrid;
    public Material? SplineRoadMaterial;
    public bool ShowWater;
    public string? WaterAreaAssetPath;
    public GameObject? WaterAreaObject;
}
