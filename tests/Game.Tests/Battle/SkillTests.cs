/*
 * Drives SkillMgr through the life of its bullets, areas and beams: where they start, when they
 * end, and what happens when their target, fighter or effect is gone. Each test creates skills by
 * number, lets the FightStage run frames, and then reads the names that End put into stage.Ended,
 * or the list of things still lent from the pools. The manager is reached through a static
 * property of the stage, so a test needs its own stage for as long as it runs. Several tests swap
 * a maker in stage.Things to decide what an asset name yields.
 */
using System;
using Brimhold.Engine;
using GameApp.Battle;
using Xunit;

namespace Brimhold.Game.Tests.Battle;

public sealed class SkillTests : IDisposable
{
    private const float GridSize = FightStage.GridSize;

    private readonly FightStage stage = new();

    private static SkillMgr Skills => FightStage.Skills;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Makes an end callback that notes its name, so that a test can see whether, how often and in
    /// what order skills ended.
    /// </summary>
    private Action End(string name) => () => stage.Ended.Add(name);

    /// <summary>Seconds until each kind ends; far from the origin floats are coarse.</summary>
    [Theory]
    [InlineData("line", 0, 2)]
    [InlineData("place", 0, 3)]
    [InlineData("place", 4000, 3)]
    [InlineData("somebody", 0, 3)]
    [InlineData("area", 0, 0.5f)]
    public void ASkillEndsWhenItArrivesOrItsTimeIsOver(string kind, float origin, float seconds)
    {
        var start = new Vector3(origin, 0, origin);
        // Three cells away. The bullets for a place and for somebody fly at 1 and need 3 seconds,
        // while the line bullet goes by its own length: 4 at a speed of 2 takes 2 seconds, past
        // the aim.
        var aim = start + new Vector3(0, 0, 3 * GridSize);
        switch (kind)
        {
            case "line":
                Skills.CreateLineBullet(1, "Arrow", "", start, aim, default, 0, 4, 0, 2, 0, null, End(kind), 1);
                break;
            case "place":
                Skills.CreatePosBullet(1, "Arrow", "", start, aim, default, 0, 0, 1, 0, null, End(kind), 1);
                break;
            case "somebody":
                var target = new GameObject("Target").Transform;
                target.Position = aim;
                Skills.CreateTrackBullet(1, "Arrow", "", target, null, start, default, 0, 0, 1, 0, null, End(kind), 1);
                break;
            default:
                // With 1 and 0.5 the end is expected after half a second, so letting the 1 run in
                // full would fail.
                Skills.CreatePosArea(1, "Flame", "", start, default, 1, 0.5f, null, End(kind), false, 1);
                break;
        }
        // An arrival counts from a fifth of a unit on.
        stage.Frame((int)(seconds / Time.FixedStep) - 3);
        Assert.Empty(stage.Ended);
        // The first stretch stops three frames before the expected time and this one goes three
        // beyond it, so an end that comes too early fails as well as one too late.
        stage.Frame(6);
        Assert.Equal([kind], stage.Ended);
        Assert.Empty(stage.Things.Lent);
    }

    [Theory]
    [InlineData(10, 0, 500, 0, 3.4641f, 0)]
    [InlineData(0, 10, 0, 1, 1, 0)]
    [InlineData(10, 0, 0, 1, 0, -1)]
    public void ABulletStartsBesideAndBeforeItsShooter(float aimX, float aimZ, float ahead, float aside, float x, float z)
    {
        // Offsets follow the direction of the shot. An ahead of 500 gives 3.4641 units towards the
        // aim; an aside of 1 gives x 1 when shooting along z, but z -1 when shooting along x. The
        // place is read before any frame, so no flight is in it.
        Skills.CreateLineBullet(1, "Arrow", "", default, new(aimX, 0, aimZ), new(aside, 0, 0), ahead, 9, 0, 1, 0, null, null, 1);
        var place = Skills.GetSkillEntity(1)!.Transform.LocalPosition;
        Assert.Equal((x, z), (MathF.Round(place.x, 4), MathF.Round(place.z, 4)));
    }

