namespace Brimhold.Game.HexMap;

/// <summary>Stand-in: will hold what lies on a cell of the map.</summary>
public class HexGridData
{
    public HexCoords Position;
}

/// <summary>Stand-in: will convert between the ways of counting hexagonal cells.</summary>
public record struct HexCoords(int Q, int R);
