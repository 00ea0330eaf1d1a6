/*
 * Builds two jointed figures for each trade, a near and a far one, and saves them as .glb files.
 * Both get the same joints from Joints and AddLimbs and the same movements from AddMovements; they
 * differ in the shapes that Make and MakeFar hang on those joints. Shapes are placed where they
 * are in the standing figure, not relative to their joint, with the front towards positive z. The
 * movements are functions from a time between 0 and 1 to a pose, put together from Blow, Windup
 * and Stance for the fights.
 */
using System;
using System.IO;
using System.Numerics;
using static Brimhold.Art.Folk;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>
/// Soldiers for crowds: a colour and an outline for each trade, and few enough corners that thousands can march. For those far away there is
/// a simpler figure of each.
/// </summary>
internal static class Soldiers
{
    /// <summary>
    /// The names become file names, such as Archer.glb and ArcherFar.glb. A further trade would
    /// take the swordsman's coat, helmet and Strike from the default cases, but no sword, as Arm
    /// and MakeFar ask for Swordsman by name.
    /// </summary>
    private enum Trade { Spearman, Archer, Swordsman }

    private static readonly Vector3 skin = Rgb(0xF0C49A), boots = Rgb(0x5A3E2B), trousers = Rgb(0x55505E), wood = Rgb(0x8A623F), steel = Rgb(0xAEB9C4), gold = Rgb(0xE8B95A);

    public static void Write(string folder)
    {
        foreach (var trade in Enum.GetValues<Trade>())
        {
            Make(trade).Save(Path.Combine(folder, trade + ".glb"));
            MakeFar(trade).Save(Path.Combine(folder, trade + "Far.glb"));
        }
    }

    private static Vector3 Coat(Trade trade) => Rgb(trade switch { Trade.Spearman => 0x4677B8, Trade.Archer => 0x5E9A4E, _ => 0xC2503F });

    private static Puppet Make(Trade trade)
    {
        var coat = Coat(trade);
        var figure = Joints(out var hips, out var chest, out var head);
        // Neighbouring parts overlap a little so that no gap shows between them: the hips reach
        // from 0.5 to 0.86, while the chest begins at 0.84. The belt's radius of 0.215 is larger
        // than the chest's 0.2, which keeps it outside the coat.
        hips.Column(new Vector3(0, 0.5f, 0), 0.36f, 0.27f, 0.19f, 6, coat * 0.9f, 0.5f);
        chest.Column(new Vector3(0, 0.84f, 0), 0.4f, 0.2f, 0.155f, 6, coat, 0.5f);
        chest.Column(new Vector3(0, 0.81f, 0), 0.07f, 0.215f, 0.21f, 6, wood * 0.8f, 0.5f);
        head.Column(new Vector3(0, 1.25f, 0), 0.17f, 0.13f, 0.19f, 6, skin, 0.5f);
        head.Column(new Vector3(0, 1.42f, 0), 0.1f, 0.19f, 0.18f, 6, skin, 0.5f);
        foreach (var side in new[] { -0.07f, 0.07f })
            Eye(head, new Vector3(side, 1.4f, 0.176f));
        AddHat(head, trade);
        AddLimbs(figure, (side, arm, hand, leg, foot) =>
        {
            // A turn of 0.78, about an eighth of a circle, makes a column of four sides show a
            // flat face to the front instead of an edge.
            arm.Column(new Vector3(side * 0.235f, 0.92f, 0), 0.28f, 0.062f, 0.075f, 4, coat * 1.05f, 0.78f);
            hand.Column(new Vector3(side * 0.24f, 0.66f, 0), 0.28f, 0.06f, 0.058f, 4, coat * 0.97f, 0.78f);
            hand.Box(new Vector3(side * 0.24f, 0.61f, 0.005f), new Vector3(0.09f, 0.1f, 0.1f), skin);
            leg.Column(new Vector3(side * 0.095f, 0.36f, 0), 0.36f, 0.08f, 0.095f, 4, trousers, 0.78f);
            foot.Column(new Vector3(side * 0.095f, 0.05f, 0), 0.36f, 0.08f, 0.085f, 4, boots, 0.78f);
            foot.Box(new Vector3(side * 0.095f, 0, 0.035f), new Vector3(0.13f, 0.09f, 0.24f), boots * 0.9f);
            Arm(hand, trade, side, coat);
        });
        AddMovements(figure, trade);
        return figure;
    }

