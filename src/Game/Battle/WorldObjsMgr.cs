using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>Stand-in: will know everything that stands and moves on the map.</summary>
public class WorldObjsMgr : Behaviour;
