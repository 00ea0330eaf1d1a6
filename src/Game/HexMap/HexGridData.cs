namespace Brimhold.Game.HexMap;

/// <summary>Stand-in: will hold what lies on a cell of the map.</summary>
public class HexGridData;
