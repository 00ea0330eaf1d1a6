using System;
using System.Numerics;

namespace Brimhold.Formats.Content;

/// <summary>
/// Turns what stands in a glTF model into what the engine takes. Its space is the mirror image of glTF's: x changes its sign.
/// </summary>
public static class ModelSpace
{
    public static Vector3 Mirror(Vector3 v) => v with { X = -v.X };

    /// <summary>The same transformation between mirrored spaces.</summary>
    public static Matrix4x4 Mirror(Matrix4x4 m) =>
        m with { M12 = -m.M12, M13 = -m.M13, M21 = -m.M21, M31 = -m.M31, M41 = -m.M41 };

    /// <summary>glTF's colours are amounts of light; ours are what a screen is told (sRGB).</summary>
    public static float Displayed(float light) => light <= 0.0031308f ? light * 12.92f : 1.055f * MathF.Pow(light, 1 / 2.4f) - 0.055f;

    /// <summary>Red in the lowest byte.</summary>
    public static uint Displayed(Vector4 color)
    {
        return Byte(Displayed(color.X)) | Byte(Displayed(color.Y)) << 8 | Byte(Displayed(color.Z)) << 16 | Byte(color.W) << 24;

        static uint Byte(float value) => (uint)MathF.Round(Math.Clamp(value, 0, 1) * 255);
    }
}
