using System;
using System.Collections.Generic;
using Brimhold.Engine;
using GameApp.Battle;
using Xunit;

namespace Brimhold.Game.Tests.Battle;

public sealed class RoleTests : IDisposable
{
    private const float GridSize = FightStage.GridSize;

    private readonly FightStage stage = new();

    private static BattleMgr Fight => FightStage.Fight;

    public void Dispose() => stage.Dispose();

    /// <summary>If half a grid step is left of the first walk, he walks twice as fast for half a second.</summary>
    [Theory]
    [InlineData(0.5f, 2, 1.5f)]
    [InlineData(0.8f, 2, 1.8f)]
    public void AWalkThatReplacesAnotherMakesUpForItAndArrivesAlone(float first, int steps, float seconds)
    {
        var role = FightStage.AddRole(1);
        role.RoleStartMove(1, 0, 0, GridSize, 1);
        stage.Frame((int)MathF.Round(first / Time.FixedStep));
        role.RoleStartMove(2, 0, 0, steps * GridSize, 1);
        stage.Frame((int)MathF.Round((seconds - first) / Time.FixedStep) - 2);
        Assert.Empty(stage.Arrived);
        stage.Frame(4);
        Assert.Equal([(1, 2)], stage.Arrived);
        Assert.Equal(new Vector3(0, 0, steps * GridSize), role.Transform.Position);
    }

    [Fact]
    public void OnArrivalTheScriptsMayAddAndRemoveFighters()
    {
        for (var id = 1; id <= 3; id++)
            FightStage.AddRole(id).RoleStartMove(id, 0, 0, 1, 1);
        Fight.BindRoleMoveComplete((id, _) =>
        {
            stage.Arrived.Add((id, 0));
            Fight.RemoveRole(2);
            FightStage.AddRole(id + 10).RoleStartMove(1, 0, 0, 9, 1);
        });
        stage.Frame(10);
        Assert.Equal([(1, 0), (3, 0)], stage.Arrived);
        Assert.NotNull(Fight.GetRole(13));
    }

    /// <summary>What comes for somebody who has gone mustn't hang on the next one who gets his view.</summary>
    [Fact]
    public void WhatWasOnItsWayToARemovedFighterGoesBack()
    {
        // The pools of these tests end what comes back, so the view itself is cleared and used again.
        var role = FightStage.AddRole(1);
        stage.Things.IsLate = true;
        role.Clear();
        Begin("Knight");
        role.AddStaticEffect("Knight", "Aura", 1);
        role.Clear();
        Begin("Knight");
        stage.Things.Deliver();
        Assert.Equal(["1", "Knight", "model_shadow"], stage.Things.Lent);
        stage.Frame();
        Assert.Equal(2, role.plane!.ChildCount);

        // Codes begin anew after this, and the old aura must not pass for the new one.
        role.AddStaticEffect("Knight", "Aura", 1);
        role.ClearAllEffect();
        role.AddStaticEffect("Knight", "Flame", 1);
        stage.Things.Deliver();
        Assert.Equal(["1", "Flame", "Knight", "model_shadow"], stage.Things.Lent);
        stage.Things.IsLate = false;
        Fight.RemoveRole(1);
        Assert.Empty(stage.Things.Lent);

        void Begin(string model) => role.Init(1, model, 0, false, true, 1, null, 1, 1, 1, false);
    }

    [Fact]
    public void TheLatestLookCountsWhenTheModelComes()
    {
        Material[] looks = [new("Lit/Colour"), new("Lit/Colour"), new("Lit/Colour")];
        SkinnedMeshRenderer? skin = null;
        stage.Things.Makers["Knight"] = () =>
        {
            var model = new GameObject("Knight", typeof(SkinnedMeshRenderer), typeof(BattleModel));
            skin = model.GetComponent<SkinnedMeshRenderer>();
            model.GetComponent<BattleModel>()!.skinList = [new BattleModelSkin { skin = skin, matList = [.. looks] }];
            return model;
        };
        stage.Things.IsLate = true;
        Fight.AddRole(1, "Knight", 1, 1, false, true, 1, () => stage.Ended.Add("shown"), 1, false);
        stage.Things.Deliver();
        Fight.SetRoleModel(1, "Bandit", 0);
        Fight.AddRoleStaticEffect(1, "Bandit", "Aura", 1);
        Fight.SetRoleModel(1, "Knight", 2);
        stage.Things.Deliver();
        Assert.Same(looks[2], skin!.SharedMaterial);
        Assert.Equal(["shown"], stage.Ended);
        // The bandit came while the knight was shown. His aura comes with him.
        Fight.SetRoleModel(1, "Bandit", 0);
        stage.Things.Deliver();
        Assert.Contains("Aura", stage.Things.Lent);
    }

