using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>Stand-in: will find out where one can walk around its object.</summary>
public class LocalNavMeshBuilder : Behaviour;