    /// <summary>
    /// Colours, hat and stride are all that one sees from afar. With its shadow it has less than 64 corners, and many copies of such a mesh
    /// are drawn at a time.
    /// </summary>
    private static Puppet MakeFar(Trade trade)
    {
        var coat = Coat(trade);
        // The hips get no shape here, but their joint has to exist, since the chest and the legs
        // hang on it and the shared movements turn it.
        var figure = Joints(out _, out var chest, out var head);
        chest.Column(new Vector3(0, 0.5f, 0), 0.74f, 0.27f, 0.17f, 4, coat, 0.78f);
        head.Column(new Vector3(0, 1.24f, 0), 0.28f, 0.16f, 0.19f, 3, skin, 0.5f);
        var (hat, width) = trade switch { Trade.Spearman => (steel, 0.3f), Trade.Archer => (Rgb(0x4C8A41), 0.24f), _ => (steel * 0.85f, 0.22f) };
        head.Column(new Vector3(0, 1.48f, 0), 0.24f, width, 0, 4, hat, 0.78f);
        AddLimbs(figure, (side, arm, hand, leg, foot) =>
        {
            arm.Column(new Vector3(side * 0.235f, 0.66f, 0), 0.54f, 0.07f, 0.075f, 3, coat * 1.05f, 0.5f);
            leg.Column(new Vector3(side * 0.095f, 0, 0), 0.7f, 0.09f, 0.095f, 3, boots, 0.5f);
            if (side > 0 && trade == Trade.Spearman)
                hand.Quad(new(0.25f, 0, 0.1f), new(0.25f, 2.3f, 0.1f), new(0.3f, 2.3f, 0.1f), new(0.3f, 0, 0.1f), wood);
            else if (side > 0 && trade == Trade.Swordsman)
                hand.Triangle(new(0.24f, 0.66f, 0.9f), new(0.24f, 0.73f, 0.05f), new(0.24f, 0.59f, 0.05f), steel);
        });
        AddMovements(figure, trade);
        return figure;
    }

    private static Puppet Joints(out Solid hips, out Solid chest, out Solid head)
    {
        var figure = new Puppet();
        hips = figure.AddJoint("Hips", null, new Vector3(0, 0.78f, 0));
        chest = figure.AddJoint("Chest", "Hips", new Vector3(0, 0.84f, 0));
        head = figure.AddJoint("Head", "Chest", new Vector3(0, 1.24f, 0));
        return figure;
    }

    /// <summary>
    /// Calls draw once for each side, with -1 for left and 1 for right, so that one set of shapes
    /// multiplied by side serves both. Arguments are evaluated in order, so each arm and leg is
    /// added before the hand or foot that names it as parent.
    /// </summary>
    private static void AddLimbs(Puppet figure, Action<float, Solid, Solid, Solid, Solid> draw)
    {
        foreach (var (mark, side) in new[] { ("L", -1f), ("R", 1f) })
        {
            draw(side,
                figure.AddJoint("Arm" + mark, "Chest", new Vector3(side * 0.19f, 1.18f, 0)),
                figure.AddJoint("Hand" + mark, "Arm" + mark, new Vector3(side * 0.235f, 0.95f, 0)),
                figure.AddJoint("Leg" + mark, "Hips", new Vector3(side * 0.095f, 0.74f, 0)),
                figure.AddJoint("Foot" + mark, "Leg" + mark, new Vector3(side * 0.095f, 0.4f, 0)));
        }
    }

    private static void AddHat(Solid head, Trade trade)
    {
        const int Sides = 7;
        // Each upper piece starts where the lower one ends, as in 1.49 + 0.035 = 1.525 for the
        // spearman, so change them together. The archer's hood is set back by 0.085 and ends at z
        // 0.105, which leaves the eyes at 0.176 free.
        switch (trade)
        {
            case Trade.Spearman:
                head.Column(new Vector3(0, 1.49f, 0), 0.035f, 0.3f, 0.28f, Sides, steel * 0.95f);
                head.Column(new Vector3(0, 1.525f, 0), 0.17f, 0.19f, 0.03f, Sides, steel);
                break;
            case Trade.Archer:
                head.Column(new Vector3(0, 1.22f, -0.085f), 0.26f, 0.19f, 0.19f, Sides, Rgb(0x47803C));
                head.Column(new Vector3(0, 1.48f, -0.03f), 0.28f, 0.225f, 0, Sides, Rgb(0x4C8A41), 0.2f);
                break;
            default:
                head.Column(new Vector3(0, 1.4f, -0.025f), 0.17f, 0.205f, 0.19f, Sides, steel * 0.85f);
                head.Column(new Vector3(0, 1.57f, -0.025f), 0.1f, 0.19f, 0.09f, Sides, steel * 0.9f);
                head.Box(new Vector3(0, 1.62f, -0.06f), new Vector3(0.05f, 0.2f, 0.34f), Rgb(0xF0D08A));
                break;
        }
    }

