/*
 * Models mounted riders, a watchman with a torch and a gull out of simple solids, and saves each
 * as a GLB file with its movements. Write starts everything: each figure is put together as a
 * Puppet, whose joints are added from the root outwards, and gets pose functions that the Puppet
 * samples from time 0 to 1. Hull, Facing and Cloth make most of the surfaces. Poses find joints by
 * name only, and names that a figure lacks are dropped, so one Gallop serves riders with and
 * without a banner. Coordinates are those of the whole figure, with y up and the horse looking
 * along positive z.
 */
using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Folk;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>Riders on their horses, each pair one figure, and the watchmen of the hold.</summary>
internal static class RidersArt
{
    private enum Rank { Captain, Bearer, Lancer }

    /// <summary>
    /// Colours as hexadecimal numbers, turned into vectors by Rgb where they are used.
    /// </summary>
    private sealed record Look(uint Horse, uint Mane, uint Cloth, uint Cape);

    /// <summary>A slice through a body: its middle, and half of its width and height.</summary>
    private readonly record struct Ring(Vector3 Centre, float Wide, float High);

    private static readonly Vector3 skin = Rgb(0xF0C49A), steel = Rgb(0xB9C4D0), gold = Rgb(0xF0C35C), leather = Rgb(0x6B4630), boots = Rgb(0x4E3828), wood = Rgb(0x8A623F),
        hoof = Rgb(0x3A302C), red = Rgb(0xC8463C);

    public static void Write(string folder)
    {
        Rider(Rank.Captain, new Look(0xEFE8DC, 0xC9BBA6, 0x3F6CA8, 0xC8463C)).Save(Path.Combine(folder, "RiderCaptain.glb"));
        Rider(Rank.Bearer, new Look(0x9A6038, 0x4A3024, 0x3F6CA8, 0x3F6CA8)).Save(Path.Combine(folder, "RiderBearer.glb"));
        Rider(Rank.Lancer, new Look(0x7A4A30, 0x33241E, 0x4677B8, 0x35598C)).Save(Path.Combine(folder, "RiderLancer.glb"));
        Rider(Rank.Lancer, new Look(0x5C5560, 0x2C2833, 0x4677B8, 0x35598C)).Save(Path.Combine(folder, "RiderLancerGrey.glb"));
        Watchman().Save(Path.Combine(folder, "HoldWatchman.glb"));
        Gull().Save(Path.Combine(folder, "Gull.glb"));
    }

    /// <summary>
    /// The order matters: the saddle hangs on the horse's body, the man on the saddle, and the
    /// banner on the pole that Man adds for a bearer.
    /// </summary>
    private static Puppet Rider(Rank rank, Look look)
    {
        var figure = new Puppet();
        Horse(figure, look);
        Saddle(figure, look, rank);
        Man(figure, look, rank);
        if (rank == Rank.Bearer)
            Banner(figure);
        figure.AddMovement("Gallop", 0.5f, true, Gallop, 32);
        figure.AddMovement("Walk", 1.2f, true, Walk, 16);
        figure.AddMovement("Stand", 4, true, Stand, 8);
        return figure;
    }

    /// <summary>A body along its rings, open at neither end.</summary>
    private static void Hull(Solid solid, int sides, Vector3 color, params ReadOnlySpan<Ring> rings)
    {
        // Holds the corners of the previous ring and of the current one, which is copied over at
        // the end of each round.
        Span<Vector3> last = stackalloc Vector3[sides], next = stackalloc Vector3[sides];
        for (var i = 0; i < rings.Length; i++)
        {
            // The direction runs from the ring before to the ring after, so a bend is split
            // evenly. At the ends, the ring itself stands in for the missing neighbour.
            var along = rings[Math.Min(i + 1, rings.Length - 1)].Centre - rings[Math.Max(i - 1, 0)].Centre;
            // For rings that run forward this is up, and for a leg that runs down it points
            // forward, so there High means depth. Rings must not run along x, nor be only one,
            // because the cross product would be zero and normalizing it gives no direction.
            var up = Vector3.Normalize(Vector3.Cross(along, Vector3.UnitX));
            for (var side = 0; side < sides; side++)
            {
                // The half step turns the ring so that four sides have their corners at 45 degrees
                // and lie flat on top. Such faces are only about 0.71 of Wide or High away from
                // the middle.
                var (sin, cos) = MathF.SinCos((side + 0.5f) * MathF.Tau / sides);
                next[side] = rings[i].Centre + Vector3.UnitX * (cos * rings[i].Wide) + up * (sin * rings[i].High);
            }
            for (var side = 0; side < sides; side++)
            {
                var (a, b) = (side, (side + 1) % sides);
                if (i > 0)
                {
                    // What looks up is lighter.
                    var middle = (next[a] + next[b]) / 2 - rings[i].Centre;
                    // Gives 1.02 for faces that look up, 0.88 for those that look down and 0.95
                    // for level ones.
                    var shade = color * (0.95f + 0.07f * MathF.Sign(middle.Y));
                    Facing(solid, middle, last[a], next[a], next[b], last[b], shade);
                }
                // Closes the ends with a fan around the centre. Two corners of each quad coincide,
                // which makes it a triangle.
                if (i == 0 || i == rings.Length - 1)
                    Facing(solid, i == 0 ? -along : along, rings[i].Centre, next[a], next[b], next[b], color);
            }
            next.CopyTo(last);
        }
    }

