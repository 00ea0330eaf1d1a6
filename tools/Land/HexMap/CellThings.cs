using System;

namespace Brimhold.Lands;

/// <summary>
/// What stands on single cells: the places that feed the land, its fields, and small things that make it lively. They come and go with
/// the camera and make room when a player builds there. A thing's id is its place in <see cref="All"/>, counted from 1.
/// </summary>
internal static class CellThings
{
    public static readonly string[] All =
    [
        "GrainFarm", "OreMine", "LumberMill", "RobberCamp", "Hamlet",
        "WheatField", "BarleyField", "CabbageField", "RyeField", "Orchard",
        "LoneOak", "Bushes", "Flowers", "Boulders", "LoneFir", "Reeds", "DryShrubs", "Palms", "Haystacks", "TallGrass",
    ];

    /// <returns>0 for nothing</returns>
    public static ushort On(Land land, byte[] crops, int tile) => (ushort)(1 + Array.IndexOf(All, Name(land, crops, tile)));

    private static string? Name(Land land, byte[] crops, int tile)
    {
        var here = land[tile];
        if (here.IsWater)
            return null;
        if (here.Place >= 0)
        {
            return land.Places[here.Place] is var place && place.Tile != tile ? null : place.Kind switch
            {
                PlaceKind.Farm => "GrainFarm",
                PlaceKind.Mine => "OreMine",
                PlaceKind.Sawmill => "LumberMill",
                PlaceKind.Camp => "RobberCamp",
                PlaceKind.Village => "Hamlet",
                _ => null,
            };
        }
        if (here.Road || here.River || here.Wood)
            return null;
        var luck = Noise.Hash(tile, 1, 101);
        if (crops[tile] > 0)
            return luck < 0.06f ? "Haystacks" : All[4 + crops[tile]];
        return here.Form switch
        {
            Landform.Meadow => luck switch { < 0.05f => "LoneOak", < 0.13f => "Bushes", < 0.22f => "Flowers", < 0.25f => "Boulders", < 0.45f => "TallGrass", _ => null },
            Landform.Hills => luck switch { < 0.06f => "LoneFir", < 0.12f => "Bushes", < 0.2f => "Boulders", < 0.3f => "TallGrass", _ => null },
            Landform.Steppe => luck switch { < 0.02f => "LoneOak", < 0.1f => "DryShrubs", < 0.13f => "Boulders", < 0.3f => "TallGrass", _ => null },
            Landform.Marsh => luck switch { < 0.3f => "Reeds", < 0.36f => "Bushes", < 0.5f => "TallGrass", _ => null },
            Landform.Desert => luck switch { < 0.04f => "DryShrubs", < 0.07f => "Boulders", _ => null },
            Landform.Beach => luck switch { < 0.07f => tile / Land.Size < Land.Size / 3 ? "Palms" : "DryShrubs", < 0.12f => "Boulders", _ => null },
            Landform.Tundra => luck switch { < 0.06f => "LoneFir", < 0.14f => "Boulders", _ => null },
            Landform.Snow => luck switch { < 0.05f => "LoneFir", < 0.08f => "Boulders", _ => null },
            _ => null,
        };
    }
}
