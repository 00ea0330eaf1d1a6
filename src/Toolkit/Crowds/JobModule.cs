using Quarn.Modular;

namespace Brimhold.Game.Battle;

/// <summary>Stand-in: will drive the movement of troops once per frame.</summary>
public class JobModule : UpdateModule;