    /// <summary>A dungeon or the city may borrow the model next, and chooses no clothes.</summary>
    [Fact]
    public void AModelGoesBackInItsOwnClothesAndWithItsShadow()
    {
        Material[] looks = [new("Lit/Colour"), new("Lit/Colour")];
        SkinnedMeshRenderer? skin = null;
        stage.Things.Makers["Knight"] = () =>
        {
            var model = new GameObject("Knight", typeof(SkinnedMeshRenderer), typeof(BattleModel));
            skin = model.GetComponent<SkinnedMeshRenderer>();
            skin!.SharedMaterial = looks[0];
            model.GetComponent<BattleModel>()!.skinList = [new BattleModelSkin { skin = skin, matList = [.. looks] }];
            return model;
        };
        FightStage.AddRole(1, material: 1);
        Assert.Equal((looks[1], false), (skin!.SharedMaterial, skin.CastShadows));
        Fight.SetRoleRenderQueue(1, false);
        Fight.RemoveRole(1);
        Assert.Equal((looks[0], true), (skin.SharedMaterial, skin.CastShadows));
    }

    /// <summary>A great blow darkens the scene for all but a few, who may change in the midst of it.</summary>
    [Fact]
    public void WhoIsSeenInTheDarkIsSeenInEveryModel()
    {
        Dictionary<string, SkinnedMeshRenderer> skins = [];
        foreach (var name in new[] { "Knight", "Bandit" })
        {
            stage.Things.Makers[name] = () =>
            {
                var model = new GameObject(name, typeof(SkinnedMeshRenderer), typeof(BattleModel));
                skins[name] = model.GetComponent<SkinnedMeshRenderer>()!;
                model.GetComponent<BattleModel>()!.skinList = [new BattleModelSkin { skin = skins[name], matList = [new("Lit/Colour"), new("Lit/Colour")] }];
                return model;
            };
        }
        FightStage.AddRole(1);
        Fight.SetRoleRenderQueue(1, false);
        Fight.SetRoleMat(1, 1);
        Fight.SetRoleModel(1, "Bandit", 0);
        Assert.Equal((3003, 3003), (Queue("Knight"), Queue("Bandit")));
        Fight.SetRoleRenderQueue(1, true);
        Fight.SetRoleModel(1, "Knight", 1);
        Assert.Equal((2000, 2000), (Queue("Knight"), Queue("Bandit")));

        int Queue(string name) => skins[name].SharedMaterial!.RenderQueue;
    }

    [Fact]
    public void OnlyAnActionThatIgnoresASlowWorldIsFast()
    {
        Animator? animator = null;
        stage.Things.Makers["Knight"] = () =>
        {
            var model = new GameObject("Knight", typeof(Animator));
            animator = model.GetComponent<Animator>();
            return model;
        };
        FightStage.AddRole(1);
        Fight.SetWorldSpeed(0.3f);
        Fight.PlayRoleAction(1, "Strike", true);
        Assert.Equal(1, animator!.Speed);
        Fight.PlayRoleAction(1, "Ready", false);
        Assert.Equal(0.3f, animator.Speed);
    }

