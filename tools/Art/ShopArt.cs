/*
 * Draws the six pictures of goods and has each one saved in the folder that Write is given. Write
 * goes through a local function that sets the size, lays a shadow on the ground and then calls the
 * drawing method, so that those methods paint only their object. They share the palette and a few
 * helpers, Body for shaded shapes and Piece for coins among them. Nothing is sorted by depth: what
 * is drawn later covers what came before, so the order of calls is part of each picture.
 */
using System;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>The goods that the shop sells.</summary>
internal static class ShopArt
{
    private static readonly SKColor coin = new(0xFFFFDF8A), coinEdge = new(0xFFB98534), leather = new(0xFFA9683F), leatherShade = new(0xFF80492B), oak = new(0xFF9A6A3F),
        oakLight = new(0xFFB98452), oakShade = new(0xFF6E4729), iron = new(0xFF5E6B80), ironLight = new(0xFF8E9CB2), paper = new(0xFFFFFDF6), paperShade = new(0xFFCDB787),
        ink = new(0xFF8A7350), wax = new(0xFFC8463C), waxShade = new(0xFF93302B), grain = new(0xFFF0C65B), grainShade = new(0xFFCB9A38), linen = new(0xFFCFA56B),
        linenShade = new(0xFFA0744A);

    public static void Write(string folder)
    {
        void Picture(string name, Action<SKCanvas> draw) => InterfaceArt.Save(folder, name, 256, 256, null, c =>
        {
            // The shadow comes first, so that the goods stand on it. Its middle is at y 226, about
            // where the drawings end at the bottom: the chest at 226, the beams at 222, the front
            // sacks at 224.
            using var ground = InterfaceArt.Plain(new SKColor(0x50304020));
            c.DrawOval(128, 226, 112, 18, ground);
            draw(c);
        });

        Picture("GoodsPouch", Pouch);
        Picture("GoodsChest", Chest);
        Picture("GoodsBeams", Beams);
        Picture("GoodsGranary", Granary);
        Picture("GoodsWages", Wages);
        Picture("GoodsFavour", Favour);
    }

    /// <summary>
    /// The factor 0.62 makes the coin look tilted: a radius of 19 gives an oval that reaches 11.8
    /// up and down. The darker oval lies 4 lower and must come before the face, so that just a
    /// strip of it is left below as the coin's thickness.
    /// </summary>
    private static void Piece(SKCanvas c, float x, float y, float radius = 19)
    {
        using var edge = InterfaceArt.Plain(coinEdge);
        using var face = InterfaceArt.Plain(coin);
        using var rim = InterfaceArt.Line(new SKColor(0xFFE8B95A), 3);
        c.DrawOval(x, y + 4, radius, radius * 0.62f, edge);
        c.DrawOval(x, y, radius, radius * 0.62f, face);
        c.DrawOval(x, y, radius * 0.66f, radius * 0.4f, rim);
    }

    private static void Pile(SKCanvas c, float x, float y, int height)
    {
        // From the bottom up, so that each coin covers the upper part of the one below. Odd ones
        // sit 3 to the right. Twelve coins from y 192 put the top one at 192 - 11 * 9 = 93; a
        // height of 0 draws nothing.
        for (var i = 0; i < height; i++)
            Piece(c, x + i % 2 * 3, y - i * 9);
    }

    /// <summary>
    /// Nothing clips the shadow, so its path has to stay inside the outline. Pouch and Sack reach
    /// this by following the outline's right edge backwards; there, change both paths together.
    /// </summary>
    private static void Body(SKCanvas c, SKColor light, SKColor shade, string outline, string shadow)
    {
        using var whole = SKPath.ParseSvgPathData(outline);
        using var dark = SKPath.ParseSvgPathData(shadow);
        using var face = InterfaceArt.Plain(light);
        using var back = InterfaceArt.Plain(shade);
        c.DrawPath(whole, face);
        c.DrawPath(dark, back);
    }

    private static void Pouch(SKCanvas c)
    {
        Body(c, leather, leatherShade, "M96 82 C40 124 28 222 66 226 L176 226 C216 222 204 124 150 82 Z", "M150 82 C204 124 216 222 176 226 L140 226 C176 206 172 130 132 82 Z");
        InterfaceArt.Shape(c, leather, 86, 44, 106, 56, 122, 40, 140, 56, 162, 44, 148, 86, 98, 86);
        InterfaceArt.Shape(c, leatherShade, 140, 56, 162, 44, 148, 86, 128, 86);
        using var cord = InterfaceArt.Line(coin, 9);
        c.DrawLine(94, 84, 152, 84, cord);
        c.DrawLine(148, 88, 166, 116, cord);
        Piece(c, 182, 214);
        Piece(c, 214, 222);
        Piece(c, 54, 222);
    }

