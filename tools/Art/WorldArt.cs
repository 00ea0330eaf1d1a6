/*
 * Builds the models of the world map, from flat land grids to cities, camps and woods, and saves
 * each as a .glb file. Write names every model and hands its drawing method to the local Save,
 * which gives it a fresh Solid, so no shape leaks from one model to the next. House is shared by
 * the settlements, while towers and castles come from one TownArt. Many shapes start one or two
 * units below 0, so that they still meet the land where it dips.
 */
using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;
using static Brimhold.Art.TownArt;

namespace Brimhold.Art;

/// <summary>
/// What stands on the world map. One unit is one world unit, a tile is ten wide. Each thing is known by its outline at the size of
/// a thumb, so roofs and towers are taller than in the valley.
/// </summary>
internal static class WorldArt
{
    private static readonly TownArt towns = new(sides: 7, depth: 2);

    public static void Write(string folder)
    {
        void Save(string name, Action<Solid> draw)
        {
            var solid = new Solid();
            draw(solid);
            solid.Save(Path.Combine(folder, name + ".glb"));
        }
        Save("LandPatch", solid => Squares(solid, -16, 16));
        Save("LandSheet", solid => Squares(solid, 0, 75));
        for (var level = 1; level <= 5; level++)
            Save($"City{level}", solid => City(solid, level));
        Save("Village", Village);
        Save("Farm", Farm);
        Save("Mine", Mine);
        Save("Sawmill", Sawmill);
        Save("BanditCamp", BanditCamp);
        Save("RoadBridge", Bridge);
        Save("RiverSpring", solid => WildsArt.Spring(solid, 1.5f));
        Save("Crag", Crag);
        Save("OakTree", solid =>
        {
            solid.Column(new Vector3(0, -1, 0), 2.6f, 0.4f, 0.28f, 5, Rgb(0x80583A));
            solid.Blob(new Vector3(0, 3, 0), new Vector3(1.9f, 1.7f, 1.9f), Rgb(0x7DB34C), 3, 0.12f);
        });
        Save("Shrubs", solid =>
        {
            solid.Blob(new Vector3(-1.6f, 0.4f, 0.8f), new Vector3(1, 0.9f, 1), Rgb(0x86B653), 5, 0.2f);
            solid.Blob(new Vector3(1.9f, 0.3f, -1.3f), new Vector3(0.8f, 0.7f, 0.8f), Rgb(0x79AA4B), 6, 0.2f);
            solid.Blob(new Vector3(0.6f, 0.2f, 2.2f), new Vector3(0.6f, 0.5f, 0.6f), Rgb(0x93BE5C), 7, 0.2f);
        });
        Save("Cactus", solid =>
        {
            solid.Column(new Vector3(0, -1, 0), 4.4f, 0.55f, 0.45f, 6, Rgb(0x6F9C5A));
            // The arm spans x from 0.2 to 1.6, so it starts inside the trunk and ends inside the
            // upright piece at 1.5.
            solid.Box(new Vector3(0.9f, 1.2f, 0), new Vector3(1.4f, 0.5f, 0.5f), Rgb(0x6F9C5A));
            solid.Column(new Vector3(1.5f, 1.2f, 0), 1.6f, 0.36f, 0.3f, 6, Rgb(0x7CA965));
            solid.Blob(new Vector3(-2.4f, 0, 1.4f), new Vector3(1, 0.6f, 0.8f), Rgb(0xC9A874), 9, 0.25f);
        });
        Save("Stones", solid =>
        {
            solid.Blob(new Vector3(-1, 0.2f, 0.5f), new Vector3(1.5f, 1.1f, 1.2f), Rgb(0xA79E90), 12, 0.25f);
            solid.Blob(new Vector3(1.5f, 0, -1), new Vector3(0.8f, 0.6f, 0.9f), Rgb(0x9A9184), 13, 0.25f);
        });
        Save("Oaks", solid => Oaks(solid));
        Save("Firs", solid => Firs(solid, Rgb(0x3F7A4A), Rgb(0x5A9C5C)));
        Save("SnowFirs", solid => Firs(solid, Rgb(0x4C7F6C), Rgb(0xEAF2F6)));
        Save("OakWood", solid => FarWood(solid, Rgb(0x6FA546), Rgb(0x86BA52), true));
        Save("FirWood", solid => FarWood(solid, Rgb(0x3F7A4A), Rgb(0x579A58), false));
        Save("SnowWood", solid => FarWood(solid, Rgb(0x5A8C7A), Rgb(0xE2EDF2), false));
    }