    private static void Eye(Solid head, Vector3 at) =>
        head.Quad(at + new Vector3(-0.024f, -0.03f, 0), at + new Vector3(0.024f, -0.03f, 0), at + new Vector3(0.024f, 0.03f, 0), at + new Vector3(-0.024f, 0.03f, 0), Rgb(0x33291F));

    private static void Arm(Solid hand, Trade trade, float side, Vector3 coat)
    {
        // Weapons go to the right hand, bow and shields to the left. The archer's right hand
        // matches no case and stays empty. The last case needs no question about the trade,
        // because the archer's left hand was caught before it.
        var at = new Vector3(side * 0.24f, 0.66f, 0);
        if (side > 0 && trade == Trade.Spearman)
        {
            // Upright beside the hanging hand.
            hand.Column(at + new Vector3(0.03f, -0.62f, 0.1f), 2.05f, 0.022f, 0.022f, 3, wood);
            hand.Column(at + new Vector3(0.03f, 1.43f, 0.1f), 0.3f, 0.07f, 0, 4, steel);
        }
        else if (side > 0 && trade == Trade.Swordsman)
        {
            hand.Box(at + new Vector3(0, -0.03f, 0.07f), new Vector3(0.2f, 0.035f, 0.045f), gold);
            hand.Triangle(at + new Vector3(0, 0, 0.85f), at + new Vector3(0, 0.05f, 0.08f), at + new Vector3(0, -0.05f, 0.08f), steel);
            // The same blade with its corners in the opposite order, because a triangle has just
            // one outside and the sword is seen from both.
            hand.Triangle(at + new Vector3(0, 0, 0.85f), at + new Vector3(0, -0.05f, 0.08f), at + new Vector3(0, 0.05f, 0.08f), steel);
        }
        else if (side < 0 && trade == Trade.Archer)
        {
            // The bow lies along the forearm's front, a belly with two ends.
            for (var end = -1; end <= 1; end += 2)
                Bar(hand, at + new Vector3(0, 0, 0.16f), at + new Vector3(0, end * 0.52f, -0.02f), 0.028f, wood * 1.1f);
            Bar(hand, at + new Vector3(0, -0.52f, -0.02f), at + new Vector3(0, 0.52f, -0.02f), 0.008f, Rgb(0xF5EDDB));
        }
        else if (side < 0)
        {
            Shield(hand, at + new Vector3(-0.09f, 0.14f, 0.02f), trade == Trade.Spearman ? 0.3f : 0.25f, 7, coat * 0.85f);
        }
    }

    /// <summary>A disc beside the arm, seen from both sides.</summary>
    private static void Shield(Solid hand, Vector3 centre, float radius, int corners, Vector3 color)
    {
        Vector3 At(int corner)
        {
            var (sin, cos) = MathF.SinCos(corner * MathF.Tau / corners);
            // The rim lies 0.05 nearer to the body than the centre, so the front bulges outwards.
            // The wooden back is flat, and its corners run the other way to face the arm. Of seven
            // front faces four take the colour and three are gold, so the last and the first are
            // alike.
            return centre + new Vector3(0.05f, sin * radius, cos * radius);
        }
        for (var i = 0; i < corners; i++)
        {
            hand.Triangle(centre, At(i), At(i + 1), i % 2 == 0 ? color : gold);
            hand.Triangle(centre + new Vector3(0.05f, 0, 0), At(i + 1), At(i), wood);
        }
    }

    private static void Bar(Solid solid, Vector3 from, Vector3 to, float width, Vector3 color)
    {
        // Three long faces with open ends. The thickness lies along x and z alone, whatever the
        // direction, so this suits bars that run mostly up and down, like the bow and its string.
        Vector3 right = new(width, 0, 0), ahead = new(0, 0, width);
        solid.Quad(from - right, to - right, to + ahead, from + ahead, color);
        solid.Quad(from + ahead, to + ahead, to + right, from + right, color);
        solid.Quad(from + right, to + right, to - right, from - right, color * 0.9f);
    }

