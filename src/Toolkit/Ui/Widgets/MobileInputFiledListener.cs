using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>Stand-in: will tell the scripts how much of the screen a soft keyboard covers. A desktop has none.</summary>
public class MobileInputFiledListener : Behaviour;