    /// <summary>Flat squares, one unit wide. The shader gives them the land's heights and colours.</summary>
    private static void Squares(Solid solid, int low, int high)
    {
        for (var x = low; x < high; x++)
        {
            for (var z = low; z < high; z++)
            {
                Vector3 a = new(x, 0, z), b = new(x, 0, z + 1), c = new(x + 1, 0, z + 1), d = new(x + 1, 0, z);
                // The diagonal changes direction with each row of z, so the folds zigzag instead
                // of all running one way. The bit test also holds below zero: -15 & 1 is 1. All
                // four triangles run the same way round, with their normals up; keep that order
                // when changing them.
                if ((z & 1) != 0)
                {
                    solid.Triangle(a, b, c, Vector3.One);
                    solid.Triangle(c, d, a, Vector3.One);
                }
                else
                {
                    solid.Triangle(d, a, b, Vector3.One);
                    solid.Triangle(b, c, d, Vector3.One);
                }
            }
        }
    }

    private static void House(Solid solid, Vector3 foot, float size, float turn, Vector3 roof)
    {
        // The extra unit of height makes up for the sunken foot, so the walls end at 0.95 * size
        // above it, just where the roof is set. At size 1.35 that is 1.28.
        solid.Box(foot - Vector3.UnitY, new Vector3(1.5f, 0.95f, 1.1f) * size + Vector3.UnitY, Plaster, turn);
        solid.Roof(foot + Vector3.UnitY * 0.95f * size, new Vector3(1.8f, 1.05f, 1.5f) * size, roof, Plaster, turn);
    }

    /// <summary>From a palisade with a watchtower to a castle above a walled town.</summary>
    private static void City(Solid solid, int level)
    {
        // The last arm of these switches stands for level 5, and would also take any level above
        // it.
        var radius = level switch { 1 => 10f, 2 => 11.5f, 3 => 13f, 4 => 20f, _ => 23f };
        var corners = level switch { < 3 => 6, 3 => 7, _ => 9 };
        var roof = level >= 4 ? Slate : Tiles;
        var wall = level == 1 ? Wood : Stone;
        foreach (var (from, to, middle, turn, hasGate) in Walls(corners, radius))
        {
            var height = 1.4f + level * 0.45f;
            // Starts 2 below the ground and is 2 taller to match, so the top lies at height: 1.85
            // at level 1, 3.65 at level 5.
            solid.Box(middle - Vector3.UnitY * 2, new Vector3((to - from).Length(), height + 2, 1.1f), wall, turn);
            if (hasGate)
            {
                solid.Box(middle - Vector3.UnitY, new Vector3(4.4f, height + 2.6f, 2f), wall * 1.02f, turn);
                // The door is turned with the wall, but its offset is not: it always goes 0.95
                // towards -Z. It therefore fits a gate on that side only, where it stands 0.2
                // proud of the gatehouse.
                solid.Box(middle + new Vector3(0, -1, -0.95f), new Vector3(2f, height + 0.9f, 0.5f), DarkWood, turn);
            }
            // Only the from end gets a post or tower, so that a corner shared by two sections is
            // not built twice.
            if (level == 1)
                solid.Column(from - Vector3.UnitY, height + 2.2f, 0.8f, 0.65f, 5, DarkWood);
            else
                towns.Tower(solid, from, height + 1.4f, 1.05f + level * 0.16f, roof);
        }
        var houses = level switch { 1 => 7, 2 => 11, 3 => 15, 4 => 34, _ => 44 };
        foreach (var (foot, size, turn, top) in Houses(level, houses, radius * (level == 1 ? 0.28f : 0.4f), radius - 2.4f))
            House(solid, foot, 1.35f + size * 0.5f, turn, top);
        switch (level)
        {
            case 1:
                towns.Tower(solid, new Vector3(0, 0, 1), 5.5f, 1.5f, Tiles, true);
                break;
            case 2:
                solid.Box(new Vector3(0, 0, 1), new Vector3(5.5f, 4.5f, 4), Stone);
                solid.Roof(new Vector3(0, 4.5f, 1), new Vector3(6.2f, 2.6f, 5), Tiles, Stone);
                towns.Tower(solid, new Vector3(-2.8f, 0, 2), 8, 1.5f, Tiles, true);
                break;
            default:
                var scale = level == 3 ? 1 : level == 4 ? 1.5f : 1.85f;
                // The mound ends at 1 + 1.6 * scale, which is 2.6, 3.4 and 3.96 for levels 3 to 5.
                // Castle is given the scale but not this height, so a change here does not reach
                // it.
                solid.Column(new Vector3(0, -1, 1), 2 + scale * 1.6f, 6.2f * scale, 5.4f * scale, 9, Rgb(0xA89F8E));
                towns.Castle(solid, scale, roof, level == 5);
                break;
        }
    }

