using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>A troop on the map. So far only that it can be picked.</summary>
public class TroopEntityBase : Behaviour
{
    public int objId;

    /// <summary>An <see cref="ObjectType"/>.</summary>
    public byte objType;
}
