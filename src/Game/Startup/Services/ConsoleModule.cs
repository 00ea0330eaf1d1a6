using Quarn.Modular;

namespace Brimhold.Game.Startup;

/// <summary>Stand-in: will open the developers' panel.</summary>
public class ConsoleModule : ModuleBase;
