using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Folk;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>
/// Who fights at the bandits' camp, and the camp. Heroes and bandits have the build of all people, so one set of movements does for them;
/// the knight's file has it. A blow lands at 0.4 seconds, whoever strikes it.
/// </summary>
internal static class FightArt
{
    private static readonly Vector3 steel = Rgb(0xB9C4D0), darkSteel = Rgb(0x7C8896), gold = Rgb(0xE8B95A), wood = Rgb(0x8A623F), red = Rgb(0xC8463C), cream = Rgb(0xF2E7CF);

    public static void Write(string folder)
    {
        Knight().Save(Path.Combine(folder, "FightKnight.glb"));
        Archer(new Look(0x4F9152, 0x5C4A38, 0xC9763A, 0x3E7A46, HasHood: true)).Save(Path.Combine(folder, "FightArcher.glb"));
        Mage().Save(Path.Combine(folder, "FightMage.glb"));
        Bandit().Save(Path.Combine(folder, "FightBandit.glb"));
        Archer(new Look(0x6E5648, 0x4A4440, 0x2E2622, 0x54443C, HasHood: true)).Save(Path.Combine(folder, "FightPoacher.glb"));
        Chief().Save(Path.Combine(folder, "FightChief.glb"));
        Arrow().Save(Path.Combine(folder, "FightArrowShape.glb"));
        Crescent().Save(Path.Combine(folder, "FightCrescent.glb"));
        Market.Meadow(50, 56, 4, 8, Height, Ground).Save(Path.Combine(folder, "FightLand.glb"));
        Camp().Save(Path.Combine(folder, "FightCamp.glb"));
        Sounds.WriteFight(folder);
        Market.Scatter(new Random(9), Path.Combine(folder, "FightConifers.bytes"), 150, 11, static (x, z) => Outside(x, z) > 9, Height);
    }

    private static Solid On(Puppet figure, string joint, string parent, Vector3 place) => figure.AddJoint(joint, parent, place);

    private static Puppet Knight()
    {
        var figure = Make(new Look(0x3F6CA8, 0x4A4F63, 0x6B4630, 0, HasCape: true), out var chest, out var right);
        Barrel(chest, new Vector3(0, 0.9f, 0), 0.33f, 0.215f, 0.185f, 8, steel);
        Pads(chest, steel, 0.12f);
        var head = On(figure, "Helmet", "Head", new Vector3(0, 1.24f, 0));
        // Round enough for the hair below it.
        Barrel(head, new Vector3(0, 1.45f, -0.04f), 0.17f, 0.25f, 0.25f, 9, steel);
        Barrel(head, new Vector3(0, 1.62f, -0.04f), 0.13f, 0.25f, 0.1f, 9, steel);
        foreach (var side in new[] { -1f, 1f })
            head.Box(new Vector3(side * 0.2f, 1.3f, 0.03f), new Vector3(0.06f, 0.2f, 0.2f), darkSteel);
        head.Box(new Vector3(0, 1.68f, -0.1f), new Vector3(0.06f, 0.22f, 0.44f), red);
        Sword(right, 1.05f, steel);
        Shield(On(figure, "Shield", "HandL", new Vector3(-0.24f, 0.7f, 0)), Rgb(0x35598C));
        Move(figure);
        return figure;
    }

    private static Puppet Archer(Look look)
    {
        var figure = Make(look, out var chest, out _);
        // A quiver on the back.
        Rod(chest, new Vector3(0.1f, 0.86f, -0.21f), new Vector3(-0.12f, 1.3f, -0.24f), 0.07f, wood);
        foreach (var x in new[] { -0.16f, -0.12f, -0.09f })
            chest.Box(new Vector3(x, 1.3f, -0.24f), new Vector3(0.025f, 0.14f, 0.05f), cream);
        var bow = On(figure, "Bow", "HandL", new Vector3(-0.24f, 0.7f, 0));
        Vector3 At(float angle) => new(-0.24f, 0.7f + 0.62f * MathF.Sin(angle), 0.34f * MathF.Cos(angle) - 0.14f);
        for (var i = -3; i < 3; i++)
            Rod(bow, At(i * 0.43f), At((i + 1) * 0.43f), 0.028f, wood * 1.1f);
        Rod(bow, At(-1.29f), At(1.29f), 0.007f, cream);
        return figure;
    }