    /// <summary>All take the same time for a step, so that mixed troops march in step, too.</summary>
    private static void AddMovements(Puppet figure, Trade trade)
    {
        // Time is a share of the movement, not of its length. In a fight of 1.2 the spear lands at
        // 0.45 * 1.2 = 0.54, the sword at 0.6, and the arrow leaves at 0.744. Rising is the fall
        // played backwards, so it starts in the very pose in which the fall ends.
        figure.AddMovement("idle", 3, true, time => Carry(Rest(time), trade, 0));
        figure.AddMovement("march", 0.8f, true, time => Carry(Walk(time), trade, 0.6f));
        figure.AddMovement("fight", 1.2f, true, time => trade switch { Trade.Spearman => Thrust(time), Trade.Archer => Shoot(time), _ => Strike(time) });
        figure.AddMovement("fall", 0.9f, false, Fall);
        figure.AddMovement("rise", 0.9f, false, time => Fall(1 - time));
        figure.AddMovement("cheer", 1, true, Cheer);
    }

    /// <summary>Whoever carries something keeps that arm steadier.</summary>
    private static Puppet.Pose Carry(Puppet.Pose pose, Trade trade, float steadiness)
    {
        if (trade != Trade.Archer)
        {
            // A steadiness of 0.6 leaves 40 percent of the swing, so 20 becomes 8. This must come
            // before the next line, where the spearman's hand takes the opposite of the reduced
            // turn, which keeps the spear upright.
            pose["ArmR"] *= 1 - steadiness;
            pose["HandR"] = trade == Trade.Spearman ? -pose["ArmR"] with { Y = 0 } : new Vector3(-18, 0, 0);
        }
        pose["ArmL"] *= 1 - steadiness;
        pose["HandL"] = new Vector3(trade == Trade.Archer ? -20 : -38, 0, 0);
        return pose;
    }

    /// <summary>0 at rest, 1 at the height of the blow: slowly back, fast forward.</summary>
    private static float Blow(float time, float hit) =>
        time < hit ? MathF.Pow(time / hit, 5) : MathF.Pow(1 - (time - hit) / (1 - hit), 2);

    /// <summary>
    /// Fills the first half of a fight, in which Blow is still small: halfway to the hit this is 1
    /// while Blow is 0.5 to the fifth, about 0.03. At the hit it is back at 0 and Blow is 1. Both
    /// are 0 at the start and the end, so the loop closes without a jump.
    /// </summary>
    private static float Windup(float time, float hit) => time < hit ? MathF.Sin(time / hit * MathF.PI) : 0;