    private static void Village(Solid solid)
    {
        // The turn also picks the roof: above 0.35 it is thatch, here the houses turned by 1.2 and
        // 0.4. Turning a house can change its roof.
        foreach (var (x, z, turn) in new[] { (-3.1f, -1.2f, 0.3f), (0.4f, -2.9f, -0.2f), (3.2f, -0.6f, 1.2f), (-1.6f, 2.5f, -0.5f), (2.2f, 2.9f, 0.4f) })
            House(solid, new Vector3(x, 0, z), 1.35f, turn, turn > 0.35f ? Thatch : Tiles);
        solid.Column(new Vector3(0, -1, 0.2f), 1.7f, 0.6f, 0.6f, 6, DarkStone);
        solid.Column(new Vector3(0, 1.3f, 0.2f), 0.7f, 0.95f, 0, 6, DarkWood);
    }

    private static void Farm(Solid solid)
    {
        for (var i = 0; i < 6; i++)
        {
            var color = i % 2 == 0 ? Rgb(0xE8C65C) : Rgb(0xB9C95B);
            // Strips 0.95 wide at steps of 1.35 leave furrows of 0.4 between them, and their tops
            // lie at 0.4.
            solid.Box(new Vector3(-1.4f, -1.5f, -3.6f + i * 1.35f), new Vector3(6, 1.9f, 0.95f), color);
        }
        House(solid, new Vector3(3.3f, 0, 1.6f), 1.5f, 1.57f, Tiles);
        solid.Column(new Vector3(3.4f, -1, -1.8f), 4, 0.8f, 0.7f, 6, Plaster);
        solid.Column(new Vector3(3.4f, 3, -1.8f), 1, 0.95f, 0, 6, Thatch);
    }

    private static void Mine(Solid solid)
    {
        solid.Blob(new Vector3(0, 0, 1.4f), new Vector3(4.2f, 4, 3), Rgb(0x9A9082), 7, 0.2f);
        solid.Blob(new Vector3(-2.8f, 0, 0.2f), new Vector3(2, 2, 1.8f), Rgb(0x8C8374), 8, 0.2f);
        solid.Box(new Vector3(0.3f, -0.5f, -1.5f), new Vector3(2.2f, 2.7f, 1), DarkWood);
        // Its front lies at z -2.15, ahead of the frame's -2, so the two faces do not flicker
        // against each other.
        solid.Box(new Vector3(0.3f, -0.5f, -1.9f), new Vector3(1.3f, 2.1f, 0.5f), Rgb(0x3A3230));
        solid.Box(new Vector3(2.9f, 0, -2.4f), new Vector3(1.5f, 0.9f, 1.1f), Wood);
        solid.Blob(new Vector3(2.9f, 1, -2.4f), new Vector3(0.7f, 0.45f, 0.5f), Gold, 3, 0.2f);
    }