    private static Puppet Mage()
    {
        var figure = Make(new Look(0xB5482F, 0x5E2A24, 0x3B2A20, 0, HasSkirt: true), out var chest, out var right);
        Barrel(chest, new Vector3(0, 1.1f, 0), 0.1f, 0.21f, 0.16f, 8, gold);
        var head = On(figure, "Circlet", "Head", new Vector3(0, 1.24f, 0));
        Barrel(head, new Vector3(0, 1.53f, -0.01f), 0.04f, 0.205f, 0.2f, 9, gold);
        head.Blob(new Vector3(0, 1.56f, 0.19f), new Vector3(0.04f, 0.05f, 0.03f), Rgb(0xFF9A4A), 2, 0);
        Rod(right, new Vector3(0.24f, 0.02f, 0.06f), new Vector3(0.24f, 1.62f, 0.06f), 0.028f, wood);
        right.Blob(new Vector3(0.24f, 1.74f, 0.06f), new Vector3(0.11f, 0.13f, 0.11f), Rgb(0xFFB04A), 5, 0.05f);
        foreach (var side in new[] { -1f, 1f })
            Rod(right, new Vector3(0.24f, 1.58f, 0.06f), new Vector3(0.24f + side * 0.15f, 1.8f, 0.06f), 0.022f, gold);
        return figure;
    }

    private static Puppet Bandit()
    {
        var figure = Make(new Look(0x8A3F34, 0x4E443E, 0x2E2622, 0x5E332C, HasHood: true), out var chest, out var right);
        Pads(chest, Rgb(0x5A4636), 0.09f);
        Scarf(figure);
        Sword(right, 0.78f, darkSteel);
        return figure;
    }

    private static Puppet Chief()
    {
        var figure = Make(new Look(0x5A2E3C, 0x3C3438, 0x1E1A1A, 0, HasCape: true), out var chest, out var right);
        Barrel(chest, new Vector3(0, 0.88f, 0), 0.36f, 0.23f, 0.21f, 8, Rgb(0x4E4238));
        Pads(chest, darkSteel * 0.8f, 0.15f);
        var head = On(figure, "Horns", "Head", new Vector3(0, 1.24f, 0));
        Barrel(head, new Vector3(0, 1.48f, -0.04f), 0.14f, 0.25f, 0.24f, 9, darkSteel * 0.75f);
        Barrel(head, new Vector3(0, 1.62f, -0.04f), 0.13f, 0.24f, 0.1f, 9, darkSteel * 0.8f);
        foreach (var side in new[] { -1f, 1f })
        {
            Rod(head, new Vector3(side * 0.2f, 1.56f, 0), new Vector3(side * 0.36f, 1.64f, 0.02f), 0.05f, cream * 0.9f);
            Rod(head, new Vector3(side * 0.36f, 1.64f, 0.02f), new Vector3(side * 0.4f, 1.86f, 0.04f), 0.03f, cream);
        }
        head.Blob(new Vector3(0, 1.3f, 0.13f), new Vector3(0.13f, 0.12f, 0.08f), Rgb(0x1E1A1A), 7, 0.1f);
        // An axe with two edges.
        Rod(right, new Vector3(0.24f, 0.64f, -0.3f), new Vector3(0.24f, 0.64f, 1.15f), 0.035f, wood);
        foreach (var side in new[] { -1f, 1f })
            Edge(right, new(0.24f, 0.64f, 0.92f), new(0.24f, 0.64f + side * 0.36f, 0.7f), new(0.24f, 0.64f + side * 0.36f, 1.2f), new(0.24f, 0.64f, 1.06f), steel * 0.9f);
        return figure;
    }

    private static void Pads(Solid chest, Vector3 color, float size)
    {
        foreach (var side in new[] { -1f, 1f })
            chest.Blob(new Vector3(side * 0.235f, 1.2f, 0), new Vector3(size, size * 0.8f, size * 1.1f), color, 3, 0.02f);
    }

