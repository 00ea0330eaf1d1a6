using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>The people of the sample: one build, several trades, and the movements that all of them share.</summary>
internal static class Folk
{
    internal sealed record Look(uint Coat, uint Trousers, uint Hair, uint Hat, bool HasSkirt = false, bool HasHood = false, bool HasCape = false);

    private static readonly Vector3 skin = Rgb(0xF0C49A), boots = Rgb(0x5A3E2B), belt = Rgb(0x6B4630);

    public static void Write(string folder)
    {
        Person("Herald", new Look(0x3F6CA8, 0x4A4F63, 0x6B4630, 0xE8B95A, HasCape: true), folder, moves: true);
        Person("Farmer", new Look(0xB9863F, 0x6E5A45, 0x7A5234, 0xE0C98F), folder);
        Person("Weaver", new Look(0xB8493F, 0x7C2F2B, 0xD9A066, 0, HasSkirt: true), folder);
        Person("Forester", new Look(0x5A8F4F, 0x5C4A38, 0x3E2F24, 0x4A7A42, HasHood: true), folder);
        Person("Miller", new Look(0xD8D2C2, 0x7A8796, 0xA8673F, 0), folder);
    }

    private static void Person(string name, Look look, string folder, bool moves = false)
    {
        var person = Make(look, out _, out _);
        if (moves)
        {
            person.AddMovement("Walk", 0.84f, true, Walk);
            person.AddMovement("Idle", 3.6f, true, Rest);
            person.AddMovement("Wave", 1.9f, false, Wave);
        }
        person.Save(Path.Combine(folder, name + ".glb"));
    }

    /// <param name="chest">For what hangs on it.</param>
    /// <param name="right">The hand, for what it holds.</param>
    internal static Puppet Make(Look look, out Solid chest, out Solid right)
    {
        var person = new Puppet();
        right = null!;
        Vector3 coat = Rgb(look.Coat), trousers = Rgb(look.Trousers), hair = Rgb(look.Hair);

        var hips = person.AddJoint("Hips", null, new Vector3(0, 0.78f, 0));
        Barrel(hips, new Vector3(0, look.HasSkirt ? 0.28f : 0.56f, 0), look.HasSkirt ? 0.56f : 0.28f, look.HasSkirt ? 0.33f : 0.25f, 0.19f, 8, coat * 0.95f);

        chest = person.AddJoint("Chest", "Hips", new Vector3(0, 0.84f, 0));
        Barrel(chest, new Vector3(0, 0.82f, 0), 0.08f, 0.205f, 0.2f, 8, belt);
        Barrel(chest, new Vector3(0, 0.88f, 0), 0.36f, 0.2f, 0.15f, 8, coat);
        chest.Box(new Vector3(0, 0.815f, 0.2f), new Vector3(0.09f, 0.09f, 0.04f), Rgb(0xE8B95A));
        if (look.HasCape)
        {
            chest.Quad(new(-0.17f, 1.2f, -0.14f), new(0.17f, 1.2f, -0.14f), new(0.26f, 0.45f, -0.3f), new(-0.26f, 0.45f, -0.3f), Rgb(0xC8463C));
            chest.Quad(new(0.17f, 1.2f, -0.14f), new(-0.17f, 1.2f, -0.14f), new(-0.26f, 0.45f, -0.3f), new(0.26f, 0.45f, -0.3f), Rgb(0x9C3630));
        }

        var head = person.AddJoint("Head", "Chest", new Vector3(0, 1.24f, 0));
        Barrel(head, new Vector3(0, 1.2f, 0), 0.1f, 0.07f, 0.07f, 6, skin);
        head.Blob(new Vector3(0, 1.45f, 0.01f), new Vector3(0.19f, 0.2f, 0.185f), skin, 1, 0, 0.4f);
        head.Box(new Vector3(0, 1.4f, 0.2f), new Vector3(0.05f, 0.06f, 0.05f), skin * 0.94f);
        foreach (var side in new[] { -0.075f, 0.075f })
            head.Box(new Vector3(side, 1.455f, 0.182f), new Vector3(0.035f, 0.045f, 0.02f), Rgb(0x33291F));
        if (look.HasHood)
        {
            head.Blob(new Vector3(0, 1.5f, -0.045f), new Vector3(0.23f, 0.225f, 0.2f), Rgb(look.Hat), 4, 0.03f);
        }
        else
        {
            head.Blob(new Vector3(0, 1.525f, -0.05f), new Vector3(0.205f, 0.165f, 0.185f), hair, 3, 0.05f);
            if (look.HasSkirt)
                head.Blob(new Vector3(0, 1.47f, -0.22f), new Vector3(0.1f, 0.11f, 0.09f), hair, 5, 0.05f);
        }
        if (look.Hat != 0 && !look.HasHood)
        {
            Barrel(head, new Vector3(0, 1.6f, -0.02f), 0.03f, 0.32f, 0.3f, 9, Rgb(look.Hat));
            Barrel(head, new Vector3(0, 1.62f, -0.02f), 0.13f, 0.18f, 0.13f, 9, Rgb(look.Hat) * 0.96f);
            if (look.HasCape)
                head.Triangle(new(0.15f, 1.66f, -0.05f), new(0.22f, 1.98f, -0.24f), new(0.17f, 1.66f, -0.16f), Rgb(0xC8463C));
        }

        foreach (var (mark, side) in new[] { ("L", -1f), ("R", 1f) })
        {
            var arm = person.AddJoint("Arm" + mark, "Chest", new Vector3(side * 0.19f, 1.18f, 0));
            Barrel(arm, new Vector3(side * 0.235f, 0.93f, 0), 0.27f, 0.06f, 0.07f, 6, coat * 1.04f);
            var hand = person.AddJoint("Hand" + mark, "Arm" + mark, new Vector3(side * 0.235f, 0.95f, 0));
            Barrel(hand, new Vector3(side * 0.24f, 0.74f, 0), 0.21f, 0.045f, 0.055f, 6, coat * 0.98f);
            hand.Box(new Vector3(side * 0.24f, 0.645f, 0.005f), new Vector3(0.075f, 0.11f, 0.095f), skin);

            right = hand;

            var leg = person.AddJoint("Leg" + mark, "Hips", new Vector3(side * 0.095f, 0.74f, 0));
            Barrel(leg, new Vector3(side * 0.095f, 0.38f, 0), 0.36f, 0.075f, 0.095f, 6, trousers);
            var foot = person.AddJoint("Foot" + mark, "Leg" + mark, new Vector3(side * 0.095f, 0.4f, 0));
            Barrel(foot, new Vector3(side * 0.095f, 0.06f, 0), 0.35f, 0.075f, 0.08f, 6, boots);
            foot.Box(new Vector3(side * 0.095f, 0, 0.035f), new Vector3(0.13f, 0.09f, 0.24f), boots * 0.9f);
        }
        return person;
    }