    [Fact]
    public void TimeStandsStillForSkillsToo()
    {
        Skills.CreatePosArea(1, "Flame", "", default, default, 0.1f, 0, null, End("flame"), false, 1);
        Skills.SetWorldSpeed(0);
        // Five times as many frames as are enough to end the skill below, once time runs again.
        stage.Frame(50);
        Assert.False(Skills.CheckSkillOver(1));
        Skills.SetWorldSpeed(1);
        stage.Frame(10);
        Assert.True(Skills.CheckSkillOver(1));
    }

    /// <summary>His view shows somebody else next, who doesn't burn.</summary>
    [Fact]
    public void WhatHangsOnAFighterGoesWithHim()
    {
        var burning = FightStage.AddRole(1);
        Skills.CreateTrackArea(1, "Flame", "", burning.Transform, default, 9, 0, null, null, false, true, 0, 1, 1);
        // One area hangs on the fighter's own transform and the other on a point of his model, and
        // both must end with him.
        Skills.CreateTrackArea(2, "Flame", "", burning.GetModelPoint(1), default, 9, 0, null, null, false, true, 0, 1, 1);
        FightStage.Fight.RemoveRole(1);
        Assert.True(Skills.CheckSkillOver(1) && Skills.CheckSkillOver(2));
        Assert.Empty(stage.Things.Lent);
    }

    /// <summary>His view goes back to its pool, and is somewhere else then.</summary>
    [Fact]
    public void AShotAtSomebodyWhoLeavesLandsWhereHeWas()
    {
        var target = new GameObject("Target").Transform;
        target.Position = new Vector3(0, 0, 3 * GridSize);
        Skills.CreateTrackBullet(1, "Arrow", "", target, null, default, default, 0, 0, 1, 0, null, End("hit"), 1);
        stage.Frame((int)(2 / Time.FixedStep));
        // Leave has to come before the view moves, as it does when a view is lent to somebody
        // else. The shot has flown two of its three seconds and needs just one more to the old
        // place; following the target to x 900 it couldn't arrive in time.
        SkillMgr.Leave(target);
        target.Position = new Vector3(900, 0, 0);
        stage.Frame((int)(1 / Time.FixedStep) + 3);
        Assert.Equal(["hit"], stage.Ended);
    }

    [Fact]
    public void ABeamStaysBetweenThePlacesOfThoseWhoAreGone()
    {
        Transform from = new GameObject("From").Transform, to = new GameObject("To").Transform;
        to.Position = new Vector3(3 * GridSize, 0, 0);
        Skills.CreateLineScale(1, "Flame", "", from, to, default, 1, 9, 0, null, null, 1);
        to.Position *= 2;
        // The beam needs frames between the move and the destruction to take in the new end. It
        // then keeps a length of 6 cells, not the 3 it was created with.
        stage.Frame(2);
        EngineObject.DestroyNow(to.GameObject);
        stage.Frame(2);
        var beam = Skills.GetSkillEntity(1)!.Transform;
        Assert.Equal(6, beam.LocalScale.z, 0.001f);
        Assert.Equal(1, beam.Forward.x, 0.001f);
    }

    /// <summary>Others borrow the same effects and models.</summary>
    [Fact]
    public void WhatWasLentToASlowFightGoesBackWithItsUsualSpeed()
    {
        ParticleSystem? sparks = null;
        Animator? animator = null;
        SkinnedMeshRenderer? skin = null;
        stage.Things.Makers["Flame"] = () =>
        {
            var flame = new GameObject("Flame", typeof(SkillCollect), typeof(ParticleSystem));
            flame.GetComponent<SkillCollect>()!.particleSystemList = [sparks = flame.GetComponent<ParticleSystem>()];
            // A speed other than 1, so that the check at the end can tell a restored speed from
            // one merely set to 1.
            sparks!.SimulationSpeed = 2;
            return flame;
        };
        stage.Things.Makers["Knight"] = () =>
        {
            var knight = new GameObject("Knight", typeof(SkinnedMeshRenderer), typeof(Animator), typeof(BattleModel));
            (animator, skin) = (knight.GetComponent<Animator>(), knight.GetComponent<SkinnedMeshRenderer>());
            skin!.SharedMaterial = new Material("Lit/Colour");
            knight.GetComponent<BattleModel>()!.skinList = [new BattleModelSkin { skin = skin }];
            return knight;
        };
        // Set before anything is lent, so a fighter or effect that arrives later must take on the
        // slow speed too.
        FightStage.Fight.SetWorldSpeed(0.3f);
        Skills.SetWorldSpeed(0.3f);
        FightStage.AddRole(1);
        FightStage.Fight.SetRoleRenderQueue(1, false);
        Skills.CreatePosArea(1, "Flame", "", default, default, 9, 0, null, null, false, 1);
        // The world's speed replaces the effect's own: 0.3, not 0.3 times 2.
        Assert.Equal((0.3f, 0.3f, 3003), (sparks!.SimulationSpeed, animator!.Speed, skin!.SharedMaterial!.RenderQueue));
        Skills.Clear();
        FightStage.Fight.RemoveRole(1);
        Assert.Equal((2, 1, 2000), (sparks.SimulationSpeed, animator.Speed, skin.SharedMaterial.RenderQueue));
    }

