namespace Brimhold.Engine;

/// <summary>
/// Values that override those of the material for one renderer or one draw.
/// To change one value of a renderer, read its block, set the value and write the block back: the other overrides survive.
/// </summary>
public sealed class MaterialBlock : PropertyValues;
