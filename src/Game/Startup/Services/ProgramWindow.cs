using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Marks an object for content; does nothing.</summary>
public class ProgramWindow : Behaviour;
