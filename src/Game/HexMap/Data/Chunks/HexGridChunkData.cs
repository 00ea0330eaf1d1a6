using Quarn.Base;

namespace HexTiles;

/// <summary>The cells of one data chunk of the open map.</summary>
public class HexGridChunkData : IClear
{
    public int idX;
    public int idZ;

    public void Clear()
    {
    }
}