    /// <summary>
    /// The legs of both close fights, left one in front. A negative first value swings a hanging
    /// limb forward, a positive one back. The body is 0.07 low at rest; at the full blow it is 0.1
    /// low and 0.14 ahead.
    /// </summary>
    private static Puppet.Pose Stance(float blow)
    {
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.07f - 0.03f * blow, 0.14f * blow) };
        pose["Hips"] = new Vector3(4 * blow, 20 - 14 * blow, 0);
        pose["LegL"] = new Vector3(-26 - 14 * blow, 0, 4);
        pose["FootL"] = new Vector3(24 + 8 * blow, 0, 0);
        pose["LegR"] = new Vector3(22 + 12 * blow, 0, -4);
        pose["FootR"] = new Vector3(14, 0, 0);
        return pose;
    }

    private static Puppet.Pose Thrust(float time)
    {
        float blow = Blow(time, 0.45f), back = Windup(time, 0.45f);
        var pose = Stance(blow);
        pose["Chest"] = new Vector3(10 * blow - 4 * back, -28 * blow + 18 * back, 0);
        pose["Head"] = new Vector3(-4, 10 * blow - 14 * back, 0);
        // The spear, which hangs upright, comes down to point ahead.
        pose["ArmR"] = new Vector3(-46 * blow + 42 * back, 0, 8);
        // The hand hangs on the arm, so their first values add up, and the sum has to stay near 90
        // for a level spear: 88 at rest, -46 + 130 = 84 at the hit, about 94 in the windup.
        pose["HandR"] = new Vector3(88 + 42 * blow - 36 * back, 0, 0);
        pose["ArmL"] = new Vector3(-38, 0, -10);
        pose["HandL"] = new Vector3(-52, 0, 0);
        return pose;
    }

    private static Puppet.Pose Strike(float time)
    {
        float blow = Blow(time, 0.5f), back = Windup(time, 0.5f);
        var pose = Stance(blow);
        pose["Chest"] = new Vector3(16 * blow - 8 * back, -34 * blow + 22 * back, 0);
        pose["Head"] = new Vector3(-6, 14 * blow - 12 * back, 0);
        // The windup lifts the sword arm overhead with -160, and the blow brings it down to -62.
        pose["ArmR"] = new Vector3(-62 * blow - 160 * back, 0, 12 * back);
        pose["HandR"] = new Vector3(-20 - 40 * back + 10 * blow, 0, 0);
        pose["ArmL"] = new Vector3(-42, 0, -12);
        pose["HandL"] = new Vector3(-56, 0, 0);
        return pose;
    }

    /// <summary>
    /// The string hand draws from 0.15 to 0.55, holds until 0.62 and then lets go at once. After
    /// that both arms sink and rise again in half a sine wave, lowest at 0.81, and end where they
    /// began.
    /// </summary>
    private static Puppet.Pose Shoot(float time)
    {
        // Raised, drawn, let go, lowered a little for the next arrow.
        float draw = Math.Clamp((time - 0.15f) / 0.4f, 0, 1) * (time < 0.62f ? 1 : 0), rest = time < 0.62f ? 0 : MathF.Sin((time - 0.62f) / 0.38f * MathF.PI);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.04f, 0) };
        pose["Hips"] = new Vector3(0, 48, 0);
        pose["Chest"] = new Vector3(-6, 20, 0);
        // Undoes the turns of hips and chest below it: 48 + 20 - 62 = 6, so the archer stands
        // sideways but looks almost straight ahead.
        pose["Head"] = new Vector3(0, -62, 0);
        pose["ArmL"] = new Vector3(-96 + 26 * rest, -62, 0);
        pose["HandL"] = new Vector3(-4, 0, 0);
        pose["ArmR"] = new Vector3(-84 + 22 * rest, -40 + 60 * draw, 0);
        pose["HandR"] = new Vector3(-30 - 92 * draw, 0, 0);
        pose["LegL"] = new Vector3(-10, 0, 8);
        pose["LegR"] = new Vector3(8, 0, -8);
        return pose;
    }

    internal static Puppet.Pose Fall(float time)
    {
        // Eases in and out, from 0 through 0.5 at half time to 1. Terms with down stay at the end,
        // while those with the sine are 0 at both ends and bend the limbs just on the way. The
        // hips, 0.78 high, come to lie at 0.78 - 0.66 = 0.12.
        var down = time * time * (3 - 2 * time);
        var pose = new Puppet.Pose { Shift = new Vector3(0, -0.66f * down, -0.5f * down) };
        pose["Hips"] = new Vector3(-86 * down, 0, 6 * down);
        pose["Head"] = new Vector3(-14 * MathF.Sin(time * MathF.PI), 18 * down, 0);
        foreach (var (mark, side) in new[] { ("L", -1f), ("R", 1f) })
        {
            pose["Arm" + mark] = new Vector3(-70 * MathF.Sin(time * MathF.PI), 0, side * 62 * down);
            pose["Hand" + mark] = new Vector3(-12, 0, 0);
            pose["Leg" + mark] = new Vector3(-30 * MathF.Sin(time * MathF.PI) + 3, 0, side * 9 * down);
            pose["Foot" + mark] = new Vector3(34 * MathF.Sin(time * MathF.PI), 0, 0);
        }
        return pose;
    }

    internal static Puppet.Pose Cheer(float time)
    {
        // Two hops in each round, highest at 0.25 and 0.75, where the body is 0.13 up and the legs
        // are straight. On the ground it is 0.03 low, with bent knees.
        var hop = MathF.Abs(MathF.Sin(time * MathF.Tau));
        var pose = new Puppet.Pose { Shift = new Vector3(0, 0.16f * hop - 0.03f, 0) };
        pose["Chest"] = new Vector3(-8 * hop, 0, 0);
        pose["Head"] = new Vector3(-12, 0, 0);
        pose["ArmR"] = new Vector3(-150 - 16 * hop, 0, 10);
        pose["HandR"] = new Vector3(-12 + 24 * hop, 0, 0);
        pose["ArmL"] = new Vector3(-30 * hop, 0, -14);
        pose["HandL"] = new Vector3(-50, 0, 0);
        pose["LegL"] = pose["LegR"] = new Vector3(-12 * (1 - hop), 0, 0);
        pose["FootL"] = pose["FootR"] = new Vector3(22 * (1 - hop), 0, 0);
        return pose;
    }
}