    private static void Sawmill(Solid solid)
    {
        House(solid, new Vector3(1.4f, 0, 1), 2, 0.15f, Rgb(0x8A6A4A));
        for (var i = 0; i < 3; i++)
            solid.Box(new Vector3(-2.6f, 0, -1.2f + i * 0.95f), new Vector3(3.4f, 0.8f, 0.8f), i % 2 == 0 ? Wood : Wood * 1.12f);
        // The second layer starts at 0.8, the height of the first, and its two logs lie over the
        // gaps between the three below.
        solid.Box(new Vector3(-2.6f, 0.8f, -0.7f), new Vector3(3.4f, 0.75f, 0.8f), Wood * 1.2f);
        solid.Box(new Vector3(-2.6f, 0.8f, 0.2f), new Vector3(3.4f, 0.75f, 0.8f), Wood);
    }

    private static void BanditCamp(Solid solid)
    {
        foreach (var (x, z, size) in new[] { (-2.2f, 1f, 1.9f), (2f, 1.7f, 1.7f), (1.4f, -2f, 1.4f) })
        {
            solid.Column(new Vector3(x, -0.5f, z), size * 1.35f + 0.5f, size, 0, 5, Canvas * (0.9f + 0.05f * size), x);
            solid.Column(new Vector3(x, size * 1.1f, z), size * 0.6f, 0.12f, 0.1f, 4, DarkWood);
        }
        for (var i = 0; i < 11; i++)
        {
            // Leaves the way in: place 8 of 11 is at about 262 degrees, almost straight towards
            // -Z.
            if (i == 8)
                continue;
            var (s, c) = MathF.SinCos(i * MathF.Tau / 11);
            // The factor applies to the height as well, so the stakes start at -0.2 * 4.4 = -0.88
            // and end at about 1.02.
            solid.Column(new Vector3(c, -0.2f, s) * 4.4f, 1.9f, 0.42f, 0, 4, DarkWood);
        }
        solid.Column(new Vector3(-0.9f, 0, -1.6f), 1.1f, 0.6f, 0, 5, Rgb(0xFF9B3D));
        solid.Column(new Vector3(-4, 0, 2.3f), 5, 0.14f, 0.12f, 4, DarkWood);
        solid.Quad(new Vector3(-4, 5, 2.3f), new Vector3(-2, 5, 2.3f), new Vector3(-2, 3.6f, 2.3f), new Vector3(-4, 3.6f, 2.3f), Rgb(0xA83A34));
        // The same flag with its corners in reverse order, so that it is seen from behind too
        // where back faces are culled.
        solid.Quad(new Vector3(-4, 3.6f, 2.3f), new Vector3(-2, 3.6f, 2.3f), new Vector3(-2, 5, 2.3f), new Vector3(-4, 5, 2.3f), Rgb(0xA83A34));
    }

    private static void Bridge(Solid solid)
    {
        for (var i = -3; i <= 3; i++)
        {
            // A parabola for the arch: 1.5 in the middle, 1.37, 0.98 and 0.33 outwards. Seven
            // blocks of 1.8 make 12.6, which reaches past a tile of ten at both ends.
            var height = 1.5f - i * i * 0.13f;
            solid.Box(new Vector3(i * 1.8f, height - 0.9f, 0), new Vector3(1.8f, 0.9f, 2.6f), i % 2 == 0 ? Stone : Stone * 0.96f);
            foreach (var side in new[] { -1.25f, 1.25f })
                solid.Box(new Vector3(i * 1.8f, height, side), new Vector3(1.8f, 0.6f, 0.35f), DarkStone);
        }
        // The piers stand under the seams at 2.7 and end at 1, above the undersides of the blocks
        // there, so no gap shows.
        foreach (var x in new[] { -2.7f, 2.7f })
            solid.Box(new Vector3(x, -3, 0), new Vector3(1, 4, 2.6f), DarkStone);
    }