    [Fact]
    public void AnEndMayClearAllSkillsAndBeginNewOnes()
    {
        // Only the second skill is short. Its end clears all three, itself included, and takes
        // number 2 again while the manager is still dealing with that end, so cleaning up
        // afterwards must not remove the new skill.
        for (var id = 1; id <= 3; id++)
        {
            Skills.CreatePosArea(id, "Flame", "", default, default, id == 2 ? 0.1f : 9, 0, null, () =>
            {
                Skills.Clear();
                Skills.CreatePosArea(2, "Aura", "", default, default, 9, 0, null, null, false, 1);
            }, false, 1);
        }
        stage.Frame(10);
        // The effect, and the view that bears its name.
        Assert.Equal(["Aura", "Aura"], stage.Things.Lent);
        Assert.False(Skills.CheckSkillOver(2));
    }

    [Fact]
    public void ASingleEffectCanComeAgainAfterItEndedOrFailed()
    {
        var make = stage.Things.Makers["BattleSkillPrefab"];
        // A bare object lacks what a skill's view needs, so creating number 1 fails. If that
        // failure kept the name Flame taken, number 2 couldn't be shown.
        stage.Things.Makers["BattleSkillPrefab"] = static () => new GameObject();
        Show(1);
        stage.Things.Makers["BattleSkillPrefab"] = make;
        Show(2);
        // Refused, as a single Flame is still there under number 2. Breaking that one makes room.
        Show(3);
        Assert.NotNull(Skills.GetSkillEntity(2));
        Assert.Null(Skills.GetSkillEntity(3));
        Skills.BreakSkill(2);
        Show(3);
        Assert.NotNull(Skills.GetSkillEntity(3));
        // A skill that hung on somebody goes with him, and leaves its number and its name.
        EngineObject.DestroyNow(Skills.GetSkillEntity(3)!.GameObject);
        stage.Frame(2);
        Show(3);
        Assert.NotNull(Skills.GetSkillEntity(3));

        // The true makes the effect a single one: one skill at a time by its name, whatever the
        // number.
        void Show(int id) => Skills.CreatePosArea(id, "Flame", "", default, default, 0, 0, null, null, true, 1);
    }

    [Fact]
    public void AMissingEffectEndsItsSkillAndATakenNumberIsRefused()
    {
        using var log = new LogLines();
        // The maker yields a material where an effect should be an object. Both attempts end at
        // once, without a frame, and leave number 1 free, but only one line in the log names the
        // effect.
        stage.Things.Makers["Lost"] = static () => new Material("Lit/Colour");
        for (var i = 0; i < 2; i++)
            Skills.CreatePosArea(1, "Lost", "", default, default, 0, 0, null, End("missing"), false, 1);
        Assert.Equal(["missing", "missing"], stage.Ended);
        Assert.Single(log.Lines, static l => l.Contains("\"Lost\""));
        Skills.CreatePosArea(1, "Flame", "", default, default, 0, 0, null, null, false, 1);
        // Number 1 is in use by now, so this is refused with a line in the log and its end is not
        // called.
        Skills.CreatePosArea(1, "Flame", "", default, default, 0, 0, null, End("never"), false, 1);
        Assert.Contains(log.Lines, static l => l.Contains("CreateSkill id Cover! id = 1"));
        Assert.Equal(2, stage.Ended.Count);
    }
}
