namespace Brimhold.Game.Gestures;

/// <summary>Something that a finger picks by its collider, if it wants to be clicked now.</summary>
internal interface IClickTarget
{
    bool CheckClick();
}

/// <summary>A troop on the map, whose number and type a click reports.</summary>
internal interface ITroopTarget
{
    (int Id, byte Type) Troop { get; }
}
