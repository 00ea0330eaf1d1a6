using Quarn.Modular;

namespace Brimhold.Game.Ui;

/// <summary>Stand-in: will keep the sprites and textures of the interface by name.</summary>
public class SpriteManager : ModuleBase;
