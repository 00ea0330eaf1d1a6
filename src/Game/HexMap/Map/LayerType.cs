namespace HexTiles;

/// <summary>The kinds of map layers. Each is a bit of its own, so that masks can name several.</summary>
public enum LayerType
{
    Terrain = 1,
    RiverNet = 2,
    Grid = 4,
    Mountain = 8,
    Res = 16,
    Plant = 32,
    OutLine = 64,
    End = 128
}
