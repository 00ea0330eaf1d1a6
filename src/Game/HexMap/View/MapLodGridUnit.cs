using Brimhold.Engine;
using Quarn.Base;

namespace HexTiles;

/// <summary>A cell with the level at which it is shown, and the one before.</summary>
public class MapLodGridUnit : IInit, IClear
{
    public Vector2Int _chunkIndex;
    public int _x, _y;
    public ResObject? _resObj;
    private MapLodType _lodType = MapLodType.MAP_LOD_3;

    public MapLodType _oldLodType { get; private set; } = MapLodType.MAP_LOD_3;

    public MapLodType GridLodType
    {
        get => _lodType;
        set
        {
            if (value != _lodType)
                (_oldLodType, _lodType) = (_lodType, value);
        }
    }

    public virtual void Clear()
    {
    }

    public virtual void Init()
    {
    }

    public virtual void Update(float dt)
    {
    }
}