    /// <summary>Turns the face so that it is seen from there.</summary>
    internal static void Facing(Solid solid, Vector3 outward, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
    {
        // The corners must run counterclockwise as seen from outside. Swapping the second and
        // fourth reverses the way round but keeps the same outline.
        if (Vector3.Dot(Vector3.Cross(b - a, c - a), outward) < 0)
            (b, d) = (d, b);
        solid.Quad(a, b, c, d, color);
    }

    /// <summary>
    /// A sheet without thickness needs a face for each side. The second has the corners in reverse
    /// order and is darker, so that the two sides can be told apart.
    /// </summary>
    private static void Cloth(Solid solid, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 color)
    {
        solid.Quad(a, b, c, d, color);
        solid.Quad(d, c, b, a, color * 0.88f);
    }

    /// <summary>
    /// The names given here are the keys that Legs, Gallop, Walk and Stand use. A name changed in
    /// one place only would not fail, but leave the joint still.
    /// </summary>
    private static void Horse(Puppet figure, Look look)
    {
        Vector3 coat = Rgb(look.Horse), mane = Rgb(look.Mane);
        var body = figure.AddJoint("Body", null, new Vector3(0, 1.2f, 0));
        Hull(body, 8, coat, new(new(0, 1.34f, -0.86f), 0.12f, 0.13f), new(new(0, 1.29f, -0.7f), 0.27f, 0.29f), new(new(0, 1.23f, -0.3f), 0.28f, 0.31f),
            new(new(0, 1.22f, 0.15f), 0.27f, 0.31f), new(new(0, 1.28f, 0.55f), 0.26f, 0.33f), new(new(0, 1.36f, 0.82f), 0.15f, 0.22f));

        var neck = figure.AddJoint("Neck", "Body", new Vector3(0, 1.42f, 0.6f));
        Hull(neck, 6, coat, new(new(0, 1.36f, 0.58f), 0.17f, 0.27f), new(new(0, 1.72f, 0.88f), 0.12f, 0.19f), new(new(0, 2.05f, 1.06f), 0.095f, 0.13f));
        Hull(neck, 4, mane, new(new(0, 1.58f, 0.42f), 0.05f, 0.1f), new(new(0, 1.9f, 0.72f), 0.06f, 0.14f), new(new(0, 2.2f, 0.98f), 0.05f, 0.1f));

        var head = figure.AddJoint("Head", "Neck", new Vector3(0, 2.05f, 1.05f));
        Hull(head, 6, coat * 1.02f, new(new(0, 2.1f, 0.98f), 0.09f, 0.12f), new(new(0, 2.03f, 1.2f), 0.115f, 0.14f), new(new(0, 1.86f, 1.47f), 0.07f, 0.085f), new(new(0, 1.8f, 1.57f), 0.065f, 0.065f));
        foreach (var side in new[] { -1f, 1f })
        {
            head.Column(new Vector3(side * 0.065f, 2.16f, 1.02f), 0.17f, 0.045f, 0, 4, coat * 0.92f);
            head.Box(new Vector3(side * 0.1f, 2.02f, 1.22f), new Vector3(0.04f, 0.055f, 0.06f), Rgb(0x2A211D));
        }
        Cloth(head, new(-0.13f, 1.97f, 1.27f), new(0.13f, 1.97f, 1.27f), new(0.11f, 1.9f, 1.42f), new(-0.11f, 1.9f, 1.42f), leather);

        var tail = figure.AddJoint("Tail", "Body", new Vector3(0, 1.42f, -0.82f));
        Hull(tail, 5, mane, new(new(0, 1.44f, -0.82f), 0.05f, 0.05f), new(new(0, 1.32f, -1.04f), 0.08f, 0.07f), new(new(0, 0.95f, -1.16f), 0.1f, 0.09f), new(new(0, 0.6f, -1.15f), 0.03f, 0.03f));

        foreach (var (mark, side) in new[] { ("L", -0.17f), ("R", 0.17f) })
        {
            // The upper leg reaches down to 0.6 and the lower one starts at 0.64, so they overlap
            // around the knee at 0.62 and no gap opens when it bends.
            var fore = figure.AddJoint("Fore" + mark, "Body", new Vector3(side, 1.15f, 0.55f));
            Hull(fore, 5, coat * 0.97f, new(new(side, 1.2f, 0.56f), 0.1f, 0.15f), new(new(side, 0.88f, 0.56f), 0.075f, 0.09f), new(new(side, 0.6f, 0.56f), 0.06f, 0.065f));
            var knee = figure.AddJoint("Knee" + mark, "Fore" + mark, new Vector3(side, 0.62f, 0.56f));
            Hull(knee, 5, coat * 0.9f, new(new(side, 0.64f, 0.56f), 0.055f, 0.06f), new(new(side, 0.16f, 0.56f), 0.045f, 0.05f));
            knee.Column(new Vector3(side, 0.02f, 0.575f), 0.15f, 0.085f, 0.06f, 5, hoof);

            // Overlaps its lower part in the same way, from 0.66 down to 0.62 around the hock at
            // 0.63.
            var hind = figure.AddJoint("Hind" + mark, "Body", new Vector3(side, 1.2f, -0.55f));
            Hull(hind, 5, coat * 0.97f, new(new(side, 1.3f, -0.56f), 0.12f, 0.24f), new(new(side, 0.95f, -0.56f), 0.095f, 0.15f), new(new(side, 0.62f, -0.72f), 0.06f, 0.07f));
            var hock = figure.AddJoint("Hock" + mark, "Hind" + mark, new Vector3(side, 0.63f, -0.71f));
            Hull(hock, 5, coat * 0.9f, new(new(side, 0.66f, -0.72f), 0.06f, 0.065f), new(new(side, 0.16f, -0.66f), 0.045f, 0.05f));
            hock.Column(new Vector3(side, 0.02f, -0.645f), 0.15f, 0.085f, 0.06f, 5, hoof);
        }
    }

    private static void Saddle(Puppet figure, Look look, Rank rank)
    {
        var saddle = figure.AddJoint("Saddle", "Body", new Vector3(0, 1.5f, -0.05f));
        Vector3 cloth = Rgb(look.Cloth), trim = rank == Rank.Lancer ? Rgb(0xF2E7CF) : gold;
        foreach (var side in new[] { -1f, 1f })
        {
            // Gives a point on the saddle cloth by its distance below the top edge. The cloth
            // widens from 0.2 at the top to 0.33 at a third of a unit down, and hangs straight
            // from there; at 0.25 it is 0.2975 from the middle.
            Vector3 At(float along, float down) => new(side * (0.2f + 0.13f * MathF.Min(1, down * 3)), 1.54f - down, along);
            Cloth(saddle, At(-0.62f, 0), At(0.34f, 0), At(0.34f, 0.25f), At(-0.62f, 0.25f), cloth * 1.04f);
            Cloth(saddle, At(-0.62f, 0.25f), At(0.34f, 0.25f), At(0.3f, 0.58f), At(-0.7f, 0.62f), cloth);
            Cloth(saddle, At(-0.7f, 0.62f), At(0.3f, 0.58f), At(0.3f, 0.66f), At(-0.7f, 0.7f), trim);
            // The rider's legs stay with the horse.
            Hull(saddle, 5, Rgb(0x55505E), new(new(side * 0.1f, 1.62f, -0.05f), 0.1f, 0.1f), new(new(side * 0.38f, 1.47f, 0.26f), 0.085f, 0.085f));
            Hull(saddle, 5, boots, new(new(side * 0.385f, 1.5f, 0.26f), 0.08f, 0.085f), new(new(side * 0.4f, 1.02f, 0.1f), 0.06f, 0.065f));
            saddle.Box(new Vector3(side * 0.4f, 0.95f, 0.16f), new Vector3(0.1f, 0.09f, 0.26f), boots * 0.9f);
        }
        // Joins the two sides along their top edges, at 0.2 from the middle and height 1.54.
        Cloth(saddle, new(-0.2f, 1.54f, -0.62f), new(0.2f, 1.54f, -0.62f), new(0.2f, 1.54f, 0.34f), new(-0.2f, 1.54f, 0.34f), cloth);
        saddle.Box(new Vector3(0, 1.5f, -0.05f), new Vector3(0.34f, 0.1f, 0.5f), leather);
        saddle.Box(new Vector3(0, 1.5f, -0.3f), new Vector3(0.32f, 0.22f, 0.07f), leather * 0.9f);
    }

    /// <summary>He sits where the saddle is, and is built like the folk on foot.</summary>
    private static void Man(Puppet figure, Look look, Rank rank)
    {
        var coat = Rgb(look.Cloth) * (rank == Rank.Captain ? 1.1f : 1);
        var chest = figure.AddJoint("Chest", "Saddle", new Vector3(0, 1.6f, -0.06f));
        // Lifts measures of a man on foot by 0.74 and sets him 0.06 back, which puts him on the
        // saddle. The head joint at 1.24 thus comes to 1.98.
        Vector3 At(float x, float y, float z) => new(x, y + 0.74f, z - 0.06f);
        Barrel(chest, At(0, 0.8f, 0), 0.1f, 0.2f, 0.2f, 7, leather);
        Barrel(chest, At(0, 0.88f, 0), 0.36f, 0.2f, 0.16f, 7, rank == Rank.Captain ? steel : coat);
        chest.Quad(At(-0.1f, 0.93f, 0.21f), At(-0.07f, 1.16f, 0.175f), At(0.07f, 1.16f, 0.175f), At(0.1f, 0.93f, 0.21f), rank == Rank.Captain ? gold : Rgb(0xF2E7CF));

        var head = figure.AddJoint("RiderHead", "Chest", At(0, 1.24f, 0));
        head.Column(At(0, 1.2f, 0), 0.08f, 0.07f, 0.07f, 6, skin);
        Barrel(head, At(0, 1.27f, 0.01f), 0.15f, 0.14f, 0.185f, 7, skin);
        head.Column(At(0, 1.42f, 0.01f), 0.08f, 0.185f, 0.17f, 7, skin);
        foreach (var side in new[] { -0.07f, 0.07f })
            head.Box(At(side, 1.4f, 0.18f), new Vector3(0.035f, 0.05f, 0.03f), Rgb(0x33291F));
        head.Box(At(0, 1.33f, 0.2f), new Vector3(0.05f, 0.07f, 0.06f), skin * 0.94f);
        if (rank == Rank.Captain)
        {
            Barrel(head, At(0, 1.2f, 0.06f), 0.12f, 0.09f, 0.155f, 6, Rgb(0x8A5A34));
            head.Box(At(0, 1.295f, 0.19f), new Vector3(0.17f, 0.035f, 0.05f), Rgb(0x7A4C2C));
        }
        var helmet = rank == Rank.Captain ? gold : steel;
        Barrel(head, At(0, 1.46f, -0.01f), 0.05f, 0.225f, 0.215f, 8, helmet * 0.92f);
        head.Column(At(0, 1.51f, -0.01f), 0.13f, 0.205f, 0.12f, 8, helmet);
        head.Column(At(0, 1.64f, -0.01f), 0.08f, 0.12f, 0, 8, helmet);
        Cloth(head, At(-0.16f, 1.5f, -0.15f), At(0.16f, 1.5f, -0.15f), At(0.15f, 1.24f, -0.17f), At(-0.15f, 1.24f, -0.17f), helmet * 0.85f);
        if (rank != Rank.Lancer)
            Hull(head, 5, red, new(At(0, 1.68f, 0), 0.03f, 0.03f), new(At(0, 1.86f, -0.12f), 0.06f, 0.07f), new(At(0, 1.84f, -0.36f), 0.07f, 0.08f), new(At(0, 1.62f, -0.5f), 0.01f, 0.01f));

        // It streams behind him in two pieces.
        var cape = figure.AddJoint("Cape", "Chest", At(0, 1.2f, -0.14f));
        var color = Rgb(look.Cape);
        Cloth(cape, At(-0.18f, 1.22f, -0.13f), At(0.18f, 1.22f, -0.13f), At(0.27f, 0.92f, -0.42f), At(-0.27f, 0.92f, -0.42f), color);
        // The hem turns on the lower edge of the cape. Both pieces share that edge and it runs
        // along x, so turns about x never tear them apart.
        var hem = figure.AddJoint("Hem", "Cape", At(0, 0.92f, -0.42f));
        Cloth(hem, At(-0.27f, 0.92f, -0.42f), At(0.27f, 0.92f, -0.42f), At(0.33f, 0.62f, -0.84f), At(-0.33f, 0.62f, -0.84f), color * 0.94f);

        foreach (var (mark, side) in new[] { ("L", -1f), ("R", 1f) })
        {
            // Both hands hold the reins; the right one of a lancer or a bearer holds his pole beside him.
            var holds = side > 0 && rank != Rank.Captain;
            var arm = figure.AddJoint("Arm" + mark, "Chest", At(side * 0.19f, 1.18f, 0));
            // The hand that holds a pole comes to x 0.42 and z 0.24. Banner repeats both numbers,
            // so they must be changed together.
            Vector3 shoulder = At(side * 0.19f, 1.16f, 0), elbow = At(side * 0.3f, 0.92f, holds ? 0.05f : 0.1f), hand = holds ? At(0.42f, 1, 0.3f) : At(side * 0.1f, 0.92f, 0.4f);
            Hull(arm, 5, coat * 1.05f, new(shoulder, 0.08f, 0.08f), new(elbow, 0.065f, 0.065f));
            Hull(arm, 5, coat * 0.97f, new(elbow, 0.065f, 0.065f), new(hand, 0.05f, 0.05f));
            arm.Box(hand - Vector3.UnitY * 0.05f, new Vector3(0.1f, 0.11f, 0.11f), leather);
            // Only the right arm gets past this, which is why the pole can name ArmR as its
            // parent.
            if (!holds)
                continue;
            var pole = figure.AddJoint("Pole", "ArmR", hand);
            // The pole starts at 1.05, and 2.6 more makes 3.65, the height at which the lancer's
            // point is set.
            Barrel(pole, hand with { Y = 1.05f }, rank == Rank.Bearer ? 3.35f : 2.6f, 0.026f, 0.022f, 5, wood);
            if (rank == Rank.Bearer)
            {
                pole.Blob(hand with { Y = 4.45f }, new Vector3(0.07f, 0.1f, 0.07f), gold, 2, 0);
                continue;
            }
            pole.Column(hand with { Y = 3.65f }, 0.28f, 0.055f, 0, 4, steel);
            var top = hand with { Y = 3.58f };
            // The pennant is drawn twice with its corners in opposite order, as Cloth does for
            // quads, to be seen from both sides.
            pole.Triangle(top, top + new Vector3(0, -0.14f, -0.6f), top - Vector3.UnitY * 0.28f, red);
            pole.Triangle(top, top - Vector3.UnitY * 0.28f, top + new Vector3(0, -0.14f, -0.6f), red * 0.9f);
        }
    }

    /// <summary>A long cloth in four pieces, which run after each other like a wave.</summary>
    private static void Banner(Puppet figure)
    {
        // The cloth starts at the pole, whose place in Man gives x and begin.
        const float piece = 0.52f, low = 3.05f, high = 4.32f, x = 0.42f, begin = 0.24f;
        var cloth = Rgb(0x3F6CA8);
        for (var i = 0; i < 4; i++)
        {
            // Each piece starts where the one before ends: the first runs from 0.24 to -0.28, the
            // last from -1.32 to -1.84. Above and below, the banner loses 0.05 with each piece.
            float from = begin - i * piece, to = from - piece, narrow = i * 0.05f, narrower = (i + 1) * 0.05f;
            // The joint sits on the front edge of its piece, so a turn about y leaves the seam
            // closed. As each piece hangs on the one before, their turns add up.
            var part = figure.AddJoint("Cloth" + i, i == 0 ? "Pole" : "Cloth" + (i - 1), new Vector3(x, (low + high) / 2, from));
            Vector3 a = new(x, high - narrow, from), b = new(x, high - narrower, to), c = new(x, low + narrower, to), d = new(x, low + narrow, from);
            var edge = new Vector3(0, 0.13f, 0);
            var color = cloth * (1 - 0.04f * (i % 2));
            if (i < 3)
            {
                Cloth(part, a - edge, b - edge, c + edge, d + edge, color);
                Cloth(part, a, b, b - edge, a - edge, gold);
                Cloth(part, d + edge, c + edge, c, d, gold);
            }
            else
            {
                // Two tails.
                var notch = new Vector3(x, (low + high) / 2, from - piece * 0.35f);
                Cloth(part, a, b, notch, (a + d) / 2, color);
                Cloth(part, (a + d) / 2, notch, c, d, color);
            }
            if (i == 1)
            {
                // The tower of the hold, on both sides.
                foreach (var side in new[] { -0.012f, 0.012f })
                {
                    // The small offset to either side keeps the tower from lying in the same plane
                    // as the cloth, where the two would flicker.
                    Vector3 At(float along, float up) => new(x + side, 3.69f + up, from - piece * 0.3f - along);
                    Cloth(part, At(-0.16f, 0.24f), At(0.16f, 0.24f), At(0.13f, -0.34f), At(-0.13f, -0.34f), gold);
                    Cloth(part, At(-0.2f, 0.4f), At(-0.08f, 0.4f), At(-0.08f, 0.22f), At(-0.2f, 0.22f), gold);
                    Cloth(part, At(0.08f, 0.4f), At(0.2f, 0.4f), At(0.2f, 0.22f), At(0.08f, 0.22f), gold);
                }
            }
        }
    }

    /// <summary>How far a leg has come back from its step, and how much it is lifted on its way forward.</summary>
    private static (float Back, float Lift) Stride(float time)
    {
        // At 0 the leg is farthest forward. Until 0.5 it moves back without lift, as if on the
        // ground; then it returns, lifted most at 0.75. Times above 1 simply go round again.
        var (sin, cos) = MathF.SinCos(time * MathF.Tau);
        return (-cos, MathF.Max(0, -sin));
    }

    /// <summary>
    /// Each leg has its own lead, added to the time: one with 0.42 starts its way back at 0.58.
    /// Positive turns about x swing what hangs down to the rear, negative ones to the front.
    /// </summary>
    private static void Legs(Puppet.Pose pose, float time, float swing, float fold, float hindLeft, float hindRight, float foreLeft, float foreRight)
    {
        foreach (var (mark, hind, fore) in new[] { ("L", hindLeft, foreLeft), ("R", hindRight, foreRight) })
        {
            var (back, lift) = Stride(time + fore);
            // While lifted, the upper leg comes forward as the knee folds back. At the height of a
            // gallop, that is 28 degrees forward against 80 back.
            pose["Fore" + mark] = new Vector3(swing * back - fold * 0.35f * lift, 0, 0);
            pose["Knee" + mark] = new Vector3(fold * lift, 0, 0);
            (back, lift) = Stride(time + hind);
            pose["Hind" + mark] = new Vector3(swing * 0.95f * back + fold * 0.1f * lift, 0, 0);
            // A hock folds the other way than a knee, hence the minus. The last term bends it by
            // up to 8 degrees once the leg is behind.
            pose["Hock" + mark] = new Vector3(-fold * 0.55f * lift + 8 * MathF.Max(0, back), 0, 0);
        }
    }

    private static void Wind(Puppet.Pose pose, float time, float strength)
    {
        // Later pieces swing wider and lag by 1.3 radians each, so the wave runs out to the tails.
        // At strength 15 the first turns by 7.5 degrees and the last by 17.4. The sine makes whole
        // rounds, which lets the movement loop.
        for (var i = 0; i < 4; i++)
            pose["Cloth" + i] = new Vector3(0, strength * (0.5f + 0.22f * i) * MathF.Sin(time * MathF.Tau - i * 1.3f), 0);
    }

    /// <summary>One leap; a horse at 9 units in a second keeps its hooves where they touch the ground.</summary>
    private static Puppet.Pose Gallop(float time)
    {
        var (sin, cos) = MathF.SinCos(time * MathF.Tau);
        var pose = new Puppet.Pose { Shift = new Vector3(0, 0.02f + 0.09f * sin, 0) };
        pose["Body"] = new Vector3(5 * cos, 0, 0);
        pose["Neck"] = new Vector3(16 - 9 * cos, 0, 0);
        pose["Head"] = new Vector3(-10 + 5 * cos, 0, 0);
        pose["Tail"] = new Vector3(46 + 10 * sin, 7 * cos, 0);
        // The leads make the legs land close together in pairs, the forelegs 0.14 and the hind
        // legs 0.13 apart.
        Legs(pose, time, 44, 80, 0, 0.13f, 0.42f, 0.56f);
        // Turns about x add up along the joints, so the rider balances the horse: with 5 of the
        // body he leans by 20 minus 2 cos, and his head is left at 6 plus 2 cos.
        pose["Chest"] = new Vector3(20 - 7 * cos, 0, 0);
        pose["RiderHead"] = new Vector3(-14 + 4 * cos, 0, 0);
        pose["ArmL"] = pose["ArmR"] = new Vector3(-8 + 7 * sin, 0, 0);
        pose["Pole"] = new Vector3(-8, 0, 0);
        pose["Cape"] = new Vector3(30 + 9 * sin, 0, 0);
        pose["Hem"] = new Vector3(12 + 17 * cos, 0, 0);
        Wind(pose, time, 15);
        return pose;
    }

    private static Puppet.Pose Walk(float time)
    {
        // The body bobs twice in each round of the legs, while tail and chest sway once.
        var (sin, cos) = MathF.SinCos(time * MathF.Tau * 2);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.01f + 0.012f * sin, 0) };
        pose["Body"] = new Vector3(0.8f * cos, 0, 0);
        pose["Neck"] = new Vector3(5 + 4 * sin, 0, 0);
        pose["Head"] = new Vector3(-2 - 2 * sin, 0, 0);
        pose["Tail"] = new Vector3(8, 9 * MathF.Sin(time * MathF.Tau), 0);
        // The legs set down a quarter of the round apart: hind left, fore left, hind right, fore
        // right.
        Legs(pose, time, 21, 42, 0, 0.5f, 0.75f, 0.25f);
        pose["Chest"] = new Vector3(2 + 2 * cos, 0, 1.5f * MathF.Sin(time * MathF.Tau));
        pose["RiderHead"] = new Vector3(-2, 0, 0);
        pose["ArmL"] = pose["ArmR"] = new Vector3(2 * sin, 0, 0);
        pose["Pole"] = Vector3.Zero;
        pose["Cape"] = new Vector3(-26 + 3 * sin, 0, 0);
        pose["Hem"] = new Vector3(-12 + 5 * cos, 0, 0);
        Wind(pose, time, 14);
        return pose;
    }

    private static Puppet.Pose Stand(float time)
    {
        float breath = MathF.Sin(time * MathF.Tau * 2), slow = MathF.Sin(time * MathF.Tau);
        // Once it paws the ground, and it looks about.
        var paw = MathF.Max(0, MathF.Sin((time - 0.35f) * 7)) * (time is > 0.35f and < 0.8f ? 1 : 0);
        // All waves here make whole rounds, and the pawing is over by 0.8, so the last pose equals
        // the first.
        var pose = new Puppet.Pose { Shift = new Vector3(0, 0.005f * breath, 0) };
        pose["Body"] = new Vector3(0, 0, 0.5f * slow);
        pose["Neck"] = new Vector3(-2 + 3 * breath, 6 * slow, 0);
        pose["Head"] = new Vector3(4 - 4 * breath, 5 * slow, 0);
        // The tail swishes only in the first half, while slow is positive.
        pose["Tail"] = new Vector3(0, 16 * MathF.Sin(time * MathF.Tau * 3) * MathF.Max(0, slow), 0);
        // One half wave lifts the left foreleg, from 0.35 until about 0.8, highest near 0.57.
        pose["ForeL"] = new Vector3(-26 * paw, 0, 0);
        pose["KneeL"] = new Vector3(48 * paw, 0, 0);
        // Named at zero, these joints get channels that hold them at rest; a joint missing from
        // all poses would get no channel.
        foreach (var still in new[] { "ForeR", "KneeR", "HindL", "HindR", "HockL", "HockR", "ArmL", "ArmR", "Pole" })
            pose[still] = Vector3.Zero;
        pose["Chest"] = new Vector3(1.5f * breath, 0, 0);
        pose["RiderHead"] = new Vector3(-2, 10 * slow, 0);
        // The cape is modelled streaming at about 44 degrees from the vertical. Turning it by -34
        // lets it hang at about 10 when the horse stands.
        pose["Cape"] = new Vector3(-34 + 3 * breath, 0, 0);
        pose["Hem"] = new Vector3(-16 + 4 * slow, 0, 0);
        Wind(pose, time * 2, 20);
        return pose;
    }

    private static Puppet Watchman()
    {
        // Folk must be named, since Look alone would mean the record of this class.
        var man = Make(new Folk.Look(0x3F6CA8, 0x4A4F63, 0x6B4630, 0xAEB9C4, HasHood: false, HasCape: true), out _, out var hand);
        // A torch, whose flame the scene adds.
        hand.Beam(new Vector3(0.24f, 0.66f, -0.1f), new Vector3(0.24f, 0.66f, 0.62f), 0.03f, wood, wood);
        hand.Beam(new Vector3(0.24f, 0.66f, 0.58f), new Vector3(0.24f, 0.66f, 0.76f), 0.06f, Rgb(0x3A302C), Rgb(0xFFB040));
        // This one does not loop, because it ends with the man leaning back and not as he began.
        man.AddMovement("Light", 3.4f, false, Light);
        man.AddMovement("Watch", 3.6f, true, Watch);
        man.AddMovement("Call", 2.4f, true, Call);
        man.AddMovement("Cheer", 1.1f, true, Soldiers.Cheer);
        return man;
    }

    /// <summary>He raises the torch, bends to the wood, and steps back before the fire.</summary>
    private static Puppet.Pose Light(float time)
    {
        // Eases from 0 to 1 between two times and is held at either value outside them. The
        // pattern always matches and only names the clamped value, so the final 0 is never used.
        float Part(float from, float to) => Math.Clamp((time - from) / (to - from), 0, 1) is var t ? t * t * (3 - 2 * t) : 0;
        var (reach, back) = (Part(0.1f, 0.42f), Part(0.55f, 0.78f));
        // He is fully bent from 0.42 to 0.55 and upright again at 0.78. Since back stays at 1, he
        // ends with the right arm at -110.
        var bent = reach * (1 - back);
        var pose = Rest(0);
        pose["Hips"] = new Vector3(12 * bent - 3 * back, 0, 0);
        pose["Chest"] = new Vector3(20 * bent - 6 * back, -8 * bent, 0);
        pose["Head"] = new Vector3(6 * bent - 14 * back, 0, 0);
        pose["ArmR"] = new Vector3(-84 + 24 * bent - 26 * back, 0, 0);
        pose["HandR"] = new Vector3(-22 + 40 * bent, 0, 0);
        pose["LegL"] = new Vector3(-22 * bent + 8 * back, 0, 0);
        pose["LegR"] = new Vector3(14 * bent, 0, 0);
        // The free arm comes up against the glare.
        pose["ArmL"] = new Vector3(-20 - 70 * back, 0, -8);
        pose["HandL"] = new Vector3(-20 - 66 * back, 0, 0);
        return pose;
    }

    private static Puppet.Pose Watch(float time)
    {
        // Starts from the resting pose at this time and replaces only the arm with the torch.
        var pose = Rest(time);
        pose["ArmR"] = new Vector3(-104 + 3 * MathF.Sin(time * MathF.Tau), 0, 6);
        pose["HandR"] = new Vector3(-34, 0, 0);
        return pose;
    }

    private static Puppet.Pose Call(float time)
    {
        // Two waves in each round; arm and hand swing together, so the arm goes between -155 and
        // -137.
        var swing = MathF.Sin(time * MathF.Tau * 2);
        var pose = Rest(time);
        pose["Chest"] = new Vector3(8, 4 * swing, 0);
        pose["Head"] = new Vector3(-4, 0, 0);
        pose["ArmR"] = new Vector3(-146 + 9 * swing, 0, 12);
        pose["HandR"] = new Vector3(-16 + 12 * swing, 0, 0);
        pose["ArmL"] = new Vector3(-44, 0, -10);
        pose["HandL"] = new Vector3(-84, 0, 0);
        return pose;
    }

    private static Puppet Gull()
    {
        Vector3 white = Rgb(0xF4EFEA), grey = Rgb(0x8C92A8);
        var gull = new Puppet();
        var body = gull.AddJoint("Body", null, Vector3.Zero);
        Hull(body, 5, white, new(new(0, 0.02f, -0.42f), 0.1f, 0.02f), new(new(0, 0, -0.1f), 0.09f, 0.08f), new(new(0, 0.02f, 0.2f), 0.07f, 0.07f), new(new(0, 0.03f, 0.36f), 0.02f, 0.02f));
        foreach (var (mark, side) in new[] { ("L", -1f), ("R", 1f) })
        {
            var wing = gull.AddJoint("Wing" + mark, "Body", new Vector3(side * 0.05f, 0.04f, 0));
            Cloth(wing, new(side * 0.04f, 0.04f, 0.16f), new(side * 0.55f, 0.04f, 0.2f), new(side * 0.55f, 0.04f, -0.06f), new(side * 0.04f, 0.04f, -0.14f), white);
            // The tip turns about z on the outer edge of the wing, at 0.55, so both stay joined.
            var tip = gull.AddJoint("Tip" + mark, "Wing" + mark, new Vector3(side * 0.55f, 0.04f, 0));
            Cloth(tip, new(side * 0.55f, 0.04f, 0.2f), new(side * 1.15f, 0.04f, -0.1f), new(side * 1.1f, 0.04f, -0.16f), new(side * 0.55f, 0.04f, -0.06f), grey);
        }
        gull.AddMovement("Fly", 1.5f, true, time =>
        {
            // Three beats, then it glides.
            var glide = Math.Clamp((time - 0.62f) * 9, 0, 1) * Math.Clamp((1 - time) * 9, 0, 1);
            // The tips follow the wings 0.9 radians later, which makes the beat look supple.
            float beat = MathF.Sin(time * MathF.Tau * 4) * (1 - glide), late = MathF.Sin(time * MathF.Tau * 4 - 0.9f) * (1 - glide);
            // The body sinks as the wings rise and is lifted by their downstroke.
            var pose = new Puppet.Pose { Shift = new Vector3(0, -0.06f * beat, 0) };
            pose["WingL"] = new Vector3(0, 0, -32 * beat - 9 * glide);
            // The wings only turn about z, so the opposite sign mirrors them. In the glide they
            // are raised by 9 degrees, and the tips, bent down by 12, end 3 below level.
            pose["WingR"] = -pose["WingL"];
            pose["TipL"] = new Vector3(0, 0, -24 * late + 12 * glide);
            pose["TipR"] = -pose["TipL"];
            return pose;
        }, 20);
        return gull;
    }
}
