namespace Brimhold.Game.WorldMap;

public static class WarFogDefine
{
    /// <summary>World units along a tile's side.</summary>
    public const int TIlE_BASE_SIZE = 18;

    // How a tile lies to the explored land around the map's middle: away from it, part of it, or fog at its edge.
    public const short NotConnection = 0, ConnectionOpen = 1, ConnectionClose = 2;

    /// <summary>The highlight of what the player has pressed.</summary>
    public const int FADE_TYPE_CLICK = 1;
}
