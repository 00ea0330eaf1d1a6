using System;
using System.Numerics;

namespace Brimhold.Lands;

/// <summary>The colours of the land, which all levels of the world map share.</summary>
internal static class Palette
{
    public static readonly Vector3 River = Rgb(0x4FA3C7), Road = Rgb(0xD9BE8A);
    public static readonly Vector3[] Alliances = [Rgb(0xB8B2A4), Rgb(0x3F6CA8), Rgb(0xC8463C), Rgb(0xE8B95A)];

    public static readonly Vector3[] Crops = [default, Rgb(0xE3CC6B), Rgb(0xC9CF63), Rgb(0xA9C75C), Rgb(0xD8B765), Rgb(0x8FBF5A)];

    private static readonly Vector3 deep = Rgb(0x2C6E9B), shallow = Rgb(0x63B7CF), snow = Rgb(0xF3F6FA);

    public static Vector3 Rgb(uint hex) => new((hex >> 16 & 255) / 255f, (hex >> 8 & 255) / 255f, (hex & 255) / 255f);

    public static Vector3 Of(Land land, int x, int y)
    {
        var tile = land[x, y];
        var patch = Noise.Smooth(x * 0.045f, y * 0.045f, 90, 3) * 0.5f + 0.5f;
        if (tile.Form == Landform.Sea)
            return Vector3.Lerp(shallow, deep, Math.Clamp(-tile.Height * 0.45f, 0, 1));
        if (tile.Wood)
            return tile.Form is Landform.Snow or Landform.Tundra ? Vector3.Lerp(Rgb(0x5E8C74), Rgb(0x6F9C86), patch) : Vector3.Lerp(Rgb(0x4A8A48), Rgb(0x5E9A4C), patch);
        return tile.Form switch
        {
            Landform.Lake => Rgb(0x4FA3C7),
            Landform.Beach => Rgb(0xEAD7A2),
            Landform.Steppe => Vector3.Lerp(Rgb(0xC3C470), Rgb(0xB2BD66), patch),
            Landform.Desert => Vector3.Lerp(Rgb(0xE6C98A), Rgb(0xDDB878), patch),
            Landform.Marsh => Vector3.Lerp(Rgb(0x7FA667), Rgb(0x6E9A6B), patch),
            Landform.Hills => Vector3.Lerp(Rgb(0x87A95A), Rgb(0xA3AC68), patch),
            Landform.Mountain => tile.Height > 8.5f + patch * 2 ? snow : Vector3.Lerp(Rgb(0xA39A89), Rgb(0x8C8577), patch),
            Landform.Tundra => Vector3.Lerp(Rgb(0xB9C3A6), Rgb(0xA8B99A), patch),
            Landform.Snow => Vector3.Lerp(snow, Rgb(0xE2EBF2), patch),
            _ => Vector3.Lerp(Rgb(0x98C861), Rgb(0x7DB454), patch),
        };
    }
}