    private static void Chest(SKCanvas c)
    {
        Body(c, oakShade, new SKColor(0xFF54351F), "M32 114 C38 40 60 28 84 28 L188 28 C208 28 218 48 224 114 Z", "M44 114 C48 56 62 44 84 44 L184 44 C200 44 208 62 212 114 Z");
        // After the lid and before the front, whose planks start at y 112 and hide the lower parts
        // of these coins. The back row comes first in the list.
        foreach (var (x, y) in new[] { (70f, 100f), (106f, 92f), (146f, 92f), (186f, 100f), (88f, 108f), (126f, 106f), (166f, 108f) })
            Piece(c, x, y, 23);
        InterfaceArt.Shape(c, oak, 30, 112, 226, 112, 218, 226, 38, 226);
        InterfaceArt.Shape(c, oakLight, 30, 112, 226, 112, 224, 136, 32, 136);
        using (var joint = InterfaceArt.Line(oakShade, 3))
        {
            // The ends follow the slanting sides, which go from x 30 at y 112 to 38 at y 226: at y
            // 164 that is 30 + 8 * 52 / 114, about 34.
            c.DrawLine(34, 164, 222, 164, joint);
            c.DrawLine(36, 196, 220, 196, joint);
        }
        InterfaceArt.Shape(c, iron, 54, 112, 76, 112, 78, 226, 58, 226);
        InterfaceArt.Shape(c, iron, 180, 112, 202, 112, 198, 226, 178, 226);
        InterfaceArt.Shape(c, ironLight, 106, 112, 150, 112, 150, 150, 128, 166, 106, 150);
        using var hole = InterfaceArt.Plain(new SKColor(0xFF2B3340));
        c.DrawCircle(128, 132, 7, hole);
        c.DrawRect(125, 132, 6, 17, hole);
    }

    private static void Beams(SKCanvas c)
    {
        // Lower rows first, each 48 above the last and shifted by 28, half the distance between
        // neighbours. In a row the left beam comes first, as the front of the next one covers part
        // of its side.
        foreach (var (x, y) in new[] { (20f, 176f), (76f, 176f), (48f, 128f), (104f, 128f), (76f, 80f) })
        {
            InterfaceArt.Shape(c, oakLight, x, y, x + 60, y - 34, x + 116, y - 34, x + 52, y);
            InterfaceArt.Shape(c, oakShade, x + 52, y, x + 116, y - 34, x + 116, y + 10, x + 52, y + 46);
            InterfaceArt.Shape(c, new SKColor(0xFFE3BE8C), x, y, x + 52, y, x + 52, y + 46, x, y + 46);
            using var ring = InterfaceArt.Line(new SKColor(0xFFB98A5A), 3);
            c.DrawCircle(x + 26, y + 23, 15, ring);
            c.DrawCircle(x + 26, y + 23, 7, ring);
        }
    }

    private static void Sack(SKCanvas c, float x, float y)
    {
        // Save and Restore keep the shift to this one sack. Without them the next call's shift
        // would be added to it.
        c.Save();
        c.Translate(x, y);
        Body(c, linen, linenShade, "M12 34 C-10 70 -8 128 10 132 L86 132 C104 128 106 70 84 34 Z", "M84 34 C106 70 104 128 86 132 L62 132 C82 112 80 70 62 34 Z");
        // The field needs its class name, because the new local hides it even within its own
        // initializer.
        using (var grain = InterfaceArt.Plain(ShopArt.grain))
            c.DrawOval(48, 32, 42, 17, grain);
        using (var top = InterfaceArt.Plain(grainShade))
        {
            foreach (var (px, py) in new[] { (26f, 30f), (44f, 24f), (62f, 30f), (36f, 38f), (56f, 40f), (74f, 34f) })
                c.DrawOval(px, py, 5, 3, top);
        }
        using var hem = InterfaceArt.Line(linenShade, 7);
        c.DrawOval(48, 32, 42, 17, hem);
        c.Restore();
    }

    private static void Granary(SKCanvas c)
    {
        Sack(c, 80, 40);
        Sack(c, 24, 92);
        Sack(c, 136, 92);
    }

    private static void Wages(SKCanvas c)
    {
        Pile(c, 78, 172, 9);
        Pile(c, 178, 172, 5);
        Pile(c, 128, 192, 12);
        Pile(c, 86, 214, 4);
        Pile(c, 170, 214, 7);
    }

    private static void Favour(SKCanvas c)
    {
        InterfaceArt.Shape(c, paper, 54, 36, 206, 36, 206, 206, 54, 206);
        InterfaceArt.Shape(c, paperShade, 182, 36, 206, 36, 206, 206, 182, 206);
        using (var roll = InterfaceArt.Plain(paperShade))
        using (var end = InterfaceArt.Plain(paper))
        {
            // The rolls hide the ends of the sheet, which lie at y 36 and 206: they cover 22 to 52
            // and 194 to 224.
            c.DrawRoundRect(38, 22, 184, 30, 15, 15, roll);
            c.DrawRoundRect(38, 22, 184, 20, 10, 10, end);
            c.DrawRoundRect(38, 194, 184, 30, 15, 15, roll);
            c.DrawRoundRect(38, 194, 184, 20, 10, 10, end);
        }
        using (var words = InterfaceArt.Line(ink, 6))
        {
            for (var i = 0; i < 4; i++)
                c.DrawLine(78, 76 + i * 20, i == 3 ? 120 : 176, 76 + i * 20, words);
        }
        InterfaceArt.Shape(c, waxShade, 150, 168, 138, 232, 156, 220, 168, 238, 174, 172);
        InterfaceArt.Shape(c, wax, 168, 168, 178, 236, 190, 220, 208, 228, 192, 164);
        using var seal = InterfaceArt.Plain(wax);
        using var stamp = InterfaceArt.Plain(waxShade);
        c.DrawCircle(170, 158, 32, seal);
        c.DrawCircle(170, 158, 22, stamp);
        InterfaceArt.Shape(c, coin, 158, 168, 156, 150, 164, 156, 170, 146, 176, 156, 184, 150, 182, 168);
    }
}
