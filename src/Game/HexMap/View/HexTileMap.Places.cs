using Brimhold.Engine;

namespace HexTiles;

// Where cells lie in the world, and the other way round.
public partial class HexTileMap : Behaviour
{
}