    [Fact]
    public void WhoIsHiddenForAWhileGoesOnWithWhatHeDid()
    {
        Animator? animator = null;
        stage.Things.Makers["Knight"] = () =>
        {
            var model = new GameObject("Knight", typeof(Animator));
            animator = model.GetComponent<Animator>();
            animator!.Controller = new AnimatorController("Moves", [new AnimatorLayer
            {
                states = [State("Ready", true), State("Run", true), State("Strike", false), State("Fall", false)],
                transitions = [new AnimatorTransition { from = "Strike", to = "Ready", exitTime = 1 }],
            }]);
            return model;
        };
        var role = FightStage.AddRole(1);
        Assert.Equal("Run", HideDuring("Run", 5));
        Assert.Equal("Fall", HideDuring("Fall", 60));
        Assert.Equal("Strike", HideDuring("Strike", 5));
        Assert.Equal("Ready", HideDuring("Strike", 60));
        Assert.Equal("Run", HideDuring("Strike", 5, "Run"));

        // The model's next fighter begins like everybody.
        Fight.SetRoleActive(1, false);
        role.Clear();
        Assert.False(animator!.KeepsState);

        string HideDuring(string action, int frames, string? meanwhile = null)
        {
            Fight.PlayRoleAction(1, action, false);
            stage.Frame(frames);
            Fight.SetRoleActive(1, false);
            Fight.PlayRoleAction(1, meanwhile, false);
            stage.Frame(60);
            Fight.SetRoleActive(1, true);
            stage.Frame(2);
            var now = animator!.GetCurrentState().Hash;
            return Array.Find(["Ready", "Run", "Strike", "Fall"], name => Animator.HashOf(name) == now)!;
        }

        static AnimatorState State(string name, bool isLoop) => new() { name = name, clip = new AnimationClip(name, 0.5f, isLoop) };
    }

    [Fact]
    public void WhoStopsInAnotherShapeStandsWhenHeIsHimselfAgain()
    {
        Animator? knight = null;
        stage.Things.Makers["Knight"] = () =>
        {
            var model = new GameObject("Knight", typeof(Animator));
            knight = model.GetComponent<Animator>();
            knight!.Controller = new AnimatorController("Moves", [new AnimatorLayer
            {
                states = [State("Ready"), State("Run")],
                transitions = [new AnimatorTransition { from = "Ready", to = "Run", conditions = [new TransitionCondition { parameter = "Runs", comparison = Comparison.Set }] }],
            }], new AnimatorParameter { name = "Runs", kind = ParameterKind.Bool });
            return model;
        };
        FightStage.AddRole(1);
        foreach (var isHidden in new[] { false, true })
        {
            Fight.SetActionBoolParam(1, "Runs", true);
            Expect("Run");
            Fight.SetRoleActive(1, !isHidden);
            Fight.SetRoleModel(1, "Bear", 0);
            Fight.SetActionBoolParam(1, "Runs", false);
            stage.Frame();
            Fight.SetRoleModel(1, "Knight", 0);
            Fight.SetRoleActive(1, true);
            Expect("Ready");
        }

        void Expect(string state)
        {
            stage.Frame(20);
            Assert.Equal(Animator.HashOf(state), knight!.GetCurrentState().Hash);
        }

        static AnimatorState State(string name) => new() { name = name, clip = new AnimationClip(name, 0.5f, true) };
    }

    [Fact]
    public void ANumberBelongsToOneFighter()
    {
        FightStage.AddRole(1, "Knight");
        FightStage.AddRole(1, "Bandit");
        FightStage.AddRole(2, "Wolf");
        Fight.ChangeRoleId(1, 1);
        Assert.Equal(["1", "2", "Bandit", "Wolf", "model_shadow", "model_shadow"], stage.Things.Lent);
        Fight.ChangeRoleId(2, 1);
        Assert.Null(Fight.GetRole(2));
        Assert.Equal(["1", "Wolf", "model_shadow"], stage.Things.Lent);
        Fight.Destroy();
        Assert.Empty(stage.Things.Lent);
    }

    [Theory]
    [InlineData(1, 0, true)]
    [InlineData(0, 1, false)]
    [InlineData(-1, 0, false)]
    [InlineData(0, -1, true)]
    public void WhoStandsLeftDependsOnTheAngle(float x, float z, bool isLeft)
    {
        FightStage.AddRole(1);
        FightStage.AddRole(2).SetRolePos(x, 0, z);
        Assert.Equal(isLeft, Fight.CheckRoleIsLeft(1, 2));
    }
}