    /// <summary>A column with a base, since one may look at it from below.</summary>
    public static void Barrel(Solid solid, Vector3 foot, float height, float radius, float topRadius, int sides, Vector3 color)
    {
        solid.Column(foot, height, radius, topRadius, sides, color);
        for (var i = 1; i < sides - 1; i++)
        {
            Vector3 At(int corner)
            {
                var (s, c) = MathF.SinCos(corner * MathF.Tau / sides);
                return foot + new Vector3(c, 0, s) * radius;
            }
            solid.Triangle(At(0), At(i), At(i + 1), color * 0.8f);
        }
    }

    /// <summary>Two steps; a walker at 1.75 m/s keeps its feet where they touch the ground.</summary>
    public static Puppet.Pose Walk(float time)
    {
        var (sin, cos) = MathF.SinCos(time * MathF.Tau);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.035f + 0.03f * MathF.Cos(time * MathF.Tau * 2), 0) };
        pose["Hips"] = new Vector3(3, 7 * sin, 0);
        pose["Chest"] = new Vector3(2, -12 * sin, 1.5f * cos);
        pose["Head"] = new Vector3(-4, 5 * sin, 0);
        foreach (var (mark, side) in new[] { ("L", 1f), ("R", -1f) })
        {
            pose["Leg" + mark] = new Vector3(-31 * sin * side - 3, 0, 0);
            // The knee bends while the leg swings forward.
            pose["Foot" + mark] = new Vector3(8 + 50 * MathF.Max(0, cos * side), 0, 0);
            pose["Arm" + mark] = new Vector3(27 * sin * side, 0, -6 * side);
            pose["Hand" + mark] = new Vector3(-24 - 14 * MathF.Max(0, -sin * side), 0, 0);
        }
        return pose;
    }

    public static Puppet.Pose Rest(float time)
    {
        var breath = MathF.Sin(time * MathF.Tau * 2);
        var look = MathF.Sin(time * MathF.Tau);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.004f + 0.004f * breath, 0) };
        pose["Hips"] = new Vector3(0, 0, 1.2f * look);
        pose["Chest"] = new Vector3(1.5f * breath, 0, -2 * look);
        pose["Head"] = new Vector3(-2 * breath, 14 * look * MathF.Abs(look), 0);
        foreach (var (mark, side) in new[] { ("L", 1f), ("R", -1f) })
        {
            pose["Leg" + mark] = new Vector3(0, 0, -1.2f * look);
            pose["Foot" + mark] = Vector3.Zero;
            pose["Arm" + mark] = new Vector3(2 * breath, 0, -side * (7 + breath));
            pose["Hand" + mark] = new Vector3(-14 + 2 * breath, 0, 0);
        }
        return pose;
    }

    private static Puppet.Pose Wave(float time)
    {
        // Up, three times to and fro, and down again.
        var raised = Math.Clamp(MathF.Min(time, 1 - time) * 5, 0, 1);
        raised = raised * raised * (3 - 2 * raised);
        var swing = MathF.Sin(time * MathF.Tau * 3) * raised;
        var pose = Rest(0);
        pose["Chest"] = new Vector3(0, 0, 5 * raised);
        pose["Head"] = new Vector3(-4 * raised, 0, -5 * raised);
        pose["ArmR"] = new Vector3(0, 0, 7 + 116 * raised);
        pose["HandR"] = new Vector3(-14 * (1 - raised), 0, (52 + 26 * swing) * raised);
        return pose;
    }
}
