using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>What troops carry over the land.</summary>
internal static class MarchArt
{
    private static readonly Vector3 gold = Rgb(0xF0C35C), wood = Rgb(0x6B4630);

    public static void Write(string folder)
    {
        Banner(Rgb(0x3F6CA8), Rgb(0x35598C)).Save(Path.Combine(folder, "GuardBanner.glb"));
        Banner(Rgb(0xB8423A), Rgb(0x8F332E)).Save(Path.Combine(folder, "BanditBanner.glb"));
    }

    /// <summary>A cloth with two tails that hangs from a crossbar, to be known from a hill away.</summary>
    private static Solid Banner(Vector3 cloth, Vector3 fold)
    {
        var solid = new Solid();
        solid.Column(Vector3.Zero, 4.3f, 0.055f, 0.045f, 5, wood);
        solid.Blob(new Vector3(0, 4.4f, 0), new Vector3(0.13f, 0.17f, 0.13f), gold, 2, 0);
        solid.Box(new Vector3(0, 4.02f, 0.02f), new Vector3(1.5f, 0.08f, 0.08f), wood);
        foreach (var side in new[] { -1f, 1f })
        {
            Vector3 top = new(0, 4.02f, 0.07f), corner = new(side * 0.68f, 4.02f, 0.07f), tail = new(side * 0.62f, 2.1f, 0.2f), notch = new(0, 2.55f, 0.02f);
            Cloth(solid, top, corner, tail, notch, side < 0 ? cloth : fold);
            Vector3 lower = new(0, -0.22f, 0), front = new(0, 0, 0.015f);
            Cloth(solid, top + front, corner + front, corner + front + lower, top + front + lower, gold);
        }
        return solid;
    }

    /// <summary>Seen from both sides.</summary>
    private static void Cloth(Solid solid, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
    {
        solid.Quad(a, b, c, d, color);
        solid.Quad(d, c, b, a, color * 0.94f);
    }
}
