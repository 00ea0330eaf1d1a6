using Quarn.Modular;

namespace Brimhold.Game.Render;

/// <summary>Stand-in: will draw crowds whose movements come from textures.</summary>
public class GPUSkinningManager : ModuleBase;
