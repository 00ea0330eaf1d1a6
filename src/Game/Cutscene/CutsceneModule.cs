using Quarn.Modular;

namespace Brimhold.Game.Cutscene;

/// <summary>Stand-in: will play cutscenes.</summary>
public class CutsceneModule : ModuleBase;