    private static void Crag(Solid solid)
    {
        solid.Blob(new Vector3(0, 0.5f, 0), new Vector3(3.4f, 4.4f, 3), Rgb(0xA0978A), 21, 0.28f);
        solid.Blob(new Vector3(2.6f, 0, 1.2f), new Vector3(2, 2.4f, 1.8f), Rgb(0x948B7D), 22, 0.25f);
    }

    private static void Oaks(Solid solid)
    {
        var number = 0;
        foreach (var (x, z, size) in new[] { (-2.3f, -1.8f, 1.9f), (2.1f, -2.4f, 1.6f), (0.3f, 1.6f, 2.1f), (-2.9f, 2.7f, 1.5f), (3.2f, 2.4f, 1.7f) })
        {
            solid.Column(new Vector3(x, -1, z), 1 + size, 0.22f * size, 0.16f * size, 4, Rgb(0x80583A));
            solid.Column(new Vector3(x, size * 0.55f, z), size * 0.75f, size * 0.62f, size, 6, Rgb(0x6FA546), x);
            // Begins at 1.3 * size, where the lower crown ends (0.55 + 0.75), with the same radius
            // and the same last argument. Change both together, or the crown gets a step.
            solid.Column(new Vector3(x, size * 1.3f, z), size * 0.8f, size, size * 0.35f, 6, number++ % 2 == 0 ? Rgb(0x7DB34C) : Rgb(0x8DBE55), x);
        }
    }

    private static void Firs(Solid solid, Vector3 low, Vector3 high)
    {
        foreach (var (x, z, size) in new[] { (-2.4f, -2f, 1.7f), (1.9f, -2.8f, 1.4f), (0.2f, 1f, 2f), (-3f, 2.6f, 1.5f), (3f, 1.9f, 1.7f) })
        {
            solid.Column(new Vector3(x, -1, z), 1.6f, 0.2f * size, 0.2f * size, 4, Rgb(0x7A5234));
            solid.Column(new Vector3(x, 0.5f, z), size * 1.5f, size * 0.95f, size * 0.2f, 6, low, x);
            // The tiers overlap instead of meeting: at size 2 the lower one runs from 0.5 to 3.5
            // and the upper from 2.6 to 5.6.
            solid.Column(new Vector3(x, 0.5f + size * 1.05f, z), size * 1.5f, size * 0.7f, 0, 6, high, z);
        }
    }

    /// <summary>A wood seen from afar: few corners, because there are thousands.</summary>
    private static void FarWood(Solid solid, Vector3 low, Vector3 high, bool round)
    {
        // Each tree is two five-sided columns without a trunk, against three columns per tree in
        // Oaks and Firs.
        foreach (var (x, z, size) in new[] { (-2.6f, -1.6f, 2.1f), (2.3f, -2.2f, 1.8f), (0f, 1.2f, 2.5f), (-3f, 2.9f, 1.6f), (3.2f, 2.2f, 2f) })
        {
            if (round)
            {
                solid.Column(new Vector3(x, -0.5f, z), size * 0.9f, size * 0.7f, size, 5, low, x);
                solid.Column(new Vector3(x, size * 0.9f - 0.5f, z), size * 0.8f, size, size * 0.3f, 5, high, x);
            }
            else
            {
                solid.Column(new Vector3(x, -0.5f, z), size * 1.2f, size, size * 0.45f, 5, low, x);
                // Starts 0.1 * size below the top of the lower tier, so the narrower foot of this
                // one hides the join.
                solid.Column(new Vector3(x, size * 1.1f - 0.5f, z), size * 1.5f, size * 0.65f, 0, 5, high, x);
            }
        }
    }
}
