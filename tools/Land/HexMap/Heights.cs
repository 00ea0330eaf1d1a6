using System;
using System.Threading.Tasks;
using Color32 = Brimhold.Engine.Color32;

namespace Brimhold.Lands;

/// <summary>
/// How high the hex map's hills and mountains rise, in world units. All that one can walk or build on is flat, so they rise only where
/// nobody does: on mountains and hilltops, with the heights of the land.
/// </summary>
internal static class Heights
{
    /// <summary>The shader begins the slope here, half way between a flat tile and a hill.</summary>
    private const float Foot = 1.25f;

    /// <summary>Tiles from the foot to which slopes are held back.</summary>
    private const byte Deep = 7;

    public static float[] Raise(Land land)
    {
        var deep = new byte[Land.Size * Land.Size];
        Parallel.For(1, Land.Size - 1, y =>
        {
            for (var tile = 1 + y * Land.Size; tile < Land.Size - 1 + y * Land.Size; tile++)
                deep[tile] = IsHigh(land, tile) ? Deep : (byte)0;
        });
        for (byte round = 1; round < Deep; round++)
        {
            var before = (byte[])deep.Clone();
            Parallel.For(1, Land.Size - 1, y =>
            {
                for (var tile = 1 + y * Land.Size; tile < Land.Size - 1 + y * Land.Size; tile++)
                {
                    if (before[tile] != Deep)
                        continue;
                    foreach (var step in Land.Around(tile))
                    {
                        if (before[tile + step] == round - 1)
                            deep[tile] = round;
                    }
                }
            });
        }
        var rise = new float[deep.Length];
        Parallel.For(0, Land.Size, y =>
        {
            for (var tile = y * Land.Size; tile < (y + 1) * Land.Size; tile++)
            {
                if (deep[tile] == 0)
                    continue;
                // Ridges run through the noise where it is near zero.
                var ridge = 1 - MathF.Abs(Noise.Smooth(tile % Land.Size * 0.13f, tile / Land.Size * 0.13f, 132, 2)) * 2.2f;
                rise[tile] = 2 * Foot + (land.Forms[tile] == Landform.Mountain
                    ? MathF.Min(MathF.Max(land.Heights[tile] - 3, 1.5f) * 2.6f * (0.35f + 0.75f * MathF.Max(ridge, 0)), deep[tile] * 4.2f - 1.5f)
                    : MathF.Min(deep[tile], 3.5f) * 0.85f * (0.7f + Noise.Hash(tile, 9, 130) * 0.5f));
            }
        });
        return rise;
    }

    public static void Write(float[] rise, string folder) => Pictures.Save(
        folder, "LandRise", Array.ConvertAll(rise, r => new Color32((byte)MathF.Min(r * 6, 255), 0, 0, 255)), """{ "filter": "point", "wrap": "clamp" }""");

    private static bool IsHigh(Land land, int tile)
    {
        if (land.RoadTiles[tile] || land.RiverTiles[tile] || land.PlaceOf[tile] >= 0)
            return false;
        return land.Forms[tile] == Landform.Mountain
            || (land.Forms[tile] == Landform.Hills && !land.Woods[tile] && Noise.Smooth(tile % Land.Size * 0.11f, tile / Land.Size * 0.11f, 131, 2) > 0.12f);
    }
}