    private static void Scarf(Puppet figure)
    {
        var head = On(figure, "Scarf", "Head", new Vector3(0, 1.24f, 0));
        Barrel(head, new Vector3(0, 1.24f, 0.01f), 0.15f, 0.15f, 0.2f, 8, red * 0.8f);
    }

    private static void Sword(Solid hand, float length, Vector3 color)
    {
        var grip = new Vector3(0.24f, 0.67f, 0);
        hand.Box(grip + new Vector3(0, -0.03f, 0.08f), new Vector3(0.24f, 0.05f, 0.05f), gold);
        hand.Box(grip + new Vector3(0, -0.025f, -0.09f), new Vector3(0.05f, 0.05f, 0.06f), gold);
        foreach (var side in new[] { -1f, 1f })
            Edge(hand, grip + new Vector3(side * 0.025f, 0, 0.1f), grip + new Vector3(0, side * 0.075f, 0.1f), grip + new Vector3(0, side * 0.05f, length * 0.82f), grip + new Vector3(0, 0, length), color);
    }

    /// <summary>Seen from both sides.</summary>
    private static void Edge(Solid solid, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
    {
        solid.Quad(a, b, c, d, color);
        solid.Quad(d, c, b, a, color * 0.9f);
    }

    private static void Shield(Solid solid, Vector3 color)
    {
        // Outside of the forearm, pointed below.
        Vector3[] edge = [new(-0.33f, 1.08f, -0.25f), new(-0.33f, 1.12f, 0), new(-0.33f, 1.08f, 0.25f), new(-0.33f, 0.72f, 0.23f), new(-0.33f, 0.36f, 0), new(-0.33f, 0.72f, -0.23f)];
        var boss = new Vector3(-0.4f, 0.8f, 0);
        for (var i = 0; i < edge.Length; i++)
        {
            var (a, b) = (edge[i], edge[(i + 1) % edge.Length]);
            solid.Triangle(boss, b, a, i % 2 == 0 ? color : color * 1.25f);
            solid.Triangle(boss + new Vector3(0.05f, 0, 0), a, b, wood);
            Rod(solid, a, b, 0.022f, gold);
        }
    }

    private static void Rod(Solid solid, Vector3 from, Vector3 to, float radius, Vector3 color) => solid.Beam(from, to, radius, color, color);

    private static Solid Arrow()
    {
        var solid = new Solid();
        Rod(solid, new Vector3(0, 0, -1.6f), new Vector3(0, 0, 1.2f), 0.08f, wood * 1.2f);
        foreach (var (x, y) in new[] { (1f, 0f), (0f, 1f) })
        {
            Vector3 wide = new(x * 0.3f, y * 0.3f, 0);
            Edge(solid, new(0, 0, 2), wide with { Z = 1.2f }, new(0, 0, 1.35f), -wide with { Z = 1.2f }, steel);
            Edge(solid, new(0, 0, -1), wide with { Z = -1.3f }, wide with { Z = -1.9f }, new(0, 0, -1.6f), red);
            Edge(solid, new(0, 0, -1), -wide with { Z = -1.3f }, -wide with { Z = -1.9f }, new(0, 0, -1.6f), cream);
        }
        return solid;
    }

    /// <summary>The sweep of a great blow: flat on the ground, open towards the striker, as wide as a cell.</summary>
    private static Solid Crescent()
    {
        var solid = new Solid();
        const int Parts = 18;
        for (var i = 0; i < Parts; i++)
        {
            (Vector3 Out, Vector3 In) At(int part)
            {
                var angle = (part / (float)Parts - 0.5f) * 2.5f;
                var thick = MathF.Cos(angle / 1.25f * MathF.PI / 2);
                var way = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle));
                return (way, way * (1 - 0.42f * thick));
            }
            var (a, b) = (At(i), At(i + 1));
            Edge(solid, a.In, a.Out, b.Out, b.In, Vector3.One);
        }
        return solid;
    }

    /// <summary>How far it is to the fighting ground.</summary>
    private static float Outside(float x, float z)
    {
        float right = MathF.Max(0, MathF.Abs(x) - 24), ahead = MathF.Max(0, MathF.Abs(z - 3) - 33);
        return MathF.Sqrt(right * right + ahead * ahead);
    }

    private static float Height(float x, float z)
    {
        var far = Outside(x, z);
        return far * far * 0.006f * (0.4f + Noise(x * 0.02f + 3, z * 0.02f + 8)) + MathF.Min(1, far / 4) * 1.4f * (Noise(x * 0.05f, z * 0.05f) - 0.2f);
    }

    private static Vector3 Ground(Vector3 at)
    {
        var grain = 0.97f + 0.06f * Hash((int)(at.X * 31), (int)(at.Z * 31));
        var patch = Noise(at.X * 0.045f + 20, at.Z * 0.045f + 5);
        var grass = Vector3.Lerp(Rgb(0x8FBF5C), Rgb(0x6DA550), patch);
        var earth = Vector3.Lerp(Rgb(0xD2BC8C), Rgb(0xBDA575), patch);
        var bare = 1.25f - MathF.Sqrt(at.X * at.X / 480 + (at.Z - 2) * (at.Z - 2) / 900) + 0.8f * (patch - 0.5f);
        return (bare > 0.3f ? earth : bare > 0.12f ? Vector3.Lerp(grass, earth, 0.45f) : grass) * grain;
    }

    /// <summary>Behind the bandits: their fence with its gate, tents and loot.</summary>
    private static Solid Camp()
    {
        var solid = new Solid();
        var random = new Random(4);
        for (var x = -33f; x <= 33; x += 1.75f)
        {
            if (MathF.Abs(x) < 6)
                continue;
            var at = new Vector3(x, -1, 33 - x * x * 0.011f);
            var height = 7.5f + random.NextSingle() * 1.6f;
            var color = wood * (0.82f + 0.3f * random.NextSingle());
            solid.Column(at, height, 0.95f, 0.85f, 6, color, x);
            solid.Column(at + new Vector3(0, height, 0), 1.7f, 0.85f, 0, 6, color * 1.25f, x);
        }
        foreach (var side in new[] { -1f, 1f })
        {
            solid.Column(new Vector3(side * 6, -1, 33), 13, 1.2f, 1, 7, wood * 0.8f);
            solid.Column(new Vector3(side * 6, 12, 33), 1.4f, 1.5f, 0.4f, 7, red * 0.8f);
        }
        solid.Box(new Vector3(0, 10, 33), new Vector3(15, 1.1f, 1.2f), wood * 0.9f);
        foreach (var (x, z, size) in new[] { (-18f, 42f, 5.6f), (-5f, 46f, 6.6f), (11f, 43f, 5.8f), (24f, 39f, 5f) })
        {
            solid.Column(new Vector3(x, 0, z), size * 1.1f, size, size * 0.85f, 8, cream * 0.92f, x);
            solid.Column(new Vector3(x, size * 1.1f, z), size, size * 1.08f, 0, 8, red * 0.85f, x);
        }
        foreach (var (x, z, turn) in new[] { (20f, 26f, 0.4f), (23.5f, 24f, 1.1f), (-22f, 25f, 0.2f) })
        {
            solid.Box(new Vector3(x, 0, z), new Vector3(2.8f, 2.4f, 2.4f), wood, turn);
            solid.Box(new Vector3(x, 2.4f, z), new Vector3(3, 0.3f, 2.6f), wood * 1.25f, turn);
        }
        foreach (var (x, z) in new[] { (-25f, 20f), (-26.5f, 17.5f), (25f, 19f) })
            solid.Column(new Vector3(x, 0, z), 2.8f, 1.2f, 1.2f, 9, wood * 1.05f);
        return solid;
    }

    private static void Move(Puppet figure)
    {
        figure.AddMovement("Ready", 2.4f, true, Ready);
        figure.AddMovement("Run", 0.77f, true, Run);
        figure.AddMovement("Strike", 0.9f, false, time => Strike(time, 1));
        figure.AddMovement("Great", 1.5f, false, time => Strike(time, 1.3f));
        figure.AddMovement("Bash", 0.9f, false, Bash);
        figure.AddMovement("Shoot", 0.9f, false, Shoot);
        figure.AddMovement("Cast", 1.1f, false, Cast);
        figure.AddMovement("Dizzy", 1.2f, true, Dizzy);
        figure.AddMovement("Fall", 0.9f, false, Soldiers.Fall);
        figure.AddMovement("Cheer", 1, true, Soldiers.Cheer);
    }

    private static float Smooth(float time) => time <= 0 ? 0 : time >= 1 ? 1 : time * time * (3 - 2 * time);

    /// <summary>Weight on both feet, weapon before him, breathing.</summary>
    private static Puppet.Pose Ready(float time)
    {
        var (breath, sway) = (MathF.Sin(time * MathF.Tau * 2), MathF.Sin(time * MathF.Tau));
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.055f + 0.01f * breath, 0) };
        pose["Hips"] = new Vector3(3, -16, 0);
        pose["Chest"] = new Vector3(7 + 1.6f * breath, -6 + 2 * sway, 0);
        pose["Head"] = new Vector3(-8 - breath, 20 + 3 * sway, 0);
        pose["ArmR"] = new Vector3(-14 + 2 * breath, 0, 12);
        pose["HandR"] = new Vector3(-42 + 3 * breath, 0, 0);
        pose["ArmL"] = new Vector3(-34 + 2 * breath, 0, -10);
        pose["HandL"] = new Vector3(-48, 0, 0);
        pose["LegL"] = new Vector3(-20, 0, -5);
        pose["FootL"] = new Vector3(24, 0, 0);
        pose["LegR"] = new Vector3(14, 0, 6);
        pose["FootR"] = new Vector3(18, 0, 0);
        return pose;
    }

    private static Puppet.Pose Run(float time)
    {
        var (sin, cos) = MathF.SinCos(time * MathF.Tau);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.05f + 0.055f * MathF.Cos(time * MathF.Tau * 2), 0) };
        pose["Hips"] = new Vector3(9, 9 * sin, 0);
        pose["Chest"] = new Vector3(8, -16 * sin, 2 * cos);
        pose["Head"] = new Vector3(-13, 7 * sin, 0);
        foreach (var (mark, side) in new[] { ("L", 1f), ("R", -1f) })
        {
            pose["Leg" + mark] = new Vector3(-42 * sin * side - 9, 0, 0);
            pose["Foot" + mark] = new Vector3(12 + 72 * MathF.Max(0, cos * side), 0, 0);
            pose["Arm" + mark] = new Vector3(32 * sin * side, 0, -9 * side);
            pose["Hand" + mark] = new Vector3(-62, 0, 0);
        }
        return pose;
    }

    /// <summary>Far back over the shoulder, down through the foe, and slowly up again.</summary>
    private static Puppet.Pose Strike(float time, float power)
    {
        const float Hit = 0.44f;
        var back = Smooth(time / 0.26f) * (1 - Smooth((time - 0.32f) / (Hit - 0.32f)));
        var blow = Smooth((time - 0.32f) / (Hit - 0.32f)) * (1 - Smooth((time - 0.62f) / 0.38f));
        var rest = Ready(0);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.055f - 0.09f * blow * power + 0.03f * back, 0.26f * blow * power - 0.08f * back) };
        foreach (var (joint, turn) in rest)
            pose[joint] = turn;
        pose["Hips"] += new Vector3(8 * blow - 3 * back, 26 * blow - 14 * back, 0) * power;
        pose["Chest"] += new Vector3(22 * blow - 14 * back, -34 * blow + 26 * back, 0) * power;
        pose["Head"] += new Vector3(-12 * blow, 10 * blow - 12 * back, 0);
        pose["ArmR"] += new Vector3(-150 * back - 46 * blow, 0, 14 * back - 12 * blow);
        pose["HandR"] += new Vector3(-34 * back + 34 * blow, 0, 0);
        pose["ArmL"] += new Vector3(24 * blow - 12 * back, 0, -18 * blow);
        pose["LegL"] += new Vector3(-26 * blow * power, 0, 0);
        pose["FootL"] += new Vector3(10 * blow, 0, 0);
        pose["LegR"] += new Vector3(20 * blow * power, 0, 0);
        return pose;
    }

    /// <summary>The shield comes from below.</summary>
    private static Puppet.Pose Bash(float time)
    {
        var back = Smooth(time / 0.28f) * (1 - Smooth((time - 0.32f) / 0.12f));
        var blow = Smooth((time - 0.32f) / 0.12f) * (1 - Smooth((time - 0.6f) / 0.4f));
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.055f - 0.08f * back, 0.32f * blow - 0.1f * back) };
        foreach (var (joint, turn) in Ready(0))
            pose[joint] = turn;
        pose["Hips"] += new Vector3(0, 12 * back - 30 * blow, 0);
        pose["Chest"] += new Vector3(12 * back, 30 * back - 24 * blow, 0);
        pose["ArmL"] += new Vector3(26 * back - 62 * blow, 0, 0);
        pose["HandL"] += new Vector3(-30 * back + 10 * blow, 0, 0);
        pose["LegR"] += new Vector3(-38 * blow, 0, 0);
        return pose;
    }

    /// <summary>Raised, drawn, and let go at the same moment at which others strike.</summary>
    private static Puppet.Pose Shoot(float time)
    {
        var raised = Smooth(time / 0.16f) * (1 - Smooth((time - 0.72f) / 0.28f));
        var drawn = Smooth((time - 0.1f) / 0.24f) * (time < 0.44f ? 1 : 0);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.055f, 0) };
        foreach (var (joint, turn) in Ready(0))
            pose[joint] = turn * (1 - raised);
        pose["Hips"] += new Vector3(0, 48, 0) * raised;
        pose["Chest"] += new Vector3(-5, 20, 0) * raised;
        pose["Head"] += new Vector3(0, -62, 0) * raised;
        pose["ArmL"] += new Vector3(-92, -62, 0) * raised;
        pose["HandL"] += new Vector3(-4, 0, 0) * raised;
        pose["ArmR"] += new Vector3(-84, -40 + 60 * drawn, 0) * raised;
        pose["HandR"] += new Vector3(-30 - 92 * drawn, 0, 0) * raised;
        pose["LegL"] += new Vector3(-14, 0, 8) * raised;
        pose["LegR"] += new Vector3(12, 0, -8) * raised;
        return pose;
    }

    /// <summary>The staff goes up, gathers, and points at the aim.</summary>
    private static Puppet.Pose Cast(float time)
    {
        var up = Smooth(time / 0.22f) * (1 - Smooth((time - 0.3f) / 0.08f));
        var ahead = Smooth((time - 0.28f) / 0.1f) * (1 - Smooth((time - 0.65f) / 0.35f));
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.055f + 0.07f * up - 0.04f * ahead, 0.12f * ahead) };
        foreach (var (joint, turn) in Ready(0))
            pose[joint] = turn;
        pose["Chest"] += new Vector3(-16 * up + 12 * ahead, 10 * up - 18 * ahead, 0);
        pose["Head"] += new Vector3(-14 * up, 0, 0);
        pose["ArmR"] += new Vector3(-120 * up - 62 * ahead, 0, 10 * up);
        pose["HandR"] += new Vector3(40 * up + 74 * ahead, 0, 0);
        pose["ArmL"] += new Vector3(-96 * up - 30 * ahead, 0, -20 * up);
        return pose;
    }

    private static Puppet.Pose Dizzy(float time)
    {
        var (sin, cos) = MathF.SinCos(time * MathF.Tau);
        var pose = new Puppet.Pose { Shift = new Vector3(0.03f * sin, -0.09f, 0) };
        pose["Hips"] = new Vector3(5, 0, 4 * sin);
        pose["Chest"] = new Vector3(16 + 4 * cos, 0, 7 * sin);
        pose["Head"] = new Vector3(20 + 9 * cos, 0, 15 * sin);
        foreach (var (mark, side) in new[] { ("L", 1f), ("R", -1f) })
        {
            pose["Arm" + mark] = new Vector3(-10 + 6 * cos, 0, -7 * side);
            pose["Hand" + mark] = new Vector3(-10, 0, 0);
            pose["Leg" + mark] = new Vector3(-12, 0, -5 * side - 4 * sin);
            pose["Foot" + mark] = new Vector3(26, 0, 0);
        }
        return pose;
    }
}
