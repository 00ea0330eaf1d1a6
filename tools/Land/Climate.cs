using System;
using System.Numerics;
using System.Threading.Tasks;

namespace Brimhold.Lands;

/// <summary>Snow in the north, sand in the south-east, and what grows between them.</summary>
internal static class Climate
{
    public static float Rain(int tile) => Math.Clamp(0.95f + 0.5f * Wet(tile % Land.Size, tile / Land.Size), 0.25f, 1.3f);

    /// <summary>-1 dry to 1 wet. The wind comes from the west.</summary>
    private static float Wet(int x, int y)
    {
        float u = x / (float)Land.Size, v = y / (float)Land.Size;
        var desert = new Vector2((u - 0.74f) / 0.26f, (v - 0.23f) / 0.15f).LengthSquared();
        return Noise.Smooth(u * 6, v * 6, 20, 6) * 0.75f + 0.42f - 1.05f * MathF.Exp(-desert);
    }

    /// <summary>0 in the far north, 1 in the south.</summary>
    private static float Warm(int x, int y, float height)
    {
        float u = x / (float)Land.Size, v = y / (float)Land.Size;
        return 1 - v + Noise.Smooth(u * 7, v * 7, 21, 6) * 0.1f - 0.022f * height;
    }

    public static void Run(Land land)
    {
        var toSea = Distances(land, 4);
        Parallel.For(1, Land.Size - 1, y =>
        {
            for (var x = 1; x < Land.Size - 1; x++)
            {
                var tile = x + y * Land.Size;
                if (land.Forms[tile] <= Landform.Lake)
                    continue;
                var height = land.Heights[tile];
                var steep = 0f;
                foreach (var step in Land.Around(tile))
                    steep = MathF.Max(steep, MathF.Abs(land.Heights[tile + step] - height));
                float warm = Warm(x, y, height), wet = Wet(x, y);
                land.Forms[tile] = Form(height, steep, warm, wet, toSea[tile], x, y);
                land.Woods[tile] = !land.RiverTiles[tile] && HasWood(land.Forms[tile], wet, x, y);
            }
        });
    }

    private static Landform Form(float height, float steep, float warm, float wet, int toSea, int x, int y)
    {
        if (height > 5.2f + Noise.Smooth(x * 0.08f, y * 0.08f, 23, 2) || (steep > 0.85f && height > 2.5f))
            return Landform.Mountain;
        if (warm < 0.2f)
            return Landform.Snow;
        if (warm < 0.27f)
            return Landform.Tundra;
        if (toSea <= 2 && height < 0.45f && Noise.Smooth(x * 0.05f, y * 0.05f, 24, 2) > -0.25f)
            return Landform.Beach;
        if (wet < -0.22f)
            return Landform.Desert;
        if (height > 2.6f)
            return Landform.Hills;
        if (wet < -0.02f)
            return Landform.Steppe;
        return wet > 0.62f && height < 0.9f ? Landform.Marsh : Landform.Meadow;
    }

    private static bool HasWood(Landform form, float wet, int x, int y)
    {
        var least = form switch
        {
            Landform.Meadow => 0.12f,
            Landform.Hills => -0.08f,
            Landform.Tundra => 0.12f,
            Landform.Snow => 0.3f,
            Landform.Marsh => 0.25f,
            Landform.Steppe => 0.42f,
            _ => float.MaxValue,
        };
        return Noise.Smooth(x * 0.028f, y * 0.028f, 25, 4) + wet * 0.12f + (Noise.Hash(x, y, 26) - 0.5f) * 0.06f > least;
    }

    /// <summary>Tiles to the sea, counted up to <paramref name="most"/>.</summary>
    private static byte[] Distances(Land land, int most)
    {
        var distances = new byte[land.Heights.Length];
        for (var tile = 0; tile < distances.Length; tile++)
            distances[tile] = land.Forms[tile] == Landform.Sea ? (byte)0 : (byte)most;
        for (var round = 1; round < most; round++)
        {
            for (var tile = 0; tile < distances.Length; tile++)
            {
                if (distances[tile] != most)
                    continue;
                foreach (var step in Land.Around(tile))
                {
                    if (distances[tile + step] == round - 1)
                        distances[tile] = (byte)round;
                }
            }
        }
        return distances;
    }
}
