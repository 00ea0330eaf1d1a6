using Quarn.Modular;

namespace Brimhold.Game.WorldMap;

/// <summary>Stand-in: will draw the masks that uncover the map.</summary>
public class WorldMaskManager : ModuleBase;
