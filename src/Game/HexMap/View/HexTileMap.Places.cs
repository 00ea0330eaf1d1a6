using Brimhold.Engine;

namespace Brimhold.Game.HexMap;

// Where cells lie in the world, and the other way round.
public partial class HexTileMap : Behaviour
{
}
